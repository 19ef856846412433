import type { EffectMap } from "store/effects";

const ALERT_TIMEOUT = 8000;

/** Under an id of its own, so that it doesn't take the place of another failure. */
export const failure = (message: string) =>
  ["alerts/show", { type: "error", id: message, message, timeout: ALERT_TIMEOUT }] as const;

export const tellFailure = (message: string): Pick<EffectMap, "dispatch"> => ({ dispatch: failure(message) });
