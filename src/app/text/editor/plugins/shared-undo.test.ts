// @vitest-environment happy-dom
import * as commands from "app/text/editor/commands";
import { brief, stateOf } from "app/text/editor/fixtures";
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import { asOwnStep, redo, sharedUndo, undo } from "app/text/editor/plugins/shared-undo";
import { takeOver } from "app/text/editor/replace";
import { schema } from "app/text/editor/schema";
import { type Command, Selection, TextSelection } from "prosemirror-state";
import { expect, it } from "vitest";

/**
 * Works on a bare state without a view: each method replaces the state in this closure, so calls
 * build on one another. No DOM events arrive, so pauses are measured by the times of the
 * transactions alone.
 */
function editor(before: string) {
  let state = stateOf(before).reconfigure({ plugins: [sharedUndo()] });
  /** Gives the text after it. */
  function run(command: Command): string {
    // A command that refuses never calls this, and the text stays. That is why run(() => false)
    // can be used to read it.
    command(state, (transaction) => {
      state = state.apply(commands.normalizeLists(transaction));
    });
    return brief(docToHtml(state.doc));
  }
  // With isApart the text becomes a step of its own; otherwise it joins the newest step if it
  // follows within the pause and at the same caret.
  const insert =
    (text: string, isApart = false): Command =>
    ({ tr }, dispatch) => {
      dispatch?.(isApart ? asOwnStep(tr.insertText(text)) : tr.insertText(text));
      return true;
    };
  return {
    run,
    /** "/" is Enter. */
    type(text: string) {
      // Each letter is a transaction, as with real keys. They come without a pause and each where
      // the last one ended, so one undo takes back the whole text.
      for (const letter of text) run(letter === "/" ? commands.splitLine : insert(letter));
    },
    typeAtStart(text: string) {
      state = state.apply(state.tr.setSelection(Selection.atStart(state.doc)));
      run(insert(text, true));
    },
    // Places beyond the end are moved to it, so select(100, 100) puts the caret behind a short
    // text. With fewer than two places nothing happens.
    select(...places: readonly [number, number]) {
      const [anchor, head] = places.map((place) => state.doc.resolve(Math.min(place, state.doc.content.size)));
      if (anchor && head) state = state.apply(state.tr.setSelection(TextSelection.between(anchor, head)));
    },
    // Takes the whole text as the colleague has it, not just what has changed.
    receive(theirs: string) {
      state = state.apply(takeOver(state, htmlToDoc(theirs)));
    },
  };
}

// In the fourth row Enter splits "old rest", and the colleague adds " x" to the second half. Undo
// takes back the split alone, which gives "old rest x" in one paragraph.
it.each([
  // Written; what stands there when a colleague has written, too; and what undo leaves
  ["<p>old|</p>", "/new", "<p>old</p><p>new x</p>", "<p>old</p><p> x</p>"],
  ["<p>old|</p><p>below</p>", "/new", "<p>old</p><p>new</p><p>x</p><p>below</p>", "<p>old</p><p>x</p><p>below</p>"],
  ["<ul><li>old|</li></ul>", "/new", "<ul><li>old</li><li>new x</li></ul>", "<ul><li>old</li><li> x</li></ul>"],
  ["<p>old| rest</p>", "/", "<p>old</p><p> rest x</p>", "<p>old rest x</p>"],
  ["<p>old|</p>", " new idea", "<p>old new great idea</p>", "<p>old great</p>"],
  ["<p>old|</p>", " new", "<p>x old new y</p>", "<p>x old y</p>"],
])(
  "undoes and redoes in %s what one has written, %s, and leaves a colleague's words",
  (before, typed, both, undone) => {
    const { run, type, receive } = editor(before);
    type(typed);
    receive(both);
    expect(run(undo)).toBe(undone);
    // Redo must put one's words back among the colleague's, exactly where they stood before undo.
    expect(run(redo)).toBe(both);
  },
);

