import type { CollectEvent } from "api/collector";
import type { ExportSettings, ExportStatus } from "api/exports";
import type {
  AssetId,
  ClientId,
  InvitationId,
  JobId,
  ManagedLinkId,
  ObjectId,
  PlaybackId,
  SeqId,
  ShareLinkId,
  Time,
  VisitorId,
} from "api/ids";
import type {
  AuthorizationState,
  GoogleSource,
  IntegrationContext,
  IntegrationId,
  IntegrationOperations,
} from "api/integrations";
import type { Brand, EmbedMetadata, GifPage, IconPage, PhotoPage } from "api/media";
import type {
  CompanySize,
  DocumentShare,
  EditorRole,
  Keyspace,
  KeyspaceObject,
  KeyspaceQuery,
  ObjectMap,
  PrimaryUse,
  SharePrivilege,
  Workspace,
  WorkspaceEditor,
  WorkspaceGuest,
} from "api/objects";
import type { ChannelAuth, ChannelName } from "api/realtime";
import type { TIMEFRAMES } from "api/rules/sharing";
import type { FontFace, UploadRequest, VideoUploadStatus } from "api/uploads";
import type { ErrorData } from "lib/error";
import type {
  AcceptedTransaction,
  DocumentId,
  DocumentValue,
  EditorId,
  EntityMap,
  FolderId,
  MediaSource,
  ResolvedSlide,
  SlideId,
  Transaction,
  UserId,
  WorkspaceId,
} from "model/types";

/** Every endpoint of the product's backend: POST, Transit JSON both ways; or GET with a query where `method` says so ("/media/..." answers plain JSON). `editorId` is the caller's own membership; the backend proves that from the token. For all: 401 = dead token, and only that (four tries, then the page refuses every call until a reload); 403 = right missing; 404 = no such thing; 429 = too often; 5xx and no answer = tried again. An entry's comment: what the backend does */
export interface Endpoints {
  // Session and account

  /** Checks the id token, finds or makes the person with their personal editor and both user-info objects, then answers */
  "/store-user-id-token": { params: { idToken: string }; answer: { editorId: EditorId; newUser: boolean } };
  /** Stores the accepted version and writes the account's user-info before it answers */
  "/update-legal-consent-version": { params: { version: number }; answer: { legalConsentVersion: number } };
  "/set-marketing-opt-in": { params: { optIn: boolean }; answer: void };
  /** Makes another verified address of the account its main one */
  "/set-user-email": { params: { email: string }; answer: void };
  /** Ends the account. A workspace it owns passes to the longest-standing admin, else member; one without other members is deleted */
  "/delete-user": { params: {}; answer: void };
  /** Keeps a crash or error report, at most 60 a minute from one address */
  "/report-error": { params: ErrorReport; answer: void };

  // Workspaces

  /** The person's memberships, oldest first; guest workspaces come from share-info objects instead */
  "/fetch-workspaces": { params: { userId: UserId }; answer: readonly Workspace[] };
  /** Makes workspace, owner's editor and keyspaces */
  "/create-workspace": { params: { name: string; userId: UserId; primaryUse?: PrimaryUse }; answer: Workspace };
  /** Owner only; all its documents and every member's workspace-record go */
  "/delete-workspace": { params: { editorId: EditorId }; answer: void };
  /** Owner and admins; 1 to 255 characters */
  "/set-workspace-name": { params: { editorId: EditorId; name: string }; answer: void };
  /** Owner and admins; addresses of the own asset storage only */
  "/set-workspace-picture": { params: { editorId: EditorId; url: string }; answer: void };
  "/set-workspace-company-size": { params: { editorId: EditorId; companySize: CompanySize }; answer: void };
  /** Owner and admins; viewers are then asked for consent */
  "/set-workspace-presentation-analytics-consent-collection": {
    params: { editorId: EditorId; enabled: boolean };
    answer: void;
  };
  /** Lets people of the caller's own verified mail domain find and join the workspace, or stops it */
  "/set-workspace-discoverable-domain": {
    params: { editorId: EditorId; discoverableDomain: boolean };
    answer: { discoverableDomains: readonly string[] };
  };
  /** A page that tells what single sign-on would need */
  "/create-sso-setup-link": { params: { editorId: EditorId }; answer: { url: string } };
  /** Workspaces open to the person's verified domain or with an invitation for them, less those they are in */
  "/fetch-joinable-workspaces": { params: {}; answer: readonly JoinableWorkspace[] };
  /** Joins by domain or invitation; joining twice gives the same membership */
  "/join-workspace": { params: { workspaceId: WorkspaceId; invitation?: InvitationId }; answer: Workspace };
  /** Joins by the token of an invitation mail */
  "/join-workspace-by-invitation": { params: { userId: UserId; invitationToken: string }; answer: Workspace };
  /** Gives what a share link's mail grants: the document, and with privilege "member" also the workspace */
  "/join-by-share-token": {
    params: { shareToken: string };
    answer: { documentId: DocumentId; workspaceId: WorkspaceId; workspace?: Workspace };
  };
  /** For a document the person has no record of: joins its workspace when it is open to them, else names a right they have already */
  "/join-workspace-by-document": {
    params: { documentId: DocumentId };
    answer: { workspace?: Workspace; viewer?: SharePrivilege };
  };
  /** Ends the membership of the personal editor's owner; harmless beside and after "/delete-editor" */
  "/leave-workspace": { params: { editorId: EditorId; workspaceId: WorkspaceId }; answer: void };

