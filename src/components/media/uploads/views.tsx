import { UploadIndicators } from "components/frame/alerts/uploads";
import { useAskBeforeLeaving } from "headless/leaving";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** Over the editor. A video whose presentation could not be opened in the background is placed on coming back. */
export const VideoUploads: View = () => {
  const slideId = useSub("editor/current-slide-id");
  const isLoaded = useSub("document/loaded-id") !== undefined;
  const isEditor = useSub("page/context") === "editor";
  const isWaiting = useSub("video-upload/waiting");
  useEffect(() => {
    if (isEditor && isLoaded && slideId) dispatch(["video-upload/place"]);
  }, [isEditor, isLoaded, slideId]);
  // Until it is on its slide, it is nowhere but in this window.
  useAskBeforeLeaving(isWaiting);
  return isEditor ? (
    <div className="video-uploads" role="status">
      <UploadIndicators />
    </div>
  ) : null;
};
