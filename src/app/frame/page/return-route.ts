import type { Route } from "lib/router";

/** Where to go after a detour: consent, onboarding, a required workspace. */
export const returnRoute: { current: Route | undefined } = { current: undefined };
