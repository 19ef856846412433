/*
 * Checks what becomes of texts, tables, charts and themes when two people change the same entity
 * `e`, and what undo and redo then leave. The merging tests apply both ops in turn, and the second
 * one's `oldValue` is no longer what the entity holds by then. The undo tests turn a step round
 * with `invertOps`, let `uncontestedOps` fit the result to the present entities, and apply what
 * comes out. Redo mostly does the same once more with the ops of the undo. Each test builds its
 * own entities with the small helpers at the top, so none depends on another or on their order.
 */
import { toRgb } from "lib/color";
import { applyTransactions } from "model/entities/apply";
import { invertOps } from "model/entities/inverse";
import { uncontestedOps } from "model/entities/replay";
import type { EntityMap, Op, Transaction } from "model/types";
import { expect, it } from "vitest";

/**
 * Only a text that begins with a tag is taken as finished markup. "t<b>wo</b>" still gets its
 * paragraph, and an empty text becomes an empty paragraph rather than nothing.
 */
const html = (text: string) => (text.startsWith("<") ? text : `<p>${text}</p>`);
/** In the order in which the editor writes the formats. */
const styled = (text: string, ...styles: readonly string[]) =>
  styles.reduceRight((inner, style) => `<span style="${style}">${inner}</span>`, text);
/**
 * An undefined value stands for an attribute that isn't there, before or after the change.
 */
const write = (attribute: string, oldValue: string | undefined, value: string | undefined) =>
  ({ op: "set", entity: "e", attribute, oldValue, value }) as Op;
/**
 * All ops go into one transaction and are applied in the order given, so a later op meets what the
 * earlier ones have left.
 */
const after = (entities: EntityMap, ...ops: readonly Op[]) => applyTransactions(entities, [{ ops } as Transaction]);
const frame = { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 };
/**
 * The block is a table for each attribute, even for `body` and `notes`, so that one helper serves
 * the tests of texts and those of cells.
 */
const holding = (attribute: string, value: string | undefined) =>
  ({ e: { id: "e", kind: "block", type: "table", frame, [attribute]: value } }) as unknown as EntityMap;

