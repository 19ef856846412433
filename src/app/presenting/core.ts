import type { ClientId } from "api/ids";
import type { PresenceState, PresentUser, PresentUsers } from "app/collaboration/presence/core";
import type { SlideId } from "model/types";

/** Several people present one deck. Whoever took the lead last has it; the others follow, but for those who stopped or chose somebody else. */
export interface FollowState {
  /** A window; this one when it leads itself. */
  readonly leader?: ClientId;
  readonly leading: boolean;
  /** Whose slides this window shows. */
  readonly followed?: ClientId;
}

/** Whom a person follows in place of the leader; without `followed`: nobody. */
export interface FollowChoice {
  readonly followed?: ClientId;
  /** When the lead that it was made under was taken. A new lead gathers everybody again. */
  readonly leadSince?: number;
}

/** Of two at the same moment every window picks the same. */
export function latestLead({ localData, members }: PresenceState, self: ClientId) {
  return [{ ...localData, clientId: self }, ...Object.values(members)]
    .flatMap(({ clientId, leadingSince: since }) => (since === undefined ? [] : { clientId, since }))
    .sort((a, b) => b.since - a.since || (a.clientId < b.clientId ? -1 : 1))[0];
}

export function followState(presence: PresenceState, self: ClientId, choice?: FollowChoice): FollowState {
  const lead = latestLead(presence, self);
  const leader = lead?.clientId;
  if (leader === self) return { leader, leading: true };
  const chosen = choice && choice.leadSince === lead?.since ? choice.followed : leader;
  return { leader, leading: false, followed: chosen !== undefined && chosen in presence.members ? chosen : undefined };
}

/** Whether what somebody shows comes from `self`, also by others whom they follow. */
export function isLedBy(self: ClientId, user: PresentUser | undefined, members: PresentUsers): boolean {
  const passed = new Set<ClientId>();
  for (let next = user; next && !passed.has(next.clientId); next = members[next.talkOf ?? ""]) {
    if (next.talkOf === self) return true;
    passed.add(next.clientId);
  }
  return false;
}

/** The slide itself; for one that is skipped the next that isn't, at the end the last. Nothing for one that is gone. */
export function slideToShow(
  wanted: SlideId | undefined,
  order: readonly SlideId[],
  shown: readonly SlideId[],
): SlideId | undefined {
  const place = order.indexOf(wanted ?? "");
  return place < 0 ? undefined : (order.slice(place).find((id) => shown.includes(id)) ?? shown.at(-1));
}

/** Where the slide stands; when it is gone, where the neighbour that took its place does. */
export function keptIndex(slideIds: readonly SlideId[], slideId: SlideId | undefined, lastIndex: number): number {
  const index = slideIds.indexOf(slideId ?? "");
  return index >= 0 ? index : Math.max(0, Math.min(lastIndex, slideIds.length - 1));
}
