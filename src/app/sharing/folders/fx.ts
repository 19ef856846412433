/*
 * Shares folders by writing one share object for each member into the current editor's private
 * space; changing or ending a share first looks those objects up there. Leaving a folder is
 * different, as it goes through a request to the backend. It takes a question, a confirmation and
 * the call, which ends in an event for success or for failure. The handlers only return effects,
 * and folder names come from the dashboard's catalogue.
 */
import { type FolderShare, typeCodes } from "api/objects";
import { catalogueOf, folderPath } from "app/dashboard/catalogue";
import { tellFailure } from "app/dashboard/failures";
import { spaceRoute } from "app/dashboard/places";
import { regCall } from "app/dashboard/workspace/calls";
import { notice } from "app/dashboard/writes";
import { request } from "app/services/api-client";
import { t } from "app/sharing/texts";
import { typedUuid } from "lib/id";
import { logger } from "lib/logging";
import { routeParam } from "lib/router";
import type { EditorId, FolderId } from "model/types";
import { type Context, regEventFx } from "store/events";

const log = logger("app/sharing/folders/fx");
const NOTICE_MS = 8000;

/**
 * The keyspace that this editor's shares are written to and looked up in, so the handlers must all
 * use it. Without a current editor the id is empty.
 */
const ownSpace = ({ read }: Context) => ["private-space", read("workspace/current-editor-id") ?? ""] as const;
const folderName = ({ db }: Context, folderId: FolderId) => catalogueOf(db).folders.get(folderId)?.displayName ?? "";

/**
 * Falls back to the email only when the name is missing, and to an empty text for somebody who
 * isn't among the workspace's people.
 */
function personName({ read }: Context, editorId: EditorId): string {
  const person = read("workspace/people")[editorId];
  return person?.name ?? person?.email ?? "";
}

/** Two windows may each have shared the folder with the same member. */
function sharesWith(context: Context, { folderId, memberId }: { folderId: FolderId; memberId: EditorId }) {
  // Gives all matches with their ids, so callers must handle none, one or several. Deleted objects
  // can still be in the keyspace, marked by deletedAt, and are passed over.
  return Object.entries(context.read("objects/keyspace", ownSpace(context))).flatMap(([id, { meta, data }]) => {
    // The cast comes before the type is known, so the share's fields may only be read once isLive
    // has proved true, as the order of the conditions below ensures.
    const share = data as FolderShare;
    const isLive = meta.type === "share-info" && meta.deletedAt === undefined;
    return isLive && share.itemId === folderId && share.memberId === memberId ? { id, share } : [];
  });
}

// A folder inside a shared one has no button: it is shared with the one at the top.
regEventFx("shared-folder/open-invite", ({ db }) => {
  // On a route without a folder, or with one the catalogue doesn't have, nothing happens.
  const folder = catalogueOf(db).folders.get(routeParam(db.route, "folderId") ?? "");
  if (!folder) return undefined;
  // With "Plans / Spring / Drafts" open at "Drafts", the top is "Plans", and the modal opens for
  // that one. At "Plans" itself the popover opens. The comparison is by identity, so the path has
  // to hold the catalogue's own objects.
  const [top] = folderPath(catalogueOf(db), folder.id);
  return {
    dispatch:
      top && top !== folder ? ["modal/open", "share-folder", { folderId: top.id }] : ["popover/open", "share-folder"],
    "analytics/track": ["shared-folder/dialog-opened", { folderId: folder.id }],
  };
});

regEventFx("shared-folder/invite-members", (context, { folderId, memberIds, privilege }) => {
  const keyspace = ownSpace(context);
  const [spaceKind, ownerId] = keyspace;
  const workspaceId = context.read("workspace/current-id") ?? "";
  // Whoever shares is also the owner, as the folder lies in their own space.
  const share = { workspaceId, itemKind: "folder", itemId: folderId, spaceKind, ownerId, sharedBy: ownerId } as const;
  // Each member gets an object with an id of its own: three members make three objects, which can
  // later be changed or removed separately.
  const objects = memberIds.map(
    (memberId) => ["share-info", typedUuid(typeCodes["share-info"]), { ...share, memberId, privilege }] as const,
  );
  const names = memberIds.map((memberId) => personName(context, memberId));
  return {
    "dispatch-n": [
      ["objects/set", keyspace, ...objects],
      ["alerts/show", { type: "folder/shared", folderName: folderName(context, folderId), names, timeout: NOTICE_MS }],
    ],
    "analytics/track": ["shared-folder/shared", { folderId, privilege, memberIds }],
  };
});

