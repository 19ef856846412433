// What lies where in the current workspace, read once from the keyspaces for all lists, menus and moves.
import type { ObjectId } from "api/ids";
import type {
  Dirent,
  DocumentDirent,
  DocumentRecord,
  DocumentShare,
  FolderDirent,
  FolderShare,
  Keyspace,
  ObjectKind,
  ObjectMap,
  SharePrivilege,
} from "api/objects";
import type { DashboardEntry, FolderNode, SpaceKind, TrashEntry } from "app/dashboard/core";
import { splitLeadingEmoji } from "app/dashboard/folder-name";
import { keyspaceObjects, liveObjects } from "app/documents/objects/core";
import type { AppState } from "app/state";
import type { DocumentId, EditorId, FolderId } from "model/types";

export interface Catalogue {
  /** Top-level folders by name. This, `folders` and `entries`: without what is in the trash. */
  readonly trees: { readonly [Space in SpaceKind]: readonly FolderNode[] };
  readonly folders: ReadonlyMap<FolderId, FolderNode>;
  readonly entries: ReadonlyMap<DocumentId, DashboardEntry>;
  /** What was put into the trash, without what lies inside it. */
  readonly trash: readonly TrashEntry[];
  /** In the trash by themselves or with their folder. */
  readonly trashedEntries: ReadonlyMap<DocumentId, DashboardEntry>;
}

/** One keyspace's objects, sorted by what they are for. */
interface Listing {
  readonly dirents: ReadonlyMap<ObjectId, Dirent>;
  /** Under `undefined` the top level. */
  readonly children: ReadonlyMap<FolderId | undefined, readonly (readonly [ObjectId, Dirent])[]>;
  readonly excerpts: ReadonlyMap<DocumentId, { readonly excerptId: ObjectId; readonly seqId: number }>;
  readonly records: ReadonlyMap<DocumentId, DocumentRecord>;
  readonly folderShares: readonly FolderShare[];
  readonly documentShares: ReadonlyMap<DocumentId, DocumentShare>;
  readonly names: ReadonlyMap<EditorId, string>;
}

/** Until the backend has refused one of two moves, a folder may be missing or inside itself: nothing vanishes for that. */
function soundParent(dirents: Listing["dirents"], id: ObjectId, { parent, entryType }: Dirent): FolderId | undefined {
  if (parent === undefined || dirents.get(parent)?.entryType !== "folder") return undefined;
  if (entryType === "document") return parent;
  const seen = new Set<FolderId>();
  for (let at: FolderId | undefined = parent; at && !seen.has(at); at = dirents.get(at)?.parent) seen.add(at);
  return seen.has(id) ? undefined : parent;
}

function childrenOf(dirents: Listing["dirents"]): Listing["children"] {
  const children = new Map<FolderId | undefined, (readonly [ObjectId, Dirent])[]>();
  for (const [id, dirent] of dirents) {
    const parent = soundParent(dirents, id, dirent);
    const siblings = children.get(parent) ?? [];
    siblings.push([id, dirent]);
    children.set(parent, siblings);
  }
  return children;
}

function readListing(objects: ObjectMap): Listing {
  const all = <Kind extends ObjectKind>(kind: Kind) => Object.entries(liveObjects(objects, kind));
  const dirents = new Map(all("dirent").map(([id, { data }]) => [id, data]));
  const shares = all("share-info").map(([, { data }]) => data);
  return {
    dirents,
    children: childrenOf(dirents),
    excerpts: new Map(all("excerpt").map(([id, { data }]) => [data.documentId, { excerptId: id, seqId: data.seqId }])),
    records: new Map(all("document-record").map(([, { data }]) => [data.documentId, data])),
    folderShares: shares.filter((share) => "itemId" in share),
    documentShares: new Map(shares.flatMap((share) => ("itemId" in share ? [] : [[share.documentId, share]]))),
    names: new Map(all("editor-record").map(([, { data }]) => [data.editorId, data.name ?? data.email])),
  };
}

const listings = new WeakMap<ObjectMap, Listing>();

