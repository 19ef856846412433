/*
 * Restores entries from the trash and deletes them for good. Both begin by matching the given ids
 * against what the trash holds at that moment, so entries that have gone meanwhile are left out.
 * Deletion runs in two events: the first opens a confirmation dialog and gives it the ids to
 * delete, the second looks them up again, deletes them with their contents and closes their tabs.
 */
import type { ObjectId } from "api/ids";
import { catalogueOf, listingOf } from "app/dashboard/catalogue";
import type { TrashEntry } from "app/dashboard/core";
import { tellFailure } from "app/dashboard/failures";
import { locationIn } from "app/dashboard/places";
import { t } from "app/dashboard/texts";
import { changeDirent, deleteDirents, notice } from "app/dashboard/writes";
import type { AppState } from "app/state";
import { groupBy } from "lib/collections";
import { regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import type { Read } from "store/subs";

/**
 * Without ids it gives the whole trash, which is how emptying works. The order is that of the
 * trash, latest first, and not that of the ids, so the first entry is the one trashed last.
 */
function chosen(read: Read, ids: readonly ObjectId[] | undefined): readonly TrashEntry[] {
  return read("dashboard/trash-entries").filter(({ id }) => !ids || ids.includes(id));
}

/** That a folder is in the trash isn't true any more. */
const STALE_NOTICE_CLOSED: AppEvent = ["alerts/close", "dashboard/folder-deleted-alert"];

const nameOf = ({ name }: TrashEntry) => name.trim() || t("frame/untitled");

/**
 * The parent is written together with the cleared trash marks, because restoresTo can differ from
 * the folder that the entry was in.
 */
function restore(db: AppState, entry: TrashEntry) {
  return changeDirent(db, entry, { trashedAt: undefined, trashedBy: undefined, parent: entry.restoresTo });
}

regEventFx("trash/restore", ({ db, read }, ids) => {
  const entries = chosen(read, ids);
  const [first] = entries;
  if (!first) return tellFailure(t("trash/gone"));
  const place = locationIn(catalogueOf(db), db.workspaces.currentId ?? "", { ...first, parent: first.restoresTo });
  const name = nameOf(first);
  const message =
    first.restoresTo === first.parent
      ? t("trash/restored", { name, place: place.name })
      : t("change/folder-gone", { names: `“${name}”`, count: 1, place: place.name });
  return {
    fx: entries.map((entry) => restore(db, entry)),
    "analytics/track": ["trash/restored", { count: entries.length }],
    "dispatch-n": [STALE_NOTICE_CLOSED, notice({ icon: "undo-arrow", message, target: place.route })],
  };
});

regEventFx("trash/delete-for-good", ({ read }, ids) => {
  const entries = chosen(read, ids);
  const [first] = entries;
  if (!first) return undefined;
  // The wording goes by the ids asked for and not by the entries found: emptying a trash that
  // holds a single entry still asks "Empty the trash?".
  const props = {
    message: ids?.length === 1 ? t("trash/delete-question", { name: nameOf(first) }) : t("trash/empty-question"),
    comment: t(ids?.length === 1 ? "trash/delete-comment" : "trash/empty-comment", { count: entries.length }),
    confirmLabel: t(ids ? "delete/for-good" : "trash/empty"),
    confirmClassName: "error",
  };
  // What a colleague puts into the trash while the question stands was not asked about.
  const event: AppEvent = ["trash/delete-confirmed", entries.map(({ id }) => id)];
  return { dispatch: ["confirmation-dialog/open", { props, event }] };
});

/** Without what is below a folder, that would show at the top level until the backend answers. */
function withContents(db: AppState, { keyspace, id }: TrashEntry): readonly ObjectId[] {
  const { children } = listingOf(db, keyspace);
  // Gives the item itself and then all levels below it: folder A with document B and subfolder C
  // holding D gives A, B, C, D. A document gives only its own id.
  const below = (parent: ObjectId): ObjectId[] => [
    parent,
    ...(children.get(parent) ?? []).flatMap(([child]) => below(child)),
  ];
  return below(id);
}

regEventFx("trash/delete-confirmed", ({ db, read }, ids) => {
  const entries = chosen(read, ids);
  if (entries.length === 0) return tellFailure(t("trash/gone"));
  const idsOf = (some: readonly TrashEntry[]) => some.flatMap((entry) => withContents(db, entry));
  // Includes the contents of folders, so that open tabs of documents inside a deleted folder are
  // closed too.
  const deleted = new Set(idsOf(entries));
  const documents = [...catalogueOf(db).trashedEntries.values()].filter(({ id }) => deleted.has(id));
  // Each deleteDirents call takes one keyspace, so the entries are grouped and each group becomes
  // one effect.
  return {
    "dispatch-n": [
      STALE_NOTICE_CLOSED,
      notice({ icon: "trash", message: t("trash/deleted", { count: entries.length }) }),
      ...documents.map(({ documentId }) => ["tabs/close-document", { documentId }] as const),
    ],
    fx: [...groupBy(entries, ({ keyspace }) => keyspace.join()).values()].map(
      (some) => some[0] && deleteDirents(db, some[0].keyspace, idsOf(some)),
    ),
    "analytics/track": ["trash/deleted", { count: entries.length }],
  };
});