// Each row gives the common base, the op applied first, the op applied second, and the text of
// both. Two insertions at one spot are both kept: "one xtwo" and "one ytwo" become "one yxtwo",
// the second op's letter in front. A correction that both have made counts once, as "the end"
// does, while an empty line from each stays as two lines.
it.each([
  ["other words for the whole", "Hello", "apple pie", "burnt fish", "burnt fish apple pie"],
  ["a whole text typed anew with some of the old words", "The quick fox", "A quick dog", "Th", "Th A quick dog"],
  ["words added to what another replaces", "Hello world", "Hello world today", "Bye", "Bye today"],
  ["letters in one word", "colour", "color", "colours", "colors"],
  ["a word that both finish in their own way", "the", "there", "theory", "theory there"],
  ["a letter each in front of the same word", "one two", "one xtwo", "one ytwo", "one yxtwo"],
  ["the same letter each in front of a word", "one two", "one xtwo", "one xtwo", "one xxtwo"],
  ["letters each behind the same one", "one xtwo", "one xyxtwo", "one xztwo", "one xyxztwo"],
  ["letters in front of a word, which another parts", "xyone", "xy one", "xzyone", "xzy one"],
  ["a letter that one deletes in front of what another writes", "soupone", "souponly one", "souone", "souonly one"],
  ["a word that one begins in place of another in front of a third", "red one", "red xone", "blone", "blxone"],
  ["words beside one that is half bold", "t<b>wo</b>", "one t<b>wo</b>", "t<b>wo</b> three", "one t<b>wo</b> three"],
  [
    "formats of one word",
    "one two",
    `one ${styled("two", "color:red")}`,
    `one ${styled("two", "font-weight:700")}`,
    `one ${styled("two", "color:red", "font-weight:700")}`,
  ],
  ["the same correction", "teh end", "the end", "the end", "the end"],
  ["the same letter within a word, and another word", "color end", "colour end", "colour end one", "colour end one"],
  ["the same word in front of another", "a box", "a big box", "a big box", "a big box"],
  ["another word, and the same letter within one", "color end", "colour end one", "colour end", "colour end one"],
  ["words that another deletes", "Hello", "", "Hello &amp; bye", "&amp; bye"],
  ["letters without blanks between words", "日本語", "日本", "新日本語", "新日本"],
  ["the end of a line, and the next one", "<p>a</p>", "<p>a, b</p>", "<p>a</p><p>c</p>", "<p>a, b</p><p>c</p>"],
  ["a line, and the end of the one above", "<p>a</p>", "<p>a</p><p>c</p>", "<p>a, b</p>", "<p>a, b</p><p>c</p>"],
  [
    "words in a new line each below the same one",
    "<p>a</p><p></p><p>d</p>",
    "<p>a</p><p>b</p><p></p><p>d</p>",
    "<p>a</p><p>c</p><p>d</p>",
    "<p>a</p><p>b</p><p>c</p><p>d</p>",
  ],
  [
    "a new point each below the same one, and its level",
    "<ul><li><p>a</p></li><li><p></p></li><li><p>d</p></li></ul>",
    "<ul><li><p>a</p></li><li><p>b</p></li><li><p></p></li><li><p>d</p></li></ul>",
    "<ul><li><p>a</p><ul><li><p>c</p></li></ul></li><li><p>d</p></li></ul>",
    "<ul><li><p>a</p></li><li><p>b</p><ul><li><p>c</p></li></ul></li><li><p>d</p></li></ul>",
  ],
  [
    "words each in the first of two empty lines",
    "<p>a</p><p></p><p></p><p>d</p>",
    "<p>a</p><p>b</p><p></p><p>d</p>",
    "<p>a</p><p>c</p><p></p><p>d</p>",
    "<p>a</p><p>c</p><p>b</p><p>d</p>",
  ],
  ["an empty line each", "<p>a</p>", "<p>a</p><p></p>", "<p>a</p><p></p>", "<p>a</p><p></p><p></p>"],
  [
    "a line more, and a list of all",
    "<p>a</p><p>c</p>",
    "<p>a</p><p>b</p><p>c</p>",
    "<ul><li><p>a</p></li><li><p>c</p></li></ul>",
    "<ul><li><p>a</p></li><li><p>b</p></li><li><p>c</p></li></ul>",
  ],
  [
    "a list, a format and words",
    "<p>a b</p><p>c<br>d</p>",
    "<ul><li><p>a b</p></li><li><p>c<br>d</p></li></ul>",
    '<p>a x b</p><p>c<br><span style="font-weight:700">d</span></p>',
    '<ul><li><p>a x b</p></li><li><p>c<br><span style="font-weight:700">d</span></p></li></ul>',
  ],
])("keeps both of two changes of a text made at one moment: %s", (_, base, earlier, later, merged) => {
  // Both ops name the same base as their old value, as if neither writer had seen the other's
  // text.
  const ops = [write("body", html(base), html(earlier)), write("body", html(base), html(later))];
  const { e } = after(holding("body", html(base)), ...ops);
  // One blank at the very start of the first paragraph doesn't count, such as the one that can
  // remain when "Hello" goes from "Hello &amp; bye". Blanks anywhere else must match.
  expect((e as unknown as { body: string }).body.replace("<p> ", "<p>")).toBe(html(merged));
});

/**
 * Sixty equal rows behind the ones that matter. The blank in front lets the string follow other
 * rows directly, so "a1 b2" with it makes 62 rows.
 */
const MANY = " z0".repeat(60);

