/*
 * Checks what two successive saves of one text become when joined.
 */
import { joinOps } from "app/text/writing/steps";
import type { SetOp } from "model/types";
import { expect, it } from "vitest";

const body = (oldValue: string | undefined, value: string): SetOp => ({
  op: "set",
  entity: "a",
  attribute: "body",
  oldValue,
  value,
});

// An empty list means that nothing is left to undo; `undefined` means that the two can't be joined
// this way, as "ab" isn't "Xab".
it.each([
  ["in a row are one", body(undefined, "a"), body("a", "ab"), [body(undefined, "ab")]],
  ["that end where they began are none", body("a", "ab"), body("ab", "a"), []],
  ["with a colleague's between them don't follow each other", body("a", "ab"), body("Xab", "Xabc"), undefined],
])("saves %s", (_, earlier, later, expected) => {
  expect(joinOps([earlier], [later])).toEqual(expected);
});
