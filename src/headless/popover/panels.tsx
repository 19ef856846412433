/*
 * Renders the popover's panel and handles the keys and presses inside it. One inner component does
 * the work for both variants: the plain one gives it a `reposition` without effect, the anchored
 * one the function that comes from `useFloating`. Escape closes the popover, whereas Tab and
 * presses on empty space can only bring the focus back to the toggle.
 */
import { render } from "headless/attributes";
import { useFloating } from "headless/floating";
import { mergeHandlers } from "headless/focus";
import { focusableAround, tabLeaves } from "headless/focus/elements";
import { type PopoverState, usePopover } from "headless/popover/context";
import { type PositionOptions, positionAtAnchor } from "headless/positioning";
import { useMergedRefs } from "headless/refs";
import { type As, hiddenUnless, OpenContext, Tag } from "headless/tag";
import { type KeyboardEvent, type PointerEvent, useContext } from "react";
import type { Attributes, Render, View } from "views";

interface PanelProps extends Omit<Attributes, "children"> {
  readonly as?: As;
  /** Not in the page while closed. */
  readonly unmount?: boolean;
  /** reposition: after its size has changed */
  readonly children: Render<PopoverState & { reposition: () => void }>;
}

const Panel: View<PanelProps & { reposition: () => void }> = ({
  unmount,
  reposition,
  ref,
  style,
  children,
  ...rest
}) => {
  const { isOpen, open, close, toggle, panel } = usePopover();
  // A provider between root and panel can give another value than `isOpen`. What is rendered
  // follows `shown`, while the handlers go by `isOpen`.
  const shown = useContext(OpenContext);
  const refs = useMergedRefs(panel.ref, ref);

  function backToToggle(event: PointerEvent | KeyboardEvent): void {
    // For Tab, this keeps the browser from moving the focus one stop further than the toggle.
    event.preventDefault();
    toggle.ref.current?.focus();
  }

  function pointerDown(event: PointerEvent<HTMLElement>): void {
    const pressed = event.target as Element;
    const self = event.currentTarget;
    // React also passes on presses from portals, which the first `contains` sorts out. A press on
    // plain text finds nothing focusable within the panel and sends the focus to the toggle; one
    // on a field in the panel is left alone.
    if (isOpen && self.contains(pressed) && !self.contains(focusableAround(pressed) ?? null)) backToToggle(event);
  }

  function keyDown(event: KeyboardEvent<HTMLElement>): void {
    if (!isOpen || (event.key !== "Escape" && event.key !== "Tab")) return;
    // A menu that was opened in here closes first, wherever the focus is.
    if (event.key === "Escape" && event.currentTarget.querySelector("[aria-haspopup][aria-expanded=true]")) return;
    // Stopped for each Tab and Escape handled here, so that neither a panel around this one nor
    // the layer listener on the root element acts on the same press. A Tab between two stops
    // inside still has its default effect.
    event.stopPropagation();
    if (event.key === "Escape") close(toggle.ref);
    else if (event.target === event.currentTarget || tabLeaves(event.currentTarget, event)) backToToggle(event);
  }

  // Stands after the hooks, whose order must not depend on being shown. Without `unmount` the
  // closed panel stays in the page and keeps its state.
  if (unmount && !shown) return null;
  // The caller can replace role and label, but not the id, since the toggle's `aria-controls`
  // refers to it.
  return (
    <Tag
      role="region"
      aria-labelledby={toggle.id}
      {...rest}
      {...hiddenUnless(shown, style)}
      id={panel.id}
      ref={refs}
      onPointerDown={mergeHandlers(pointerDown, rest.onPointerDown)}
      onKeyDown={mergeHandlers(keyDown, rest.onKeyDown)}
    >
      {render(children, { isOpen, open, close, reposition })}
    </Tag>
  );
};

const stay = () => {};

export const PopoverPanel: View<PanelProps> = (props) => <Panel {...props} reposition={stay} />;

/** Placed at the button. */
export const PopoverAnchoredPanel: View<PanelProps & PositionOptions> = ({
  position,
  strategy,
  delta,
  overflowDelta,
  output,
  style,
  ...rest
}) => {
  const { toggle, panel } = usePopover();
  const reposition = useFloating(panel.ref, useContext(OpenContext), {
    anchor: toggle.ref,
    position: (anchor, element) =>
      positionAtAnchor(anchor, element, { position, strategy, delta, overflowDelta, output }),
  });
  // The caller's style comes last, so it can replace `absolute`, for instance by `fixed`.
  return <Panel {...rest} style={{ position: "absolute", ...style }} reposition={reposition} />;
};