  // Members, invitations, guests

  "/fetch-editors": {
    params: { editorId: EditorId };
    answer: { editors: readonly WorkspaceEditor[]; guests: readonly WorkspaceGuest[] };
  };
  /** Owner gives any role (the old owner becomes admin); admins give admin and member; nobody changes the owner */
  "/set-editor-role": {
    params: { editorId: EditorId; targetEditorId: EditorId; memberRole: EditorRole };
    answer: void;
  };
  /** Ends a membership, and with `revokeShares` what was shared with the person; the private space waits for a return */
  "/delete-editor": { params: { editorId: EditorId; targetEditorId: EditorId; revokeShares: true }; answer: void };
  /** Invitations that are open or expired (after 14 days) */
  "/fetch-invitations": { params: { editorId: EditorId }; answer: readonly WorkspaceInvitation[] };
  /** Any member may. Invites everyone who can be invited, with a mail each; malformed addresses come back in `failedEmails`. With a document, the mail leads there */
  "/create-invitations": {
    params: { editorId: EditorId; emails: readonly string[]; documentId?: DocumentId };
    answer: { created: readonly WorkspaceInvitation[]; failedEmails: readonly string[] };
  };
  /** New mail, new term */
  "/resend-invitation": { params: { editorId: EditorId; email: string }; answer: void };
  "/revoke-invitation": { params: { editorId: EditorId; invitationId: InvitationId }; answer: void };
  /** Owner and admins; the answer is the new membership */
  "/convert-guest": { params: { editorId: EditorId; targetEditorId: EditorId }; answer: { editorId: EditorId } };
  /** Ends every share of the workspace's documents with the guest */
  "/remove-guest-access": { params: { editorId: EditorId; granteeEditorId: EditorId }; answer: void };

  // Documents

