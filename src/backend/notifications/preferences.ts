/*
 * Reads a person's switches from their own keyspace, where each is a preference object with the
 * switch's name as its id; only a stored false counts as off.
 */
import type { Preferences } from "api/objects";
import type { Backend } from "backend/context";
import { liveData } from "backend/objects/store";
import type { UserId } from "model/types";

export type Switch = Extract<keyof Preferences, `allows${string}` | "autoSubscriptions">;

/** On, until the person has switched it off. */
export function isOn(backend: Backend, userId: UserId, name: Switch): boolean {
  return liveData(backend, ["user-vspace", userId], "preference", name)?.value !== false;
}
