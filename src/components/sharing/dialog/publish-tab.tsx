/*
 * Draws the tab that sends a presentation to the publishing platform; the publishing itself
 * happens on the page the main link opens. Title, profile and first slide come from store
 * subscriptions, and from the profile the component works out which page to link to. Both links
 * open a new window and report the click through one analytics helper. Offline, a notice replaces
 * the whole tab.
 */
import { LabelBadge } from "components/kit/display/badge/views";
import { SvgIcon } from "components/kit/icon/views";
import { OfflineNotice, type TabProps, TabTitle } from "components/sharing/dialog/pieces";
import { t } from "components/sharing/texts";
import { SlideThumbnail } from "components/slides/slide/views";
import { entry } from "lib/config";
import { appendPath } from "lib/net/url";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const newWindow = { target: "_blank", rel: "noreferrer noopener" } as const;

/**
 * The name becomes the last part of the event path: "help-opened" gives
 * "publish-to-platform/help-opened". The fixed via and source come after the spread, so properties
 * can't override them.
 */
function track(name: string, properties?: object): void {
  dispatch([
    "analytics/track-event",
    `publish-to-platform/${name}`,
    { ...properties, via: "click", source: "publish-tab" },
  ]);
}

export const PublishTab: View<TabProps> = ({ documentId }) => {
  const title = useSub("document/title") || t("frame/untitled");
  // The empty object covers both a missing user and a user without a profile; handle and profileId
  // are then undefined.
  const { handle, profileId } = useSub("user/current")?.profile ?? {};
  const [firstSlideId] = useSub("document/slide-ids");
  // The last hook of the component is called in this condition, so the early return skips none. A
  // hook added below it would run only while online and break React's hook order.
  if (useSub("app/offline")) return <OfflineNotice>{t("offline/publish")}</OfflineNotice>;
  // With a handle such as "a b" the path is "a%20b/presentations/<documentId>/publish"; without
  // one it is the "new" page with the document in the query. It is joined on after appendPath has
  // done its work, so the query string doesn't pass through that function.
  const page = handle
    ? `${encodeURIComponent(handle)}/presentations/${documentId}/publish`
    : `new?document-id=${documentId}`;
  return (
    <>
      <TabTitle badge={<LabelBadge />}>{t("publish/title", { title })}</TabTitle>
      <p className="popover-share-text">{t("publish/text")}</p>
      <div className="popover-share-content share-preview">
        {firstSlideId && <SlideThumbnail slideId={firstSlideId} width={337} scrollRoot=".popover" />}
      </div>
      <div className="popover-share-footer">
        <a
          className="button medium transparent has-icon popover-share-dialog--share-to-platform--help-link"
          href={entry("publishing-help-uri")}
          {...newWindow}
          onClick={() => track("help-opened")}
        >
          <SvgIcon name="external-link" className="action" />
          {t("publish/help")}
        </a>
        <a
          className="button action"
          data-test-id="publish-to-platform-btn"
          href={appendPath(entry("base_platform_app_url"), "/u/") + page}
          {...newWindow}
          onClick={() => track("publish-clicked", { documentId, profileId: handle && profileId })}
        >
          {t("publish/go")}
        </a>
      </div>
    </>
  );
};
