// @vitest-environment happy-dom
import { splitLine } from "app/text/editor/commands";
import type { ForeignText } from "app/text/editor/db";
import { Echoes } from "app/text/editor/echoes";
import { brief, stateOf } from "app/text/editor/fixtures";
import { docToHtml } from "app/text/editor/html";
import { redo, sharedUndo, undo } from "app/text/editor/plugins/shared-undo";
import { keepApart, takeOverForeign } from "app/text/editor/replace";
import { applyTransactions } from "model/entities/apply";
import { splitWords } from "model/rich-html/tokens";
import type { EntityMap, Op, RichTextHtml, Transaction as Stored } from "model/types";
import type { Command, Transaction } from "prosemirror-state";
import { expect, it } from "vitest";

type Log = Stored[];

/** A window with an editor in it. The log is the backend's. */
class Writer {
  state;
  private readonly start: EntityMap;
  private readonly echoes;
  /**
   * How many entries of the log have been pulled; `pull` reads on from here.
   */
  private seen = 0;
  /**
   * Saved but not pushed yet, oldest first: `save` adds at the end and `push` takes from the
   * front.
   */
  private unsent: Log = [];
  /** On their way to the backend or back. */
  private sent: Log = [];
  /**
   * Set by a key, a replayed step or a merged text that the log doesn't have yet. Without it
   * `save` does nothing.
   */
  private mustSave = false;
  /**
   * While it is on, `receive` applies what `keepApart` gives. `settle` turns it off, so the
   * closing rounds add no blanks of their own.
   */
  private isTyping = false;

  /** "|" stands for the caret, two of them for the ends of what is selected. */
  constructor(
    text: string,
    private readonly log: Log,
  ) {
    this.state = stateOf(text).reconfigure({ plugins: [sharedUndo()] });
    // Holds just the one attribute that the ops of `save` set, hence the cast.
    this.start = { text: { body: this.html } } as unknown as EntityMap;
    this.echoes = new Echoes(this.html);
  }

  get html() {
    return docToHtml(this.state.doc);
  }

  /**
   * The text as this window believes it to be stored: the pulled part of the log, then its own
   * saves in order, even those that the log doesn't have. Entries of colleagues behind `seen` stay
   * out until `pull`.
   */
  private get stored(): string {
    const transactions = [...this.log.slice(0, this.seen), ...this.sent, ...this.unsent];
    return (applyTransactions(this.start, transactions).text as unknown as { body: string }).body;
  }

  /**
   * An arrow function, since commands get it as their dispatch and would otherwise lose `this`.
   */
  private apply = (transaction: Transaction) => {
    this.state = this.state.apply(transaction);
  };

  type(key: string): void {
    // Backspace takes away the one position before the caret, which suits a caret behind a letter
    // but not one at the start of a line.
    if (key === "\n") splitLine(this.state, this.apply);
    else if (key === "\b") this.apply(this.state.tr.delete(this.state.selection.from - 1, this.state.selection.from));
    else this.apply(this.state.tr.insertText(key));
    // The document is remembered before any save, so that `receive` can recognise the text as
    // one's own when it comes back.
    this.echoes.send(this.state.doc);
    [this.mustSave, this.isTyping] = [true, true];
  }

  /**
   * False once there is nothing left to undo or redo, which ends the loops in the tests. A
   * replayed step is remembered and saved like a typed key.
   */
  replay(command: Command): boolean {
    const isReplayed = command(this.state, this.apply);
    if (isReplayed) this.echoes.send(this.state.doc);
    this.mustSave ||= isReplayed;
    return isReplayed;
  }

  save(): void {
    if (!this.mustSave) return;
    // `stored` is read before the op joins `unsent`, so `oldValue` is the text beneath this save
    // and not the new one.
    const op = { op: "set", entity: "text", attribute: "body", oldValue: this.stored, value: this.html } as Op;
    this.unsent.push({ ops: [op] } as unknown as Stored);
    // Cleared before `receive`, which sets it again if it changes the text.
    this.mustSave = false;
    this.receive();
  }

  push(): void {
    const next = this.unsent.shift();
    if (!next) return;
    // The same object goes into both lists, because `pull` tells own entries from foreign ones by
    // identity.
    this.log.push(next);
    this.sent.push(next);
  }

  pull(): void {
    // Must be read before `seen` and `sent` change: it is the text that the window had without the
    // foreign entries.
    const before = this.stored as RichTextHtml;
    const fresh = this.log.slice(this.seen);
    const first = fresh.findIndex((one) => !this.sent.includes(one));
    // True if an own save lands behind the first foreign entry and so covers it. With [mine,
    // theirs] in the log and nothing unsent, it is false; with [theirs, mine], or with a save
    // still unsent, it is true. Without a foreign entry the result isn't used.
    const isOvertaken = [...this.sent, ...this.unsent].some((one) => !fresh.slice(0, first).includes(one));
    this.seen = this.log.length;
    // These are all in the pulled part of the log now; left here, `stored` would apply them twice.
    this.sent = [];
    if (first >= 0) this.receive({ before, lastBegun: isOvertaken ? "own" : "other" });
  }

