/*
 * Lets a backend test store and read documents, folders and shares with plain calls. Signing in
 * picks the editor, and the helpers add it to the calls they make through the client. Objects and
 * documents take separate paths: an object write goes out on a keyspace version, read first if
 * none is given, while a document change goes out as a transaction with a session and a running
 * sequence number. The folder, deck and sharing helpers combine these and make up the ids of what
 * they create.
 */
import { randomUUID } from "node:crypto";
import type { ObjectId } from "api/ids";
import { isLive, type Keyspace, type ObjectKind, type ObjectKinds, type ObjectMap } from "api/objects";
import type { DemoPerson } from "backend/seed/cast";
import { entityToOps } from "model/entities/core";
import { deck, transactionOf } from "model/entities/fixtures";
import type { DocumentId, EditorId, EntityMap, FolderId, Op, Transaction } from "model/types";
import { type Client, demoEditorId, demoWorkspaces, type TestBackend } from "tests/support/backend";

export const workspace: Keyspace = ["workspace", demoWorkspaces.vesper.workspaceId];

export interface Deck {
  readonly documentId: DocumentId;
  readonly direntId: ObjectId;
  readonly dirent: ObjectKinds["dirent"];
  readonly keyspace: Keyspace;
}

/** One window of a person, speaking to the backend's documents and objects without a manager in between. */
export class Writer {
  /**
   * Also sent as the writer id of object writes, so both kinds of change from one instance carry
   * the same id.
   */
  readonly sessionId = randomUUID();
  /**
   * The last number handed out, counted over all documents of this instance. The first push sends
   * 1, and a push that fails has still used up its number.
   */
  #sequence = 0;

  constructor(
    readonly client: Client,
    readonly editorId: EditorId,
  ) {}

  /** A member of the demonstration workspace, or its guest. */
  static async signIn(backend: TestBackend, person: DemoPerson): Promise<Writer> {
    const client = await backend.signIn(person);
    // These two act under their client's personal editor, the others under their demonstration
    // editor. The choice also decides which private space the instance uses.
    return new Writer(client, person === "petra" || person === "noor" ? client.personalEditorId : demoEditorId(person));
  }

  /**
   * Keyed by the user, whereas the private space is keyed by the editor.
   */
  get vspace(): Keyspace {
    return ["user-vspace", this.client.userId];
  }

  get privateSpace(): Keyspace {
    return ["private-space", this.editorId];
  }

  /**
   * The counter moves only when no `sequence` is passed. After pushes 1 and 2, an explicit 2
   * repeats that number, and the next plain push sends 3.
   */
  async push(
    documentId: DocumentId,
    ops: readonly Op[],
    rest?: Partial<Transaction>,
    sequence = ++this.#sequence,
  ): Promise<number> {
    const { editorId, sessionId } = this;
    const transaction = transactionOf(ops, { documentId, ...rest });
    return (await this.client.call("/push-transaction", { editorId, sessionId, sequence, transaction })).version;
  }

  details(documentId: DocumentId, page: { offset?: number; limit?: number } = {}) {
    return this.client.call("/fetch-document-details", {
      editorId: this.editorId,
      documentId,
      withMeta: true,
      ...page,
    });
  }

  snapshot(documentId: DocumentId, snapshotVersion?: number) {
    return this.client.call("/fetch-document-snapshot", { editorId: this.editorId, documentId, snapshotVersion });
  }

  pull(keyspace: Keyspace, since: { version: number; checkpoint?: string } = { version: -1 }) {
    const { version: sinceVersion, checkpoint } = since;
    return this.client.call("/pull-objects", { editorId: this.editorId, keyspace, sinceVersion, checkpoint });
  }

  async live<Kind extends ObjectKind>(keyspace: Keyspace, kind: Kind): Promise<Record<ObjectId, ObjectKinds[Kind]>> {
    const objects = Object.entries((await this.pull(keyspace)).objects);
    // Filters and unwraps in one pass: an object that is not live or not of this kind yields an
    // empty list and drops out, and the others keep their id but lose their `meta`.
    return Object.fromEntries(objects.flatMap(([id, object]) => (isLive(object, kind) ? [[id, object.data]] : [])));
  }

