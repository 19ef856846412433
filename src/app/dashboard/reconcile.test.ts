/*
 * Checks which of a person's changes to an entry survive when a colleague has changed the same
 * entry meanwhile. Both changes are laid over one base, and the outcome is compared as a whole
 * entry. A row that expects undefined is one where nothing may be sent again.
 */
import type { Dirent, KeyspaceObject } from "api/objects";
import { reconcile } from "app/dashboard/reconcile";
import { expect, test } from "vitest";

type Entry = Pick<Dirent, "name" | "parent" | "trashedAt">;

const stored = (entry: Entry): KeyspaceObject => ({
  data: { entryType: "folder", ...entry },
  meta: { type: "dirent" },
});
const base: Entry = { name: "Old", parent: "here" };

// In the third row both sides changed the parent but only the person changed the name. So "New" is
// taken, "elsewhere" stays, and one wish kept out of two makes isWhole false.
test.each<[string, Partial<Entry>, Partial<Entry>, Partial<Entry> | undefined, boolean?]>([
  ["a name joins a colleague's move", { name: "New" }, { parent: "there" }, { name: "New", parent: "there" }, true],
  ["a move joins a colleague's name", { parent: "there" }, { name: "New" }, { name: "New", parent: "there" }, true],
  [
    "of name and move, the name joins another move",
    { name: "New", parent: "there" },
    { parent: "elsewhere" },
    { name: "New", parent: "elsewhere" },
    false,
  ],
  ["two names don't join", { name: "Mine" }, { name: "Theirs" }, undefined],
  ["a move doesn't bring back from the trash", { parent: "there" }, { trashedAt: 5 }, undefined],
  ["what nobody else was at isn't sent again", { name: "New" }, {}, undefined],
  ["nor is it when a part was kept", { name: "New", parent: "gone" }, { name: "New" }, undefined],
])("%s", (_, mine, theirs, expected, isWhole) => {
  const write = { id: "a", written: stored({ ...base, ...mine }), base: stored(base) };
  const outcome = reconcile(write, stored({ ...base, ...theirs }));
  // toEqual passes over undefined properties. That matters when a move is kept, as it brings
  // trashedAt and trashedBy along as undefined.
  expect(outcome).toEqual(expected && { dirent: { entryType: "folder", ...base, ...expected }, isWhole });
});
