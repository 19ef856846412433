/*
 * Checks that readBackup gives back the id, name and entities that were written, and that it
 * refuses files it cannot use with a message that tells why.
 */
import { readBackup } from "app/documents/backups/file";
import * as edn from "lib/codec/edn";
import { deck, documentId, id } from "model/entities/fixtures";
import { expect, test } from "vitest";

const entities = deck(2, 2);
/**
 * `more` is spread last, so a case can replace a field, such as the version or the entities.
 */
const backup = (more: object = {}) => edn.write({ documentId, entities, schemaVersion: 2, ...more });

test.each([
  ["with its id", backup(), "a"],
  ["that is a bare document value", edn.write({ entities }), "a"],
  ["whose title no file may have", backup({ title: "a?" }), "a?"],
  ["whose file somebody has renamed", backup({ title: "b?" }), "a"],
])("a backup %s gives back what was written", (_, text, name) => {
  // The file is a.ostrel in each case: the title "a?" differs by a sign and wins, "b?" by a letter
  // and loses.
  expect(readBackup(text, "a.ostrel")).toEqual({ documentId, name, entities });
});

test.each([
  ["is no EDN", "{:entities", "Could not parse edn from file a.ostrel"],
  ["holds nil", "nil", "Could not parse edn from file a.ostrel"],
  ["is of a newer version", backup({ schemaVersion: 3 }), "newer version"],
  ["names a slide as its document", backup({ documentId: id(1000) }), "holds no document"],
  [
    "holds a broken block",
    backup({ entities: { ...entities, [id(1001)]: { id: id(1001), kind: "block" } } }),
    "entity",
  ],
])("a file that %s is refused", (_, text, complaint) => {
  expect(() => readBackup(text, "a.ostrel")).toThrow(complaint);
});