it.each([
  // Typed, and what stands there when a colleague's keys have come
  ["Buns|", [" one", "Buns red one", " two", "Buns red green one two"], "<p>Buns red green</p>"],
  ["Buns|", [" one", "Buns  one", " two", "Buns r one two"], "<p>Buns r</p>"],
  ["Buns|", [" one", "Buns one red", " two", "Buns one two red green"], "<p>Buns red green</p>"],
  ["|Buns", ["one", "redoneBuns", " ", "red green one Buns"], "<p>red green Buns</p>"],
  ["a |Buns c", ["one", "a redoneBuns c", " ", "a red green one Buns c"], "<p>a red green Buns c</p>"],
  ["|Buns", ["one ", "one red Buns", "two ", "one two red green Buns"], "<p>red green Buns</p>"],
  ["|Buns", ["one two ", "one red two Buns"], "<p>red Buns</p>"],
  ["a |Buns", ["one two ", "a one red two Buns"], "<p>a red Buns</p>"],
  ["a| Buns", [" one two", "a one red two Buns"], "<p>a red Buns</p>"],
  ["|Where", ["What: ", "What: Oslo: Where"], "<p>Oslo: Where</p>"],
  ["|old", ["and ", "and all old"], "<p>all old</p>"],
])("undoes at once what one has written at %s while a colleague wrote, too", (before, turns, expected) => {
  const { run, type, receive } = editor(before);
  // Turns at even indexes are typed here, those at odd ones are the colleague's whole text.
  for (const [index, text] of turns.entries()) index % 2 === 0 ? type(text) : receive(text);
  // In the first row " one" and " two" are one step although "red" came between them, because the
  // end of the newest step moves along with the caret. One undo removes both and leaves "Buns red
  // green".
  expect(run(undo)).toBe(expected);
});

it.each([
  // Written; what a colleague saves meanwhile; and what undo leaves
  ["<p>|What gets in the way|</p>", "Four things worry us", ["Five things worry us"], "What gets in the way"],
  ["<p>|What gets in the way|</p>", "one tow three", ["one tw three", "one two three"], "What gets in the way"],
  ["<p>|Take the blue bus|</p>", "Take any bus, or walk", ["Take any good bus, or walk"], "Take the blue bus"],
  ["<p>one|</p>", " tow three", ["one two three"], "one two three"],
  ["<p>|Our plan|</p>", "Sales grew in March", ["Sales grew in March and April"], "Sales grew in March and April"],
  ["<p>Beans.|</p>", " And soup", ["Beans. And soup, with bread"], "Beans. And soup, with bread"],
  ["<p>Tell us| more</p>", " by Thursday", ["Tell us by Friday more"], "Tell us by Friday more"],
  ["<p>Go. Ask about the |boxes|.</p>", "crates", ["Go."], "Go."],
])("in %s undoes %j by whole words or not at all where a colleague has corrected it", (html, own, saved, undone) => {
  const { run, type, receive } = editor(html);
  // The first letter replaces what is selected and the rest follow in the same step, so undo has
  // to bring back the old words as well.
  type(own);
  for (const words of saved) receive(`<p>${words}</p>`);
  expect(run(undo)).toBe(`<p>${undone}</p>`);
  // After a refused undo there is nothing to redo, and the text stays as saved. After one that
  // worked, redo brings the corrected words: "one two three", not the "one tow three" that was
  // typed.
  expect(run(redo)).toBe(`<p>${saved.at(-1)}</p>`);
});

/**
 * Marks the transaction before it is applied. Commands in a test run within milliseconds and might
 * else join into one step. For undo and redo the mark changes nothing, as a replay is handled
 * before it is looked at.
 */
const asOwn =
  (command: Command): Command =>
  (state, dispatch) =>
    command(state, (transaction) => dispatch?.(asOwnStep(transaction)));

const makeBold: Command = ({ tr, selection: { from, to } }, dispatch) => {
  dispatch?.(tr.addMark(from, to, schema.mark("font-weight", { "font-weight": "700" })));
  return true;
};

// The words share different letters with "bridge": "lodge" has the same ending, "canal" has none
// of them. In each case the old word must come back without the bold.
it.each(["boat", "lodge", "barge", "canal"])(
  "gives an old word back in its own look when a colleague has made %s bold, which was typed over it",
  (word) => {
    const [before, typed] = ["bridge", word].map((one) => `<p>The ${one} is old</p>`) as [string, string];
    // The other editor starts with the word already typed and selected, as if it had received it.
    const [me, other] = [editor("<p>The |bridge| is old</p>"), editor(`<p>The |${word}| is old</p>`)];
    me.type(word);
    const formatted = other.run(asOwn(makeBold));
    me.receive(formatted);
    expect(me.run(undo)).toBe(before);
    other.receive(before);
    // The word that was made bold is gone, so the other's undo and redo find nothing to change.
    expect([undo, redo].map(other.run)).toEqual([before, before]);
    other.receive(me.run(redo));
    // Once the word is back through redo, the bold can be taken off and put on again.
    expect([undo, redo].map(other.run)).toEqual([typed, formatted]);
    other.run(undo);
    other.receive(before);
    expect(other.run(redo)).toBe(before);
  },
);

