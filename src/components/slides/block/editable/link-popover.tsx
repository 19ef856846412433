import { Portal } from "components/kit/overlays/portal/views";
import { LinkTarget } from "components/slides/block/editable/link-target";
import { readLink } from "model/links";
import type { BlockId } from "model/types";
import { type CSSProperties, type MouseEvent, type SyntheticEvent, useEffect, useRef, useState } from "react";
import type { Children, View } from "views";

const [SHOW_MS, LEAVE_MS] = [100, 300];
const WIDEST = 320;
/** Of the popover and the gap between it and the words. */
const ROOM = 36;

interface Hovered {
  readonly href: string;
  readonly place: CSSProperties;
}

/** Below the words, or above them where the bar for selected words is. */
function placeFor(link: Element) {
  const { left, top, bottom } = link.getBoundingClientRect();
  const bar = link.ownerDocument.querySelector(".inline-editor")?.getBoundingClientRect();
  const isTaken = bar && bar.top < bottom + ROOM && bar.bottom > bottom;
  return { top: isTaken ? top - ROOM : bottom + 4, left: `min(${left}px, 100vw - ${WIDEST}px)`, maxWidth: WIDEST };
}

const linkAt = ({ target }: SyntheticEvent) => (target as Element).closest("a[href]");

/** The last wish wins: each change takes the place of the one that still waits. */
function useLinkHover() {
  const [hovered, setHovered] = useState<Hovered>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const stay = () => clearTimeout(timer.current);
  useEffect(() => () => clearTimeout(timer.current), []);
  function show(link: Element | null, ms: number): void {
    stay();
    if (!link && !hovered) return;
    const read = () =>
      link?.isConnected ? { href: link.getAttribute("href") ?? "", place: placeFor(link) } : undefined;
    timer.current = setTimeout(() => setHovered(read()), ms);
  }
  const leave = () => show(null, LEAVE_MS);
  return {
    hovered,
    textHandlers: {
      // The way to the popover leads over other words.
      onPointerOver: (event: SyntheticEvent) => (linkAt(event) ? show(linkAt(event), SHOW_MS) : leave()),
      onPointerLeave: leave,
      onPointerDown: () => show(null, 0),
      // A click on the canvas selects or writes; only the popover follows the link.
      onClickCapture: (event: MouseEvent) => linkAt(event) && event.preventDefault(),
    },
    // What it leads to may open under it.
    popoverHandlers: { onPointerEnter: stay, onPointerLeave: leave, onClick: () => show(null, 0) },
  };
}

/** Shows where a link in editable text leads while the pointer rests on it. */
export const LinkPopover: View<{ blockId: BlockId; children: Children }> = ({ blockId, children }) => {
  const { hovered, textHandlers, popoverHandlers } = useLinkHover();
  const link = readLink(hovered?.href);
  return (
    <>
      <div className="link-popover" {...textHandlers}>
        {children}
      </div>
      {hovered && link && (
        <Portal>
          <div className="linkpopover-popover" style={hovered.place} {...popoverHandlers}>
            <div className="linkpopover-content">
              <LinkTarget link={link} blockId={blockId} className="linkpopover-link" />
            </div>
          </div>
        </Portal>
      )}
    </>
  );
};
