import { applyTransactions } from "model/entities/apply";
import { invertOps } from "model/entities/inverse";
import { uncontestedOps } from "model/entities/replay";
import type { EntityMap, Op, Transaction } from "model/types";
import { expect, it } from "vitest";

const html = (text: string) => (text.startsWith("<") ? text : `<p>${text}</p>`);
const write = (attribute: string, oldValue: string | undefined, value: string | undefined) =>
  ({ op: "set", entity: "e", attribute, oldValue, value }) as Op;
const after = (entities: EntityMap, ...ops: readonly Op[]) => applyTransactions(entities, [{ ops } as Transaction]);
const holding = (attribute: string, value: string | undefined) =>
  ({ e: { kind: "block", [attribute]: value } }) as unknown as EntityMap;

it.each([
  ["other words for the whole", "Hello", "apple pie", "burnt fish", "burnt fish apple pie"],
  ["a whole text typed anew with some of the old words", "The quick fox", "A quick dog", "Th", "Th A quick dog"],
  ["words added to what another replaces", "Hello world", "Hello world today", "Bye", "Bye today"],
  ["letters in one word", "colour", "color", "colours", "colors"],
  ["a word that both finish in their own way", "the", "there", "theory", "theory there"],
  ["the same correction", "teh end", "the end", "the end", "the end"],
  ["words that another deletes", "Hello", "", "Hello &amp; bye", "&amp; bye"],
  ["letters without blanks between words", "日本語", "日本", "新日本語", "新日本"],
  [
    "a list, a format and words",
    "<p>a b</p><p>c<br>d</p>",
    "<ul><li><p>a b</p></li><li><p>c<br>d</p></li></ul>",
    '<p>a x b</p><p>c<br><span style="font-weight:700">d</span></p>',
    '<ul><li><p>a x b</p></li><li><p>c<br><span style="font-weight:700">d</span></p></li></ul>',
  ],
])("keeps both of two changes of a text made at one moment: %s", (_, base, earlier, later, merged) => {
  const ops = [write("body", html(base), html(earlier)), write("body", html(base), html(later))];
  const { e } = after(holding("body", html(base)), ...ops);
  expect((e as unknown as { body: string }).body.replace("<p> ", "<p>")).toBe(html(merged));
});

it.each([
  ["begins", undefined, "<p>a</p>", "<p>b</p>", "<p>b a</p>"],
  ["deletes", "<p>a</p>", "<p>a b</p>", undefined, "<p> b</p>"],
])("keeps a colleague's notes when somebody %s them", (_, base, earlier, later, merged) => {
  expect(after(holding("notes", base), write("notes", base, earlier), write("notes", base, later)).e).toMatchObject({
    notes: merged,
  });
});

it("gives the old text back once when both undo what they have written over it", () => {
  const steps = ["apple pie", "burnt fish"].map((words) => [write("body", html("Hello"), html(words))]);
  const undone = steps.reduce(
    (entities, step) => after(entities, ...uncontestedOps(entities, invertOps(step))),
    after(holding("body", html("Hello")), ...steps.flat()),
  );
  expect(undone).toEqual(holding("body", html("Hello")));
});

it("undoes and redoes only its own words", () => {
  const step = [write("body", html("one"), html("one two"))];
  const now = holding("body", html("zero one two three"));
  const undone = after(now, ...uncontestedOps(now, invertOps(step)));
  expect(undone.e).toMatchObject({ body: html("zero one three") });
  expect(after(undone, ...uncontestedOps(undone, step)).e).toEqual(now.e);
});