// A row of the chart is written as a word and a cell as one letter: "a1 b2" is two rows of two
// cells. Different cells both keep their change, and in the same cell the second op wins, so "a3"
// and "a4" give "a4". New rows from both stay, but an empty row that one has put in only to reach
// further down is filled by the other's: "a1 b2" and "a1 .. c3" give "a1 b2 c3".
it.each([
  ["in two of many rows", `a1 b2${MANY}`, `a3 b2${MANY}`, `a1 b4${MANY}`, `a3 b4${MANY}`],
  ["in one of many rows, below a new one", `a1 b2${MANY}`, `c3 a1 b2${MANY}`, `a1 b4${MANY}`, `c3 a1 b4${MANY}`],
  ["below, and deletes a row", "a1 b2 c3", "a1 c3", "a1 b2 c3 d4", "a1 c3 d4"],
  ["above, and deletes a row", "a1 b2 c3", "d4 a1 b2 c3", "a1 c5", "d4 a1 c5"],
  ["in two cells", "a1 b2", "a3 b2", "a1 b4", "a3 b4"],
  ["in one cell", "a1 b2", "a3 b2", "a4 b2", "a4 b2"],
  ["in a new row each", "a1 b2", "a1 b2 c3", "a1 b5 d4", "a1 b5 c3 d4"],
  ["in a new row, and in one further down", "a1", "a1 b2", "a1 .. c3", "a1 b2 c3"],
  ["in a row, and replaces another by a last one", "a1 b2 c3", "a1 c3 d4", "a1 b2 c5", "a1 c5 d4"],
  ["in a cell, and deletes its neighbour", "a1 b2 c3", "a1 c3", "a1 b2 c4", "a1 c4"],
])("keeps the data of a chart that two people type %s", (_, base, earlier, later, merged) => {
  // A dot is a cell without content, so ".." is an empty row of two cells.
  const rows = (text: string) => text.split(" ").map((row) => [...row].map((one) => one.replace(".", "")));
  const op = (value: string) =>
    ({ op: "set", entity: "e", attribute: "data", oldValue: rows(base), value: rows(value) }) as Op;
  const chart = { e: { kind: "block", data: rows(base) } } as unknown as EntityMap;
  // Arrays have to agree in length as well, so a row too many or a doubled one fails, while
  // attributes other than `data` are left open.
  expect(after(chart, op(earlier), op(later)).e).toMatchObject({ data: rows(merged) });
});

it.each(["cells", "data"] as const)(
  "doesn't undo pasted %s that another has written in, though an old row had an equal one",
  (attribute) => {
    const rows = (text: string) => text.split(" ").map((row) => [...row]);
    // The present rows differ from the pasted ones in a single cell, the middle one of the last
    // row: "Ncs" has become "NXs".
    const [before, pasted, now] = ["Iyz Pab Wcd Sef Ogh", "Iyz Kmn Lop Mqr Ncs", "Iyz Kmn Lop Mqr NXs"].map(rows);
    const op = { op: "set", entity: "e", attribute, oldValue: before, value: pasted } as Op;
    const entities = { e: { kind: "block", type: "table", [attribute]: now } } as unknown as EntityMap;
    // No op at all may come out, not even for the pasted rows that nobody has touched since.
    // Taking back only those would leave a mixture of old and pasted rows around the colleague's
    // cell.
    expect(uncontestedOps(entities, invertOps([op]))).toEqual([]);
  },
);

// The last column says whether the deleted row returns. It must not when the row below looks like
// the same one typed again: the same name, a longer form of it, or another name with the same
// different figures, as "Spring 5 7" for "Apr 5 7". One equal figure is too little for that, and
// so are several that are all alike, as in "Jun 5 5".
it.each([
  ["not when it has come back with another figure", "Apr 5 7", "Apr 9 7", false],
  ["not when it has come back with more of its name", "Apr 5", "April 5", false],
  ["not when it has come back with another name", "Apr 5 7", "Spring 5 7", false],
  ["beside a colleague's new one with the same figure", "Apr 5", "Jun 5", true],
  ["beside a colleague's new one with the same figures, all equal", "Apr 5 5", "Jun 5 5", true],
])("brings a chart's deleted row back by undo: %s", (_, deleted, added, isBack) => {
  const [row = [], other = []] = [deleted, added].map((line) => line.split(" "));
  // The row that stays is cut to the width of the deleted one, so that all rows have equally many
  // cells: "Apr 5" goes with "Jan 3".
  const base = ["Jan", "3", "4"].slice(0, row.length);
  // The step deletes the first of two rows. The colleague's row is in neither value, as it has
  // come since.
  const op = { op: "set", entity: "e", attribute: "data", oldValue: [row, base], value: [base] } as Op;
  const now = { e: { kind: "block", data: [base, other] } } as unknown as EntityMap;
  const undone = after(now, ...uncontestedOps(now, invertOps([op])));
  // The row comes back at its old place on top, and the colleague's stays below in either case.
  expect(undone.e).toMatchObject({ data: isBack ? [row, base, other] : [base, other] });
});

