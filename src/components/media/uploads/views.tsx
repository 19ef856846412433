import { UploadIndicators } from "components/frame/alerts/uploads";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** Over the editor. A video that was finished while another presentation was open is placed on coming back. */
export const VideoUploads: View = () => {
  const slideId = useSub("editor/current-slide-id");
  const isEditor = useSub("page/context") === "editor";
  useEffect(() => {
    if (isEditor && slideId) dispatch(["video-upload/place"]);
  }, [isEditor, slideId]);
  return isEditor ? (
    <div className="video-uploads" role="status">
      <UploadIndicators />
    </div>
  ) : null;
};
