/*
 * Lets several people present one document together, with one leading and others following. The
 * lead is a leadingSince time published through the document's presence, while the choice to
 * follow somebody or nobody stays in the local state. "multipresenter/state" combines both through
 * followState, and gives nothing while the feature flag is off.
 */
import type { ClientId } from "api/ids";
import { type DocumentPresenceState, withFollowed } from "app/collaboration/presence/core";
import { putUpdates } from "app/collaboration/presence/manager";
import { followState, latestLead } from "app/presenting/core";
import { withPresenting } from "app/presenting/db";
import type { AppState } from "app/state";
import type { DocumentId } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

/**
 * One shared object, so that presenceOf returns the same reference each time there is no presence,
 * not a new one that looks like a change.
 */
const ALONE: DocumentPresenceState = { localData: {}, members: {} };

const presenceOf = (db: AppState) => db.presence.documents[db.document?.id ?? ""] ?? ALONE;
const leadOf = (db: AppState) => latestLead(presenceOf(db), db.sources.clientId);

function setLead(documentId: DocumentId | undefined, leadingSince?: number): EffectMap {
  return { "multipresenter/publish": documentId ? { documentId, updates: { leadingSince } } : undefined };
}

function choose(db: AppState, followed?: ClientId): EffectMap {
  const lead = leadOf(db);
  // The own lead does not count, because the same step gives it up. Another person's lead is
  // remembered by its start, which ties the choice to that lead.
  const leadSince = lead?.clientId === db.sources.clientId ? undefined : lead?.since;
  const inEditor = presenceOf(db).followed;
  // Following in the editor survives only if it is the same person; choosing somebody else, or
  // nobody, ends it.
  const kept = withFollowed(db, inEditor?.clientId === followed ? inEditor : undefined);
  return { ...setLead(db.document?.id), db: withPresenting(kept, { choice: { followed, leadSince } }) };
}

regFx("multipresenter/publish", ({ documentId, updates }) =>
  putUpdates({ scope: "document", id: documentId, updates }),
);

// If the present lead began at 5000 and this clock says 4000, the new one gets 5001. Leading also
// ends following, both in the editor and in the talk.
regEventFx("multipresenter/lead", ({ db }) => ({
  // Later than the present lead, though that person's clock may be ahead.
  ...setLead(db.document?.id, Math.max(Date.now(), (leadOf(db)?.since ?? 0) + 1)),
  db: withPresenting(withFollowed(db, undefined), { choice: undefined }),
}));

regEventFx("multipresenter/stop-leading", ({ db }) => setLead(db.document?.id));
regEventFx("multipresenter/follow", ({ db }, clientId) => choose(db, clientId));
regEventFx("multipresenter/stop-following", ({ db }) => choose(db));

regEventDb("multipresenter/hold-slide", (db, slideHeld) => withPresenting(db, { slideHeld }));

// Publishes for the document named by the event, which need not depend on what the state holds as
// open.
regEventFx("multipresenter/leave", ({ db }, documentId) => {
  const { followed } = presenceOf(db);
  // The editor catches up with whom it still follows, wherever the talk has led.
  const back = withFollowed(db, followed && { ...followed, slideId: undefined });
  return {
    "multipresenter/publish": { documentId, updates: { leadingSince: undefined, talkOf: undefined } },
    db: withPresenting(back, { choice: undefined }),
  };
});

regSub("multipresenter/slide-held", ({ select }) => select((db) => db.presenting?.slideHeld ?? false));

regSub("multipresenter/state", ({ read, select }) =>
  read("feature-flags/enabled", "player-multipresenter")
    ? followState(
        select(presenceOf),
        select((db) => db.sources.clientId),
        select((db) => db.presenting?.choice),
      )
    : undefined,
);