it("undoes the row that one has added to a chart, above or below a colleague's", () => {
  const rows = (text: string) => text.split(" ").map((row) => [...row]);
  const holdingRows = (text: string) => ({ e: { kind: "block", data: rows(text) } }) as unknown as EntityMap;
  const added = (row: string) =>
    ({ op: "set", entity: "e", attribute: "data", oldValue: rows("a1"), value: rows(`a1 ${row}`) }) as Op;
  // Both rows are added behind "a1" from the same base, so neither op knows of the other's row.
  const both = after(holdingRows("a1"), added("b2"), added("c3"));
  // Each turn starts from `both` again. The row of the first op and that of the second are undone
  // separately, so that the result can't depend on whose row came first.
  for (const [mine, theirs] of [
    ["b2", "c3"],
    ["c3", "b2"],
  ] as const) {
    const undone = after(both, ...uncontestedOps(both, invertOps([added(mine)])));
    expect(undone).toEqual(holdingRows(`a1 ${theirs}`));
  }
});

// Styles merge by cell and then by property: "0,0" ends up both bold and italic, though each op
// brings a whole object and takes the attribute to be missing before. Sizes merge by their lists,
// the columns from one op and the rows from the other.
it("keeps what two people style and size in one table", () => {
  const set = (attribute: string, oldValue: unknown, value: unknown) =>
    ({ op: "set", entity: "e", attribute, oldValue, value }) as Op;
  const sizes = { columns: [1, 1], rows: [1, 1] };
  const table = { e: { kind: "block", sizes } } as unknown as EntityMap;
  const now = after(
    table,
    set("cellStyles", undefined, { "0,0": { fontWeight: 700 } }),
    set("cellStyles", undefined, { "0,0": { fontStyle: "italic" }, "1,1": { fontWeight: 700 } }),
    set("sizes", sizes, { ...sizes, columns: [2, 1] }),
    set("sizes", sizes, { ...sizes, rows: [1, 3] }),
  );
  // Compared as a whole, so that nothing may be lost and nothing added.
  expect(now.e).toEqual({
    kind: "block",
    cellStyles: { "0,0": { fontWeight: 700, fontStyle: "italic" }, "1,1": { fontWeight: 700 } },
    sizes: { columns: [2, 1], rows: [1, 3] },
  });
});

it("keeps what two people change in one theme, mixes no colours, and takes back what one of them did", () => {
  // Red and green differ from black in different channels. If these were merged one by one, both
  // changes would stay and give #f90, a colour that nobody has chosen.
  const [black, red, green] = ["#000", "#f00", "#090"].map((hex) => toRgb(hex));
  const styles = { paragraph: { fontSize: 1, color: black }, table: { fontSize: 1 } };
  const change = (value: object) => ({ op: "set", entity: "e", attribute: "styles", oldValue: styles, value }) as Op;
  const theme = { e: { kind: "style", styles } } as unknown as EntityMap;
  const larger = change({ ...styles, paragraph: { fontSize: 2, color: black } });
  // The second op still has the font size 1 of the base for paragraphs. As it hasn't changed that,
  // the 2 of the first op must stay.
  const now = after(theme, larger, change({ paragraph: { fontSize: 1, color: red }, table: { fontSize: 3 } }));
  expect(now.e).toMatchObject({ styles: { paragraph: { fontSize: 2, color: red }, table: { fontSize: 3 } } });
  // Undo of the larger font leads from 2 back to 1 and leaves alone the red and the table's size
  // of 3, which came from the other op.
  expect(after(now, ...uncontestedOps(now, invertOps([larger]))).e).toMatchObject({
    styles: { paragraph: { fontSize: 1, color: red }, table: { fontSize: 3 } },
  });
  // This change, too, starts from black while the theme is red by now. Green has to replace the
  // red as one value.
  const recolored = after(now, change({ ...styles, paragraph: { fontSize: 1, color: green } }));
  expect(recolored.e).toMatchObject({ styles: { paragraph: { color: green } } });
});

// A missing text merges like an empty one: two beginnings are both kept, the second op's words in
// front. Deleting removes only the words that the deleter knew, so of "a b" the colleague's " b"
// remains, with its blank.
it.each([
  ["notes when somebody begins them", "notes", undefined, "<p>a</p>", "<p>b</p>", "<p>b a</p>"],
  ["notes when somebody deletes them", "notes", "<p>a</p>", "<p>a b</p>", undefined, "<p> b</p>"],
  ["first words in a shape when somebody begins too", "body", undefined, "<p>a</p>", "<p>b</p>", "<p>b a</p>"],
])("keeps a colleague's %s", (_, attribute, base, earlier, later, merged) => {
  const ops = [write(attribute, base, earlier), write(attribute, base, later)];
  expect(after(holding(attribute, base), ...ops).e).toMatchObject({ [attribute]: merged });
});

