/*
 * Stores a deck and replays what people did to it, each deed under its own person and time.
 * `storeDeck` sets the order: the entry and first content, then publishing, followers, shares and
 * edits, then comments and reactions, and the trash or deletion last. `edit`, `writeThread` and
 * `react` each carry out one kind of deed. A deed that its person has no right to can throw, which
 * stops the rest of the story.
 */
import type { Html, Time } from "api/ids";
import type { Comment, DocumentDirent, Keyspace, SharePrivilege } from "api/objects";
import type { ReactionType } from "api/rules/comments";
import type { Backend } from "backend/context";
import { acceptTransaction } from "backend/documents/accept";
import { markUnsafe } from "backend/documents/commands";
import { actingEditor, type DocumentRow, getDocument } from "backend/documents/documents";
import { deleteDocument } from "backend/documents/lifecycle";
import { writeExcerpt, writeRecord } from "backend/documents/listing";
import { contentOf } from "backend/documents/log";
import { setPublic } from "backend/documents/manage-endpoints";
import { noteTrashed } from "backend/folders/trash";
import { subscribe } from "backend/notifications/subscriptions";
import { liveData } from "backend/objects/store";
import { actor, type Deed, seedObjectId, writeAs } from "backend/seed/acting";
import { type DemoPerson, demoEditorId, demoPeople, seedId } from "backend/seed/cast";
import { type DemoPlace, demoSpace } from "backend/seed/folders";
import { shareDocument } from "backend/share-links/changes";
import { publishTemplate } from "backend/templates";
import { escapeHtml } from "lib/text/format";
import { buildTransaction, inputToOps } from "model/entities/transactions";
import { entitySchema } from "model/specs/entities";
import type { DocumentId, EntityMap, SlideId, TransactionInput } from "model/types";

type Message = Deed & { readonly message: Html };
/**
 * The slide is named once for the whole thread; replies are posted on the same one.
 */
type Thread = Message & { readonly slideId: SlideId; readonly replies?: readonly Message[]; readonly resolved?: Deed };

/** A deck with all that people have done to it. Notifications, subscriptions and mails follow from that, as they would have. */
export interface DeckStory {
  readonly documentId: DocumentId;
  readonly name: string;
  /** As it was made. */
  readonly entities: EntityMap;
  readonly made: Deed;
  /** Not given: the top of the workspace "vesper". */
  readonly place?: DemoPlace;
  readonly documentType?: DocumentDirent["documentType"];
  /** Who has chosen to follow it. */
  readonly followers?: readonly DemoPerson[];
  readonly shares?: readonly (Deed & { readonly with: DemoPerson; readonly privilege: SharePrivilege })[];
  /** Of a template: as it was made, without its history. */
  readonly published?: Deed;
  /** Oldest first. */
  readonly history?: readonly (Deed & { readonly change: (entities: EntityMap) => TransactionInput })[];
  readonly threads?: readonly Thread[];
  readonly reactions?: readonly (Deed & { readonly slideId: SlideId; readonly type: ReactionType })[];
  readonly public?: boolean;
  readonly unsafe?: boolean;
  readonly trashed?: Deed;
  readonly deleted?: Deed;
}

/** For a comment's message. */
export function mention(person: DemoPerson): Html {
  // The name is free text that goes into markup, so it is escaped.
  return `<span class="mention" data-editor-id="${demoEditorId(person)}">@${escapeHtml(demoPeople[person].name)}</span>`;
}

