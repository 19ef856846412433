// In the title bar; the dialog comes when it is opened.
import { startTypingAhead } from "app/frame/shortcuts/typed-ahead";
import { EmptyMeanwhile, lazyView } from "components/frame/page/pieces";
import { fromTitleBar } from "components/frame/title-bar/buttons";
import { t } from "components/frame/title-bar/texts";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import type { DocumentId } from "model/types";
import { dispatch } from "store/events";
import { isRegistered, readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Fetched by a dynamic import, so the title bar doesn't bring the dialog's code along.
 * EmptyMeanwhile fills the popover until it is there.
 */
const ShareDialog = lazyView(async () => (await import("components/sharing/dialog/views")).ShareDialog, EmptyMeanwhile);

/** Over the dialog that only invites, a click brings the whole one. */
function toggle({ open }: { readonly open: boolean }): void {
  // The subscription may not be registered yet when the button is pressed, so that is asked before
  // reading. `{}` then leaves `tab` undefined and `inviteOnly` false.
  const { tab, inviteOnly = false } = isRegistered("share-dialog/state") ? readSub("share-dialog/state") : {};
  // Closes only the whole dialog. If the open one just invites, the click falls through to the
  // opening below and takes the current tab along.
  if (open && !inviteOnly) {
    dispatch(["popover/close"]);
    return;
  }
  // Comes before the event that opens the dialog, so it is already under way while the dialog's
  // code loads.
  startTypingAhead("share-dialog/open");
  dispatch(["share-dialog/open", { ...fromTitleBar, tab }]);
}

export const ShareButton: View<{ documentId?: DocumentId; disabled: boolean }> = ({ documentId, disabled }) => {
  const isPublic = useSub("document/meta")?.public;
  // The hook has to stand first: behind `!documentId ||` it would be skipped on renders without a
  // document, and React needs the same hooks on each render.
  if (!useSub("share/available") || !documentId) return null;
  return (
    <NamedPopover
      name="title-bar/share"
      align="right"
      padding={false}
      maxWidth={620}
      showsBehindNested
      overrideShortcuts="*"
      className="share-dialog-popover-root"
      disabled={disabled}
      onTriggerClick={toggle}
      content={<ShareDialog documentId={documentId} />}
      trigger={
        <Tooltip label={t("title-bar/share-hint")}>
          <Button
            className={classes("action title-bar-share", isPublic && "has-icon public-document-button")}
            testId="title-bar-share-btn"
            disabled={disabled}
          >
            {isPublic && <SvgIcon name="globe" className="white" />}
            {t("title-bar/share")}
          </Button>
        </Tooltip>
      }
    />
  );
};