// Both steps have replaced the same old words, so each undo could bring these back. They must be
// there once in the end.
it.each([
  ["Hello", "apple pie", "burnt fish"],
  ["Is it worth the work", "Which notes are good enough", "Is it worth the effort"],
])("gives %j back once when both undo what they have written over it", (old, ...written) => {
  const steps = written.map((words) => [write("body", html(old), html(words))]);
  // The steps are undone in the order in which they were made, not in reverse, and each undo is
  // fitted to what the one before has left.
  const undone = steps.reduce(
    (entities, step) => after(entities, ...uncontestedOps(entities, invertOps(step))),
    after(holding("body", html(old)), ...steps.flat()),
  );
  expect(undone).toEqual(holding("body", html(old)));
});

// Here both undos are worked out from the same entities, before either is applied, so neither can
// see that the other brings the old word back as well.
it("gives it back once, too, when both undo at one moment", () => {
  const steps = ["apple", "burnt"].map((word) => write("body", html("Hello"), html(word)));
  const both = after(holding("body", html("Hello")), ...steps);
  const undone = after(both, ...steps.flatMap((step) => uncontestedOps(both, invertOps([step]))));
  // The blank that stood between the two new words remains at the end.
  expect(undone).toEqual(holding("body", html("Hello ")));
});

// The old value of each step holds words of the other writer beside "Hello world", and so does the
// new one. The present text is given directly instead of being merged from the steps. Undoing the
// first must bring "Hello world" back for "burnt fish", and undoing the second must take "apple
// pie" away without bringing it again.
it("gives it back once, too, when each has saved the other's words with their own", () => {
  const steps = [
    write("body", html("apple pie Hello world"), html("apple pie burnt fish")),
    write("body", html("Hello world burnt"), html("apple pie burnt")),
  ];
  const undone = steps.reduce(
    (entities, step) => after(entities, ...uncontestedOps(entities, invertOps([step]))),
    holding("body", html("apple pie burnt fish")),
  );
  expect(undone).toEqual(holding("body", html("Hello world ")));
});

const WAY = "What gets in the way";

