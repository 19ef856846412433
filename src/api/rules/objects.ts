/*
 * Checks stored objects at run time against the types of "api/objects". The zod shapes at the top
 * describe the data alone; objectSchemas wraps them, one schema for each object kind.
 * schemaForScope checks a whole keyspace in two steps: first that each object has data and a type
 * that objectKindsByScope allows in that scope, then the data against the schema of that type. A
 * new kind therefore needs an entry in objectSchemas and a place in at least one scope.
 */
import type {
  FolderShare,
  KeyspaceScope,
  NotificationKind,
  ObjectKind,
  ObjectKinds,
  ObjectMap,
  PrimaryUse,
  UserInfo,
  WorkspaceFeature,
} from "api/objects";
import { isPlainObject } from "lib/equal";
import { optional, type Schema, schema, textOf, uuid } from "lib/schema";
import { styleType } from "model/specs/entities";
import { flag, fontFamily, ids, number, text } from "model/specs/values";
import type { ResolvedSlide } from "model/types";
import * as z from "zod/mini";

/**
 * z.maxLength counts UTF-16 units and includes the limit: 500 pass, 501 fail, and an emoji such as
 * 🎉 counts as two.
 */
const MAX_ENTRY_NAME = 500;

const picture = z.optional(text);
const role = z.enum(["owner", "admin", "member"]);

/**
 * Plain fields and not a schema, so that both forms of an entry can spread them.
 */
const direntBase = {
  name: text.check(z.maxLength(MAX_ENTRY_NAME)),
  ...optional({ parent: uuid, trashedAt: number, trashedBy: uuid }),
};
/**
 * `entryType` picks the form before the other fields are checked, so a document without its
 * documentId fails as a document and isn't tried as a folder.
 */
const dirent = z.discriminatedUnion("entryType", [
  z.object({
    ...direntBase,
    entryType: z.literal("document"),
    documentId: uuid,
    documentType: z.optional(z.enum(["presentation", "template"])),
  }),
  z.object({ ...direntBase, entryType: z.literal("folder") }),
]);

/**
 * The literals admit just folders of a private space. There is no "comment" privilege here, unlike
 * in documentShare.
 */
const folderShare = z.object({
  workspaceId: uuid,
  itemKind: z.literal("folder"),
  itemId: uuid,
  spaceKind: z.literal("private-space"),
  ownerId: uuid,
  sharedBy: uuid,
  memberId: uuid,
  privilege: z.enum(["view", "edit"]),
});
/**
 * It shares no literal field with folderShare that could tell the two apart, hence the plain union
 * under "share-info", which tries both.
 */
const documentShare = z.object({
  documentId: uuid,
  shareId: uuid,
  sharedBy: text,
  privilege: z.enum(["view", "comment", "edit"]),
  workspace: z.object({ workspaceId: uuid, name: text, picture }),
});

/**
 * `role` and `plan` are closed lists: a record with a new plan fails until the plan is added here.
 */
const workspace = z.object({
  workspaceId: uuid,
  editorId: uuid,
  name: text,
  picture,
  color: text,
  role,
  owner: flag,
  members: number,
  features: z.array(textOf<WorkspaceFeature>()),
  plan: z.enum(["free", "pro"]),
  primaryUse: z.optional(textOf<PrimaryUse>()),
  discoverableDomains: z.array(text),
  publicLinksAvailable: flag,
  publishingAvailable: flag,
  analyticsConsentCollection: flag,
  createdAt: number,
});

const userInfo = z.object({
  userId: uuid,
  editorId: uuid,
  sub: text,
  email: text,
  emails: z.record(text, z.object({ verified: flag })),
  name: text,
  picture,
  role: z.optional(z.enum(["leadership", "product management", "marketing", "design", "sales", "other"])),
});
const accountInfo = z.object({ legalConsentVersion: number, inboxKey: text, marketingOptIn: z.optional(flag) });
const person = { editorId: uuid, name: z.optional(text), email: text, picture, color: text };

const libraryItem = {
  name: text,
  contentType: text,
  width: number,
  height: number,
  aspectRatio: number,
  createdAt: number,
  updatedAt: number,
};
/**
 * A video has no `url`: it must bring its playbackId and videoId instead.
 */
const libraryAsset = z.discriminatedUnion("mediaKind", [
  z.object({ ...libraryItem, mediaKind: z.literal("image"), url: text }),
  z.object({
    ...libraryItem,
    mediaKind: z.literal("video"),
    playbackId: text,
    videoId: text,
    duration: number,
    frameRate: number,
  }),
]);

/**
 * `updatedAt` is required, so a comment that nobody has edited needs one too.
 */
const comment = z.object({
  documentId: uuid,
  editorId: uuid,
  slideId: uuid,
  message: text,
  createdAt: number,
  updatedAt: number,
  ...optional({ parentId: text, mentions: ids, resolved: flag }),
});

/**
 * Under "reactions" these stand in lists below two keys, first a uuid, then a text that isn't
 * compared with the known reaction types.
 */
