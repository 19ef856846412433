/*
 * Provides the building blocks of alert views: a banner, a smaller toast, their shared close
 * control and a summary of names. The id of the alert being drawn travels by context, so a view
 * built from these can close its own alert without being told which one it is. Closing ends in the
 * alerts/close event unless the view passes its own onClose.
 */
import { t } from "app/services/l10n";
import { Button, IconButton } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Tcomp } from "components/services/l10n/views";
import { attributes } from "headless/attributes";
import { createContext, useContext, useEffect } from "react";
import { dispatch } from "store/events";
import type { Attributes, Children, View } from "views";
import "./styles.css";

/** Of the alert being drawn, so that its view needn't hand it on. */
export const AlertIdContext = createContext("");

/** Closes the alert being drawn once what it says or offers no longer holds. */
export function useAlertEnd(isOver: boolean): void {
  const id = useContext(AlertIdContext);
  // Dispatching while rendering is not allowed in React, so the closing waits for an effect. It
  // also runs on mount, so an alert that is already over when first drawn is closed at once.
  useEffect(() => {
    if (isOver) dispatch(["alerts/close", id]);
  }, [isOver, id]);
}

const AlertCloseButton: View<{ id?: string; label?: string; onClick?: () => void }> = ({ id, label, onClick }) => {
  const drawnId = useContext(AlertIdContext);
  // A handler replaces the event altogether; otherwise an explicit id goes before that of the
  // alert being drawn.
  const close = () => (onClick ? onClick() : dispatch(["alerts/close", id ?? drawnId]));
  return label ? (
    <Button className="small transparent alert-close-button" onClick={close}>
      {label}
    </Button>
  ) : (
    <IconButton name="close" size="small" className="alert-close-icon" aria-label={t("common/close")} onClick={close} />
  );
};

/**
 * The title is taken out of the div's attributes because here it is content to draw, not the
 * browser's tooltip text.
 */
interface BannerProps extends Omit<Attributes<HTMLDivElement>, "title"> {
  readonly title?: Children;
  readonly info: Children;
  /**
   * Swaps the cross for a button with these words.
   */
  readonly closeLabel?: string;
  /**
   * Runs in place of alerts/close, so the handler has to end the alert itself if it should go.
   */
  readonly onClose?: () => void;
  readonly noClose?: boolean;
}

/** What most views build on. Its close control closes `id`, or else the alert being drawn. */
export const AlertBanner: View<BannerProps> = ({
  id,
  title,
  info,
  closeLabel,
  onClose,
  noClose,
  children,
  ...rest
}) => (
  <div {...attributes(rest, "alert")}>
    <span className="alert-text">
      {title && <b>{title}</b>}
      <span className="alert-info">{info}</span>
    </span>
    {children}
    {!noClose && <AlertCloseButton id={id} label={closeLabel} onClick={onClose} />}
  </div>
);

interface ToastProps {
  readonly id?: string;
  readonly title: Children;
  readonly icon?: IconName;
  /**
   * Without this label no action button is drawn, even if onAction is given.
   */
  readonly actionLabel?: string;
  /**
   * Leaves the alert open; a handler that wants it gone must see to that.
   */
  readonly onAction?: () => void;
  readonly onClose?: () => void;
  readonly noClose?: boolean;
  readonly testId?: string;
}

/** The smaller look, with one action. */
export const ToastAlert: View<ToastProps> = ({ id, title, icon, actionLabel, onAction, onClose, noClose, testId }) => (
  <div className="toast-alert" data-test-id={testId}>
    {icon && <SvgIcon name={icon} className="toast-alert-icon alert-icon" />}
    <span className="toast-alert-title">{title}</span>
    {actionLabel && (
      <Button className="small transparent" onClick={() => onAction?.()}>
        {actionLabel}
      </Button>
    )}
    {!noClose && <AlertCloseButton id={id} onClick={onClose} />}
  </div>
);

/** "Ann and 3 others". */
export const NamesSummary: View<{ names: readonly string[] }> = ({ names }) => {
  // Only the first name is ever shown, so the order of the list matters to the caller.
  const components = { name: <b>{names[0]}</b> };
  // The count leaves out the name that is shown: "Ann" and four more are five names and give 4.
  if (names.length > 2)
    return <Tcomp tkey="alerts/many-names" params={{ count: names.length - 1 }} components={components} />;
  // An empty list yields false, which React doesn't draw.
  return (
    names.length > 0 && (
      <Tcomp tkey={names.length === 1 ? "alerts/one-name" : "alerts/two-names"} components={components} />
    )
  );
};
