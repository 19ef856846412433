/*
 * Decides what a deck page shows, and gives such pages their window title, event tracking and
 * links to the website. The gate reads the route's document id from the store and compares it with
 * the id of the loaded document. It then picks an error page, a spinner or the page itself, and
 * the chosen page receives the id as its only prop.
 */
import { t } from "app/presenting/texts";
import type { Properties } from "app/services/analytics/core";
import { ErrorPageView } from "components/frame/error-page/views";
import { lazyView, ReadyGate, useWindowTitle } from "components/frame/page/pieces";
import { Hero } from "components/kit/display/hero/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { markAbove } from "headless/refs";
import { entry } from "lib/config";
import { setQueryParams } from "lib/net/url";
import { routeParam } from "lib/router";
import type { DocumentId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const UnsafeDocumentPage = lazyView(
  async () => (await import("components/frame/unsafe-document/views")).UnsafeDocumentPage,
);

export function track(name: string, properties?: Properties): void {
  dispatch(["analytics/track-event", name, properties]);
}

/** The product's site, which is told where the visitor came from. */
export function websiteLink(source: string, campaign: string, documentId: DocumentId): string {
  const query = { utm_medium: "app", utm_source: source, utm_campaign: campaign, utm_content: documentId };
  return setQueryParams(entry("website_uri"), query);
}

/** In full screen it leaves nothing of the window, not even the tabs. */
export const fillsWindow = markAbove(".app", "data-presenting");

/**
 * The prefix goes into the window title alone: with "Live: " and "Plan" the window says "Live:
 * Plan" and the caller gets "Plan". An empty title counts as untitled too.
 */
export function useDeckTitle(prefix = ""): string {
  const title = useSub("document/title") || t("frame/untitled");
  useWindowTitle(prefix + title);
  return title;
}

export const NothingToShow: View = () => (
  <Hero
    className="nothing-to-show"
    testId="nothing-to-show"
    title={t("player/nothing")}
    description={t("player/nothing-text")}
  />
);

export interface DeckPageProps {
  readonly documentId: DocumentId;
}

/** The page for the route's document once that is open, or why it isn't. Another document gets a new page. */
export const DeckGate: View<{ page: View<DeckPageProps>; warnsOfUnsafe?: boolean }> = ({
  page: Page,
  warnsOfUnsafe,
}) => {
  const documentId = routeParam(useSub("page/shown-route"), "documentId");
  // Two missing ids would also be equal, so the check for `documentId` has to return before this
  // is used.
  const open = useSub("document/loaded-id") === documentId;
  const error = useSub("document/open-error");
  const unsafe = useSub("document/meta")?.unsafe;
  if (error) return <ErrorPageView {...error} />;
  if (!documentId) return <LoadingView />;
  // Without `warnsOfUnsafe` the flag in the document's meta changes nothing.
  const Shown = warnsOfUnsafe && unsafe ? UnsafeDocumentPage : Page;
  return <ReadyGate key={documentId} ready={open} content={<Shown documentId={documentId} />} />;
};