  private receive(foreign?: Pick<ForeignText, "before" | "lastBegun">): void {
    const { shown, unsaved } = this.echoes.receive(this.stored, this.state, foreign);
    // Kept because `keepApart` compares the states before and after the foreign text.
    const before = this.state;
    this.state = this.state.apply(takeOverForeign(before, shown, foreign?.lastBegun));
    this.mustSave ||= unsaved;
    const blanks = this.isTyping && keepApart(before, this.state);
    if (!blanks) return;
    this.apply(blanks);
    this.echoes.send(this.state.doc);
    this.mustSave = true;
  }

  /**
   * Saves, pushes everything, then pulls. What the pull has merged is saved only in the writer's
   * next turn.
   */
  settle(): void {
    this.isTyping = false;
    this.save();
    while (this.unsent.length > 0) this.push();
    this.pull();
  }
}

/**
 * Tags become blanks, so that the last word of a paragraph and the first of the next don't run
 * together.
 */
const wordsOf = ({ html }: Writer) =>
  html
    .replace(/<[^>]*>/g, " ")
    .match(/\S+/g)
    ?.join(" ");

function settle(writers: readonly Writer[]): void {
  // One round isn't enough: a merged text is saved a turn later, and writers who come earlier in
  // the list see it only in the round after.
  for (let round = 0; round < 4; round++) for (const writer of writers) writer.settle();
}

/** "\b" is Backspace. */
const SLIP = /.[\b]/g;

/** `patience`: some save every letter, others reach the backend only once in so many. */
function writeTogether(
  seed: number,
  patience: number,
  texts: readonly string[],
  typed: readonly string[],
  kept: readonly string[],
): readonly Writer[] {
  // The same seed gives the same order of events, so a failing one can be run again by its number.
  // It mustn't be 0, from which the sequence never moves. The products stay far below 2 ** 53 and
  // are therefore exact.
  let random = seed * 7919;
  const below = (limit: number) => {
    random = (random * 48271) % 2147483647;
    return random % limit;
  };
  const log: Log = [];
  const writers = texts.map((text) => new Writer(text, log));
  const keys = typed.map((words) => [...words]);
  // Between 1 and `patience`. Seed 1 with a patience of 12 first draws 382258049, which leaves 5,
  // so the first writer's pause is 6.
  const pauses = writers.map(() => 1 + below(patience));
  while (keys.some((left) => left.length > 0)) {
    const index = below(writers.length);
    const [writer, key, pause = 1] = [writers[index], keys[index]?.shift(), pauses[index]];
    // A writer without keys left still gets turns to save, push and pull while another types on.
    if (key !== undefined) writer?.type(key);
    // The first letter at once.
    if (below(3) === 0 || keys[index]?.length === (typed[index]?.length ?? 0) - 1) writer?.save();
    // A pause of 1 pushes in each of the writer's turns, one of 6 in about every sixth. Pushing
    // and pulling are drawn separately, so saves can cross.
    if (below(pause) === 0) writer?.push();
    if (below(pause) === 0) writer?.pull();
  }
  settle(writers);
  const [first = "", ...others] = writers.map(({ html }) => brief(html));
  for (const other of others) expect(other).toBe(first);
  // What is as short as "x" is typed into a word, and one that was there before isn't new.
  const isNew = (word: string) => word.length > 2 && !texts.some((text) => text.includes(word));
  // A corrected slip counts as the word that it became: "soul", Backspace and "p" as "soup". "The"
  // in "The quiet apple" is left out where the old text has it too, since its count would say
  // nothing.
  const words = [...typed.join(" ").replace(SLIP, "").split(/\s+/).filter(isNew), ...kept];
  const found = splitWords(first);
  expect(
    words.filter((word) => found.filter((one) => one === word).length !== 1),
    `${seed}: ${first}`,
  ).toEqual([]);
  return writers;
}

it.each([
  ["both replace all", ["|one two|", "|one two|"], ["apple pie", "burnt fish"], []],
  ["three replace all", ["|one two|", "|one two|", "|one two|"], ["apple pie", "burnt fish", "cool drink"], []],
  ["one replaces all, others add words", ["|one two|", "one |two", "one two|"], ["apple pie", "fish ", " drink"], []],
  ["both write at the end", ["one|", "one|"], [" apple pie", " burnt fish"], ["one"]],
  ["both write anew what begins as before", ["|The fox|", "|The fox|"], ["The quiet apple", "A burnt fish"], []],
  ["both write in front of a word", ["one |two", "one |two"], ["apple pie ", "burnt fish "], ["one", "two"]],
  [
    "three write in front of a word",
    ["|one two", "|one two", "|one two"],
    ["apple pie ", "burnt fish ", "cool drink "],
    ["one", "two"],
  ],
  [
    "two write in front of a word, another at the line's start",
    ["|one two", "one |two", "one |two"],
    ["apple pie ", "burnt fish ", "cool drink "],
    ["one", "two"],
  ],
  [
    "they write at a line's start, middle and end",
    ["|one two", "one |two", "one two|"],
    ["apple pie ", "burnt fish ", " cool drink"],
    ["one", "two"],
  ],
  ["both write in an empty text", ["|", "|"], ["apple pie", "all fish"], []],
  ["both replace paragraphs", ["<p>|one</p><p>two|</p>", "<p>|one</p><p>two|</p>"], ["apple\npie", "burnt\nfish"], []],
  ["one writes in a word, another behind it", ["o|ne two", "one| two"], ["x", " apple\npie"], ["oxne", "two"]],
  [
    "both write in a list",
    ["<ul><li>a|</li><li>b</li></ul>", "<ul><li>a</li><li>b|</li></ul>"],
    ["x\nyz", "12"],
    ["ax", "yz", "b12"],
  ],
  [
    "both write in the first of two empty points",
    ["<ul><li>one</li><li>|</li><li></li></ul>", "<ul><li>one</li><li>|</li><li></li></ul>"],
    ["apple pie", "burnt fish"],
    ["one"],
  ],
])("loses and mixes no words, and ends with one text, when %s", (_, texts, typed, kept) => {
  // Each seed is another order of keys, saves, pushes and pulls.
  for (let seed = 1; seed <= 30; seed++) writeTogether(seed, 12, texts, typed, kept);
});

