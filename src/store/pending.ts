import type { EffectId } from "store/effects";
import type { EventId } from "store/events";
import type { SubId } from "store/subs";

/** Declared names that nothing handles yet: using one warns and does nothing. The lists only shrink. */
// biome-ignore format: written by a script
export const pending: {
  readonly events: readonly EventId[];
  readonly effects: readonly EffectId[];
  readonly subs: readonly SubId[];
} = {
  events: [
    "dev-panel/inspect-entity",
    "dev-panel/select-tab",
    "dev-panel/toggle",
    "dev-panel/toggle-minimized",
  ],
  effects: [
  ],
  subs: [
    "dev-panel/state",
  ],
};