  /** On the newest version, unless another is given. */
  async write(keyspace: Keyspace, objects: ObjectMap, base?: number): Promise<number> {
    // An explicit 0 counts as given, because `??` replaces only null and undefined. An older
    // `base` lets a test write on a version that has since been passed.
    const version = base ?? (await this.pull(keyspace)).version;
    const { editorId, sessionId: writerId } = this;
    return (await this.client.call("/push-objects", { editorId, keyspace, objects, version, writerId })).version;
  }

  set<Kind extends ObjectKind>(keyspace: Keyspace, type: Kind, id: ObjectId, data: ObjectKinds[Kind], base?: number) {
    return this.write(keyspace, { [id]: { data, meta: { type } } }, base);
  }

  remove(keyspace: Keyspace, type: ObjectKind, id: ObjectId) {
    // Removal is itself a write: the object keeps its id and type, with empty data and a deletion
    // time.
    return this.write(keyspace, { [id]: { data: {}, meta: { type, deletedAt: Date.now() } } });
  }

  async createFolder(keyspace: Keyspace, parent?: FolderId): Promise<FolderId> {
    const id = randomUUID();
    await this.set(keyspace, "dirent", id, { entryType: "folder", name: "Folder", parent });
    return id;
  }

  /** Two slides with a block each, unless `entities` are given. */
  async createDeck(
    keyspace: Keyspace = workspace,
    options: { parent?: FolderId; documentType?: "template"; entities?: (documentId: DocumentId) => EntityMap } = {},
  ): Promise<Deck> {
    // `entities` is split off so that only `parent` and `documentType` are spread into the
    // directory entry.
    const { entities = (id) => deck(2, 1, id), ...fields } = options;
    // Two ids, since the entry is an object of its own that points to the document by
    // `documentId`.
    const [documentId, direntId] = [randomUUID(), randomUUID()];
    const dirent = { entryType: "document", documentId, name: "Plans", ...fields } as const;
    await this.set(keyspace, "dirent", direntId, dirent);
    // The ops of all entities are flattened into one transaction, so a deck takes a single
    // sequence number however many slides it has.
    await this.push(documentId, Object.values(entities(documentId)).flatMap(entityToOps), { meta: { initial: true } });
    return { documentId, direntId, dirent, keyspace };
  }

  async share(documentId: DocumentId, email: string, privilege: "view" | "comment" | "edit" | "member") {
    const { editorId } = this;
    const { created } = await this.client.call("/create-share-link", {
      editorId,
      documentId,
      privilege,
      invitees: [{ email }],
    });
    // One address is invited, so the first link is the one meant; an empty list gives an empty id
    // instead of an error here.
    return { editorId, shareLinkId: created[0]?.shareLinkId ?? "" };
  }

  async shareFolder(
    itemId: FolderId,
    member: Writer,
    privilege: "view" | "edit",
    keyspace = this.privateSpace,
  ): Promise<ObjectId> {
    const id = randomUUID();
    // The owner is read from the keyspace and so follows a keyspace passed in, while `sharedBy`
    // stays this editor. The id returned is that of the share record, not of the folder.
    await this.set(keyspace, "share-info", id, {
      workspaceId: workspace[1],
      itemKind: "folder",
      itemId,
      spaceKind: "private-space",
      ownerId: keyspace[1],
      sharedBy: this.editorId,
      memberId: member.editorId,
      privilege,
    });
    return id;
  }
}

export function setOp(entity: string, attribute: Op["attribute"], value: unknown): Op {
  return { op: "set", entity, attribute, value };
}

/** Lets the delayed work of these kinds fall due; the backend finds it at its next start. */
export async function runJobsNow(backend: TestBackend, kind: string): Promise<void> {
  // Touches every job of the kind, including those that other steps have queued.
  backend.sql("UPDATE jobs SET dueAt = 0 WHERE kind = ?", kind);
  await backend.restart();
}
