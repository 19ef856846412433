import type { ClientId } from "api/ids";
import type { DocumentPresence, PresenceMember, SlidePresence } from "api/realtime";

/** A window of somebody, with what it tells in that scope. */
export type PresentUser = PresenceMember & DocumentPresence & SlidePresence;

export type PresentUsers = Readonly<Record<ClientId, PresentUser>>;

export interface PresenceState {
  readonly localData: DocumentPresence & SlidePresence;
  readonly members: PresentUsers;
}
