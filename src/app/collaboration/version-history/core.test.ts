/*
 * Replays a short history, one operation per transaction, to check which versions count towards a
 * slide.
 */
import { slideTransactionSeqs } from "app/collaboration/version-history/core";
import { transactionOf } from "model/entities/fixtures";
import type { Op } from "model/types";
import { expect, it } from "vitest";

it("counts a block's changes from when it came to the slide", () => {
  const fade = (entity: string): Op => ({ op: "set", entity, attribute: "opacity", value: 0.5 });
  const history: Op[] = [
    fade("a"),
    { op: "insert-after", entity: "slide", attribute: "children", value: "a" },
    { op: "set", entity: "other", attribute: "children", value: ["b"] },
    fade("b"),
    fade("a"),
  ];
  // Versions run from 1 to 5: 1 changes "a" before it is on the slide, 3 and 4 concern another
  // parent and its child, so 2 and 5 remain.
  const accepted = history.map((op, index) => ({ ...transactionOf([op]), seqId: index + 1, editorId: "e" }));
  expect(slideTransactionSeqs(accepted, "slide")).toEqual([2, 5]);
});
