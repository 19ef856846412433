import type { AccountInfo, ObjectMap, UserInfo } from "api/objects";
import { ownObjects } from "app/account/auth";
import { liveObjects } from "app/documents/objects/core";
import type { AppState } from "app/state";
import type { Interceptor } from "store/events";
import type { AppEvent } from "store/registry";

/** The session and the memberships are copies of synchronised objects: they change in the event that changes those. */
export const followOwnObjects: Interceptor = {
  id: "follow-own-objects",
  after(step) {
    const { db: before, effects } = step;
    const { db } = effects;
    if (!db || (db.objects === before.objects && db.session === before.session)) return step;
    const next = withAccount(withUser(db));
    const followUps = membershipChanges(ownObjects(before), ownObjects(next)).concat(effects["dispatch-after"] ?? []);
    return { ...step, effects: { ...effects, db: next, "dispatch-after": followUps } };
  },
};

function userInfoIn(objects: ObjectMap = {}): unknown {
  return Object.values(liveObjects(objects, "user-info"))[0]?.data;
}

// Both keep the last value when their keyspace closes, so that a page that is shutting down doesn't lose its person.

function withUser(db: AppState): AppState {
  const user = userInfoIn(db.objects.editor?.[db.session.personalEditorId ?? ""]) as UserInfo | undefined;
  return !user || user === db.session.user ? db : { ...db, session: { ...db.session, user } };
}

function withAccount(db: AppState): AppState {
  const account = userInfoIn(ownObjects(db)) as AccountInfo | undefined;
  return !account || account === db.session.account ? db : { ...db, session: { ...db.session, account } };
}

function membershipChanges(before: ObjectMap, after: ObjectMap): readonly (AppEvent | undefined)[] {
  if (before === after) return [];
  return Object.entries(liveObjects(after, "workspace-record"))
    .filter(([id, record]) => record !== before[id])
    .map(([, { data }]) => ["workspace/add", data]);
}
