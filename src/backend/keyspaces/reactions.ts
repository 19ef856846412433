/*
 * Merges pushed reactions into the one reactions object of a document, and rewrites the names in
 * such objects when a person changes. Both paths flatten the nested record (slide, then type, then
 * list) into entries, work on those and build the record anew, so slides and types left without
 * entries drop out. A write keeps other people's entries from storage and takes from the push just
 * the writer's own. It goes through store, while a refresh of names calls setObject directly and
 * notes no activity.
 */
import { isLive, type Reaction, type Reactions } from "api/objects";
import { type ReactionType, reactionTypes } from "api/rules/comments";
import type { Backend } from "backend/context";
import { getDocument } from "backend/documents/documents";
import { may } from "backend/documents/rights";
import { store, type Write } from "backend/keyspaces/write";
import { noteReaction } from "backend/notifications/activity";
import { findObjectEverywhere, setObject } from "backend/objects/store";
import { displayName, getPerson } from "backend/people/people";
import { editorsOf } from "backend/workspaces/members";
import { groupBy, mapValues } from "lib/collections";
import type { SlideId, UserId } from "model/types";

/**
 * One reaction together with the two keys it was filed under, which is all that reactionsOf needs
 * to put it back.
 */
interface Entry {
  readonly slideId: SlideId;
  readonly type: string;
  readonly reaction: Reaction;
}

const objectId = "reactions";

/**
 * A person can have several editors, and a reaction names one of them, so ownership is tested
 * against the whole set.
 */
const editorIdsOf = (backend: Backend, userId: UserId) =>
  new Set(editorsOf(backend, userId).map(({ editorId }) => editorId));
const named = (entry: Entry, name: string): Entry => ({ ...entry, reaction: { ...entry.reaction, name } });
/**
 * Leaves the editor out, so it tells entries apart only within one person's own: two people's
 * reactions of one type on one slide share a key.
 */
const keyOf = ({ slideId, type }: Entry) => `${slideId} ${type}`;

/** Schemas pass this one key by without a look at its value. */
const checkedEntries = <Value>(record: Readonly<Record<string, Value>>) =>
  Object.entries(record).filter(([key]) => key !== "__proto__");

function entriesOf(reactions: Reactions = {}): readonly Entry[] {
  return checkedEntries(reactions).flatMap(([slideId, byType]) =>
    checkedEntries(byType).flatMap(([type, list]) => list.map((reaction) => ({ slideId, type, reaction }))),
  );
}

function reactionsOf(entries: readonly Entry[]): Reactions {
  const by = (key: "slideId" | "type", list: readonly Entry[]) =>
    Object.fromEntries(groupBy(list, (entry) => entry[key]));
  return mapValues(by("slideId", entries), (ofSlide) =>
    mapValues(by("type", ofSlide), (ofType) => ofType.map(({ reaction }) => reaction)),
  );
}

/** Of a push only the writer's own entries count, whatever its base: people can react at once, and nobody for others. */
export function writeReactions(backend: Backend, write: Write<"reactions">): void {
  const { keyspace, id, by } = write;
  const document = getDocument(backend, keyspace[1]);
  if (id !== objectId || !may(backend, document, by.person.userId, "document:comment")) return;
  const ownEditors = editorIdsOf(backend, by.person.userId);
  const isOwn = ({ reaction }: Entry) => ownEditors.has(reaction.editorId);
  // Own entries with the same slide and type collapse into one here, the last of them winning.
  const wanted = new Map(
    entriesOf(write.data)
      .filter(isOwn)
      .map((entry) => [keyOf(entry), entry]),
  );
  // Say Ann has a heart and a clap on slide 1, Bob a heart there, and Ann pushes a heart on slide
  // 1 and a clap on slide 2. Both hearts are kept, Ann's clap on slide 1 goes, and the one on
  // slide 2 is added.
  const kept = entriesOf(write.stored?.data).filter((entry) => !isOwn(entry) || wanted.has(keyOf(entry)));
  // What is already stored stays as it is, not as pushed. Afterwards `wanted` holds just the new
  // entries.
  for (const entry of kept.filter(isOwn)) wanted.delete(keyOf(entry));
  const name = displayName(by.person);
  const added = [...wanted.values()].map((entry) => named(entry, name));
  // A pushed deletion comes without data, so it takes away the writer's own entries and no more.
  // Clearing deletedAt last keeps the object alive for everybody else's.
  store(backend, write, reactionsOf([...kept, ...added]), {
    ...write.meta,
    ...write.stored?.meta,
    deletedAt: undefined,
  });
  // One push notes at most one reaction, however many it adds, and none if it only removes some.
  const [first] = added;
  if (first)
    noteReaction(backend, {
      document,
      by,
      slideId: first.slideId,
      emoji: reactionTypes.get(first.type as ReactionType),
    });
}

/** Reactions carry their giver's name, which changes, and goes with the account. */
export function refreshReactionNames(backend: Backend, userId: UserId): void {
  const ownEditors = editorIdsOf(backend, userId);
  const name = displayName(getPerson(backend, userId));
  // The fixed id finds the reactions of all documents at once. Tombstones are skipped, as writing
  // them would bring them back.
  for (const { keyspace, id, object } of findObjectEverywhere(backend, objectId)) {
    if (!isLive(object, "reactions")) continue;
    const entries = entriesOf(object.data).map((entry) =>
      ownEditors.has(entry.reaction.editorId) ? named(entry, name) : entry,
    );
    setObject(backend, keyspace, "reactions", id, reactionsOf(entries));
  }
}
