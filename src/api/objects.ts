import type { AssetId, Html, InvitationId, ObjectId, PlaybackId, SeqId, ShareLinkId, Time } from "api/ids";
import type {
  DocumentId,
  EditorId,
  FolderId,
  FontFamily,
  ResolvedSlide,
  SlideId,
  StyleEntity,
  UserId,
  WorkspaceId,
} from "model/types";

/** A set of synchronised objects. A shared folder has none of its own: it lies in its owner's private space. */
export type Keyspace =
  | readonly [scope: "user-vspace", id: UserId]
  | readonly [scope: "editor", id: EditorId]
  | readonly [scope: "workspace", id: WorkspaceId]
  | readonly [scope: "private-space", id: EditorId]
  | readonly [scope: "document", id: DocumentId];

export type KeyspaceScope = Keyspace[0];

/** Deleted objects stay, with `deletedAt`. Unknown meta keys come back unchanged. */
export interface ObjectMeta {
  readonly type: ObjectKind;
  readonly deletedAt?: Time;
  /** Of a deleted dirent: the copy that has taken its document's place in another workspace. */
  readonly movedTo?: DocumentId;
  readonly editorId?: EditorId;
  readonly parentId?: ObjectId;
  readonly workspaceId?: WorkspaceId;
  readonly sentAt?: Time;
  readonly series?: string;
}

/** `data` is stored without its id; subscriptions hand it on with the id in it. */
export interface KeyspaceObject<Kind extends ObjectKind = ObjectKind> {
  readonly data: ObjectKinds[Kind];
  readonly meta: ObjectMeta & { readonly type: Kind };
}

export type ObjectKind = keyof ObjectKinds;

export type ObjectMap = Readonly<Record<ObjectId, KeyspaceObject>>;

/** Live and of that kind. */
export function isLive<Kind extends ObjectKind>(object: KeyspaceObject, kind: Kind): object is KeyspaceObject<Kind> {
  return object.meta.type === kind && object.meta.deletedAt === undefined;
}

/** Every kind of object. */
export interface ObjectKinds {
  /** A document or folder in its place */
  dirent: Dirent;
  /** The first slide, for cards */
  excerpt: Excerpt;
  /** Times and marks of a document */
  "document-record": DocumentRecord;
  /** In the owner's private space and, for the two concerned, in the workspace: a shared folder. In user-vspace: a shared presentation */
  "share-info": FolderShare | DocumentShare;
  /** A membership of the person; when it goes, the workspace is lost */
  "workspace-record": Workspace;
  /** In editor: who the person is. In user-vspace: what the account has accepted */
  "user-info": UserInfo | AccountInfo;
  /** A member of the workspace */
  "editor-record": WorkspaceEditor;
  /** Somebody from outside who reaches presentations of the workspace */
  "guest-record": WorkspaceGuest;
  /** An image or video of the library */
  "library-asset": LibraryAsset;
  /** An uploaded font family */
  font: Omit<FontFamily, "id">;
  /** A presentation style published to the workspace */
  style: WorkspaceStyle;
  /** What of a workspace's template is published */
  template: TemplateRecord;
  /** A comment or reply */
  comment: Comment;
  /** All reactions of a presentation, under the fixed id "reactions" */
  reactions: Reactions;
  /** Somebody who has written in the document or its comments, so that guests too see names */
  participant: Participant;
  /** One setting of the person; its key is the object's id */
  preference: Preference;
  /** A presentation the person follows */
  subscription: DocumentSubscription;
  /** An entry of the inbox */
  notification: Notification;
}

/** What a pull asks for: kinds, or a kind without its heavy field ("version": excerpts come without `firstSlide`). No query: everything. */
export type KeyspaceQuery = readonly (ObjectKind | { readonly join: ObjectKind; readonly only: "version" })[];

export const workspaceQuery = [
  "dirent",
  "document-record",
  "share-info",
  "editor-record",
  "guest-record",
  "library-asset",
  "font",
  "style",
  "template",
  { join: "excerpt", only: "version" },
] as const satisfies KeyspaceQuery;

/** Type codes of typed UUIDs; 0 is for the built-in template documents. */
export const typeCodes = {
  "built-in-template": 0,
  dirent: 1,
  excerpt: 2,
  "document-record": 3,
  "share-info": 4,
  "workspace-record": 5,
  "user-info": 6,
  "editor-record": 7,
  "guest-record": 8,
  "library-asset": 9,
  font: 10,
  style: 11,
  template: 12,
  comment: 13,
  participant: 14,
  subscription: 15,
  notification: 16,
} as const;

