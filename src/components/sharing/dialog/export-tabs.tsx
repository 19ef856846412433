/*
 * Offers the presentation for export as PDF or PPTX, with a tab for each. Both tabs get the title
 * and the question whether to suggest a link from the same two hooks, and both give way to a
 * notice when offline. They end in a shared footer, whose button sends the event that the tab
 * handed to it; the export happens wherever that event is handled, and nothing here waits for it.
 */
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tcomp } from "components/services/l10n/views";
import { OfflineNotice, type TabProps, TabTitle } from "components/sharing/dialog/pieces";
import { t } from "components/sharing/texts";
import { SlideThumbnail } from "components/slides/slide/views";
import { entry } from "lib/config";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Sent with both export events, to say where they came from.
 */
const source = "share-dialog";

function useTitle(): string {
  return useSub("document/title") || t("frame/untitled");
}

/** Guests can't make links. */
function useOffersLink(): boolean {
  // Read on its own line and not behind the `&&` below, where the hook would be skipped whenever
  // public links are unavailable.
  const isMember = useSub("share/workspace")?.editorId !== undefined;
  return useSub("share/public-links-available") && isMember;
}

/**
 * A ready element, not a component: it needs no props and no hooks, so both tabs can place the
 * same one in their texts. It leads to another tab of the dialog, which stays open.
 */
const shareLink = (
  <button
    type="button"
    className="ppt-export-info-banner__share-link"
    onClick={() => dispatch(["share-dialog/select-tab", "external"])}
  >
    {t("export/share-link")}
  </button>
);

/**
 * Knows nothing of the formats: test id, label and the complete event come from the tab.
 */
const ExportFooter: View<{ testId: string; label: string; event: AppEvent }> = ({ testId, label, event }) => (
  <div className="popover-share-footer export-footer">
    <Button
      className="action"
      testId={testId}
      onClick={() => {
        // The popover is told to close first, and only then is the export sent off.
        dispatch(["popover/close"]);
        dispatch(event);
      }}
    >
      {label}
    </Button>
  </div>
);

export const PdfExportTab: View<TabProps> = () => {
  const title = useTitle();
  const offersLink = useOffersLink();
  // Undefined when there are no slides; the preview's frame then stays empty.
  const [firstSlideId] = useSub("document/slide-ids");
  if (useSub("app/offline")) return <OfflineNotice>{t("offline/pdf-export")}</OfflineNotice>;
  // The keys are the names used in the text's markers, so "#[link]" becomes the button above. A
  // marker whose name is missing here would be logged as an error and shown as it is.
  const slots = { bold: <b>{t("export/pdf-hint-title")}</b>, link: shareLink, break: <br /> };
  return (
    <>
      <TabTitle>{t("export/pdf-title", { title })}</TabTitle>
      <div className="popover-share-content">
        {offersLink && (
          <div className="pdf-export-info-banner">
            <SvgIcon name="info-filled" className="action" />
            <p>
              <Tcomp text={t("export/pdf-hint")} components={slots} />
            </p>
          </div>
        )}
        <div className="slide-preview-container share-preview">
          {firstSlideId && <SlideThumbnail slideId={firstSlideId} width={337} scrollRoot=".popover" />}
        </div>
      </div>
      <ExportFooter testId="export-pdf-btn" label={t("export/pdf")} event={["pdf/export", { source, via: "click" }]} />
    </>
  );
};

/**
 * Here the banner is shown to everyone, and only its last sentence depends on `offersLink`. In the
 * PDF tab the whole banner does, as it is about nothing but the link.
 */
export const PptExportTab: View<TabProps> = () => {
  const title = useTitle();
  const offersLink = useOffersLink();
  if (useSub("app/offline")) return <OfflineNotice>{t("offline/ppt-export")}</OfflineNotice>;
  return (
    <>
      <TabTitle>
        <span className="ppt-export-title-row">{t("export/ppt-title", { title })}</span>
      </TabTitle>
      <div className="popover-share-content">
        <div className="ppt-export-info">
          <section>{t("export/ppt-text")}</section>
          <section className="ppt-export-info-banner">
            <div className="ppt-export-info-banner__image">
              <img src={`${entry("resources-url")}images/importer/ppt-logo.png`} alt="" />
            </div>
            <p>
              <span className="ppt-export-info-title">{t("export/ppt-banner-title")}</span>
              <span>{t("export/ppt-banner")}</span>
              {offersLink && (
                <span>
                  <Tcomp text={t("export/ppt-hint")} components={{ link: shareLink }} />
                </span>
              )}
            </p>
          </section>
        </div>
      </div>
      <ExportFooter testId="export-ppt-btn" label={t("export/ppt")} event={["pptx/export", { source }]} />
    </>
  );
};
