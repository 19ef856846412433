import { Button } from "components/kit/controls/button/views";
import { Hero } from "components/kit/display/hero/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { t } from "components/sharing/texts";
import type { DocumentId } from "model/types";
import { useEffect, useRef } from "react";
import type { Children, View } from "views";

export interface TabProps {
  readonly documentId: DocumentId;
  /** Tells who has access and gives the link, no more: for templates and for people who may not invite. */
  readonly readOnly?: boolean;
}

export const TabTitle: View<{ children: Children; badge?: Children }> = ({ children, badge }) => (
  <h2 className="popover-share-title">
    <span className="popover-share-title-text">{children}</span>
    {badge}
  </h2>
);

/** All that a tab shows while offline. */
export const OfflineNotice: View<{ children: Children }> = ({ children }) => (
  <Hero
    className="popover-share-offline"
    illustration={<SvgIcon name="offline" size="big" />}
    title={t("offline/title")}
    description={<span className="popover-share-offline-content">{children}</span>}
  />
);

export const InfoHint: View<{ text: string; maxWidth?: number }> = ({ text, maxWidth = 245 }) => (
  <Tooltip label={text} maxWidth={maxWidth} delay={100} hideOnClick={false}>
    <button type="button" className="share-info-hint" aria-label={text}>
      <SvgIcon name="info" size="small" />
    </button>
  </Tooltip>
);

export const LoadFailure: View<{ message: string; onRetry: () => void }> = ({ message, onRetry }) => (
  <div className="share-load-failure" role="alert">
    {message}
    <Button className="small" onClick={onRetry}>
      {t("common/try-again")}
    </Button>
  </div>
);

interface QuestionProps {
  readonly text: string;
  readonly confirmLabel: string;
  readonly destroys?: boolean;
  readonly onConfirm: () => void;
  readonly onCancel: () => void;
}

/** Asked in place: a dialog would close the popover, and with it what is typed. */
export const InlineQuestion: View<QuestionProps> = ({ text, confirmLabel, destroys, onConfirm, onCancel }) => {
  const cancel = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    // After the menu that asked has given the focus back.
    const timer = setTimeout(() => cancel.current?.focus());
    return () => clearTimeout(timer);
  }, []);
  return (
    <div className="share-question" role="alertdialog" aria-label={text}>
      <p>{text}</p>
      <Button ref={cancel} className="small" onClick={onCancel}>
        {t("common/cancel")}
      </Button>
      <Button className={["small", destroys ? "error" : "action"]} onClick={onConfirm}>
        {confirmLabel}
      </Button>
    </div>
  );
};
