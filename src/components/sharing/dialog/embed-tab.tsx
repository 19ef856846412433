/*
 * Shows the code for embedding a presentation, which can be copied only while the document is
 * public. The public switch works through the hook from the links tab; its `enabled` goes down to
 * the form, which unlocks field and button by it. Offline, a notice takes the place of the whole
 * tab.
 */
import { embedCode } from "api/rules/routes";
import { Button } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { usePublicSwitch } from "components/sharing/dialog/links-tab";
import { OfflineNotice, type TabProps, TabTitle } from "components/sharing/dialog/pieces";
import { t } from "components/sharing/texts";
import { classes } from "headless/attributes";
import { entry } from "lib/config";
import { useEffect, useRef } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const EmbedForm: View<TabProps & { isPublic: boolean }> = ({ documentId, isPublic }) => {
  const input = useRef<HTMLInputElement>(null);
  // The value of the render before, so that only the turn from private to public selects the code.
  // Opening the tab on a document that is already public selects nothing.
  const wasPublic = useRef(isPublic);
  // An effect runs after the render is in the page, so the field has lost its `disabled` by the
  // time it is selected.
  useEffect(() => {
    if (isPublic && !wasPublic.current) input.current?.select();
    wasPublic.current = isPublic;
  }, [isPublic]);
  return (
    <div className={classes("popover-share-footer embed-code", isPublic && "embed-code-active")}>
      <input
        ref={input}
        id="embed-code-input"
        className="input"
        data-test-id="copy-embed-input"
        aria-label={t("embed/code")}
        readOnly
        disabled={!isPublic}
        value={embedCode(entry("base_web_url"), documentId)}
        onClick={({ currentTarget }) => {
          // Marks the whole code at one click, for copying by hand; being read-only doesn't
          // prevent that.
          currentTarget.select();
          dispatch(["analytics/track-event", "embed/code-selected", { documentId }]);
        }}
      />
      <Button
        className="action has-icon"
        testId="copy-embed-btn"
        disabled={!isPublic}
        onClick={() => dispatchSync(["public-link/copy-embed-code", documentId])}
      >
        <SvgIcon name="embed" />
        {t("embed/copy")}
      </Button>
    </div>
  );
};

export const EmbedTab: View<TabProps> = ({ documentId }) => {
  // `onToggle` can be absent: the switch is then disabled, and the tooltip says "links/not-yours"
  // where it would otherwise explain that embedding needs a public document.
  const { enabled, onToggle } = usePublicSwitch(documentId);
  // `||` and not `??`, since an empty title needs the fallback as well.
  const title = useSub("document/title") || t("frame/untitled");
  // Returns only after the other hooks have run. Further up, going offline would change the number
  // of hooks between two renders, which React doesn't allow.
  if (useSub("app/offline")) return <OfflineNotice>{t("offline/embed")}</OfflineNotice>;
  return (
    <>
      <TabTitle>{t("embed/title", { title })}</TabTitle>
      <p className="popover-share-text popover-share-embed-description">{t("embed/description")}</p>
      <div className="popover-share-content">
        <div className="share-switch-row">
          <Tooltip label={t(onToggle ? "embed/needs-public" : "links/not-yours")} maxWidth={234}>
            <label htmlFor="embed-public-switch">
              <SvgIcon name="globe" />
              {t("links/public")}
            </label>
          </Tooltip>
          <Checkbox id="embed-public-switch" switch checked={enabled} disabled={!onToggle} onChange={onToggle} />
        </div>
        {!enabled && <p className="secondary">{t("embed/needs-public")}</p>}
      </div>
      <EmbedForm documentId={documentId} isPublic={enabled} />
    </>
  );
};
