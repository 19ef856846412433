/*
 * Turns pointer enter and leave on one element into an open state, and shares it by context with
 * the content inside. The same element is the anchor, and the position options travel along as a
 * function that the content calls when it places itself.
 */
import { render } from "headless/attributes";
import { type Floating, FloatingContext } from "headless/floating";
import { mergeHandlers } from "headless/focus";
import { type PositionOptions, positionAtAnchor } from "headless/positioning";
import { useMergedRefs } from "headless/refs";
import { OpenContext, Tag } from "headless/tag";
import { useRef, useState } from "react";
import type { Attributes, Render, View } from "views";

interface HoverPopoverProps extends Omit<Attributes, "children">, Partial<PositionOptions> {
  readonly as?: string;
  readonly defaultOpen?: boolean;
  readonly children: Render<{ isOpen: boolean }>;
}

/** Opens while the pointer is over it; shows the FloatingContent inside it at "top". */
export const HoverPopover: View<HoverPopoverProps> = ({
  defaultOpen = false,
  position = "top",
  strategy = "corner-adjust",
  delta = 0,
  overflowDelta,
  output,
  ref,
  children,
  ...rest
}) => {
  const [isOpen, setOpen] = useState(defaultOpen);
  const anchor = useRef<HTMLElement>(null);
  // A new object on each render, so the content renders again too and is placed with the current
  // options.
  const floating: Floating = {
    anchor,
    position: (at, element) => positionAtAnchor(at, element, { position, strategy, delta, overflowDelta, output }),
  };
  // The handlers come after `rest`, which would otherwise replace them; the state is set before
  // the caller's own handler runs.
  return (
    <Tag
      {...rest}
      ref={useMergedRefs(anchor, ref)}
      onPointerEnter={mergeHandlers(() => setOpen(true), rest.onPointerEnter)}
      onPointerLeave={mergeHandlers(() => setOpen(false), rest.onPointerLeave)}
    >
      <FloatingContext value={floating}>
        <OpenContext value={isOpen}>{render(children, { isOpen })}</OpenContext>
      </FloatingContext>
    </Tag>
  );
};
