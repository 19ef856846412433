/*
 * Puts the recording studio and a separate notice dialog on screen, each while its flag in the
 * store is set. The studio is tied to the document it was opened on and asks the store to close it
 * once it no longer belongs there.
 */
import { t } from "app/media/clip/texts";
import { Button } from "components/kit/controls/button/views";
import { Modal } from "components/kit/overlays/modal/views";
import { StudioRoot } from "components/media/clip/root";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** It goes with the editor, but for a take that nobody has kept yet: the right to edit may come back. */
const OverEditor: View = () => {
  const documentId = useSub("document/current-id");
  const editorId = useSub("workspace/current-editor-id");
  // Keeps the id from the first render, so moving to another document ends the studio instead of
  // carrying it over.
  const [opened] = useState(documentId);
  const readOnly = useSub("document/read-only");
  const unkept = useSub("clip/unkept");
  const belongs = useSub("page/context") === "editor" && documentId === opened && (!readOnly || unkept);
  // Closing changes the store, which must not happen while rendering; the studio's root has
  // already left the output by then.
  useEffect(() => {
    if (!belongs) dispatch(["clip/close-studio"]);
  }, [belongs]);
  return belongs && documentId && editorId && <StudioRoot documentId={documentId} editorId={editorId} />;
};

export const RecordingOverlay: View = () => useSub("clip/studio-open") && <OverEditor />;

const Notice: View = () => {
  const route = useSub("page/shown-route");
  const urlFor = useSub("router/url-for");
  // Shared by the button, the modal and the link, so following the link into its new tab clears
  // the notice here too.
  const dismiss = () => dispatch(["clip/set-studio-notice", false]);
  const footer = (
    <>
      <Button className="medium" onClick={dismiss}>
        {t("studio/notice-dismiss")}
      </Button>
      <a
        className="button action medium"
        href={route && urlFor(route, { absolute: true })}
        target="_blank"
        rel="noreferrer"
        onClick={dismiss}
      >
        {t("studio/notice-action")}
      </a>
    </>
  );
  return (
    <Modal open dim="medium" width={400} title={t("studio/notice")} footer={footer} onClose={dismiss}>
      {t("studio/notice-text")}
    </Modal>
  );
};

export const StudioNoticeDialog: View = () => useSub("clip/studio-notice") && <Notice />;
