/*
 * Translates channel names into subjects and tells, for a subject, what a person may do there and
 * which version its content has. `subjectOf` parses the name; `rightsOn` and `versionOf` branch on
 * the subject's first element. Nothing is remembered here between calls, so callers compare the
 * answers with what they kept themselves.
 */
import type { Keyspace } from "api/objects";
import type { ChannelSubject } from "api/realtime";
import type { Backend } from "backend/context";
import { findDocument } from "backend/documents/documents";
import { accessTo } from "backend/documents/rights";
import { keyspaceParam, viewOf } from "backend/keyspaces/access";
import { keyspaceVersion } from "backend/objects/store";
import { getPerson } from "backend/people/people";
import type { UserId } from "model/types";

const id = "([0-9a-f-]{36})";
const documentChannel = new RegExp(`^(private|presence)-document-${id}$`);
const slideChannel = new RegExp(`^presence-slide-${id}-${id}$`);
const objectsChannel = new RegExp(`^private-objects-([a-z-]+)-${id}$`);

/** The inverse of `channelName`. */
export function subjectOf(channel: string): ChannelSubject | undefined {
  const [, visibility, documentId] = documentChannel.exec(channel) ?? [];
  if (documentId)
    return visibility === "private" ? ["document-manager", documentId] : ["presence-manager", "document", documentId];
  const [, deckId, slideId] = slideChannel.exec(channel) ?? [];
  if (deckId && slideId) return ["presence-manager", "slide", [deckId, slideId]];
  // `slice(1)` drops the whole match and leaves kind and id. The pattern lets through any
  // lower-case word as a kind, so the schema has the last say.
  const keyspace = keyspaceParam.safeParse(objectsChannel.exec(channel)?.slice(1)).data;
  return keyspace && ["object-manager", ...keyspace];
}

function keyspaceIn([, ...keyspace]: Extract<ChannelSubject, readonly ["object-manager", ...unknown[]]>): Keyspace {
  return keyspace;
}

/**
 * A slide's presence channel counts as its deck's, so that the rights to the deck decide over it.
 * Keyspace channels belong to no document and give undefined.
 */
export function documentIdOf(subject: ChannelSubject): string | undefined {
  if (subject[0] === "document-manager") return subject[1];
  if (subject[1] === "slide") return subject[2][0];
  return subject[1] === "document" ? subject[2] : undefined;
}

/** A text that changes with the person's rights to what the channel names; nothing when they may not listen. */
export function rightsOn(backend: Backend, subject: ChannelSubject, userId: UserId): string | undefined {
  if (getPerson(backend, userId).deletedAt !== undefined) return undefined;
  // A keyspace has no list of permissions here: the name of the person's view stands in for it.
  if (subject[0] === "object-manager") return viewOf(backend, keyspaceIn(subject), userId)?.name;
  const document = findDocument(backend, documentIdOf(subject) ?? "");
  const access = document && accessTo(backend, document, userId);
  // The public isn't told who is at work.
  if (!access || (access.isPublicOnly && subject[0] === "presence-manager")) return undefined;
  // With the single permission `document:write` and `isPublicOnly` false this gives
  // "document:write false". `reviewRights` compares these texts, and `Connection` searches them
  // for `document:write`.
  return [...access.permissions, access.isPublicOnly].join(" ");
}

/** Nothing for presence channels. */
export function versionOf(backend: Backend, subject: ChannelSubject): number | undefined {
  if (subject[0] === "object-manager") return keyspaceVersion(backend, keyspaceIn(subject));
  return subject[0] === "document-manager" ? findDocument(backend, subject[1])?.seqId : undefined;
}
