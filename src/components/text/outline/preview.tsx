/*
 * Previews the presentation that an outline would become, in a modal that is registered on import.
 * Slides come from the store, are fitted against the document, and are then both drawn and sent
 * along when the presentation is created. Choosing a style only sends an event; the chosen
 * document comes back through the store and changes the previews and the highlighted item.
 */
import { fittedSlide } from "app/text/outline/dom";
import { styleDocuments } from "app/text/outline/slides";
import { t } from "app/text/outline/texts";
import { registerView } from "components/frame/registered-views/views";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal } from "components/kit/overlays/modal/views";
import { Item } from "components/kit/overlays/popover/views";
import { Tcomp } from "components/services/l10n/views";
import { SlidePreview } from "components/slides/slide/views";
import { StylePreview } from "components/text/styles/preview";
import { useWindow } from "headless/window";
import type { ResolvedSlide } from "model/types";
import { useLayoutEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** Measured anew whenever a font has arrived. */
function useFittedSlides(): readonly ResolvedSlide[] {
  const slides = useSub("outline/slides");
  const { document } = useWindow();
  // The first render still has the slides unfitted. The layout effect replaces them before the
  // browser paints, and does the same when the slides change.
  const [fitted, setFitted] = useState(slides);
  useLayoutEffect(() => {
    // Starts from the slides of the store and not from the last result, so fitting again after a
    // font arrives doesn't build on sizes measured with another font.
    const fit = () => setFitted(slides.map(fittedSlide));
    fit();
    // The optional chaining lets this work in a document without font loading events; the slides
    // are then fitted once for each change.
    document.fonts?.addEventListener("loadingdone", fit);
    return () => document.fonts?.removeEventListener("loadingdone", fit);
  }, [document, slides]);
  return fitted;
}

/**
 * The styles are listed from a reversed copy, which leaves the shared array in its order. The
 * create button passes on the fitted slides, not those of the store.
 */
const PresentationPreview: View = () => {
  const slides = useFittedSlides();
  const documentId = useSub("outline/style-document");
  const workspace = useSub("workspace/own");
  const isHere = workspace?.workspaceId === useSub("workspace/current-id");
  // The workspace is named only when it is another one: with own workspace A and current A the
  // plain text is used, with own A and current B the one that names A. Without an own workspace it
  // is the plain text too.
  const folder = !workspace || isHere ? t("outline/private-folder") : t("outline/private-folder-in", workspace);
  return (
    <div className="outline-preview">
      <div className="outline-preview-slides">
        {slides.map((slide) => (
          <SlidePreview key={slide.id} slide={slide} documentId={documentId} width={396} preview disableClick />
        ))}
      </div>
      <p>
        <Tcomp text={t("outline/place")} components={{ folder: <b>{folder}</b> }} />
      </p>
      <div className="outline-preview-owner">
        <SvgIcon name="collaboration-owner-active" />
        {useSub("user/current")?.name}
      </div>
      <div className="outline-preview-styles">
        <b>{t("outline/style")}</b>
        {styleDocuments.toReversed().map(({ id, theme }) => (
          <Item
            key={id}
            icon={<StylePreview style={theme} />}
            title={theme.name}
            highlight={id === documentId}
            onClick={() => dispatch(["outline/choose-style", id])}
          />
        ))}
      </div>
      <Button className="action full medium" onClick={() => dispatch(["outline/create-presentation", slides])}>
        {t("outline/create")}
      </Button>
    </div>
  );
};

registerView("outline/presentation-modal", () => (
  <Modal id="outline/presentation-modal" title={t("outline/modal")} width={682}>
    <PresentationPreview />
  </Modal>
));
