/*
 * A table decides which state a shared resource enters on each event, and a pair that the table
 * lacks throws instead of being ignored.
 */
import type { ResourceState } from "lib/resource-proxy/types";

/** "release": the last holder has let go. */
export type ResourceEvent = "open" | "release" | "opened" | "open-failed" | "closed";

export class InvalidTransitionError extends Error {
  readonly event: string;
  readonly state: string;

  constructor(event: string, state: string) {
    super("Invalid state transition");
    this.event = event;
    this.state = state;
  }
}

/**
 * Late events must do no harm. When a closing resource is acquired again it is "opening", and the
 * "closed" that arrives afterwards leaves it so. "opened" has no entry for "error", so that pair
 * throws.
 */
const TRANSITIONS: Readonly<Record<ResourceEvent, Partial<Record<ResourceState, ResourceState>>>> = {
  open: { closed: "opening", opening: "opening", open: "open", closing: "opening", error: "opening" },
  release: { closed: "closed", opening: "closing", open: "closing", closing: "closing", error: "closing" },
  opened: { opening: "open", open: "open", closing: "closing", closed: "closed" },
  "open-failed": { opening: "error", closing: "closing" },
  closed: { closing: "closed", opening: "opening", open: "open", closed: "closed" },
};

export function transition(state: ResourceState, event: ResourceEvent): ResourceState {
  const next = TRANSITIONS[event][state];
  if (!next) throw new InvalidTransitionError(event, state);
  return next;
}
