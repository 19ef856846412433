/*
 * Checks the summary at its edges: no name, one long name, and lists just below or at the limit.
 */
import { workspaceNamesSummary } from "app/dashboard/workspace/names-summary";
import { expect, test } from "vitest";

const of = (length: number) => "x".repeat(length);

// Two names of 14 make 14 + 2 + 14 = 30, already too long.
test.each([
  [[], undefined],
  [[of(40)], of(40)],
  [["Vesper", "Harbour"], "Vesper, Harbour"],
  [[of(30), "a", "b"], `${of(30)} and 2 more`],
  [[of(29), "abc"], `${of(29)} and 1 more`],
  [[of(14), of(14)], `${of(14)} and 1 more`],
  [Array(10).fill(of(8)), `${of(8)}, ${of(8)}, ${of(8)} and 7 more`],
])("%j reads %j", (names, summary) => {
  expect(workspaceNamesSummary(names)).toBe(summary);
});
