import type { ModalId } from "app/frame/modal/core";
import { t } from "app/services/l10n";
import { IconButton } from "components/kit/controls/button/views";
import { classes } from "headless/attributes";
import { useDoubleClickGuard } from "headless/double-click";
import { takeFocus } from "headless/focus/elements";
import { useConfirmOnEnter } from "headless/focus/enter";
import { useTrap } from "headless/focus/trap";
import { useDismissLayer } from "headless/layers";
import { useMergedRefs } from "headless/refs";
import { createContext, type MouseEvent, useContext, useId, useRef } from "react";
import type { Attributes, Children, ClassName, Ref, Style, View } from "views";
import "./styles.css";

export type ModalCloseReason = "escape" | "backdrop" | "button";

export interface FrameProps
  extends Pick<Attributes, "onDrop" | "onDragEnter" | "onDragLeave" | "testId" | "aria-label"> {
  readonly id?: ModalId;
  /** Without one there is no title bar; the box is then named by its aria-label or an element "<id>-title". */
  readonly title?: Children;
  readonly footer?: Children;
  readonly children?: Children;
  readonly width?: number | string;
  readonly height?: number | string;
  /** Decides in place of closing; without it the modal closes itself. */
  readonly onClose?: (reason: ModalCloseReason) => void;
  /** Shows the arrow at the start of the title bar. */
  readonly onBack?: () => void;
  /** Before the close button. */
  readonly headerExtra?: Children;
  /** A press beside the box does nothing, and there is no close button. */
  readonly noDismiss?: boolean;
  readonly showClose?: boolean;
  readonly noEscape?: boolean;
  /** How dark the page behind becomes. */
  readonly dim?: "light" | "medium" | "strong";
  /** At the top of the window. */
  readonly top?: boolean;
  /** The standard look of the box, with its padding; true */
  readonly styled?: boolean;
  /** The newer look. */
  readonly updated?: boolean;
  /** The box takes the focus when it shows, even where a list inside asks for it. */
  readonly autoFocus?: boolean;
  /** Of the box. */
  readonly className?: ClassName;
  readonly boxRef?: Ref;
  /** In place of "modal-container". */
  readonly containerClassName?: ClassName;
  readonly titleClassName?: ClassName;
  readonly titleStyle?: Style;
}

/** False while the frame plays its exit, with the props that it had last. */
export const ModalOpenContext = createContext(true);

const DIM_CLASSES = { light: "dim", medium: "dim-medium", strong: "dim-strong" };

const TitleBar: View<FrameProps & { titleId: string }> = (props) => (
  <div className={classes("modal-title", props.titleClassName)} style={props.titleStyle}>
    {props.onBack && (
      <IconButton
        name="arrow-left"
        className="back-icon"
        testId="arrow-left-icon"
        aria-label={t("kit/back")}
        onClick={() => props.onBack?.()}
      />
    )}
    <div className="modal-title-text" id={props.titleId}>
      {props.title}
    </div>
    {(!props.noDismiss || props.showClose) && (
      <>
        {props.headerExtra}
        <IconButton name="close" aria-label={t("common/close")} onClick={() => props.onClose?.("button")} />
      </>
    )}
  </div>
);

export const ModalFrame: View<FrameProps> = (props) => {
  const { id, title, footer, children, width, height, onClose, dim, styled = true } = props;
  const open = useContext(ModalOpenContext);
  const box = useRef<HTMLElement>(null);
  const ownId = useId();
  const titleId = `${id ?? ownId}-title`;

  useDismissLayer(open, () => !props.noEscape && onClose?.("escape"), "dialog");
  useTrap(box, (element) => takeFocus(element, props.autoFocus), { enabled: open });
  useDoubleClickGuard(open);
  const pressMainButton = useConfirmOnEnter(box, () => {
    const buttons = ":is(.modal-footer, .modal-controls) .button.action:not(:disabled)";
    const main = box.current?.querySelector<HTMLElement>(buttons);
    return main ? () => main.click() : undefined;
  });

  function press(event: MouseEvent): void {
    if (event.target !== event.currentTarget) return;
    // The focus would fall to the page.
    event.preventDefault();
    // The second half of the double click that has opened it.
    if (event.detail > 1) return;
    if (!props.noDismiss) onClose?.("backdrop");
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has Escape and the close button
    <div
      className={classes(
        "modal-layer",
        props.containerClassName ?? "modal-container",
        [id, styled && "modal-styled", props.updated && "modal-updated", props.top && "top"],
        dim && DIM_CLASSES[dim],
      )}
      data-test-id={props.testId}
      onMouseDown={press}
      onDrop={props.onDrop}
      onDragOver={props.onDrop && ((event) => event.preventDefault())}
      onDragEnter={props.onDragEnter}
      onDragLeave={props.onDragLeave}
    >
      <div
        ref={useMergedRefs<HTMLElement>(box, props.boxRef)}
        className={classes("modal", props.className)}
        style={{ width, height }}
        role="dialog"
        aria-modal="true"
        aria-label={props["aria-label"]}
        aria-labelledby={props["aria-label"] ? undefined : titleId}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the box holds the focus until a control has it
        tabIndex={0}
        onKeyDown={pressMainButton}
      >
        {title && <TitleBar {...props} titleId={titleId} />}
        {styled ? <div className="modal-body">{children}</div> : children}
        {styled && footer ? <div className="modal-footer">{footer}</div> : footer}
      </div>
    </div>
  );
};