  /** The transactions after `offset`, in order, at most `limit` (3000); also the document connector's pull and the version history. Without "document:transaction-read": none, but the meta, so that the client changes to snapshots */
  "/fetch-document-details": {
    params: { editorId: EditorId; documentId: DocumentId; offset?: SeqId; limit?: number; withMeta?: true };
    answer: DocumentDetails;
  };
  /** The document now or at a version, filtered by the reader's right. Without a token: public documents and visits only */
  "/fetch-document-snapshot": { params: SnapshotRequest; answer: DocumentSnapshot };
  /** This and the next two need "document:transaction-read" */
  "/fetch-slide-versions": {
    params: { documentId: DocumentId; slideId: SlideId };
    /** There can be thousands, by few people. The times belong to the numbers before them. */
    answer: {
      versions: readonly (readonly [editorId: EditorId, seqIds: readonly SeqId[], createdAt: readonly Time[]])[];
    };
  };
  /** The slide and all that it needs, as they were */
  "/fetch-slide-version": {
    params: { documentId: DocumentId; slideId: SlideId; seqId: SeqId };
    answer: { entities: EntityMap };
  };
  /** The latest first, with those that have come back since */
  "/fetch-slide-deletions": { params: { documentId: DocumentId }; answer: { deletions: readonly SlideDeletion[] } };
  /** Those of the people whom a mention in the document would reach */
  "/filter-mentionable": {
    params: { documentId: DocumentId; candidates: readonly EditorId[] };
    answer: { mentionable: readonly EditorId[] };
  };
  /**
   * Appends one transaction; the same session and sequence again gets the same version. `meta.initial` makes the
   * document. Nobody sees it without those `following` it: all of them are appended, or none, and what one does and another
   * takes back is left out
   */
  "/push-transaction": {
    params: PushedTransaction & { editorId: EditorId; following?: readonly PushedTransaction[] };
    answer: { version: SeqId; following?: readonly SeqId[] };
  };
  /** Moves dirent, excerpt and record to another place of the same workspace and changes who may open the document, all at once */
  "/move-document": {
    params: { editorId: EditorId; documentId: DocumentId; folderId?: FolderId; targetKeyspace: Keyspace };
    answer: void;
  };
  "/publish-document": {
    params: { editorId: EditorId; documentId: DocumentId };
    answer: { documentId: DocumentId; public: boolean };
  };
  /** Anonymous reads fail at once; the visits stay */
  "/unpublish-document": {
    params: { editorId: EditorId; documentId: DocumentId };
    answer: { documentId: DocumentId; public: boolean };
  };
  /** Asks the operator to look again at a document marked unsafe */
  "/request-document-review": { params: { documentId: DocumentId }; answer: void };
  /** Starts a job */
  "/create-export-job": {
    params: ExportSettings & { editorId: EditorId; documentId: DocumentId };
    answer: { jobId: JobId };
  };
  "/fetch-export-job": { params: { editorId: EditorId; jobId: JobId }; answer: ExportStatus };

  // Templates

  /** Published gallery templates; the same seed gives the same order. Drafts only for accounts that may see them */
  "/templates": {
    method: "GET";
    params: {
      limit?: number;
      "order-seed"?: number;
      after?: string;
      "show-unpublished"?: true;
      "slide-limit"?: number;
    };
    answer: { templates: readonly Template[]; after?: string };
  };
  /** One template with all its slides */
  "/fetch-template": { params: { templateId: DocumentId }; answer: Template };
  "/fetch-template-categories": { params: {}; answer: readonly TemplateCategory[] };
  /** Makes the document's present state the one others use */
  "/publish-template": { params: { editorId: EditorId; documentId: DocumentId }; answer: { seqId: SeqId } };
  /** Puts one of the built-in decks into the workspace */
  "/add-sample-deck": { params: { editorId: EditorId; slug: string }; answer: { documentId: DocumentId } };

  // Synchronised objects and realtime

  /** What changed after `sinceVersion` (-1 nothing yet, -2 everything); the whole set when the checkpoint differs */
  "/pull-objects": {
    params: {
      editorId: EditorId;
      keyspace: Keyspace;
      sinceVersion: number;
      checkpoint?: string;
      query?: KeyspaceQuery;
    };
    answer: { version: number; objects: ObjectMap; full: false; checkpoint: string };
  };
  /** Takes each entry by itself; one that is refused comes back with its stored value at the next pull, never as an error */
  "/push-objects": {
    params: { editorId: EditorId; keyspace: Keyspace; objects: ObjectMap; version: number; writerId: string };
    answer: { version: number };
  };
  /** One object whole, excerpts with their slide */
  "/fetch-object": { params: { editorId: EditorId; keyspace: Keyspace; objectId: ObjectId }; answer: KeyspaceObject };
  /** Signs a subscription when the caller may read what the channel names */
  "/authorize-channel": {
    params: { channelName: ChannelName; clientId: ClientId; socketId: string };
    answer: ChannelAuth;
  };
  /** The document's call: its address and a token for this window */
  "/join-room": {
    params: { editorId: EditorId; documentId: DocumentId; clientId: ClientId; create: true };
    answer: { url: string; token: string };
  };

  // Sharing

