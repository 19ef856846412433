/*
 * Runs the object store against an in-memory backend and checks how versions, writer marks and
 * tombstones come out. The setup gives each test its own backend, a list that collects the
 * announced versions, and a shorthand that writes as the backend itself, without a writer. The
 * tests then look at the store from outside, through the announcements, a found object or the
 * answer to a pull.
 */
import type { Keyspace } from "api/objects";
import { pullObjects } from "backend/objects/pull";
import { deleteObject, findObject, putObject, setObject } from "backend/objects/store";
import { objectStore, purgeTombstones } from "backend/objects/tables";
import { backendInMemory } from "backend/testing";
import { DAY } from "lib/time";
import { expect, test } from "vitest";

const keyspace: Keyspace = ["user-vspace", "ann"];

function setUp() {
  const announced: number[] = [];
  const backend = backendInMemory([
    objectStore,
    { on: { "keyspace-changed": (_, { version }) => announced.push(version) } },
  ]);
  const set = (id: string, value: number) => setObject(backend, keyspace, "preference", id, { value });
  return { backend, announced, set };
}

test("a transaction's changes share one version, announced once; no change and a failure take none", () => {
  const { backend, announced, set } = setUp();
  // Both writes take version 1. It is announced after the commit, so the list is still empty
  // inside.
  backend.db.transaction(() => {
    set("a", 1);
    set("b", 1);
    expect(announced).toEqual([]);
  });
  // The value is equal to the stored one, so no version is taken.
  set("a", 1);
  expect(() =>
    backend.db.transaction(() => {
      set("a", 2);
      throw new Error("The cause fails");
    }),
  ).toThrow();
  // The failed transaction rolled its version back, so this write gets 2, not 3.
  set("b", 2);
  expect(announced).toEqual([1, 2]);
  expect(Object.keys(pullObjects(backend, { keyspace, sinceVersion: 1 }).objects)).toEqual(["b"]);
});

test("the backend's own change leaves a person's last write as it was", () => {
  const { backend, set } = setUp();
  putObject(backend, keyspace, "a", { data: { value: 1 }, meta: { type: "preference" } }, "window");
  // This write names no writer, so the row moves to version 2 while its mark stays at version 1
  // and "window".
  set("a", 2);
  expect(findObject(backend, keyspace, "a")).toMatchObject({ version: 2, written: { version: 1, writerId: "window" } });
});

test("once a tombstone is removed, a client that may have missed it gets the whole set", () => {
  const { backend, set } = setUp();
  set("kept", 1);
  set("deleted", 1);
  const { version, checkpoint } = pullObjects(backend, { keyspace, sinceVersion: -1 });
  deleteObject(backend, keyspace, "deleted");
  const pullAfter = (days: number) => {
    // Ages the tombstone instead of moving the clock. Live rows stay live, since NULL minus a
    // number is NULL.
    backend.db.run("UPDATE objects SET deletedAt = deletedAt - ?", days * DAY);
    purgeTombstones.run(backend);
    const answer = pullObjects(backend, { keyspace, sinceVersion: version, checkpoint });
    return [Object.keys(answer.objects), answer.checkpoint === checkpoint];
  };
  expect(pullAfter(89)).toEqual([["deleted"], true]);
  // The shifts add up: 89 + 2 = 91 days, past the limit of 90. The purge changes the checkpoint,
  // so "kept" comes again although it hasn't changed since.
  expect(pullAfter(2)).toEqual([["kept"], false]);
});