export type Dirent = DocumentDirent | FolderDirent;

interface DirentBase {
  /** A folder's: emoji, blank, name. */
  readonly name: string;
  readonly parent?: FolderId;
  /** In the trash: hidden from every list but the trash, restored by taking the key away. */
  readonly trashedAt?: Time;
  readonly trashedBy?: EditorId;
}

export interface DocumentDirent extends DirentBase {
  readonly entryType: "document";
  readonly documentId: DocumentId;
  readonly documentType?: "presentation" | "template";
}

export interface FolderDirent extends DirentBase {
  readonly entryType: "folder";
}

export interface Excerpt {
  readonly documentId: DocumentId;
  readonly firstSlide?: ResolvedSlide;
  readonly seqId: SeqId;
}

export interface DocumentRecord {
  readonly documentId: DocumentId;
  readonly createdAt: Time;
  readonly createdBy: EditorId;
  readonly updatedAt: Time;
  readonly seqId: SeqId;
  /** The public link is on. */
  readonly public: boolean;
}

export type SharePrivilege = "view" | "comment" | "edit" | "member";

/** A top-level folder of a private space, shared with one member. */
export interface FolderShare {
  readonly workspaceId: WorkspaceId;
  readonly itemKind: "folder";
  readonly itemId: FolderId;
  readonly spaceKind: "private-space";
  readonly ownerId: EditorId;
  readonly sharedBy: EditorId;
  readonly memberId: EditorId;
  readonly privilege: "view" | "edit";
}

/** A presentation shared with the person by a share link. */
export interface DocumentShare {
  readonly documentId: DocumentId;
  readonly shareId: ShareLinkId;
  /** The sharer's name. */
  readonly sharedBy: string;
  readonly privilege: Exclude<SharePrivilege, "member">;
  readonly workspace: { readonly workspaceId: WorkspaceId; readonly name: string; readonly picture?: string };
}

export type EditorRole = "owner" | "admin" | "member";

export type WorkspaceFeature = "workspace-roles" | "managed-links" | "presentation-analytics";

export type PrimaryUse = "work" | "personal" | "education" | "other";

export type CompanySize = "1" | "2-10" | "11-50" | "51-200" | "201-1000" | "1000+" | "skipped";

/** A workspace as one of its members sees it. */
export interface Workspace {
  readonly workspaceId: WorkspaceId;
  readonly editorId: EditorId;
  readonly name: string;
  readonly picture?: string;
  readonly color: string;
  readonly role: EditorRole;
  readonly owner: boolean;
  readonly members: number;
  readonly features: readonly WorkspaceFeature[];
  readonly plan: "free" | "pro";
  readonly primaryUse?: PrimaryUse;
  readonly discoverableDomains: readonly string[];
  readonly publicLinksAvailable: boolean;
  readonly publishingAvailable: boolean;
  readonly analyticsConsentCollection: boolean;
  readonly createdAt: Time;
}

export interface WorkspaceEditor {
  readonly editorId: EditorId;
  readonly userId: UserId;
  readonly name?: string;
  readonly email: string;
  readonly picture?: string;
  readonly color: string;
  readonly role: EditorRole;
  readonly source: "invitation" | "workspace-creation" | "guest-promotion" | "discovery";
  readonly createdAt: Time;
  readonly inviter?: EditorId;
}

export interface WorkspaceGuest {
  /** The guest's personal editor. */
  readonly editorId: EditorId;
  readonly name?: string;
  readonly email: string;
  readonly picture?: string;
  readonly color: string;
  readonly documentIds: readonly DocumentId[];
}

export interface UserInfo {
  readonly userId: UserId;
  readonly editorId: EditorId;
  /** The identity provider's name for the person. */
  readonly sub: string;
  readonly email: string;
  /** All verified addresses of the account. */
  readonly emails: Readonly<Record<string, { readonly verified: boolean }>>;
  /** Equal to the e-mail until the person gives one, which brings up the name step. */
  readonly name: string;
  readonly picture?: string;
  readonly role?: "leadership" | "product management" | "marketing" | "design" | "sales" | "other";
  readonly profile?: { readonly handle?: string; readonly profileId: string };
  readonly publishingBeta?: boolean;
  /** Signatures for the support chat, where one is configured. */
  readonly chatHashes?: { readonly web: string; readonly ios: string; readonly android: string };
}

