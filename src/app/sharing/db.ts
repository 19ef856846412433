import type { ManagedLink, ShareLink } from "api/endpoints";
import type { ManagedLinkId, ShareLinkId } from "api/ids";
import { currentEditorId } from "app/account/auth";
import type { ShareDialogState } from "app/sharing/links/core";
import type { AppState } from "app/state";
import type { RemoteDataEntry } from "lib/remote-data";
import type { DocumentId, EditorId } from "model/types";

interface Lists {
  readonly shareLinks: ShareLink;
  readonly managedLinks: ManagedLink;
}
export type ListName = keyof Lists;
export type LinkList<Name extends ListName> = RemoteDataEntry<readonly Lists[Name][]>;

/** A change to a link that is shown while the backend hasn't answered. Without `change` the link goes. */
export interface Wish {
  readonly id: ShareLinkId | ManagedLinkId;
  readonly change?: Partial<ShareLink & ManagedLink>;
}

/** The lists hold only what the backend has confirmed, so a change that fails goes back by itself. */
export type SharingState = { readonly [Name in ListName]: Readonly<Record<DocumentId, LinkList<Name>>> } & {
  readonly dialog: ShareDialogState;
  readonly wishes: readonly Wish[];
  /** Of the form of a managed link. */
  readonly saving?: "running" | "failed";
};

declare module "app/state" {
  interface AppState {
    /** Absent: nothing has been loaded. */
    readonly sharing?: SharingState;
  }
}

const untouched: SharingState = {
  dialog: { tab: "invite", inviteOnly: false, sending: false },
  shareLinks: {},
  managedLinks: {},
  wishes: [],
};

export const sharingOf = (db: AppState): SharingState => db.sharing ?? untouched;

export function withSharing(db: AppState, change: Partial<SharingState>): AppState {
  return { ...db, sharing: { ...sharingOf(db), ...change } };
}

export function withList<Name extends ListName>(
  db: AppState,
  name: Name,
  documentId: DocumentId,
  change: Partial<LinkList<Name>>,
): AppState {
  const lists = sharingOf(db)[name];
  return withSharing(db, { [name]: { ...lists, [documentId]: { ...lists[documentId], ...change } } });
}

/** What the calls about a document begin with; a tab's document may lie in another workspace than the current one. */
export function askingFor(db: AppState, documentId: DocumentId = db.document?.id ?? "") {
  const editorId: EditorId = db.tabs.documents[documentId]?.editorId ?? currentEditorId(db) ?? "";
  return { documentId, editorId };
}
