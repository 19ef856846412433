/*
 * Holds the pages for when normal work can't go on. One offers to sign in again, which it leaves
 * to an event; the other draws the error that the store holds at the moment.
 */
import { t } from "app/services/l10n";
import { ErrorPageLayout, ErrorPageView } from "components/frame/error-page/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export { ReadyGate } from "components/frame/page/pieces";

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
    // Replacing keeps this address out of the history, so Back doesn't return to a page without an
    // error. Until the route changes, the spinner below stands in.
    if (!error) dispatch(["router/navigate-replace", { name: "app" }]);
  }, [error]);
  return error ? <ErrorPageView {...error.page} /> : <LoadingView />;
};
