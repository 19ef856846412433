import {
  followNotice,
  type PresenceState,
  type PresentUser,
  type PresentUsers,
  presenceEvents,
} from "app/collaboration/presence/core";
import { clearPresenceLater, putUpdates } from "app/collaboration/presence/manager";
import { regEventDbIn, slice } from "app/events";
import type { AppState } from "app/state";
import { mapValues, without } from "lib/collections";
import { type Route, routeParam } from "lib/router";
import type { EntityMap, SlideId } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { regEventFx } from "store/events";
import { regSub } from "store/subs";

const NOBODY: PresentUsers = {};
const ALONE: PresenceState = { localData: {}, members: NOBODY };

function withPresence(db: AppState, changes: Partial<AppState["presence"]>): AppState {
  return { ...db, presence: { ...db.presence, ...changes } };
}

function withEntry(states: Readonly<Record<string, PresenceState>>, id: string, state: PresenceState | undefined) {
  return state ? { ...states, [id]: state } : without(states, id);
}

const membersOfOpenDocument = (db: AppState) =>
  (db.document && db.presence.documents[db.document.id]?.members) ?? NOBODY;

regEventFx("presence/changed", ({ db, read }, [scope, id], state) => {
  if (scope === "slide") return { db: withPresence(db, { slides: withEntry(db.presence.slides, id[1], state) }) };
  const before = db.presence.documents[id] ?? ALONE;
  const { followed } = db.presence;
  const documents = withEntry(db.presence.documents, id, state);
  if (!state)
    return {
      db: withPresence(db, { documents, followed: followed && followed in before.members ? undefined : followed }),
    };
  // Only the editor has the hint; and it would close a menu that the person has open.
  const isHintSuppressed =
    db.document?.id !== id ||
    read("page/context") !== "editor" ||
    read("document/read-only") ||
    read("popover/open-name") !== undefined;
  return {
    db: withPresence(db, { documents }),
    "dispatch-n": presenceEvents(before, state, { followed, isHintSuppressed }),
  };
});

/** The page that is shown, at another slide. */
function slideRoute({ route }: AppState, slideId: SlideId): Route | undefined {
  const [workspaceId, documentId] = [routeParam(route, "workspaceId"), routeParam(route, "documentId")];
  if (!route || !workspaceId || !documentId) return undefined;
  const params = { workspaceId, documentId, slideId };
  if (route.name.startsWith("reader")) return { name: "reader-slide", params };
  return { name: route.name.startsWith("player") ? "player-slide" : "slide", params };
}

function unfollow(db: AppState, type: Parameters<typeof followNotice>[0], user: PresentUser | undefined): EffectMap {
  const next = withPresence(db, { followed: undefined });
  return user ? { db: next, dispatch: followNotice(type, user) } : { db: next };
}

regEventFx("presence/follow", ({ db }, clientId, slideId) => {
  const user = membersOfOpenDocument(db)[clientId];
  if (!user) return undefined;
  return {
    db: withPresence(db, { followed: clientId }),
    // They may have gone on since the avatar that was pressed was drawn.
    "dispatch-n": [["presence/followed-user-moved", user.slideId ?? slideId], followNotice("presence/follow", user)],
  };
});

regEventFx("presence/followed-user-moved", ({ db }, slideId) => ({
  "router/navigate-replace": slideRoute(db, slideId),
}));

regEventFx("presence/followed-user-left", ({ db }, user) => unfollow(db, "presence/followed-user-left", user));

regEventFx("presence/stop-following", ({ db, read }) =>
  unfollow(db, "presence/stop-following", read("presence/followed-user")),
);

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
  putUpdates({ scope: "slide", id: [viewport.documentId, viewport.slideId], updates: { viewport, transient: {} } });
});

regSub("presence/connected-users", ({ select }, documentId) =>
  select((db) => db.presence.documents[documentId]?.members ?? NOBODY),
);
regSub("presence/slide-members", ({ select }, _documentId, slideId) =>
  select((db) => db.presence.slides[slideId]?.members ?? NOBODY),
);
regSub("presence/user", ({ select }, clientId) => select((db) => membersOfOpenDocument(db)[clientId]));
regSub("presence/show-collaborators", ({ select }) => select((db) => !db.presence.collaboratorsHidden));

regSub("presence/followed-user", ({ select, read }) => {
  const clientId = select((db) => db.presence.followed);
  return clientId === undefined ? undefined : read("presence/user", clientId);
});