  /** All links with "link:list", else the caller's own; never 403 for a reader */
  "/fetch-share-links": {
    params: { documentId: DocumentId; editorId?: EditorId; userId?: UserId };
    answer: { shareLinks: readonly ShareLink[] };
  };
  /** One link for each address, with mail, notification and share-info; refused addresses come back */
  "/create-share-link": {
    params: {
      editorId: EditorId;
      documentId: DocumentId;
      slideId?: SlideId;
      privilege: SharePrivilege;
      invitees: readonly { email: string }[];
    };
    answer: { created: readonly ShareLink[]; failed: readonly { email: string }[] };
  };
  /** "link:modify", or the link's maker */
  "/set-share-link-privilege": {
    params: { editorId: EditorId; shareLinkId: ShareLinkId; privilege: SharePrivilege };
    answer: void;
  };
  /** The person's open window loses access at its next pull */
  "/revoke-share-link": { params: { editorId: EditorId; shareLinkId: ShareLinkId }; answer: void };
  /** Brings the same link back with its privilege */
  "/unrevoke-share-link": { params: { editorId: EditorId; shareLinkId: ShareLinkId }; answer: void };
  /** Only for the person the link is for */
  "/leave-presentation": { params: { editorId: EditorId; shareLinkId: ShareLinkId }; answer: void };
  /** Deletes the caller's share-info of the folder */
  "/leave-shared-folder": { params: { editorId: EditorId; folderId: FolderId }; answer: void };
  "/fetch-managed-links": { params: { documentId: DocumentId; editorId: EditorId }; answer: readonly ManagedLink[] };
  /** Makes an unguessable slug */
  "/create-managed-link": {
    params: { documentId: DocumentId; editorId: EditorId } & ManagedLinkForm;
    answer: ManagedLink;
  };
  /** Changes what is sent, perhaps nothing */
  "/update-managed-link": {
    params: { linkId: ManagedLinkId; editorId: EditorId } & Partial<ManagedLinkForm>;
    answer: void;
  };
  "/enable-managed-link": { params: { linkId: ManagedLinkId; editorId: EditorId }; answer: void };
  "/disable-managed-link": { params: { linkId: ManagedLinkId; editorId: EditorId }; answer: void };
  /** The visits stay in the document's totals */
  "/delete-managed-link": { params: { linkId: ManagedLinkId; editorId: EditorId }; answer: void };

  // Viewer analytics

  /** Keeps one viewer event; person from the token, link from the page's address. `shutOut`: the sender can't open it */
  "/collect": { params: CollectEvent; answer: { shutOut: boolean } };
  /** Visits without a log-in through the public link, or one managed link's */
  "/presentation-analytics/fetch-external-visits": {
    params: { userId: UserId; documentId: DocumentId; timeframe?: Timeframe; cursor?: string; linkId?: ManagedLinkId };
    answer: VisitsAnswer;
  };
  /** Views by people of the workspace */
  "/presentation-analytics/fetch-internal-views": {
    params: { documentId: DocumentId; userId: UserId; cursor?: string };
    answer: ViewsPage<Viewing>;
  };
  /** Signed-in people who came by the public link */
  "/presentation-analytics/fetch-public-views": {
    params: { documentId: DocumentId; userId: UserId; cursor?: string };
    answer: ViewsPage<Viewing>;
  };
  "/presentation-analytics/fetch-managed-links": {
    params: { documentId: DocumentId; userId: UserId };
    answer: { links: ViewsPage<ManagedLink & { lastVisitedAt?: Time }> };
  };
  /** The views modal's lists; pages from 1, 50 rows each */
  "/presentation-analytics/fetch-views": {
    params: { documentId: DocumentId; editorId: EditorId; pageNumber: number; public: boolean };
    answer: {
      views: readonly Viewing[];
      total: number;
      publicTotal: number;
      viewers: readonly Viewer[];
      more: boolean;
    };
  };
  /** The views modal's list of one link; pages from 0 */
  "/presentation-analytics/fetch-managed-link-views": {
    params: { linkId: ManagedLinkId; documentId: DocumentId; editorId: EditorId; pageNumber: number };
    answer: { views: readonly Viewing[]; total: number; more: boolean };
  };
  /** The deck as a visitor saw it */
  "/presentation-analytics/fetch-document-snapshot-with-seq-id": {
    params: { documentId: DocumentId; seqId: SeqId };
    answer: DocumentSnapshot;
  };