const reaction = z.object({ editorId: uuid, name: text, createdAt: number });

const notification = z.object({
  sentAt: number,
  title: text,
  content: text,
  actionUrl: text,
  customAttributes: z.object({ type: textOf<NotificationKind>() }),
  ...optional({ seenAt: number, readAt: number }),
});

/**
 * The mapped type makes the compiler ask for a schema for each ObjectKind, and for one that yields
 * that kind's own type.
 */
export const objectSchemas: { readonly [Kind in ObjectKind]: Schema<ObjectKinds[Kind]> } = {
  dirent: schema(dirent, "dirent"),
  excerpt: schema(
    z.object({ documentId: uuid, firstSlide: z.optional(z.custom<ResolvedSlide>(isPlainObject)), seqId: number }),
    "excerpt",
  ),
  "document-record": schema(
    z.object({ documentId: uuid, createdAt: number, createdBy: uuid, updatedAt: number, seqId: number, public: flag }),
    "document record",
  ),
  "share-info": schema(z.union([folderShare, documentShare]), "share"),
  "workspace-record": schema(workspace, "workspace"),
  "user-info": schema(z.union([userInfo, accountInfo]), "user information"),
  "editor-record": schema(
    z.object({
      ...person,
      userId: uuid,
      role,
      source: z.enum(["invitation", "workspace-creation", "guest-promotion", "discovery"]),
      createdAt: number,
      inviter: z.optional(uuid),
    }),
    "member",
  ),
  "guest-record": schema(z.object({ ...person, documentIds: ids }), "guest"),
  "library-asset": schema(libraryAsset, "library item"),
  font: schema(z.object(fontFamily), "font family"),
  style: schema(z.object({ style: styleType, updatedAt: number }), "published style"),
  template: schema(z.object({ documentId: uuid, seqId: number, publishedAt: number, publishedBy: uuid }), "template"),
  comment: schema(comment, "comment"),
  reactions: schema(z.record(uuid, z.record(text, z.array(reaction))), "set of reactions"),
  participant: schema(z.object({ editorId: uuid, name: text, picture, color: text }), "participant"),
  preference: schema(z.object({ value: z.union([flag, text, number, z.array(text)]) }), "preference"),
  subscription: schema(
    z.object({
      documentId: uuid,
      workspaceId: uuid,
      name: text,
      justification: z.enum(["comment", "manual-subscription", "slide-assignment", "document-create", "document-edit"]),
    }),
    "subscription",
  ),
  notification: schema(notification, "notification"),
};

/** Of the two kinds that have two forms, the one that people write. The other form leaves its keys unchecked. */
export const folderShareSchema: Schema<FolderShare> = schema(folderShare, "shared folder");
/**
 * The union under "user-info" also accepts an object that fits accountInfo alone, and z.object
 * passes over keys it doesn't name. Here legalConsentVersion and inboxKey can't stand in for the
 * fields of userInfo.
 */
export const userInfoSchema: Schema<UserInfo> = schema(userInfo, "user information");

/**
 * A kind added here is allowed in three scopes at once: "user-vspace", "workspace" and
 * "private-space".
 */
const listing = ["dirent", "excerpt", "document-record", "share-info"] as const;

/** What a keyspace may hold. */
export const objectKindsByScope: Readonly<Record<KeyspaceScope, readonly ObjectKind[]>> = {
  "user-vspace": [...listing, "workspace-record", "user-info", "preference", "subscription", "notification"],
  editor: ["user-info"],
  workspace: [...listing, "editor-record", "guest-record", "library-asset", "font", "style", "template"],
  "private-space": listing,
  document: ["comment", "reactions", "participant"],
};

/** The data of deleted objects are not looked at: a tombstone may have none. */
export function schemaForScope(scope: KeyspaceScope): Schema<ObjectMap> {
  // The check below runs only when this shape has passed, so `meta.type` is then a kind of this
  // scope and has a schema. A "comment" passes this step in the scope "document" but fails it in
  // "editor".
  const object = z
    .object({
      data: z.custom<ObjectKinds[ObjectKind]>(isPlainObject),
      meta: z.object({ type: z.enum(objectKindsByScope[scope]), deletedAt: z.optional(number) }),
    })
    .check(({ value: { data, meta }, issues }) => {
      // Compared with undefined and not by truth, so a deletedAt of 0 counts as deleted too. The
      // result is false for a deleted object, and otherwise what `explain` finds wrong, if
      // anything.
      const message = meta.deletedAt === undefined && objectSchemas[meta.type].explain(data);
      // The path is relative to the object; z.record puts the object's key before it, so the issue
      // names both the object and its data.
      if (message) issues.push({ code: "custom", message, input: data, path: ["data"] });
    });
  // An empty keyspace passes z.record. The schema is built anew on each call, so keep the result
  // when checking many keyspaces of one scope.
  return schema(z.record(text, object), `keyspace of the scope ${scope}`);
}
