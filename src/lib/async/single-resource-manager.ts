/*
 * Opens and closes resources one at a time, as a small state machine driven by send. A request
 * only changes the target; advance then compares it with the current state and starts an opening
 * or a closing. Each of these reports its end through send again, which leads to the next step
 * until state and target agree.
 */
import type { Resource } from "lib/resource-proxy";
import { InvalidTransitionError } from "lib/resource-proxy/transitions";

export interface Target<Options> {
  readonly id: string;
  readonly opts: Options;
}

/** Callers send the first two. */
export type ManagerEvent<Options, Held> =
  | readonly [event: "open-requested", target: Target<Options>]
  | readonly [event: "close-requested"]
  | readonly [event: "opened", resource: Held]
  | readonly [event: "open-failed" | "closed" | "close-failed"];

type State = "idle" | "opening" | "open" | "closing";

/** Holds one resource at most; of several wishes the last counts, and a failure drops them all. */
export interface SingleResourceManager<Options, Held extends Resource> {
  readonly state: State;
  readonly resource?: Held;
  readonly currentId?: string;
  readonly target?: Target<Options>;
  /** Throws InvalidTransitionError. */
  send(...event: ManagerEvent<Options, Held>): void;
}

/**
 * The state in which the end of each step may be reported; send refuses it in any other.
 */
const DUE_IN = { opened: "opening", "open-failed": "opening", closed: "closing", "close-failed": "closing" } as const;

/** Telling of a failure is left to `open` and to the resource's `close`. */
export function createSingleResourceManager<Options, Held extends Resource>(
  open: (options: Options) => Promise<Held>,
): SingleResourceManager<Options, Held> {
  const manager: { state: State; resource?: Held; currentId?: string; target?: Target<Options>; send: typeof send } = {
    state: "idle",
    send,
  };

  function openTarget(target: Target<Options>): void {
    Object.assign(manager, { state: "opening", currentId: target.id });
    // The opening starts after the caller's code has run, so a newer wish for the same id can
    // still replace the options. A wish for another id leaves the original ones in use.
    Promise.resolve()
      .then(() => open((manager.target?.id === target.id ? manager.target : target).opts))
      .then(
        (resource) => send("opened", resource),
        () => send("open-failed"),
      );
  }

  function closeCurrent(): void {
    manager.state = "closing";
    // An exception thrown straight away by close also ends up as "close-failed".
    Promise.resolve()
      .then(() => manager.resource?.close())
      .then(
        () => send("closed"),
        () => send("close-failed"),
      );
  }

  /** Takes the next step towards what is wanted, unless one is under way. */
  function advance(): void {
    if (manager.state === "idle" && manager.target) openTarget(manager.target);
    else if (manager.state === "open" && manager.target?.id !== manager.currentId) closeCurrent();
  }

  function send(...event: ManagerEvent<Options, Held>): void {
    if (event[0] === "open-requested") {
      // Asking for what is already open changes nothing, not even its options. During a closing
      // the same id does become the target, so it is opened anew afterwards.
      if (manager.state !== "open" || event[1].id !== manager.currentId) manager.target = event[1];
    } else if (event[0] === "close-requested") {
      manager.target = undefined;
    } else if (manager.state !== DUE_IN[event[0]]) {
      throw new InvalidTransitionError(event[0], manager.state);
    } else if (event[0] === "opened") {
      Object.assign(manager, { state: "open", resource: event[1] });
    } else {
      // After a normal closing the target is the next thing to open; after a failure it is
      // dropped, so that advance doesn't try again by itself.
      const target = event[0] === "closed" ? manager.target : undefined;
      Object.assign(manager, { state: "idle", resource: undefined, currentId: undefined, target });
    }
    advance();
  }
  return manager;
}
