import type { Answer, DocumentMeta, WorkspaceInvitation } from "api/endpoints";
import type { Connection } from "api/identity";
import type { SeqId, VisitorId } from "api/ids";
import type { AccountInfo, KeyspaceScope, ObjectMap, UserInfo, Workspace } from "api/objects";
import type { OnboardingState } from "app/account/onboarding/db";
import type { DocumentPresenceState, PresenceState } from "app/collaboration/presence/core";
import type { RequestKey } from "app/dashboard/workspace/requests";
import type { LiveQueries } from "app/documents/objects/core";
import type { ManagerId, SyncStatus } from "app/documents/sync/core";
import type { HistoryStacks } from "app/documents/undo/types";
import type { EditorState } from "app/editor/db";
import type { FrameState } from "app/frame/db";
import type { OpenModal } from "app/frame/modal/core";
import type { DocumentTab } from "app/frame/page/core";
import type { PageState } from "app/frame/page/db";
import type { PopoverState } from "app/frame/popover/core";
import type { ImporterState } from "app/import-export/importer/core";
import type { DevFlagName } from "app/services/dev-flags";
import type { FlagLayers } from "app/services/feature-flags/core";
import type { FontUpload } from "app/slides/fonts/upload";
import type { Config } from "lib/config";
import type { LoggingSettings } from "lib/logging";
import type { RouteState } from "lib/router";
import type { DocumentId, EditorId, EntityMap, SlideId, Sources, Transaction, WorkspaceId } from "model/types";
import type { Subs } from "store/registry";

export interface AppState extends FrameState {
  readonly config: Config;
  readonly route?: RouteState;
  readonly page: PageState;
  readonly online: boolean;
  readonly session: Session;
  readonly workspaces: Workspaces;
  readonly onboarding?: OnboardingState;
  readonly logging: LoggingSettings;
  readonly featureFlags: FlagLayers;
  readonly devFlags: { readonly [Name in DevFlagName]?: boolean };

  /** The clock and new ids for pure functions; tests give fixed ones. */
  readonly sources: Sources;
  /** Absent on pages without a document. */
  readonly document?: OpenDocument;
  /** Shown besides the open one, never edited. */
  readonly secondaryDocument?: OpenDocument;
  readonly fontUpload?: FontUpload;
  /** What the event being handled has changed so far: `withTransaction` adds to it; after the handler it is recorded for undo and handed to the document's manager. */
  readonly transaction?: Transaction;
  /** Documents that this window has made or changed, for their cards. */
  readonly localDocuments?: Readonly<Record<DocumentId, LocalDocument>>;
  readonly histories: Readonly<Record<DocumentId, HistoryStacks>>;
  /** By scope and id; with unsent writes. */
  readonly objects: { readonly [Scope in KeyspaceScope]?: Readonly<Record<string, ObjectMap>> };
  /** Ids of the keyspaces that have been pulled: in any other, no objects don't mean that it is empty. */
  readonly knownKeyspaces?: Readonly<Record<string, true>>;
  /** By scope and id. */
  readonly liveQueries: { readonly [Scope in KeyspaceScope]?: Readonly<Record<string, Partial<LiveQueries>>> };
  readonly presence: {
    readonly documents: Readonly<Record<DocumentId, DocumentPresenceState>>;
    readonly slides: Readonly<Record<SlideId, PresenceState>>;
    /** The person has switched others off on the canvas. */
    readonly collaboratorsHidden?: boolean;
  };
  /** Failures that no success has followed yet. */
  readonly syncErrors: readonly SyncStatus[];
  /** The open managers whose unsent changes would not survive a reload. */
  readonly unstoredManagers?: readonly ManagerId[];

  /** The last one is on top. */
  readonly modals: readonly OpenModal[];
  readonly popover: PopoverState;

  /** Documents open in the window, and their order in the tab bar. */
  readonly tabs: {
    readonly documents: Readonly<Record<DocumentId, DocumentTab>>;
    readonly order: readonly DocumentId[];
  };

  /** Of the last PowerPoint import. */
  readonly pptxImporter?: ImporterState;

  readonly editors: Readonly<Record<DocumentId, EditorState>>;
  /** Of the slide on the screen, px. */
  readonly canvas: { readonly width: number; readonly height: number };
}

/** The person signed in. */
export interface Session {
  readonly user?: UserInfo;
  readonly account?: AccountInfo;
  /** Known before `user`. */
  readonly personalEditorId?: EditorId;
  readonly connection?: Connection;
  /** Made by this log-in. */
  readonly newUser: boolean;
  /** The personal editor was not known on this device; first-load measures say so. */
  readonly freshSignIn: boolean;
  /** Of a browser that nobody is signed in to. */
  readonly visitorId?: VisitorId;
}

export interface Workspaces {
  readonly byId: Readonly<Record<WorkspaceId, Workspace>>;
  readonly loaded: boolean;
  readonly currentId?: WorkspaceId;
  readonly invitations: Readonly<Record<WorkspaceId, readonly WorkspaceInvitation[]>>;
  /** As they were fetched last. */
  readonly people?: Readonly<Record<WorkspaceId, Answer<"/fetch-editors">>>;
  /** `people` and `invitations` may be old. */
  readonly membersOffline?: boolean;
  readonly moveStatus?: "loading" | "error";
  /** Of the members' page and the settings, while a call runs and after it failed. */
  readonly requests?: Readonly<Partial<Record<RequestKey, "loading" | "error">>>;
  readonly invite?: Subs["workspace/invite-status"][1];
  /** Guests about whom a request is on its way. */
  readonly guestRequests?: ReadonlySet<EditorId>;
  /** Of the person's company, for a workspace that they are about to make. */
  readonly brandDetails?: { readonly name: string; readonly logo?: string };
}

export interface OpenDocument {
  readonly id: DocumentId;
  /** With every change of this window, sent or not. */
  readonly entities: EntityMap;
  readonly meta?: DocumentMeta;
  readonly seqId?: SeqId;
}

export interface LocalDocument {
  readonly entities: EntityMap;
  /** The backend's version on which the change was made. */
  readonly seqId: SeqId;
}
