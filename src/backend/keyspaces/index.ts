/*
 * Serves three endpoints through which a person's window reads and writes the objects of a
 * keyspace, and keeps the names on reactions current when a person changes. Pull and push both
 * start from openKeyspace, which settles what the person sees there. A push then hands its entries
 * to pushObjects, which judges each by itself, and answers with the version that results. A fetch
 * takes another path: it searches all keyspaces for one id and keeps what the person's view of
 * each lets them see.
 */
import type { KeyspaceQuery } from "api/objects";
import { now } from "backend/documents/documents";
import { maxPushBytes } from "backend/documents/push-endpoint";
import type { Feature } from "backend/feature";
import { endpoint } from "backend/http/endpoint";
import { textual, uuid } from "backend/http/schemas";
import { emptyView, keyspaceParam, openKeyspace, viewOf } from "backend/keyspaces/access";
import { pushObjects } from "backend/keyspaces/push";
import { refreshReactionNames } from "backend/keyspaces/reactions";
import { pullObjects } from "backend/objects/pull";
import { findObjectEverywhere, keyspaceVersion, nextVersion } from "backend/objects/store";
import { notFound } from "backend/refusal";
import { z } from "zod";

const keyspaceParams = z.object({ editorId: uuid, keyspace: keyspaceParam });
const word = textual(z.string().min(1).max(200));

/** Kinds that this version doesn't know select nothing. */
const query = z.array(
  z.union([word, z.object({ join: word, only: textual(z.literal("version")) })]),
) as z.ZodType<KeyspaceQuery>;

const pull = endpoint({
  path: "/pull-objects",
  params: keyspaceParams.extend({ sinceVersion: z.int(), checkpoint: z.string().optional(), query: query.optional() }),
  handle: (backend, request, { person }) =>
    pullObjects(backend, request, openKeyspace(backend, request.keyspace, person.userId)),
});

const push = endpoint({
  path: "/push-objects",
  maxBytes: maxPushBytes,
  params: keyspaceParams.extend({ objects: z.record(z.string(), z.custom<never>()), version: z.int(), writerId: word }),
  handle(backend, request, { person }) {
    const { keyspace } = request;
    // Nothing is taken from who sees nothing, not even an id; a higher version tells their window so.
    if (openKeyspace(backend, keyspace, person.userId) === emptyView)
      return { version: nextVersion(backend, keyspace) };
    // Nobody has pulled a version that doesn't exist yet; claiming one would win against every other writer.
    const version = request.version <= keyspaceVersion(backend, keyspace) ? request.version : -1;
    // With the keyspace at version 40, a push that claims 38 or 40 keeps its number, while one
    // that claims 41 goes in as -1. Its base then lies below any version from 0 up, so whatever
    // another window has stored counts as overtaking it.
    pushObjects(backend, { ...request, version }, now(person));
    // Read after the push, because refused entries raise no error: pushObjects touches them, and
    // the higher version is what makes the window pull them again.
    return { version: keyspaceVersion(backend, keyspace) };
  },
});

/** Cards ask their workspace, wherever their document is listed. */
const fetchObject = endpoint({
  path: "/fetch-object",
  params: keyspaceParams.extend({ objectId: word }),
  handle(backend, { keyspace, objectId }, { person }) {
    // A tombstone and an object outside the person's view both count as absent, so the refusal
    // below doesn't reveal which of the two it was.
    const seen = findObjectEverywhere(backend, objectId).filter(
      (stored) =>
        stored.object.meta.deletedAt === undefined && viewOf(backend, stored.keyspace, person.userId)?.sees(stored),
    );
    // One id can lie in several keyspaces. The one asked for wins, otherwise the first that was
    // found. A keyspace is a pair in an array, so its parts are compared one by one; === on the
    // arrays would compare identity.
    const found =
      seen.find((stored) => stored.keyspace[0] === keyspace[0] && stored.keyspace[1] === keyspace[1]) ?? seen[0];
    if (!found) throw notFound("There is no such object.");
    return found.object;
  },
});

export const keyspaces: Feature = {
  endpoints: [pull, push, fetchObject],
  on: { "person-changed": (backend, { userId }) => refreshReactionNames(backend, userId) },
};