it("undoes one step with each press, also below one that a colleague has rewritten", () => {
  const { run, type, typeAtStart, select, receive } = editor("<p>Tea at four.|</p>");
  typeAtStart("Coffee and ");
  typeAtStart("More ");
  select(100, 100);
  type(" Ask Omar.");
  receive("<p>More Coffee and Tea at four. Ask Nadia.</p>");
  // The first undo is refused, since the colleague has changed the last sentence, and leaves the
  // text alone. The step is then marked and passed over, so the next two presses reach "More " and
  // "Coffee and ".
  expect([undo, undo, undo].map(run)).toEqual([
    "<p>More Coffee and Tea at four. Ask Nadia.</p>",
    "<p>Coffee and Tea at four. Ask Nadia.</p>",
    "<p>Tea at four. Ask Nadia.</p>",
  ]);
});

it("undoes a step after all, and below others, once a colleague has taken back what stood against it", () => {
  const { run, type, typeAtStart, receive } = editor("<p>Tea at four.|</p>");
  type(" Ask Omar.");
  receive("<p>Tea at four. Ask Nadia.</p>");
  expect(run(undo)).toBe("<p>Tea at four. Ask Nadia.</p>");
  typeAtStart("More ");
  // Receiving a text clears the mark of refusal, so the step below can be tried again. The first
  // undo then takes "More ", the second the sentence that was refused before.
  receive("<p>More Tea at four. Ask Omar.</p>");
  expect([undo, undo].map(run)).toEqual(["<p>Tea at four. Ask Omar.</p>", "<p>Tea at four.</p>"]);
});

it("brings a deleted point back to its line beside one that a colleague has brought back", () => {
  const { run, select, receive } = editor("<p>one|</p><p>two</p><p>three</p>");
  // From behind "one" to behind "two", so the deletion takes the second paragraph with its break.
  select(4, 9);
  run(commands.deleteBackward);
  receive("<p>three</p>");
  // The first line goes and comes back between the deletion and undo. "two" must still find its
  // place between the others.
  receive("<p>one</p><p>three</p>");
  expect(run(undo)).toBe("<p>one</p><p>two</p><p>three</p>");
});

it.each([
  ["numbered", (lines: readonly string[]) => `<ol>${lines.map((line) => `<li>${line}</li>`).join("")}</ol>`],
  [
    "nested",
    ([first, ...rest]: readonly string[]) => `<ul><li>${first}<ul><li>${rest.join("</li><li>")}</li></ul></li></ul>`,
  ],
  ["unlisted", (lines: readonly string[]) => lines.map((line) => `<p>${line}</p>`).join("")],
])("goes one step back with each press in a list that a colleague has %s meanwhile", (_, formatted) => {
  const { run, type, typeAtStart, receive } = editor("<ul><li>one</li><li>two|</li></ul>");
  type(" more/three");
  typeAtStart("number ");
  receive(formatted(["number one", "two more", "three"]));
  // The first undo takes "number ", the second " more" with the item "three", and the third finds
  // nothing left. The two redos return in the opposite order, and the colleague's format stays
  // throughout.
  expect([undo, undo, undo, redo, redo].map(run)).toEqual([
    formatted(["one", "two more", "three"]),
    formatted(["one", "two"]),
    formatted(["one", "two"]),
    formatted(["one", "two more", "three"]),
    formatted(["number one", "two more", "three"]),
  ]);
});

it.each([
  ["old here|", " there", ["old", "old here"], "<p>old here there</p>"],
  ["old a b|", " c", ["old a", "old", "old a", "old a b"], "<p>old a b c</p>"],
  ["old|", " there", ["older"], "<p>older there</p>"],
  ["old|", "/new", ["old words"], "<p>old words</p><p>new</p>"],
])("redoes behind words that have come meanwhile, in %s and %s: %j", (before, typed, received, expected) => {
  const { run, type, receive } = editor(before);
  type(typed);
  run(undo);
  // Texts from others leave the undone steps in place; only a change of one's own discards them.
  for (const text of received) receive(`<p>${text}</p>`);
  // In the first row "here" is removed and brought back before redo, and " there" must still land
  // behind it, not behind "old".
  expect(run(redo)).toBe(expected);
});

