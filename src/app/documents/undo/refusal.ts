import type { AppEvent } from "store/registry";

/** Somebody has changed since what the step would change. */
export const refusal = (type: "history/not-undone" | "history/not-redone"): AppEvent => [
  "alerts/show",
  { type, timeout: 4000 },
];
