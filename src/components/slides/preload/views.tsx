import { preloadItems, preloadMedia } from "app/slides/preload";
import { idle } from "lib/async/idle";
import { useEffect } from "react";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

/** Fetches the current slide's media ahead; draws nothing. */
export const PreloadDocumentMedia: View = () => {
  const items = useSub("media/slide-preload-items", useSub("editor/current-slide-id") ?? "");
  useEffect(() => preloadMedia(items), [items]);
  return null;
};

function preloadSmallPictures(): void {
  const documentId = readSub("document/loaded-id");
  if (!documentId) return;
  const slides = readSub("document/slide-ids").flatMap((id) => readSub("slide/resolved", id) ?? []);
  const items = slides.flatMap((slide) =>
    preloadItems(slide, { documentId, presenting: false, shown: false, small: true }),
  );
  preloadMedia(items.filter(({ type }) => type === "image"));
}

/** Fetches what the slide list shows once it is scrolled to: a talk may begin without network. */
export const PreloadSmallPictures: View = () => {
  const documentId = useSub("document/loaded-id");
  useEffect(() => void (documentId && idle().then(preloadSmallPictures)), [documentId]);
  return null;
};
