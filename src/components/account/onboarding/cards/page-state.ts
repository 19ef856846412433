/*
 * Reports each mounted page to the store before the page's own passive effects run, then follows
 * the onboarding state.
 */
import type { OnboardingState } from "app/account/onboarding/db";
import { useLayoutEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";

/** How this page's request stands. */
export function usePageState(): OnboardingState {
  useLayoutEffect(() => dispatch(["onboarding/page-opened"]), []);
  return useSub("onboarding/state");
}