  // Uploads and video

  /** A signed address for one PUT, bound to id, type, size and person */
  "/asset/upload-url": { params: UploadRequest; answer: { url: string } };
  /** Reads the names, style and weight of an uploaded font of the caller's own */
  "/process-font": { params: { contentType: string; url: string }; answer: FontFace };
  /** An address that takes the video itself; each call for the same asset gives a new one */
  "/mux/upload-url": {
    params: UploadRequest & { editorId: EditorId; documentId: DocumentId };
    answer: { url: string; jobId: JobId };
  };
  /** Takes a stored asset as video */
  "/mux/create-job": {
    params: { assetId: AssetId; editorId: EditorId; documentId?: DocumentId };
    answer: { jobId: JobId };
  };
  "/mux/status": { params: { editorId: EditorId; jobId: JobId }; answer: VideoUploadStatus };
  /** For whoever may read a document or library that holds the video, also without a log-in */
  "/mux/playback-token": {
    params: { type: "stream" | "animated" | "thumbnail"; playbackId: PlaybackId; visit?: string };
    answer: { token: string };
  };

  // Media search

  "/media/unsplash/search/search/photos": {
    method: "GET";
    params: { query: string; page?: number; per_page?: number };
    answer: PhotoPage;
  };
  "/media/giphy/search": { method: "GET"; params: { query: string; offset?: number; limit?: number }; answer: GifPage };
  /** Without a category, several mixed */
  "/media/icons8/search": {
    method: "GET";
    params: { query: string; offset?: number; limit?: number; category?: string };
    answer: IconPage;
  };
  /** Nothing for a domain without a brand, as most are: an error would stand in the page's console. */
  "/media/brandfetch/search": { method: "GET"; params: { domain: string }; answer: Brand | undefined };
  /** Tells the photo service that a picture is used, at the service's own host only */
  "/media/report-use": { params: { mediaSource: MediaSource; reportValue: string }; answer: void };
  /** What a web page says of itself; never an address inside the network */
  "/media/embed-metadata": { params: { url: string }; answer: EmbedMetadata };

  // Integrations

  "/integration/get-auth-url": {
    params: {
      integration: IntegrationId;
      options: { state?: AuthorizationState; redirect: string };
      context: IntegrationContext;
    };
    answer: { url: string };
  };
  /** Takes the code that came back; the state counts once and for its person */
  "/integration/complete-auth": {
    params: { integration: IntegrationId; code: string; state: string; redirect: string; context: IntegrationContext };
    answer: void;
  };
  "/integration/connect": {
    params: { integration: "chartmogul"; credentials: { apiKey: string }; context: IntegrationContext };
    answer: void;
  };
  "/integration/status": {
    params: { integration: IntegrationId; context: IntegrationContext };
    answer: { connected: boolean; userName?: string; teamName?: string };
  };
  "/integration/disconnect": { params: { integration: IntegrationId; context: IntegrationContext }; answer: void };
  "/integration/request": IntegrationRequest;
  /** Changes Google's code into an access token with the secret that only the backend has */
  "/integration/exchange-google-code": {
    params: { source: GoogleSource; code: string; codeVerifier: string; redirect: string };
    answer: { accessToken: string };
  };
}

export type Path = keyof Endpoints;

export type Answer<Called extends Path> = Endpoints[Called]["answer"];

export interface ApiRequest<Called extends Path = Path> {
  readonly path: Called;
  readonly params: Readonly<Endpoints[Called]["params"]>;
  readonly signal?: AbortSignal;
  /** Adds to the data of a refused request's error. */
  readonly errorDataFn?: (data: ErrorData) => Partial<ErrorData>;
}

/** `request` of "app/services/api-client", as `sync` is given it. */
export type RequestFn = <Called extends Path>(request: ApiRequest<Called>) => Promise<Answer<Called>>;

export type GetPath = { [Name in Path]: Endpoints[Name] extends { method: "GET" } ? Name : never }[Path];

type IntegrationRequest = {
  [Operation in keyof IntegrationOperations]: {
    params: {
      integration: IntegrationOperations[Operation]["integration"];
      operation: Operation;
      parameters: IntegrationOperations[Operation]["parameters"];
      context: IntegrationContext;
    };
    answer: IntegrationOperations[Operation]["answer"];
  };
}[keyof IntegrationOperations];

