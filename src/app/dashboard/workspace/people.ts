/*
 * Derives the people of the current workspace from its stored objects. Both subscriptions read the
 * same keyspace: one gives a sorted list of editor records, the other a lookup by editorId that
 * also takes in present guests and deleted members.
 */
import type { WorkspaceEditor, WorkspaceGuest } from "api/objects";
import type { Person } from "app/collaboration/users/core";
import { compareNames } from "app/dashboard/catalogue";
import { objectsOfKind } from "app/documents/objects/core";
import { t } from "app/services/l10n";
import { indexBy } from "lib/collections";
import { type Read, regSub } from "store/subs";

const workspaceObjects = (read: Read) => read("objects/keyspace", ["workspace", read("workspace/current-id") ?? ""]);

// An absent name sorts by email, an empty one as it is.
regSub("workspace/members", ({ read }) =>
  objectsOfKind(workspaceObjects(read), "editor-record").toSorted((a, b) =>
    compareNames(a.name ?? a.email, b.name ?? b.email),
  ),
);

regSub("workspace/people", ({ read }) => {
  const people = Object.values(workspaceObjects(read)).flatMap(({ meta, data }): Person[] => {
    // Deleted members are flagged, not dropped, so that what they did can still carry a name.
    const retired = meta.deletedAt !== undefined;
    // Of a guest who has left, or become a member, only the object's id remains.
    if (meta.type !== "editor-record" && (meta.type !== "guest-record" || retired)) return [];
    const { editorId, name, email, picture, color } = data as WorkspaceEditor | WorkspaceGuest;
    // Only a deleted account has no address.
    return [{ editorId, name: email ? name : t("common/deleted-account"), email, picture, color, retired }];
  });
  return indexBy(people, ({ editorId }) => editorId);
});
