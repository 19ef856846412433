import type { Reaction, Reactions } from "api/objects";
import { type ReactionType, reactionTypes } from "app/comments/core";
import type { SlideId } from "app/entities/types";
import type { Backend } from "backend/context";
import { getDocument } from "backend/documents/documents";
import { may } from "backend/documents/rights";
import { store, type Write } from "backend/keyspaces/write";
import { noteReaction } from "backend/notifications/activity";
import { displayName } from "backend/people/people";
import { editorsOf } from "backend/workspaces/members";
import { groupBy, mapValues } from "lib/coll";

interface Entry {
  readonly slideId: SlideId;
  readonly type: string;
  readonly reaction: Reaction;
}

const keyOf = ({ slideId, type }: Entry) => `${slideId} ${type}`;

function entriesOf(reactions: Reactions = {}): readonly Entry[] {
  return Object.entries(reactions).flatMap(([slideId, byType]) =>
    Object.entries(byType).flatMap(([type, list]) => list.map((reaction) => ({ slideId, type, reaction }))),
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
  if (id !== "reactions" || !may(backend, document, by.person.userId, "document:comment")) return;
  const ownEditors = new Set(editorsOf(backend, by.person.userId).map(({ editorId }) => editorId));
  const isOwn = ({ reaction }: Entry) => ownEditors.has(reaction.editorId);
  const wanted = new Map(
    entriesOf(write.data)
      .filter(isOwn)
      .map((entry) => [keyOf(entry), entry]),
  );
  const kept = entriesOf(write.stored?.data).filter((entry) => !isOwn(entry) || wanted.has(keyOf(entry)));
  for (const entry of kept.filter(isOwn)) wanted.delete(keyOf(entry));
  const name = displayName(by.person);
  const added = [...wanted.values()].map((entry) => ({ ...entry, reaction: { ...entry.reaction, name } }));
  store(backend, write, reactionsOf([...kept, ...added]), {
    ...write.meta,
    ...write.stored?.meta,
    deletedAt: undefined,
  });
  const [first] = added;
  if (first)
    noteReaction(backend, {
      document,
      by,
      slideId: first.slideId,
      emoji: reactionTypes.get(first.type as ReactionType),
    });
}
