// Notices what a viewer does. Visitors load this before their first slide; what sends it comes afterwards.
import type { AppState } from "app/state";
import { routeParam } from "lib/router";
import type { DocumentId, SlideId } from "model/types";
import { afterEvent, dispatch } from "store/events";
import { getState } from "store/state";

let shown: { readonly documentId: DocumentId; readonly slideId?: SlideId } | undefined;

function shownIn(db: AppState): typeof shown {
  const documentId = routeParam(db.page.shownRoute, "documentId");
  if (!documentId || db.document?.id !== documentId || !db.document.meta) return undefined;
  return { documentId, slideId: db.editors[documentId]?.currentSlideId };
}

// By what is shown, so that every way to another slide counts, and counts once.
afterEvent(() => {
  const before = shown;
  shown = shownIn(getState());
  const track = (name: string, properties: typeof shown) =>
    dispatch(["presentation-analytics/track", name, properties]);
  if (before?.documentId !== shown?.documentId) {
    if (before) track("presentation/closed", { documentId: before.documentId });
    if (shown) track("presentation/opened", shown);
  } else if (before?.slideId !== shown?.slideId) {
    track("slide/navigated", shown);
  }
});
