/*
 * Shows how syncing stands, as a small icon with a tooltip, and offers a separate prompt that
 * reloads the page. The indicator reads three values from the store, has them put into words once,
 * and uses that one description for both the tooltip and the icon's accessible name. The prompt
 * takes no props and reads nothing from the store.
 */
import type { Keyspace } from "api/objects";
import { t } from "app/services/l10n";
import { describeIndicator, type SyncDescription } from "components/documents/sync/descriptions";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal } from "components/kit/overlays/modal/views";
import { Popover } from "components/kit/overlays/popover/views";
import { Tcomp } from "components/services/l10n/views";
import type { DocumentId } from "model/types";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Covers the states that draw an icon. "ok" has no entry, so the lookup has to stay behind the
 * `state !== "ok"` check.
 */
const ICONS = { offline: "offline", "sync-failed": "sync-status-failed" } as const;

/**
 * Its props are a whole description, spread in by the indicator; a missing code or content leaves
 * out its element too.
 */
const SyncTooltip: View<SyncDescription> = ({ title, content, code }) => (
  <div className="tooltip-multiline">
    <div className="stretched-row">
      <span className="tooltip-multiline-title">{title}</span>
      {code && <span className="error-code">{code}</span>}
    </div>
    {content && <div className="tooltip-multiline-content">{content}</div>}
  </div>
);

interface IndicatorProps {
  readonly documentId?: DocumentId;
  readonly keyspaces?: readonly Keyspace[];
  /** Of the tooltip, 350 ms. */
  readonly delay?: number;
}

/** Nothing is drawn while all is well. */
export const SyncStatusIndicator: View<IndicatorProps> = ({ documentId, keyspaces = [], delay = 350 }) => {
  const indicator = useSub("sync/indicator", { documentId, keyspaces });
  const persistent = useSub("sync/persistent", { documentId, keyspaces });
  // This subscription sits in the argument list but is still a hook: it has to run on each render,
  // so no early return may come before it.
  const description = describeIndicator(indicator, persistent, useSub("app/offline"));
  const { state } = indicator;
  // The popover is rendered in every state, and only its child depends on `state`. A failure gets
  // the narrower width, 300 against 430.
  return (
    <Popover
      content={<SyncTooltip {...description} />}
      interactive
      placement="bottom-end"
      delay={delay}
      maxWidth={state === "sync-failed" ? 300 : 430}
      trigger="mouseenter"
      targetClassName="sync-status-ok"
    >
      {state !== "ok" && (
        <span
          className="sync-status-icon title-bar-headline-icon"
          data-state={state}
          role="img"
          aria-label={description.title}
        >
          <SvgIcon name={ICONS[state]} size="small" />
        </span>
      )}
    </Popover>
  );
};

/**
 * The footer button reloads the whole page, so whatever lives only in memory is lost with it.
 */
export const SyncFailedPrompt: View = () => (
  <Modal
    id="sync-failed"
    width={440}
    dim="light"
    title={t("sync/prompt-title")}
    footer={
      <Button className="big action" onClick={() => location.reload()}>
        {t("sync/reload")}
      </Button>
    }
  >
    <div className="sync-failed-prompt">
      <p>{t("sync/prompt-what")}</p>
      <p>
        <Tcomp tkey="sync/prompt-next" components={{ break: <br /> }} />
      </p>
    </div>
  </Modal>
);
