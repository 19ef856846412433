import type { ClientId } from "api/ids";
import type { DocumentPresence, PresenceMember, SlidePresence } from "api/realtime";
import type { AppState } from "app/state";
import { REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import type { DocumentId, SlideId } from "model/types";
import type { EffectMap } from "store/effects";
import type { EventOf } from "store/events";

export type PresenceScope =
  readonly [scope: "document", id: DocumentId] | readonly [scope: "slide", id: readonly [DocumentId, SlideId]];

/** A window of somebody, with what it tells in that scope. */
export type PresentUser = PresenceMember &
  DocumentPresence &
  SlidePresence & {
    /** They were there before this window, and haven't told anything yet. */
    readonly unheard?: true;
  };

export type PresentUsers = Readonly<Record<ClientId, PresentUser>>;

export interface PresenceState {
  readonly localData: DocumentPresence & SlidePresence;
  readonly members: PresentUsers;
  /** Without a connection there is no telling who is there. */
  readonly offline?: true;
}

export interface DocumentPresenceState extends PresenceState {
  /** Whose slides this window shows, on the one to which it has followed them. */
  readonly followed?: PresentUser;
}

export function withFollowed(db: AppState, followed: PresentUser | undefined): AppState {
  const { documents } = db.presence;
  const id = db.document?.id ?? "";
  const here = documents[id];
  return here ? { ...db, presence: { ...db.presence, documents: { ...documents, [id]: { ...here, followed } } } } : db;
}

type FollowNotice =
  "presence/follow" | "multipresenter/following" | "presence/stop-following" | "presence/followed-user-left";

/** A newer one takes the place of the last. */
export const FOLLOW_NOTICE = "presence/following";
const FOLLOW_NOTICE_TIME = 4000;

export function followNotice(type: FollowNotice, { displayName: name }: PresentUser): EventOf<"alerts/show"> {
  return ["alerts/show", { type, id: FOLLOW_NOTICE, name, timeout: FOLLOW_NOTICE_TIME }];
}

const SLIDE_RATIO = REFERENCE_WIDTH / REFERENCE_HEIGHT;
const JOIN_NOTICE_TIME = 4000;

/** The document and slide that this window is on. */
export function currentPlace(db: AppState): readonly [DocumentId, SlideId] | undefined {
  const documentId = db.document?.id;
  const slideId = documentId && db.editors[documentId]?.currentSlideId;
  return documentId && slideId ? [documentId, slideId] : undefined;
}

/** Adds "presence/viewport" to the effects of a handler that scrolls or zooms the canvas. */
export function withViewport(effects: EffectMap & { readonly db: AppState }): EffectMap {
  const { db } = effects;
  const place = currentPlace(db);
  const visible = place && db.editors[place[0]]?.visibleRect;
  if (!place || !visible) return effects;
  const [x, y, width, height] = visible;
  const [w, h] = [db.canvas.width, db.canvas.width / SLIDE_RATIO];
  const [documentId, slideId] = place;
  return { ...effects, "presence/viewport": { documentId, slideId, viewport: [x / w, y / h, width / w, height / h] } };
}

/** Both coordinates of a cursor are shares of the width. */
export function isOnCanvas([x, y]: NonNullable<SlidePresence["cursor"]>): boolean {
  return x >= 0 && x <= 1 && y >= 0 && y <= 1 / SLIDE_RATIO;
}

type FollowEvent = EventOf<"presence/followed-user-left"> | EventOf<"presence/followed-user-moved">;
type ArrivalEvent = EventOf<"alerts/show"> | readonly ["popover/open", "live-session/join-hint"];

export function followEvent({ followed, members, offline }: DocumentPresenceState): FollowEvent | undefined {
  if (!followed || offline) return undefined;
  const now = members[followed.clientId];
  if (!now) return ["presence/followed-user-left", followed];
  return now.slideId && now.slideId !== followed.slideId ? ["presence/followed-user-moved", now.slideId] : undefined;
}

const liveMembers = ({ members }: PresenceState) => Object.values(members).filter(({ live }) => live);

/** Of somebody in the call. */
function arrivalEvent(before: PresenceState, now: PresenceState, isHintSuppressed: boolean): ArrivalEvent | undefined {
  const arrived = liveMembers(now).filter(({ clientId }) => !before.members[clientId]?.live);
  if (before.localData.live) {
    // Whoever joins by a link hears only then who is in the call already.
    const member = arrived.find(({ clientId }) => !before.members[clientId]?.unheard);
    return member && ["alerts/show", { type: "live-session/member-joined", member, timeout: JOIN_NOTICE_TIME }];
  }
  const isFirst = arrived.length > 0 && liveMembers(before).length === 0;
  return isFirst && !isHintSuppressed ? ["popover/open", "live-session/join-hint"] : undefined;
}

/** What follows when the people in a document, or what they tell, have changed. */
export function presenceEvents(
  before: PresenceState,
  now: DocumentPresenceState,
  isHintSuppressed: boolean,
): readonly (FollowEvent | ArrivalEvent | undefined)[] {
  return [followEvent(now), arrivalEvent(before, now, isHintSuppressed)];
}
