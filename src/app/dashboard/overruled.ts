// What the person hears when the backend keeps something else than they did to the lists, perhaps only the next day.
import type { ObjectId } from "api/ids";
import type { Dirent, Keyspace, KeyspaceObject, ObjectMap } from "api/objects";
import { catalogueOf } from "app/dashboard/catalogue";
import { failure } from "app/dashboard/failures";
import { locationIn, spaceName, spaceOfPlace } from "app/dashboard/places";
import { reconcile } from "app/dashboard/reconcile";
import { t } from "app/dashboard/texts";
import { direntOf, notice, storeDirent } from "app/dashboard/writes";
import { direntsById } from "app/documents/keyspaces/core";
import { entriesToObjects, keyspaceObjects } from "app/documents/objects/core";
import type { OverruledWrite } from "app/documents/objects/manager";
import type { AppState } from "app/state";
import { isEqual } from "lib/equal";
import { holdResources } from "lib/resource-proxy";
import type { EditorId } from "model/types";
import { type EffectEntry, regFx } from "store/effects";
import { regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

const nameOf = ({ name }: Dirent) => name.trim() || t("frame/untitled");

const MOST_NAMED = 4;

/**
 * Six dirents give four quoted names and “2 more”, with a count of 6. Exactly four are all named,
 * without a remainder.
 */
function named(dirents: readonly Dirent[]) {
  const names = dirents.map((dirent) => `“${nameOf(dirent)}”`);
  const others = names.length - MOST_NAMED;
  const listed = others > 0 ? [...names.slice(0, MOST_NAMED), `${others} more`] : names;
  return { names: new Intl.ListFormat("en").format(listed), count: names.length };
}

/**
 * Reduces an object to what the person would notice: its name, its folder and whether it is in the
 * trash. Blanks around the name and the exact time of trashing make no difference. An object
 * without a dirent gives undefined, so two of those count as equal.
 */
function gist(object: KeyspaceObject | undefined) {
  const dirent = direntOf(object);
  return dirent && [dirent.name.trim(), dirent.parent, dirent.trashedAt !== undefined];
}

/** Made in somebody's shared folder that takes nothing more: they come into the person's own space, with their folders. */
function bringHome(editorId: EditorId, homeless: ReadonlyMap<ObjectId, Dirent>): EffectEntry {
  const entries = Array.from(homeless, ([id, dirent]) => {
    // A parent is kept only if it comes along. Of a folder made in the shared one and a document
    // within it, the folder goes to the root and the document stays in that folder.
    const parent = homeless.has(dirent.parent ?? "") ? dirent.parent : undefined;
    return ["dirent", id, { ...dirent, parent }] as const;
  });
  return ["dashboard/bring-home", { editorId, objects: entriesToObjects(entries) }];
}

const successAlerts = ["dashboard/document-moved-alert", "dashboard/folder-deleted-alert", "dashboard/notice"];

function explain(
  db: AppState,
  keyspace: Keyspace,
  refused: readonly [OverruledWrite, ...OverruledWrite[]],
): readonly AppEvent[] {
  // The kept dirents are what the backend's version holds now. The folders are looked up
  // separately, so that a parent which is no folder any more counts as gone.
  const [kept, folders] = [direntsById(db, keyspace), direntsById(db, keyspace, "folder")];
  const placeOf = (dirent: (typeof kept)[string]) =>
    locationIn(catalogueOf(db), "", { ...dirent, space: spaceOfPlace(db, { keyspace }) }).name;
  // Finds what was written into a folder that no longer exists but is still kept somewhere. What
  // is gone altogether adds nothing here and is left to the message about a refusal.
  const homeless = refused.flatMap(({ id, written }) => {
    const parent = direntOf(written)?.parent;
    return parent && !folders[parent] ? (kept[id] ?? []) : [];
  });
  // The place named is that of the first one, even if several are listed.
  if (homeless[0]) {
    const message = t("change/folder-gone", { ...named(homeless), place: placeOf(homeless[0]) });
    return [notice({ id: message, icon: "folder", message })];
  }
  // Only the first refused write is explained, which is why the parameter demands at least one.
  const [{ id, written }] = refused;
  // When nothing is kept, the name can only come from what the person wrote.
  const name = nameOf(kept[id] ?? (written.data as Dirent));
  const message = kept[id]
    ? t("change/refused", { name, place: placeOf(kept[id]) })
    : t("change/refused-gone", { name });
  // Alerts that announced success are closed before the failure shows, so that the two don't
  // contradict each other on the screen.
  return [...successAlerts.map((alertId) => ["alerts/close", alertId] as const), failure(message)];
}

regEventFx("dashboard/overruled", ({ db }, { keyspace, editorId, writes }) => {
  const stored = keyspaceObjects(db, keyspace);
  // Each write is reconciled with what is stored now. The result is kept by id, since it serves
  // twice: for the dirents to store again and for telling which writes were refused.
  const reconciled = new Map(writes.map((write) => [write.id, reconcile(write, stored[write.id])]));
  const fx = Array.from(reconciled, ([id, entry]) => entry && storeDirent({ keyspace, id }, entry.dirent));
  // A write counts as refused if it couldn't be reconciled whole and the stored object differs in
  // its gist. A difference in other fields alone is passed over in silence.
  const refused = writes.filter(
    ({ id, written }) => !reconciled.get(id)?.isWhole && !isEqual(gist(written), gist(stored[id])),
  );
  const isOthers = keyspace[0] === "private-space" && keyspace[1] !== editorId;
  // An empty keyspace ends in silence, except for the private space of somebody else: there it can
  // mean that the shared folder was withdrawn, and new things may still have to be rescued.
  const [first, ...others] = refused;
  // Whoever is no longer in a workspace is told that.
  if (!first || !(isOthers || hasObjects(stored))) return { fx };

  // Picks out what the person had newly made: there was no base before the write, and no dirent is
  // stored now. Edits of existing objects are not carried over.
  const made = new Map(
    refused.flatMap(({ id, written, base }) => {
      const dirent = !base && !direntOf(stored[id]) ? direntOf(written) : undefined;
      return dirent ? [[id, dirent] as const] : [];
    }),
  );
  // Bringing home needs somebody else's space, an editor to receive the things and at least one
  // new thing. In the other cases the person only gets an explanation.
  if (!isOthers || !editorId || made.size === 0) return { fx, "dispatch-n": explain(db, keyspace, [first, ...others]) };
  // Names only the top of each group: a new folder with three new documents in it is listed as
  // one, though all four are brought home.
  const outermost = [...made.values()].filter(({ parent }) => !made.has(parent ?? ""));
  const message = t("change/brought-home", { ...named(outermost), place: spaceName("private") });
  return {
    dispatch: notice({ id: message, icon: "private-folder-outline-medium", message }),
    fx: [...fx, bringHome(editorId, made)],
  };
});

const hasObjects = (objects: ObjectMap) => Object.keys(objects).length > 0;

// Writes the objects into the person's private space through its object manager, held only for as
// long as this takes. The write has to come before the sync, which is awaited so that the manager
// isn't let go in the middle; the finally block releases it after a failure too.
regFx("dashboard/bring-home", async ({ editorId, objects }) => {
  const owner = `bring-home/${Object.keys(objects).join()}`;
  const id = ["object-manager", "private-space", editorId] as const;
  try {
    const manager = (await holdResources(owner, [{ id, opts: { editorId } }])).get(id);
    manager.write(objects);
    await manager.sync();
  } finally {
    // What isn't sent yet is seen to by the supervisor.
    await holdResources(owner, []);
  }
});