it.each([
  // Where one rests, perhaps behind what one has written; and what a colleague writes meanwhile
  ["The next hour|", "", "|The next hour|", "Our plan", "Our plan today"],
  ["The next| hour", "", "|The next hour|", "Our plan", "Our plan today"],
  ["The next |hour|", "", "|The next hour|", "Our plan", "Our plan today"],
  ["The next|", " hour", "The next|", "\b\b\b\bday", "The next day today"],
  ["The next hour|", "", "The next |hour|", "two hours", "The next two hours today"],
  ["The next hour|", "", "The next hour|", " or two", "The next hour or two today"],
  ["The next|", " hour", "The next|", " or two", "The next hour today or two"],
])("goes on at the end from %s%s when a colleague has written in %s: %j", (text, typed, theirs, words, expected) => {
  const log: Log = [];
  const writers = [new Writer(text, log), new Writer(theirs, log)] as const;
  // The first writer types, then the second, then the first again. Settling after each key means
  // that no saves cross; what is tested is where a resting caret goes. In the fourth row the
  // second caret has to follow " hour" to the end, or the four Backspaces would take away "next".
  for (const [index, keys] of [typed, words, " today"].entries()) {
    for (const key of keys) {
      writers[index % 2 ? 1 : 0].type(key);
      settle(writers);
    }
  }
  expect(writers.map(wordsOf)).toEqual([expected, expected]);
});

it.each([
  ["nearly ", "not quite "],
  ["still ", "some "],
  ["about ", "all "],
])("parts %s and %s, which two people begin at one moment in front of the same word", (...typed) => {
  // With a patience of 1 both push and pull in each of their turns, so the other's half-written
  // word arrives between two letters.
  for (let seed = 1; seed <= 30; seed++) writeTogether(seed, 1, ["four |five", "four |five"], typed, ["four", "five"]);
});

it.each([
  ["in front of one word", ["|Where now", "|Where now"], ["What then ", "Oslo "], "Oslo Where now"],
  ["in front of one word, one with a slip", ["one |two", "one |two"], ["soul\bp ", "bread "], "one bread two"],
  ["at one line's end", ["one|", "one|"], [" apple pie", " all fish"], "one all fish"],
  ["at the ends of two lines", ["<p>a|</p><p>b</p>", "<p>a</p><p>b|</p>"], ["x\nyes", "x\nyet"], "a bx yet"],
])("undoes all that one has written %s, nothing of the other's, and redoes it", (_, texts, typed, expected) => {
  for (let seed = 1; seed <= 30; seed++) {
    const writers = writeTogether(seed, 6, texts, typed, []);
    // Only the first writer undoes and redoes; the second just takes the results over.
    const [writer] = writers as readonly [Writer];
    const words = () =>
      writer.html
        .replace(/<[^>]*>/g, " ")
        .match(/\S+/g)
        ?.join(" ");
    const whole = words();
    for (const [command, left] of [
      [undo, expected],
      [redo, whole],
    ] as const) {
      // Settling after each step brings it to the other writer and back before the next one, so
      // steps have to survive that round trip.
      while (writer.replay(command)) settle(writers);
      expect(wordsOf(writer), `${seed}: ${whole}`).toBe(left);
    }
  }
});

it.each([
  ["all", ["|one two|", "|one two|"], ["apple pie", "burnt fish"], "one two"],
  ["one word", ["one |two| three", "one |two| three"], ["apple", "fish"], "one two three"],
])("gives the old words back once when both have written over %s, and one after the other undoes it", (...given) => {
  const [, texts, typed, expected] = given;
  for (let seed = 1; seed <= 10; seed++) {
    const writers = writeTogether(seed, 6, texts, typed, []);
    // The first has undone everything before the second begins. Both bring back the same old
    // words, which must not end up there twice.
    for (const writer of writers) while (writer.replay(undo)) settle(writers);
    expect(writers.map(wordsOf), String(seed)).toEqual([expected, expected]);
  }
});