export function storeDeck(backend: Backend, story: DeckStory): void {
  const { documentId, name, documentType, made, published, trashed, deleted } = story;
  const { space, folderId: parent } = story.place ?? demoSpace();
  // Asked anew for each step, because edits change the row: `edit` passes its `seqId` on as the
  // sequence, and one kept from an earlier step would be out of date.
  const document = () => getDocument(backend, documentId);
  const direntId = seedObjectId("dirent", documentId);
  const dirent: DocumentDirent = { entryType: "document", documentId, name, documentType, parent };
  // Has to come first: the next step already reads the document's row, and nothing before this has
  // made one.
  writeAs(backend, made, space, ["dirent", direntId, dirent]);
  edit(backend, document(), made, { putEntities: Object.values(story.entities), meta: { initial: true } });
  // Has to stay ahead of the history, or the published template would take in the later changes as
  // well.
  if (published) publishTemplate(backend, document(), demoEditorId(published.by), published.at);
  for (const follower of story.followers ?? []) {
    // Made from the deck alone, so followers of one deck share it and differ by their `userId`.
    const objectId = seedObjectId("subscription", documentId);
    subscribe(backend, {
      userId: demoPeople[follower].userId,
      documentId,
      objectId,
      justification: "manual-subscription",
    });
  }
  // Before the history and the threads, since somebody may owe the right to edit or comment to one
  // of these shares.
  for (const share of story.shares ?? []) {
    shareDocument(
      backend,
      document(),
      { email: demoPeople[share.with].email, privilege: share.privilege },
      actor(backend, share),
    );
  }
  // Each change is given the entities as the step before left them, so it can build on earlier
  // ones. That is why the steps must be in order of time.
  for (const step of story.history ?? [])
    edit(backend, document(), step, step.change(contentOf(backend, document()).entities));
  // Written after the last edit, so that record and excerpt are taken from the final content.
  writeRecord(backend, document());
  writeExcerpt(backend, document());
  for (const thread of story.threads ?? []) writeThread(backend, document(), thread);
  for (const reaction of story.reactions ?? []) react(backend, document(), reaction);
  if (story.public) setPublic(backend, document(), true);
  if (story.unsafe) markUnsafe(backend, document());
  if (trashed) {
    // Writes the same entry again, whole, with the time added. Using the same `direntId` makes
    // this a change to the deck's entry and not a second one.
    writeAs(backend, trashed, space, ["dirent", direntId, { ...dirent, trashedAt: trashed.at }]);
    noteTrashed(backend, space, direntId, trashed.at);
  }
  // Last of all, as the steps above still need the document.
  if (deleted) deleteDocument(backend, document(), actor(backend, deleted));
}

function edit(backend: Backend, document: DocumentRow, deed: Deed, input: TransactionInput): void {
  const { documentId, seqId } = document;
  const { entities } = contentOf(backend, document);
  // A faulty entity throws here, before anything of this edit is stored.
  for (const entity of input.putEntities ?? []) entitySchema.parse(entity);
  const sessionId = seedId("session", deed.by);
  // The clock stands still at the time of the deed, so the transaction carries the story's date
  // and not today's. The session id depends on the person alone, so all edits by one person belong
  // to one session.
  const sources = { now: (): Time => deed.at, newId: () => sessionId, clientId: sessionId, appVersion: "unknown" };
  const transaction = buildTransaction(sources, {
    documentId,
    entities,
    ops: inputToOps(entities, input),
    meta: input.meta,
  });
  acceptTransaction(backend, document, { sessionId, sequence: seqId, transaction }, actor(backend, deed));
}

function writeThread(backend: Backend, { documentId, workspaceId }: DocumentRow, thread: Thread): void {
  const keyspace: Keyspace = ["document", documentId];
  function post(posting: Message, parentId?: string): readonly [string, Comment] {
    const { message, at } = posting;
    const editorId = actingEditor(backend, workspaceId, actor(backend, posting).person);
    // A first comment has no parent, so its slide takes that place in the id. The author is not
    // part of it: two replies of "Yes." under one comment would get the same id, so messages in
    // one place must differ.
    const id = seedObjectId("comment", documentId, parentId ?? thread.slideId, message);
    const comment = { documentId, editorId, slideId: thread.slideId, message, parentId, createdAt: at, updatedAt: at };
    writeAs(backend, posting, keyspace, ["comment", id, comment]);
    return [id, comment];
  }
  const [rootId, root] = post(thread);
  for (const reply of thread.replies ?? []) post(reply, rootId);
  // Signed by whoever resolved it, while the comment keeps its author and the dates of its
  // posting.
  if (thread.resolved) writeAs(backend, thread.resolved, keyspace, ["comment", rootId, { ...root, resolved: true }]);
}

function react(backend: Backend, document: DocumentRow, reaction: NonNullable<DeckStory["reactions"]>[number]): void {
  const { slideId, type, at, by } = reaction;
  const keyspace: Keyspace = ["document", document.documentId];
  // All reactions to a deck lie in one object, by slide and then by type. It is read, extended and
  // written back whole; before the first reaction there is none, hence the empty one.
  const all = liveData(backend, keyspace, "reactions", "reactions") ?? {};
  const editorId = actingEditor(backend, document.workspaceId, actor(backend, reaction).person);
  // After a heart from tomas, one from mara on the same slide makes a list of two. Nothing looks
  // for duplicates, so a story should name a person once for each slide and type. The spreads
  // below keep the other slides and types.
  const ofType = [...(all[slideId]?.[type] ?? []), { editorId, name: demoPeople[by].name, createdAt: at }];
  writeAs(backend, reaction, keyspace, [
    "reactions",
    "reactions",
    { ...all, [slideId]: { ...all[slideId], [type]: ofType } },
  ]);
}