// Each row gives the text before, one's own, the present one after a colleague's changes, and the
// words that undo leaves. Old words return as long as enough of one's own are still there: with
// "Four things worry us" changed to "Five things worry us", the old line is back. Where the
// colleague has written the text anew, as "Times in ink" for "Dates in pencil", theirs stays and
// nothing old is mixed in. Words that they have added elsewhere survive, as "Not me" does behind
// "Draft".
it.each([
  ["on both sides of them", "old", "<p>new</p><p>line</p>", "<p>x new y</p><p>line z</p>", "x old y z"],
  ["in bold between them", "old", "new line", "new<b> x </b>line", "old x"],
  ["and made one of them bold", "one", "one two three", "one <b>two</b> three x", "one x"],
  ["and deleted one of them", "one", "one two three four", "one two four x", "one x"],
  [
    "and deleted what follows them",
    "<p>one x</p><p>two</p>",
    "<p>a b x</p><p>two c</p>",
    "<p>a b</p><p>two c</p>",
    "one two",
  ],
  ["and replaced one of them", "a b c d", "a B c D", "a B c E", "a b c E"],
  ["and brought the old one back", "old x", "new x", "new old", "old"],
  ["behind a deleted line", "<p>one</p><p>two</p>", "<p>one</p>", "<p>one x</p>", "one x two"],
  ["and deleted the first of the lines", "<p>one two</p><p>x</p>", "<p>one</p><p>two</p><p>x</p>", "<p>two</p>", "two"],
  ["and led them elsewhere", "one two", "one new two", "new one two", "one two"],
  [
    "in a list of the lines",
    "<p>one two</p><p>three four</p>",
    "<p>one two new</p><p> four</p>",
    "<ul><li><p>one</p></li><li><p>two new x</p></li><li><p> four</p></li></ul>",
    "one two x three four",
  ],
  [
    "and numbered the lines",
    "<ul><li><p>full are a</p></li></ul>",
    "<ul><li><p>full are a</p></li><li><p>b are c</p></li></ul>",
    "<ol><li><p>full are a</p></li><li><p>b are c</p></li></ol>",
    "full are a",
  ],
  ["anew, with one of them", "Draft", "Summary of sales", "Our sales grew", "Our sales grew"],
  ["and corrected the first one", "What gets in the way", "Four things worry us", "Five things worry us", WAY],
  ["and corrected the last one", "What gets in the way", "Four things worry us", "Four things worry them", WAY],
  ["and put one between them", "What gets in the way", "Four things worry us", "Four big things worry us", WAY],
  ["and deleted the first one", "What gets in the way", "Four things worry us", "things worry us", WAY],
  ["and corrected one beside an old one", "What gets in the way", "Dates in pencil", "Times in pencil", WAY],
  ["and corrected most of them", "What gets in the way", "Dates in pencil", "Times in ink", "Times in ink"],
  [
    "and went on with the sentence",
    "Our plan",
    "Sales grew in March",
    "Sales grew in March and April",
    "Sales grew in March and April",
  ],
  [
    "and put another sentence behind",
    "Our plan",
    "Sales grew in March",
    "Sales grew in March. Hooray",
    "Our plan Hooray",
  ],
  [
    "and deleted the line from which one was cut",
    "<p>Then a nurse</p><p>two</p>",
    "<p>Then a</p><p>two</p>",
    "<p>two</p>",
    "two",
  ],
  [
    "and took back the line between them",
    "<p>We measured roofs. We asked people.</p><p>They saw roofs.</p>",
    "<p>We used satellites.</p><p>They saw roofs.</p><p>We walked.</p>",
    "<p>We used satellites.</p><p>We walked.</p>",
    "We measured roofs We asked people",
  ],
  [
    "and took back the one above, which began alike",
    "<p>For all</p><p>Then a nurse</p>",
    "<p>For all</p><p>Then a nurse</p><p>Then a baker</p>",
    "<p>For all</p><p>Then a baker</p>",
    "For all",
  ],
  [
    "anew, with some of both",
    "Friday, three o’clock, in the kitchen. You choose the cake.",
    "Friday at three, in the garden. We bring the cake.",
    "Come to the kitchen on Friday at four.",
    "Come to the kitchen on Friday at four",
  ],
  [
    "and put the end of them first",
    "We ask people before we build",
    "We ask ten people before we build anything new",
    "Before we build anything, we ask people",
    "Before we build anything we ask people",
  ],
  [
    "and replaced the end of them",
    "Tell us more",
    "Tell us by Thursday more",
    "Tell us by noon more",
    "Tell us by noon more",
  ],
  [
    "and corrected one, and a sentence",
    "Draft",
    "Four things worry us",
    "Five things worry us. Not me.",
    "Draft Not me",
  ],
  [
    "and corrected one in the first of two points",
    "<ul><li><p>one point</p></li><li><p>two more things</p></li></ul>",
    "<ul><li><p>Four things worry us</p></li><li><p>and what helps</p></li></ul>",
    "<ul><li><p>Five things worry us</p></li><li><p>and what helps</p></li></ul>",
    "one point two more things",
  ],
])(
  "undoes words where a colleague wrote %s, and redo leads back to the text of both",
  (_, before, mine, now, undone) => {
    // One row of two cells, the second of them empty. The cast only lets `write` and `holding`
    // take it in place of a string.
    const inCell = (text: string) => [[text, ""]] as unknown as string;
    // Each case runs twice, for a block's text and for the same text in a table cell, and must end
    // alike.
    for (const [attribute, holder] of [
      ["body", String],
      ["cells", inCell],
    ] as const) {
      const [old, own, both] = [before, mine, now].map((text) => holder(html(text)));
      const current = holding(attribute, both);
      const back = uncontestedOps(current, invertOps([write(attribute, old, own)]));
      const rest = after(current, ...back);
      // Only runs of letters and digits behind a blank or the end of a tag count as words. Names
      // of tags and punctuation drop out, so "roofs. We" reads as "roofs We", and so does the
      // comma that joins the cells of a table.
      const words = String(Object(rest.e)[attribute]).match(/(?<=[>\s])\w+/g);
      // The attribute is the message, which tells a failure in the text from one in the cell.
      expect(words?.join(" "), attribute).toBe(undone);
      // Redo is stricter than the check of the words: turning the undo round has to restore the
      // present text with all its markup and blanks.
      expect(after(rest, ...uncontestedOps(rest, invertOps(back)))).toEqual(current);
    }
  },
);

