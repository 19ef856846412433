import { slideFonts } from "app/slides/fonts/core";
import { installFontFaces } from "app/slides/fonts/faces";
import { preloadItems, preloadMedia } from "app/slides/preload";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import { PreloadDocumentMedia } from "components/slides/preload/views";
import { useWindow } from "headless/window";
import { useEffect } from "react";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

/** The first slide has the network to itself for so long. */
const HEAD_START_MS = 400;

/** Fetches the fonts and pictures of the whole deck, from the current slide on: the talk may lose its network. */
export const PreloadDeck: View = () => {
  const view = useWindow();
  const slides = useSub("presenting/slides");
  const documentId = useSub("document/current-id");
  const uploaded = useSub("presenting/uploaded-fonts");
  useSlideFonts(uploaded);

  useEffect(() => {
    if (!documentId) return;
    const timer = view.setTimeout(() => {
      void installFontFaces(view.document, [...new Set(slides.flatMap((slide) => slideFonts(slide, uploaded)))]);
      const start = Math.max(0, readSub("viewer/slides").indexOf(readSub("presenting/shown-slide-id") ?? ""));
      const inTurn = [...slides.slice(start), ...slides.slice(0, start)];
      preloadMedia(inTurn.flatMap((slide) => preloadItems(slide, { documentId, presenting: true, shown: false })));
    }, HEAD_START_MS);
    return () => view.clearTimeout(timer);
  }, [view, slides, documentId, uploaded]);

  return <PreloadDocumentMedia />;
};