/** A transaction that changed how a slide looks. */
export interface SlideVersion {
  readonly seqId: SeqId;
  readonly editorId: EditorId;
  readonly createdAt: Time;
}

export interface SlideDeletion {
  readonly slideId: SlideId;
  readonly editorId: EditorId;
  readonly createdAt: Time;
  /** In the list, from 0. */
  readonly place: number;
  /** Some of the slides before it, the nearest first. */
  readonly preceding: readonly SlideId[];
}

/** Endpoints that also answer without a token. */
export type PublicPath =
  | "/fetch-document-snapshot"
  | "/mux/playback-token"
  | "/collect"
  | "/report-error"
  | "/media/unsplash/search/search/photos"
  | "/media/giphy/search"
  | "/media/icons8/search"
  | "/media/brandfetch/search";

/** Body of a refused log-in. */
export interface SsoRequired {
  readonly ssoEnabled: true;
  readonly domain: string;
}

/** Body of a refused document. "request-code": the visit's token is missing or old, the link asks again. */
export interface AccessErrorBody {
  readonly code: "no-access" | "request-code";
  readonly reason?: "deleted" | "moved";
  /** Told to those only who may open it there. */
  readonly movedTo?: { readonly workspaceId: WorkspaceId; readonly documentId: DocumentId };
  readonly ownerName?: string;
  readonly email?: string;
  readonly workspaceName?: string;
  readonly workspacePicture?: string;
}

export interface ErrorReport {
  readonly message: string;
  readonly stack?: string;
  readonly data?: Readonly<Record<string, unknown>>;
  readonly clientId?: ClientId;
  readonly version: string;
}

export interface JoinableWorkspace {
  readonly workspaceId: WorkspaceId;
  readonly name: string;
  readonly picture?: string;
  readonly color: string;
  readonly membersCount: number;
  readonly ownerName: string;
  readonly invited: boolean;
  readonly invitation?: InvitationId;
}

export interface WorkspaceInvitation {
  readonly invitationId: InvitationId;
  readonly email: string;
  readonly status: "pending" | "expired";
}

export type DocumentPermission =
  | "document:read"
  | "document:transaction-read"
  | "document:write"
  | "document:comment"
  | "document:publish"
  | "document:delete"
  | "link:list"
  | "link:create"
  | "link:modify"
  | "analytics:read";

/** What the document is for this caller. Without a log-in only the first five. */
export interface DocumentMeta {
  readonly permissions: ReadonlySet<DocumentPermission>;
  /** The name in its dirent. */
  readonly title: string;
  readonly public: boolean;
  readonly unsafe?: boolean;
  /** Public pages carry the product's logo and banner: on the free plan. */
  readonly showLogo?: boolean;
  readonly workspaceId?: WorkspaceId;
  readonly privilege?: DocumentShare["privilege"];
  readonly createdBy?: { readonly editorId: EditorId; readonly name: string };
}

/** A transaction as the backend keeps it. `sessionId` and `sequence` tell a client its own. */
export interface StoredTransaction extends AcceptedTransaction {
  readonly sessionId: string;
  readonly sequence: number;
}

/** Session and sequence number tell it apart, whichever window sends it and however often. */
export interface PushedTransaction extends Pick<StoredTransaction, "sessionId" | "sequence"> {
  readonly transaction: Transaction;
}

export interface DocumentDetails {
  readonly documentDetails: readonly StoredTransaction[];
  readonly more: boolean;
  readonly limit: number;
  readonly meta?: DocumentMeta;
}

export interface SnapshotRequest {
  readonly documentId: DocumentId;
  readonly editorId?: EditorId;
  readonly snapshotVersion?: SeqId;
  readonly withPermissions?: true;
  /** The page is an embed, and asks without a log-in. */
  readonly fetchFlag?: boolean;
  /** Counts visits; no right follows from it. */
  readonly visitorId?: VisitorId;
  readonly userId?: UserId;
  /** From the address of a managed link's visit. */
  readonly visit?: string;
}

export interface DocumentSnapshot {
  readonly version: SeqId;
  readonly data: DocumentValue;
  readonly meta: DocumentMeta;
}

