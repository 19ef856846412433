import { preloadMedia } from "app/slides/preload";
import { useEffect } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/** Fetches the current slide's media ahead; draws nothing. */
export const PreloadDocumentMedia: View = () => {
  const items = useSub("media/slide-preload-items", useSub("editor/current-slide-id") ?? "");
  useEffect(() => preloadMedia(items), [items]);
  return null;
};
