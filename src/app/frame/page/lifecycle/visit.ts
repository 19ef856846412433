import type { UserInfo } from "api/objects";
import { noSession } from "app/account/auth/errors";
import { holdOrLetGo, owners } from "app/documents/resources/owners";
import { saveTyped } from "lib/async/unsaved";
import { AppError } from "lib/error";
import type { ResourceSpec } from "lib/resource-proxy";
import type { RouteState } from "lib/router";
import { dispatchSync, isHandled } from "store/events";
import type { AppEvent } from "store/registry";
import { batch, getState } from "store/state";

/** One activation of a page. */
export interface Visit {
  readonly route: RouteState;
  readonly isCurrent: () => boolean;
}

/** Ends an activation whose page is no longer wanted; nobody hears of the error. */
export function stopIfLate({ isCurrent }: Visit): void {
  if (!isCurrent()) throw new AppError("Another page is wanted by now", { reason: "superseded" });
}

/** The page holds exactly these from now on. */
export async function holdForPage(visit: Visit, specs: readonly (ResourceSpec | undefined)[]) {
  stopIfLate(visit);
  const resources = await holdOrLetGo(owners.page, specs, visit.isCurrent);
  stopIfLate(visit);
  return resources;
}

/** Each event sees the state that the one before it left. */
export function dispatchInOrder(...events: readonly (AppEvent | false | undefined)[]): void {
  batch(() => {
    for (const event of events) if (event) dispatchSync(event);
  });
}

/** What every visit tells the features that care; those that this window hasn't loaded are passed over. */
export function notifyFeatures(...events: readonly (AppEvent | false)[]): void {
  dispatchInOrder(...events.filter((event) => event && isHandled(event[0])));
}

/** Stores what is being typed, on the slide or beside it. */
export function endEditing(): void {
  saveTyped();
  notifyFeatures(["editor/leave"]);
}

/** Tells why the person is not where they wanted to go. */
export function detourAlert(message: string): AppEvent {
  return ["alerts/show", { type: "error", message, timeout: 10_000 }];
}

export function signedInUser(): UserInfo {
  const { user } = getState().session;
  if (!user) throw noSession();
  return user;
}