export function listingOf(state: Pick<AppState, "objects">, keyspace: Keyspace): Listing {
  const objects = keyspaceObjects(state, keyspace);
  const listing = listings.get(objects) ?? readListing(objects);
  listings.set(objects, listing);
  return listing;
}

let collator: Intl.Collator | undefined;

export function compareNames(a: string, b: string): number {
  collator ??= new Intl.Collator(undefined, { numeric: true, sensitivity: "base" });
  return collator.compare(a, b);
}

const byName = (a: FolderNode, b: FolderNode) => compareNames(a.displayName, b.displayName);

/** What holds for everything below one folder. */
interface Branch {
  readonly listing: Listing;
  readonly keyspace: Keyspace;
  readonly space: SpaceKind;
  readonly access: Exclude<SharePrivilege, "member">;
  readonly marks?: Partial<DashboardEntry>;
  readonly sharedWithOthers?: boolean;
  /** The highest place that the person may put things: the top of the space, or a folder shared with them. */
  readonly top?: FolderId;
  readonly parent?: FolderId;
  readonly inTrash?: boolean;
}

/** Each field by name: copying the entries of a large workspace and adding to the copies would hold its first view up. */
function entryOf({ listing, keyspace, space, access, marks, parent }: Branch, id: ObjectId, dirent: DocumentDirent) {
  const { documentId } = dirent;
  const record = listing.records.get(documentId);
  const excerpt = listing.excerpts.get(documentId);
  return {
    id,
    entryType: dirent.entryType,
    documentId,
    documentType: dirent.documentType,
    name: dirent.name,
    trashedAt: dirent.trashedAt,
    trashedBy: dirent.trashedBy,
    parent,
    keyspace,
    space,
    access,
    createdAt: record?.createdAt,
    createdBy: record?.createdBy,
    updatedAt: record?.updatedAt,
    public: record?.public ?? false,
    excerptId: excerpt?.excerptId,
    seqId: excerpt?.seqId,
    ...marks,
  } satisfies DashboardEntry;
}

class Collector {
  readonly folders = new Map<FolderId, FolderNode>();
  readonly entries = new Map<DocumentId, DashboardEntry>();
  readonly trashedEntries = new Map<DocumentId, DashboardEntry>();
  readonly trash: TrashEntry[] = [];

  /** Gives the folders directly in `branch.parent`. */
  addContents(branch: Branch): readonly FolderNode[] {
    const folders: FolderNode[] = [];
    for (const [id, dirent] of branch.listing.children.get(branch.parent) ?? []) {
      if (dirent.entryType === "document") this.addDocument(branch, id, dirent);
      else folders.push(this.addFolder(branch, id, dirent));
    }
    return folders.filter(({ trashedAt }) => trashedAt === undefined).sort(byName);
  }

  addDocument(branch: Branch, id: ObjectId, dirent: DocumentDirent): void {
    const entry = entryOf(branch, id, dirent);
    const inTrash = branch.inTrash || dirent.trashedAt !== undefined;
    (inTrash ? this.trashedEntries : this.entries).set(entry.documentId, entry);
    this.#noteTrashed(branch, entry);
  }

  addFolder(branch: Branch, id: FolderId, dirent: FolderDirent): FolderNode {
    const { keyspace, space, parent, listing } = branch;
    const inTrash = branch.inTrash || dirent.trashedAt !== undefined;
    const sharedWithOthers =
      space === "private" && (branch.sharedWithOthers || listing.folderShares.some(({ itemId }) => itemId === id));
    const children = this.addContents({ ...branch, parent: id, inTrash, sharedWithOthers });
    const access = branch.access === "edit" ? "edit" : "view";
    const name = splitLeadingEmoji(dirent.name);
    const folder = { ...dirent, ...name, id, parent, keyspace, space, access, sharedWithOthers, children } as const;
    if (!inTrash) this.folders.set(id, folder);
    this.#noteTrashed(branch, folder);
    return folder;
  }

