import type { PopoverName } from "app/frame/popover/core";
import { startMeasure } from "app/services/performance";
import { Menu, type MenuProps } from "components/kit/overlays/popover/menu";
import { walkRows } from "components/kit/overlays/popover/menu-keys";
import { Portal } from "components/kit/overlays/portal/views";
import { classes, render } from "headless/attributes";
import { tabLeaves } from "headless/focus/elements";
import { usePressOutside } from "headless/outside";
import { useEventCallback } from "headless/refs";
import { type KeyboardEvent, type MouseEvent, useEffect, useId, useRef, useState } from "react";
import { dispatch, isHandled } from "store/events";
import type { AppEvent } from "store/registry";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { ClassName, Render, Style, View } from "views";

type CloseReason = "outside" | "lost";

export interface NamedPopoverProps extends MenuProps {
  readonly name: PopoverName;
  /** active: while the popover is open */
  readonly trigger: Render<{ active: boolean }>;
  readonly disabled?: boolean;
  readonly targetClassName?: ClassName;
  readonly targetStyle?: Style;
  /** Of the element around the trigger. */
  readonly testId?: string;
  /** In place of toggling. */
  readonly onTriggerClick?: (state: { readonly open: boolean }) => void;
  readonly onOpen?: () => void;
  /** It is gone, whatever closed it; "outside" when a press beside it did, "lost" when its trigger has gone. */
  readonly onClose?: (reason?: CloseReason) => void;
}

/** For views that know a popover by its name only; they open it without props. */
export function togglePopover(name: PopoverName, nested?: boolean): void {
  dispatch(["popover/toggle", name, undefined, { nested }] as AppEvent);
}

/**
 * Menu, picker or small panel that a click opens and the keyboard drives. Closed by Escape (the focus goes back to the
 * trigger), a press outside, a second click on the trigger, or "popover/close".
 */
export const NamedPopover: View<NamedPopoverProps> = (props) => {
  const { name, trigger, disabled, targetClassName, targetStyle, testId, onTriggerClick, onOpen, onClose, ...menu } =
    props;
  const [target, setTarget] = useState<HTMLElement | null>(null);
  const opened = useSub("popover/named", name);
  const open = opened !== undefined;
  const id = useId();
  const menuId = `${id}-menu`;
  const closeReason = useRef<CloseReason>(undefined);
  const close = () => dispatch(["popover/close", name]);

  const insideMarks = usePressOutside(open ? target?.ownerDocument : undefined, (event) => {
    // A message often tells of what was done in here, and its "Undo" belongs to that.
    if ((event.target as Element).closest(".alerts")) return;
    closeReason.current = "outside";
    close();
  });

  const watchOpen = useEventCallback((element: HTMLElement) => {
    closeReason.current = undefined;
    onOpen?.();
    return () => {
      // Else it would stay open in the state, and come back with its trigger.
      if (!element.isConnected && readSub("popover/named", name)) {
        closeReason.current ??= "lost";
        close();
      }
      reportClosed();
    };
  });
  const reportClosed = useEventCallback(() => onClose?.(closeReason.current));
  useEffect(() => (open && target ? watchOpen(target) : undefined), [open, target, watchOpen]);

  // The trigger is the caller's element, so it is told here what it opens.
  useEffect(() => {
    const button = target?.querySelector("button, [role=button]");
    if (!button?.hasAttribute("aria-haspopup")) button?.setAttribute("aria-haspopup", "dialog");
    button?.setAttribute("aria-expanded", String(open));
  });

  function click(event: MouseEvent): void {
    if (disabled) return;
    event.preventDefault();
    event.stopPropagation();
    // The second half of a double click would close what the first has opened.
    if (open && event.detail > 1) return;
    if (!open) {
      startMeasure("measure/open-popover", "popover-shown", { data: { name }, sampleRate: 0.25 });
      // Where the editor isn't loaded there is no gesture, and no reason to fetch it.
      if (isHandled("interaction/cancel")) dispatch(["interaction/cancel"]);
    }
    if (onTriggerClick) onTriggerClick({ open });
    else togglePopover(name, menu.nested);
  }

  /** Where the focus has stayed on the trigger, the arrows lead in, and Tab takes the popover away with it. */
  function keyDown(event: KeyboardEvent<HTMLElement>): void {
    const content = event.currentTarget.ownerDocument.getElementById(menuId);
    if (!content) return;
    if (event.key === "Tab" && tabLeaves(event.currentTarget, event)) close();
    else if ((event.target as Element).matches("button") && walkRows(content, event.key)) event.preventDefault();
  }

  return (
    <>
      {opened && target && (
        <Portal document={target.ownerDocument}>
          <div {...insideMarks}>
            <Menu {...menu} id={menuId} target={target} point={opened.point} unasked={opened.unasked} close={close} />
          </div>
        </Portal>
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the events come from the trigger inside */}
      <div
        ref={setTarget}
        id={id}
        className={classes("popover-target", targetClassName, open && "active")}
        style={{ display: "inline-flex", ...targetStyle }}
        data-test-id={testId}
        {...insideMarks}
        onMouseDown={(event) => event.stopPropagation()}
        onClick={click}
        onKeyDown={keyDown}
      >
        {render(trigger, { active: open })}
      </div>
    </>
  );
};
