/*
 * Keeps in the app's state who is present in documents and on slides, and lets this window follow
 * one of them from slide to slide. A report from a presence channel arrives as "presence/changed",
 * which stores it and compares it with the one before to raise moves, departures and arrivals. The
 * followed person is kept in the open document's entry, with the slide to which this window has
 * followed them; a difference from the slide they now tell of is what sets off the next move.
 * Outgoing presence takes the other way, through effects that hand updates to the manager.
 */
import {
  type DocumentPresenceState,
  followEvent,
  followNotice,
  type PresenceState,
  type PresentUsers,
  presenceEvents,
  withFollowed,
} from "app/collaboration/presence/core";
import { clearPresenceLater, putUpdates } from "app/collaboration/presence/manager";
import { regEventDbIn, slice } from "app/events";
import { pageContext } from "app/frame/page/core";
import type { AppState } from "app/state";
import { mapValues, without } from "lib/collections";
import { type Route, routeParam } from "lib/router";
import type { EntityMap, SlideId } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { afterEvent, dispatch, regEventFx } from "store/events";
import { getState } from "store/state";
import { regSub } from "store/subs";

const NOBODY: PresentUsers = {};
const ALONE: DocumentPresenceState = { localData: {}, members: NOBODY };

function withPresence(db: AppState, changes: Partial<AppState["presence"]>): AppState {
  return { ...db, presence: { ...db.presence, ...changes } };
}

/**
 * No state means that the entry is to go, not to stay with an undefined value.
 */
function withEntry(states: Readonly<Record<string, PresenceState>>, id: string, state: PresenceState | undefined) {
  return state ? { ...states, [id]: state } : without(states, id);
}

regEventFx("presence/changed", ({ db, read }, [scope, id], state) => {
  // Slides are keyed by their own id alone, without the document's.
  if (scope === "slide") return { db: withPresence(db, { slides: withEntry(db.presence.slides, id[1], state) }) };
  const before = db.presence.documents[id] ?? ALONE;
  // Whoever was followed there is forgotten along with the entry, without a notice.
  if (!state) return { db: withPresence(db, { documents: without(db.presence.documents, id) }) };
  // The report knows nothing of following, so it is carried over; otherwise each change in
  // presence would end it.
  const now = { ...state, followed: before.followed };
  // Only the editor has the hint; and it would close a menu that the person has open.
  const isHintSuppressed =
    db.document?.id !== id ||
    read("page/context") !== "editor" ||
    read("document/read-only") ||
    read("popover/open-name") !== undefined;
  return {
    db: withPresence(db, { documents: { ...db.presence.documents, [id]: now } }),
    "dispatch-n": presenceEvents(before, now, isHintSuppressed),
  };
});

/** The page that is shown, at another slide. */
function slideRoute({ route }: AppState, slideId: SlideId): Route | undefined {
  const [workspaceId, documentId] = [routeParam(route, "workspaceId"), routeParam(route, "documentId")];
  if (!route || !workspaceId || !documentId) return undefined;
  const params = { workspaceId, documentId, slideId };
  // A reader page that shows a comment goes to the plain slide too, as the comment belongs to the
  // slide left behind.
  if (route.name.startsWith("reader")) return { name: "reader-slide", params };
  return { name: "slide", params };
}

/**
 * Falls back to ALONE, so that callers can read members and followed without a check.
 */
const presenceHere = ({ document, presence }: AppState) => presence.documents[document?.id ?? ""] ?? ALONE;

function unfollow(db: AppState, type: Parameters<typeof followNotice>[0]): EffectMap | undefined {
  // The stored copy supplies the name for the notice: somebody who has left is no longer among the
  // members. With nobody followed there are no effects, so stopping twice gives one notice.
  const { followed } = presenceHere(db);
  return followed && { db: withFollowed(db, undefined), dispatch: followNotice(type, followed) };
}

regEventFx("presence/follow", ({ db }, clientId, slideId) => {
  const user = presenceHere(db).members[clientId];
  if (!user) return undefined;
  return {
    db: withFollowed(db, { ...user, slideId: undefined }),
    // They may have gone on since the avatar that was pressed was drawn.
    "dispatch-n": [["presence/followed-user-moved", user.slideId ?? slideId], followNotice("presence/follow", user)],
  };
});

regEventFx("presence/followed-user-moved", ({ db, read }, slideId) => {
  const { followed } = presenceHere(db);
  // The player has a following of its own: two at once would pull the window to and fro.
  if (!followed || pageContext(db.route) === "player" || !read("document/slide-ids").includes(slideId))
    return undefined;
  // The slide is recorded only when it is opened. Say Ann goes from slide 1 to a new slide 4 that
  // this window's document lacks: the handler returns early, followed stays at 1, and followEvent
  // keeps asking for 4 until the document has it. The same catches up after the player.
  return { db: withFollowed(db, { ...followed, slideId }), "router/navigate-replace": slideRoute(db, slideId) };
});

// Whoever makes a slide is on it before the others have it.
afterEvent(([id]) => {
  // Presence needn't change again when the slide arrives, so the check is repeated here on the
  // current state.
  const event = id === "entities/document-changed" && followEvent(presenceHere(getState()));
  if (event) dispatch(event);
});

regEventFx("presence/followed-user-left", ({ db }) => unfollow(db, "presence/followed-user-left"));
regEventFx("presence/stop-following", ({ db }) => unfollow(db, "presence/stop-following"));

// Kept as hidden rather than shown, so that a state without the value shows them.
regEventDbIn(slice("presence"))("presence/toggle-collaborators", (presence) => ({
  ...presence,
  collaboratorsHidden: !presence.collaboratorsHidden,
}));

/** Presence travels as plain JSON, which has no sets; nothing is drawn from this one. */
const forSending = (entities: EntityMap): EntityMap =>
  mapValues(entities, (entity) => (entity.kind === "block" ? { ...entity, sourceIds: undefined } : entity));

regFx("presence/update", ({ documentId, slideId, transient }) => {
  putUpdates({ scope: "slide", id: [documentId, slideId], updates: { transient: forSending(transient) } });
  clearPresenceLater({ key: "transient", value: transient, documentId, slideId });
});

regFx("presence/viewport", (viewport) => {
  // The empty map clears whatever transient entities this window was still telling of on that
  // slide.
  putUpdates({ scope: "slide", id: [viewport.documentId, viewport.slideId], updates: { viewport, transient: {} } });
});

regSub("presence/connected-users", ({ select }, documentId) =>
  select((db) => db.presence.documents[documentId]?.members ?? NOBODY),
);
regSub("presence/slide-members", ({ select }, _documentId, slideId) =>
  select((db) => db.presence.slides[slideId]?.members ?? NOBODY),
);
regSub("presence/user", ({ select }, clientId) => select((db) => presenceHere(db).members[clientId]));
regSub("presence/show-collaborators", ({ select }) => select((db) => !db.presence.collaboratorsHidden));

// A copy taken when following began, with only its slide kept up to date. It stays through a lost
// connection, when members may be empty.
regSub("presence/followed-user", ({ select }) => select((db) => presenceHere(db).followed));
