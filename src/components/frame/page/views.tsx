import { readerRoutes } from "app/frame/routes";
import { t } from "app/services/l10n";
import { ErrorPageLayout, ErrorPageView } from "components/frame/error-page/views";
import type { Feature } from "components/frame/not-built/views";
import { lazyView, ReadyGate, useWindowTitle } from "components/frame/page/pieces";
import { UnsafeDocumentPage } from "components/frame/unsafe-document/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { routeParam } from "lib/router";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export { ReadyGate } from "components/frame/page/pieces";

const EditorLayout = lazyView(async () => (await import("components/frame/page/editor-layout")).EditorLayout);

const PhoneDeck = lazyView(async () => (await import("components/frame/page/phone-deck")).PhoneDeck);

/** The route's document once it is open, or why it isn't. `missing`: what the route is for, beyond looking. */
export const DocumentPage: View<{ missing: Feature; warnsOfUnsafe?: boolean }> = ({ missing, warnsOfUnsafe }) => {
  const documentId = routeParam(useSub("page/shown-route"), "documentId");
  const open = useSub("document/loaded-id") === documentId;
  const error = useSub("document/open-error");
  const unsafe = useSub("document/meta")?.unsafe;
  const Deck = useSub("window/size-class") === "phone" ? PhoneDeck : EditorLayout;
  useWindowTitle(useSub("document/title", documentId));
  if (error) return <ErrorPageView {...error} />;
  if (!documentId) return <LoadingView />;
  const content = warnsOfUnsafe && unsafe ? <UnsafeDocumentPage documentId={documentId} /> : <Deck missing={missing} />;
  return <ReadyGate key={documentId} ready={open} content={content} />;
};

/** Editor and reader routes. */
export const EditorPage: View = () => {
  const reading = readerRoutes.has(useSub("page/shown-route")?.name);
  const readOnly = useSub("document/read-only");
  return <DocumentPage missing={reading || readOnly ? "commenting" : "editing"} />;
};

export const PlayerPage: View = () => <DocumentPage missing="presenting" warnsOfUnsafe />;

export const SpeakerViewPage: View = () => <DocumentPage missing="speaker-view" />;

export const InvalidSessionPage: View = () => (
  <ErrorPageLayout
    content={{ headline: t("frame/invalid-session"), description: t("frame/invalid-session-next") }}
    action={{ label: t("frame/sign-in-again"), handler: () => dispatch(["auth/sign-in-again"]) }}
  />
);

/** Reached by its address alone, as after a reload, it has nothing to tell and leads on. */
export const AppErrorPage: View = () => {
  const error = useSub("error-page/current");
  useEffect(() => {
    if (!error) dispatch(["router/navigate-replace", { name: "app" }]);
  }, [error]);
  return error ? <ErrorPageView {...error.page} /> : <LoadingView />;
};
