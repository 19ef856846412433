/*
 * Shows a header button over a body that stays mounted while closed, so what the children hold
 * survives; `inert` then keeps focus and clicks out of it. The open state lives here, and the
 * owner can override it by changing `open`.
 */
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import { useId, useState } from "react";
import type { Children, View } from "views";
import "./styles.css";

interface AccordionProps {
  readonly title: Children;
  readonly open: boolean;
  readonly onClick?: (open: boolean) => void;
  /** Beside the header. */
  readonly actions?: Children;
  readonly className?: string;
  readonly testId?: string;
  readonly children: Children;
}

/** A header that opens and closes its body. Follows `open` when that changes. */
export const Accordion: View<AccordionProps> = ({
  title,
  open: given,
  onClick,
  actions,
  className,
  testId,
  children,
}) => {
  const id = useId();
  const [state, setState] = useState({ given, open: given });
  // Set while rendering, so React starts over before the old state reaches the screen. Opened by a
  // click under a given false, it stays open through renders that pass false again; only a change
  // to true and back closes it.
  if (state.given !== given) setState({ given, open: given });
  const { open } = state;

  function toggle(): void {
    setState({ given, open: !open });
    onClick?.(!open);
  }

  return (
    <div className={classes("accordion", open && "open", className)} data-test-id={testId}>
      <div className="accordion-header">
        <button type="button" className="accordion-toggle" aria-expanded={open} aria-controls={id} onClick={toggle}>
          {title}
          <SvgIcon name="arrow-down-small" />
        </button>
        {actions}
      </div>
      <div id={id} className="accordion-body" inert={!open}>
        <div className="accordion-content">{children}</div>
      </div>
    </div>
  );
};