/** What one may do at any place. */
const doings: readonly Command[] = [
  ...["a", "b ", "x y"].map(
    (text): Command =>
      ({ tr }, dispatch) => {
        dispatch?.(tr.insertText(text));
        return true;
      },
  ),
  commands.splitLine,
  commands.deleteBackward,
  commands.deleteForward,
  commands.indentItems,
  commands.outdentItems,
  commands.setListType("bullet_list"),
  commands.setListType("ordered_list"),
  makeBold,
];

it("goes back through every text that there was, and forth again", () => {
  for (let seed = 1; seed <= 100; seed++) {
    let random = seed * 7919;
    // Gives a whole number from 0 to below the limit. The sequence depends on the seed alone, so
    // the seed in a failure's message is enough to repeat it.
    const below = (limit: number) => {
      random = (random * 48271) % 2147483647;
      return random % limit;
    };
    const { run, select } = editor("<p>a <b>b</b>b|</p><ul><li>a</li><li>b<ul><li>aa</li></ul></li></ul>");
    const texts = [run(() => false)];
    for (let count = 0; count < 12; count++) {
      if (below(3) === 0) select(below(20), below(20));
      const text = run(asOwn(doings[below(doings.length)] as Command));
      // Commands that change nothing visible are left out, as undo passes over steps with nothing
      // to take back.
      if (text !== texts.at(-1)) texts.push(text);
    }
    const [, ...later] = texts;
    // With the texts A, B and C, two undos give B and A; reversed, these are all but the last.
    // Redo then has to give B and C.
    expect(later.map(() => run(undo)).reverse(), String(seed)).toEqual(texts.slice(0, -1));
    expect(
      later.map(() => run(redo)),
      String(seed),
    ).toEqual(later);
  }
});

const writing =
  (words: string): Command =>
  ({ tr }, dispatch) => {
    dispatch?.(tr.insertText(words));
    return true;
  };

it("leaves no part of a word, whatever two people write in one text and take back by turns", () => {
  const sentences = ["Water the trees", "Ask our neighbours first", "Count cars at noon", "Read it aloud"];
  for (let seed = 1; seed <= 400; seed++) {
    let random = seed * 7919;
    const below = (limit: number) => {
      random = (random * 48271) % 2147483647;
      return random % limit;
    };
    const start = sentences.slice(0, 2).map((line) => `<p>${line}</p>`);
    const people = [editor(start.join("")), editor(start.join(""))] as const;
    // The empty string is in the set because splitting at tags and blanks leaves empty pieces,
    // which are no torn words.
    const known = new Set([...sentences, "", "more often green"].flatMap((line) => line.split(" ")));
    const story = [start.join("")];
    for (let count = 0; count < 8; count++) {
      const [me, other] = below(2) === 0 ? people : people.toReversed();
      const words = [...(story.at(-1) ?? "").matchAll(/[^<>\s]+(?=[^<>]*<\/p>)/g)];
      // Without words the limit is 0, the remainder is NaN and no word is found, so the place
      // falls back to 1, the start of the first paragraph.
      const word = words[below(words.length)];
      // Tags take one place each.
      const from = word ? (story.at(-1) ?? "").slice(0, word.index).replace(/<[^>]+>/g, "|").length : 1;
      // 0 and 1 write over a word, 2 writes in front of one, 3 undoes and 4 redoes. In "<p>Water
      // the trees</p>" the word "the" begins at place 7: one for the tag and six for "Water ".
      const deed = below(5);
      if (deed < 2) me?.select(from, from + (word?.[0].length ?? 0));
      if (deed === 2) me?.select(from, from);
      const commandOf = [writing("green"), writing(sentences[below(4)] ?? ""), writing("more often "), undo, redo][
        deed
      ];
      const text = me?.run(asOwn(commandOf as Command)) ?? "";
      // The other gets the text after each turn, so both hold the same text when the next one
      // begins, but each has only their own steps.
      other?.receive(text);
      story.push(text);
      const torn = text.split(/<[^>]+>|\s/).filter((one) => !known.has(one));
      expect(torn, `${seed}: ${story.join("\n")}`).toEqual([]);
      // Reads the other's text without changing it, to make sure that it has arrived in full.
      expect(
        other?.run(() => false),
        story.join("\n"),
      ).toBe(text);
    }
  }
});