/** A template's id is its document's id. */
export interface Template {
  readonly id: DocumentId;
  readonly documentId: DocumentId;
  readonly name: string;
  readonly description?: string;
  /** At most `slide-limit` of them. */
  readonly slides: readonly ResolvedSlide[];
  readonly slideCount: number;
  /** Plain ones in its styles, which layout ideas take from too. They are no part of the template that people see. */
  readonly everydaySlides?: readonly ResolvedSlide[];
  readonly preview?: string;
  readonly previewImage?: string;
  readonly previewVideo?: string;
  readonly badgeUntil?: Time;
  readonly updatedAt: Time;
  readonly order: number;
  readonly categoryKeys: readonly string[];
  readonly profileId?: string;
  readonly creatorName?: string;
  readonly creatorUsername?: string;
  readonly creatorPicture?: string;
  readonly creatorDetails?: string;
  readonly creatorUserId?: UserId;
}

export interface TemplateCategory {
  readonly categoryKey: string;
  readonly name: string;
  readonly description: string;
  readonly templateIds: readonly DocumentId[];
}

export interface ShareLink {
  readonly shareLinkId: ShareLinkId;
  readonly createdBy: EditorId;
  readonly shareeEmail: string;
  /** Absent: the invitation is pending. */
  readonly userName?: string;
  readonly userEmail?: string;
  readonly access: SharePrivilege;
  readonly you: boolean;
  readonly picture?: string;
  readonly color?: string;
}

export interface ManagedLinkForm {
  readonly name: string;
  readonly accessCodeEnabled: boolean;
  readonly accessCode: string;
  /** Not sent: true. */
  readonly advancedTracking?: boolean;
  /** Not sent: what the workspace has set. */
  readonly consentCollection?: boolean;
}

export interface ManagedLink extends Required<ManagedLinkForm> {
  readonly linkId: ManagedLinkId;
  readonly slug: string;
  readonly disabled: boolean;
  readonly views: number;
  readonly createdAt: Time;
}

export type Timeframe = (typeof TIMEFRAMES)[number];

export interface ViewsPage<Entry> {
  readonly entries: readonly Entry[];
  readonly cursor?: string;
  readonly total: number;
}

export interface VisitsAnswer {
  readonly visitsChart: VisitsChart;
  readonly visits: ViewsPage<Visit>;
  /** One link's only: views of each slide, and the slides as they are now. */
  readonly slideViews?: {
    readonly views: readonly { readonly slideIndex: number; readonly views: number }[];
    readonly slides: readonly ResolvedSlide[];
  };
}

/** Points in time order from the period's start: visits, of them first ones, slides opened. */
export interface VisitsChart {
  readonly interval: "hour" | "day" | "week" | "month";
  readonly data: readonly {
    readonly date: Time;
    readonly count: number;
    readonly firstCount: number;
    readonly secondCount: number;
  }[];
}

/** One visit without a log-in. Location is a fixed text here. */
export interface Visit {
  readonly id: string;
  readonly time: Time;
  readonly device: "mobile" | "desktop";
  readonly browser: string;
  readonly location: string;
  readonly tracking: "advanced" | "basic";
  readonly seqId: SeqId;
  readonly slideCount: number;
  /** By slide index: when it was opened. */
  readonly slides: Readonly<Record<number, readonly Time[]>>;
}

/** One viewing session. */
export interface Viewing {
  readonly id: string;
  readonly sessionId: string;
  readonly viewedAt: Time;
  readonly editorId?: EditorId;
  readonly name?: string;
  readonly email?: string;
  readonly device: "mobile" | "desktop" | "Unknown";
  readonly deviceDetail: string;
  readonly linkId?: ManagedLinkId;
  readonly viaPublicLink?: boolean;
}

export interface Viewer extends Pick<Viewing, "name" | "email"> {
  readonly editorId: EditorId;
  readonly lastViewedAt: Time;
}

/** Test control, answered only when the backend is started with OSTREL_TEST_FAULTS=1: POST "/test/faults" sets the list. */
export interface Fault {
  readonly path: string;
  readonly status?: number;
  readonly delay?: number;
  readonly drop?: "request" | "answer";
  /** Not given: until the list is set again. */
  readonly times?: number;
}