// A line that one has added goes with one's words, unless the colleague has written on that same
// line. Then it stays with theirs: "new x" becomes " x". Of two added lines, "new" and "newer x",
// only the second stays. A line that the colleague has put above or below is untouched.
it.each([
  ["the last", [], ["new"], ["new x"], [" x"]],
  ["one in the middle", ["below"], ["new", "below"], ["new x", "below"], [" x", "below"]],
  ["an empty one", ["below"], ["", "below"], ["x", "below"], ["x", "below"]],
  ["one of two", [], ["new", "newer"], ["new", "newer x"], [" x"]],
  ["one above theirs", ["below"], ["new", "below"], ["new", "x", "below"], ["x", "below"]],
  [
    "one above theirs and an empty one",
    ["", "below"],
    ["new", "", "below"],
    ["new", "x", "", "below"],
    ["x", "", "below"],
  ],
  ["one below theirs", ["below"], ["new", "below"], ["x", "new", "below"], ["x", "below"]],
])("leaves a colleague's words on their line when it is undone: %s", (_, before, mine, now, undone) => {
  // A line "above" always comes first, and the columns of the table list only what follows it. The
  // result begins with a tag, so `html` adds no paragraph around it.
  const lines = (rest: readonly string[]) => html(["above", ...rest].map((line) => `<p>${line}</p>`).join(""));
  const current = holding("body", lines(now));
  const back = uncontestedOps(current, invertOps([write("body", lines(before), lines(mine))]));
  const rest = after(current, ...back);
  // The markup is compared exactly here, since the question is which lines remain and not only
  // which words.
  expect(rest).toEqual(holding("body", lines(undone)));
  expect(after(rest, ...uncontestedOps(rest, invertOps(back)))).toEqual(current);
});

it.each([
  // A word of one's own, as a colleague has it since, and what undo leaves
  ["another format", styled("two", "color:red"), styled("two", "color:red", "font-weight:700"), "font-weight:700"],
  ["the same format", styled("two", "color:red"), styled("two", "color:plum"), "color:plum"],
  ["both", styled("two", "color:red"), styled("two", "color:plum", "font-weight:700"), "color:plum", "font-weight:700"],
])("takes back only its own format where a colleague has given the word %s", (_, mine, theirs, ...left) => {
  // The word stands between two others that nobody changes, and `left` lists the styles that it
  // should still have after the undo.
  const [old, own, now, undone] = ["two", mine, theirs, styled("two", ...left)].map((word) =>
    html(`one ${word} three`),
  );
  const current = holding("body", now);
  const back = uncontestedOps(current, invertOps([write("body", old, own)]));
  const rest = after(current, ...back);
  // A red that the colleague has made bold loses only the red. A red that they have turned into
  // plum stays plum, as one's own colour is no longer there to take back.
  expect(rest).toEqual(holding("body", undone));
  expect(after(rest, ...uncontestedOps(rest, invertOps(back)))).toEqual(current);
  // Once the colleague has taken theirs back, too.
  const theirStep = write("body", own, now);
  // The colleague's step went from one's own format to the present one, so its inverse may name a
  // colour that has already been undone.
  const plain = after(rest, ...uncontestedOps(rest, invertOps([theirStep])));
  // If the first undo did something, one's own format is gone, and no format may come back with
  // the colleague's undo. If it found nothing to do, their undo leads from plum back to the red
  // that it had replaced.
  expect(plain).toEqual(holding("body", back.length > 0 ? html("one two three") : own));
});

// The step knows only "one" and "one two", while "zero" and "three" have come from elsewhere
// since. Undo takes out just "two", although the present text equals neither value of the step.
it("undoes and redoes only its own words", () => {
  const step = [write("body", html("one"), html("one two"))];
  const now = holding("body", html("zero one two three"));
  const undone = after(now, ...uncontestedOps(now, invertOps(step)));
  expect(undone.e).toMatchObject({ body: html("zero one three") });
  // Redo uses the step itself here, not the undo turned round, and still has to put "two" back
  // between "one" and "three".
  expect(after(undone, ...uncontestedOps(undone, step)).e).toEqual(now.e);
});