  #noteTrashed({ access, listing, parent, inTrash, top, marks }: Branch, entry: DashboardEntry | FolderNode): void {
    const { trashedAt } = entry;
    if (trashedAt === undefined || access !== "edit" || marks?.shared) return;
    const folderName = parent && listing.dirents.get(parent)?.name.trim();
    this.trash.push({ ...entry, trashedAt, folderName, restoresTo: inTrash ? top : parent });
  }
}

/** A document that is reached in two ways is listed by the one that comes later here. */
function readCatalogue(state: AppState): Catalogue {
  const found = new Collector();
  const workspaceId = state.workspaces.currentId ?? "";
  const editorId = state.workspaces.byId[workspaceId]?.editorId;
  const branchOf = (keyspace: Keyspace, space: SpaceKind): Branch => {
    return { listing: listingOf(state, keyspace), keyspace, space, access: "edit" };
  };

  const own = branchOf(["user-vspace", state.session.user?.userId ?? ""], "shared");
  for (const [id, dirent] of own.listing.dirents) {
    const share = dirent.entryType === "document" ? own.listing.documentShares.get(dirent.documentId) : undefined;
    if (dirent.entryType !== "document" || share?.workspace.workspaceId !== workspaceId) continue;
    const { privilege: access, sharedBy, shareId } = share;
    found.addDocument({ ...own, access, marks: { shared: true, sharedBy, shareId } }, id, dirent);
  }
  if (!editorId) return { ...found, trees: { workspace: [], shared: [], private: [] } };

  const everyone = branchOf(["workspace", workspaceId], "workspace");
  const workspace = found.addContents(everyone);

  const shares = everyone.listing.folderShares.filter(({ memberId }) => memberId === editorId);
  const mayEdit = ({ privilege }: FolderShare) => Number(privilege === "edit");
  const bestShares = new Map(shares.toSorted((a, b) => mayEdit(a) - mayEdit(b)).map((one) => [one.itemId, one]));
  const shared = [...bestShares.values()].flatMap(({ ownerId, itemId, privilege: access }) => {
    const branch = branchOf(["private-space", ownerId], "shared");
    const dirent = branch.listing.dirents.get(itemId);
    if (dirent?.entryType !== "folder") return [];
    const marks = { inSharedFolder: true, sharedBy: everyone.listing.names.get(ownerId) };
    if (dirent.trashedAt === undefined)
      return found.addFolder({ ...branch, access, marks, top: itemId }, itemId, dirent);
    // Only its owner can bring it back, so it is in nobody else's trash. Whoever has something of it open hears where it is.
    found.addFolder({ ...branch, access: "view", marks }, itemId, dirent);
    return [];
  });

  const onlyMe = found.addContents({ ...branchOf(["private-space", editorId], "private"), marks: { private: true } });
  return { ...found, trees: { workspace, shared: shared.sort(byName), private: onlyMe } };
}

let last: { readonly inputs: readonly unknown[]; readonly catalogue: Catalogue } | undefined;

/** Keeps its identity while nothing that it is read from changes. */
export function catalogueOf(state: AppState): Catalogue {
  const { objects, workspaces, session } = state;
  const inputs = [
    objects.workspace,
    objects["private-space"],
    objects["user-vspace"],
    workspaces.currentId,
    workspaces.byId,
    session.user?.userId,
  ];
  if (!last?.inputs.every((input, index) => input === inputs[index]))
    last = { inputs, catalogue: readCatalogue(state) };
  return last.catalogue;
}

/** Also when it is in the trash. */
export function findEntry(catalogue: Catalogue, documentId: DocumentId): DashboardEntry | undefined {
  return catalogue.entries.get(documentId) ?? catalogue.trashedEntries.get(documentId);
}

/** From the top down, with itself. */
export function folderPath({ folders }: Catalogue, folderId: FolderId | undefined): readonly FolderNode[] {
  const path: FolderNode[] = [];
  for (let at = folders.get(folderId ?? ""); at; at = folders.get(at.parent ?? "")) path.unshift(at);
  return path;
}

/** With itself. */
export function folderIdsIn(folder: FolderNode): readonly FolderId[] {
  return [folder.id, ...folder.children.flatMap(folderIdsIn)];
}
