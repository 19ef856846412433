/*
 * A button that copies the address of a document's live session. The address is built on each
 * render from the configured base, the current workspace and the document.
 */
import { presentationUrl } from "api/rules/routes";
import { t } from "app/collaboration/live-collab/texts";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { entry } from "lib/config";
import type { DocumentId } from "model/types";
import { dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export const CopyLiveLinkButton: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // The press adds `?live=true` to this, which sets the copied link apart from the plain
  // presentation address.
  const address = presentationUrl(entry("base_platform_app_url"), useSub("workspace/current-id") ?? "", documentId);
  return (
    <Button
      className="transparent has-icon copy-link-btn"
      onClick={() => dispatchSync(["live-collab/copy-link", `${address}?live=true`])}
    >
      <SvgIcon name="link" />
      {t("call/copy-link")}
    </Button>
  );
};