regEventFx("shared-folder/set-member-privilege", (context, change) => {
  const { privilege } = change;
  // Writes the whole share back under its old id with just the privilege replaced. All duplicates
  // are changed, or one of them would keep the old privilege.
  const objects = sharesWith(context, change).map(
    ({ id, share }) => ["share-info", id, { ...share, privilege }] as const,
  );
  return {
    dispatch: ["objects/set", ownSpace(context), ...objects],
    "analytics/track": ["shared-folder/privilege-set", { ...change }],
  };
});

regEventFx("shared-folder/remove-member", (context, member) => {
  const names = { person: personName(context, member.memberId), name: folderName(context, member.folderId) };
  // Takes in duplicates too; a single one left behind would keep the folder shared with the
  // member.
  const keys = sharesWith(context, member).map(({ id }) => ["share-info", id] as const);
  return {
    "dispatch-n": [
      ["objects/delete-many", ownSpace(context), ...keys],
      notice({ icon: "folder-share", message: t("folder/member-removed", names) }),
    ],
    "analytics/track": ["shared-folder/member-removed", { ...member }],
  };
});

regEventFx("shared-folder/request-leave", (context, shownId) => {
  // Only the folder at the top can be left, so a request from "Plans / Spring" is about "Plans".
  // Without a path the shown folder itself is taken.
  const folderId = folderPath(catalogueOf(context.db), shownId)[0]?.id ?? shownId;
  const name = folderName(context, folderId);
  const props = {
    message: t("folder/leave-question", { name }),
    comment: t("folder/leave-comment"),
    confirmLabel: t("folder/leave"),
    confirmClassName: "error",
  };
  // The popover and the modal close before the question opens. The name travels with the event, so
  // later messages don't need the catalogue, which may have lost the folder by then.
  return {
    "dispatch-after": [
      ["popover/close"],
      ["modal/close", "share-folder"],
      ["confirmation-dialog/open", { props, event: ["shared-folder/confirm-leave", { folderId, name }] }],
    ],
  };
});

// Out of the folder first, which would else be missed while it is still shown.
regEventFx("shared-folder/confirm-leave", ({ db, read }, folder) => {
  // Compares the top of the shown path, so somebody deep inside the folder is led out as well,
  // while somebody elsewhere stays where they are.
  const [shown] = folderPath(catalogueOf(db), routeParam(db.route, "folderId"));
  return {
    "router/navigate": shown?.id === folder.folderId ? spaceRoute(db.workspaces.currentId ?? "", "shared") : undefined,
    "shared-folder/leave": { ...folder, editorId: read("workspace/current-editor-id") ?? "" },
  };
});

// The events that run or failed return decide how it goes on. Since the request is awaited,
// success is announced only after the backend has agreed.
regCall("shared-folder/leave", {
  async run({ editorId, folderId, name }) {
    await request({ path: "/leave-shared-folder", params: { editorId, folderId } });
    return [["shared-folder/left", { folderId, name }]];
  },
  // Hands the folder on along with the error, as the message for the failure needs its name.
  failed: (error, folder) => [["shared-folder/leave-failed", folder, error]],
  logFailure: (error) => log.error("Leaving shared folder failed", error),
});

regEventFx("shared-folder/left", (_, { folderId, name }) => ({
  dispatch: notice({ icon: "leave", message: t("folder/left", { name }) }),
  "analytics/track": ["shared-folder/left", { folderId }],
}));

regEventFx("shared-folder/leave-failed", (_, { name }) => tellFailure(t("folder/leave-failed", { name })));