export interface AccountInfo {
  readonly legalConsentVersion: number;
  /** Present: the inbox is shown. Calls carry the ordinary token. */
  readonly inboxKey: string;
  readonly marketingOptIn?: boolean;
}

interface LibraryAssetBase {
  readonly name: string;
  readonly contentType: string;
  readonly width: number;
  readonly height: number;
  readonly aspectRatio: number;
  readonly createdAt: Time;
  readonly updatedAt: Time;
}

export interface LibraryImage extends LibraryAssetBase {
  readonly mediaKind: "image";
  readonly url: string;
}

export interface LibraryVideo extends LibraryAssetBase {
  readonly mediaKind: "video";
  readonly playbackId: PlaybackId;
  readonly videoId: AssetId;
  /** Seconds. */
  readonly duration: number;
  readonly frameRate: number;
}

export type LibraryAsset = LibraryImage | LibraryVideo;

export interface WorkspaceStyle {
  /** With `fonts`, since it travels without its document. */
  readonly style: StyleEntity;
  readonly updatedAt: Time;
}

/** Publishable: the document's `seqId` is above this one. */
export interface TemplateRecord {
  readonly documentId: DocumentId;
  readonly seqId: SeqId;
  readonly publishedAt: Time;
  readonly publishedBy: EditorId;
}

export interface Comment {
  readonly documentId: DocumentId;
  readonly editorId: EditorId;
  readonly slideId: SlideId;
  readonly message: Html;
  readonly parentId?: ObjectId;
  readonly mentions?: readonly EditorId[];
  readonly resolved?: boolean;
  readonly createdAt: Time;
  readonly updatedAt: Time;
}

/** Slide, then reaction type. */
export type Reactions = Readonly<Record<SlideId, Readonly<Record<string, readonly Reaction[]>>>>;

export interface Reaction {
  readonly editorId: EditorId;
  readonly name: string;
  readonly createdAt: Time;
}

export interface Participant {
  readonly editorId: EditorId;
  readonly name: string;
  readonly picture?: string;
  readonly color: string;
}

/** The fixed settings; views may keep further ones under keys of their own. */
export interface Preferences {
  allowsShareEmails: boolean;
  allowsAssignmentEmails: boolean;
  allowsCommentEmails: boolean;
  slackNotifications: boolean;
  autoSubscriptions: boolean;
  workspaceOrder: readonly WorkspaceId[];
  /** Hints the person has closed, such as "slack-notifications" or "quick-menu". */
  dismissedHints: readonly string[];
}

export interface Preference {
  readonly value: Preferences[keyof Preferences] | string | number;
}

/** Deleting it unfollows; the backend then makes no new one by itself. */
export interface DocumentSubscription {
  readonly documentId: DocumentId;
  readonly workspaceId: WorkspaceId;
  readonly name: string;
  readonly justification: SubscriptionReason;
}

export type SubscriptionReason =
  "comment" | "manual-subscription" | "slide-assignment" | "document-create" | "document-edit";

export type NotificationKind =
  | "comment-mention"
  | "comment-root"
  | "comment-reply"
  | "comment-resolved"
  | "subscription-comments"
  | "slide-reactions"
  | "marked-as-done"
  | "slide-assignment"
  | "document-share"
  | "workspace-invite"
  | "document-deleted"
  | "document-moved";

export interface Notification {
  readonly sentAt: Time;
  readonly title: Html;
  readonly content: Html;
  /** Empty when there is nothing that the person could open. */
  readonly actionUrl: string;
  readonly customAttributes: {
    readonly type: NotificationKind;
    readonly document?: {
      readonly documentId?: DocumentId;
      readonly workspaceId?: WorkspaceId;
      readonly slideId?: SlideId;
      readonly commentId?: ObjectId;
    };
    readonly actor?: {
      readonly username: string;
      readonly avatarUrl?: string;
      readonly color?: string;
      /** Their personal editor. */
      readonly editorId?: EditorId;
    };
    readonly richTitle?: Html;
    readonly richContent?: Html;
    readonly emoji?: string;
    readonly slidePreview?: string;
    readonly reason?: SubscriptionReason;
    /** The store it belongs to: "document-subscription" is the "subscribed" one, all others "user". */
    readonly source?: "document-subscription";
    readonly invitationId?: InvitationId;
    readonly invitationToken?: string;
  };
  readonly seenAt?: Time;
  readonly readAt?: Time;
}
