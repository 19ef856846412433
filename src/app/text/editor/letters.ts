// The letters of an open text, each known by its number. So equal ones can be told apart, wherever colleagues' words have
// put them, and those that have gone can come back to their place.
import { docOf, type Line, linesOf } from "app/text/editor/lines";
import { schema } from "app/text/editor/schema";
import { isEqual } from "lib/equal";
import { changedStretch } from "model/rich-html/changes";
import { followLetters } from "model/rich-html/letters";
import { Mark, type Node } from "prosemirror-model";

const [LINE, LINE_BREAK] = ["\n", "\v"];

export interface Look {
  readonly marks: readonly Mark[];
  /** Of what begins a line. */
  readonly line?: Omit<Line, "paragraph">;
}

interface Sign {
  readonly text: string;
  readonly look: Look;
}

export interface Letter extends Sign {
  /** Later ones have higher ones. */
  readonly number: number;
  readonly isGone?: boolean;
  /** Others have deleted it. */
  readonly isTaken?: boolean;
  /** Written here. */
  readonly isOwn?: boolean;
}

export type Letters = readonly Letter[];

/** How a letter looked before and after. Nothing where it wasn't there. */
export interface Change {
  readonly before?: Look | undefined;
  readonly after?: Look | undefined;
}

/** By the letters' numbers. */
export type Changes = ReadonlyMap<number, Change>;

export interface Changed {
  readonly letters: Letters;
  readonly changes: Changes;
}

const NO_MARKS: readonly Mark[] = [];

/** A key changes one paragraph; the others keep their identity. */
const readWords = new WeakMap<Node, readonly Sign[]>();

function wordsOf(paragraph: Node): readonly Sign[] {
  const known = readWords.get(paragraph);
  if (known) return known;
  const words = paragraph.children.flatMap(({ text = LINE_BREAK, marks }) => {
    const look = { marks };
    return Array.from(text, (letter) => ({ text: letter, look }));
  });
  readWords.set(paragraph, words);
  return words;
}

const signsOf = (doc: Node): readonly Sign[] =>
  linesOf(doc).flatMap(({ paragraph, depth, list, start }) => [
    { text: LINE, look: { marks: NO_MARKS, line: { depth, list, start } as Omit<Line, "paragraph"> } },
    ...wordsOf(paragraph),
  ]);

export const isSame = (one: Look, other: Look) =>
  one === other || (Mark.sameSet(one.marks, other.marks) && isEqual(one.line, other.line));

export const isShown = ({ isGone }: Letter) => !isGone;

export const firstLetters = (doc: Node): Letters => signsOf(doc).map((sign, number) => ({ ...sign, number }));

export function docWith(letters: Letters): Node {
  const lines: { line: Omit<Line, "paragraph">; words: Node[] }[] = [];
  for (const { text, look } of letters.filter(isShown)) {
    if (look.line) lines.push({ line: look.line, words: [] });
    else {
      const node =
        text === LINE_BREAK ? schema.node("hard_break", null, [], look.marks) : schema.text(text, look.marks);
      lines.at(-1)?.words.push(node);
    }
  }
  return docOf(lines.map(({ line, words }) => ({ ...line, paragraph: schema.node("paragraph", null, words) })));
}

type Places = readonly (number | undefined)[];
type Row = readonly string[];

/** How many letters stand before each end of what is selected. */
export type Selected = readonly [from: number, to: number];

/** Beside an equal letter only the caret tells which one has come or gone. */
function placesByCaret(before: Row, after: Row, caret = 0, selected?: Selected): Places {
  const change = changedStretch(before, after);
  if (!change) return before.map((_, index) => index);
  let { start, end, newEnd } = change;
  // What is typed over a word is new, also where both begin or end alike.
  const [from, to] = selected ?? [start, end];
  if (from <= start && end <= to) [start, end, newEnd] = [from, to, newEnd + to - end];
  const isPure = start === end || start === newEnd;
  const row = start === end ? after : before;
  while (isPure && newEnd > caret && start > 0 && row[start - 1] === row[Math.max(end, newEnd) - 1])
    [start, end, newEnd] = [start - 1, end - 1, newEnd - 1];
  return before.map((_, index) => {
    if (index < start) return index;
    return index < end ? undefined : index - end + newEnd;
  });
}

/**
 * Where others' letters go among those that have gone there: what had stood behind these comes back behind them, and what
 * comes back must not touch others' words.
 */
function placeOf(come: readonly Sign[], letters: Letters): number {
  const place = letters.findLastIndex(isShown) + 1;
  const isBack = come.every(({ text }, index) => {
    const gone = letters[place + index];
    return gone?.text === text && !gone.isOwn;
  });
  if (isBack) return place + come.length;
  const isInWord = [letters[place - 1], come[0]].every((sign) => sign && /\S/.test(sign.text));
  // They go on with the line above one that has gone.
  const isAbove = letters[place]?.look.line && !come[0]?.look.line;
  return isInWord || isAbove || come.at(-1)?.text === " " ? place : letters.length;
}

function renewed(letters: Letters, signs: readonly Sign[], places: Places, isOwn: boolean): Changed {
  const result: Letter[] = [];
  const changes = new Map<number, Change>();
  let [index, next, number] = [0, 0, letters.length];
  let line: readonly [Look, Look] | undefined;
  function add(end: number): void {
    const come = signs.slice(next, end).map((sign) => ({ ...sign, number: number++, isOwn }));
    for (const letter of come) changes.set(letter.number, { after: letter.look });
    result.splice(isOwn ? result.length : placeOf(come, result), 0, ...come);
  }
  for (const letter of letters) {
    const { look: before } = letter;
    if (letter.isGone) {
      // It comes back as others have made the line above it.
      const isAlike = !isOwn && before.line && line && isSame(before, line[0]);
      result.push(isAlike && line ? { ...letter, look: line[1] } : letter);
      continue;
    }
    const place = places[index++];
    if (place === undefined) {
      changes.set(letter.number, { before });
      result.push({ ...letter, isGone: true, isTaken: !isOwn });
      continue;
    }
    add(place);
    const after = signs[place]?.look ?? before;
    if (before.line) line = [before, after];
    if (isSame(before, after)) result.push(letter);
    else {
      changes.set(letter.number, { before, after });
      result.push({ ...letter, look: after });
    }
    next = place + 1;
  }
  add(signs.length);
  return { letters: result, changes };
}

const textsOf = (signs: readonly Sign[]): Row => signs.map(({ text }) => text);

/** `caret`: how many letters stand before it. `selected`: in the text as it was. */
export function written(letters: Letters, doc: Node, caret: number, selected?: Selected): Changed {
  const signs = signsOf(doc);
  const places = placesByCaret(textsOf(letters.filter(isShown)), textsOf(signs), caret, selected);
  return renewed(letters, signs, places, true);
}

const placesOf = (before: Row, after: Row): Places => followLetters(before, after) ?? placesByCaret(before, after);

/** Where more than one place has changed at once. */
export function rewritten(letters: Letters, doc: Node): Changed {
  const signs = signsOf(doc);
  return renewed(letters, signs, placesOf(textsOf(letters.filter(isShown)), textsOf(signs)), true);
}

/** Letters stay on their side of the caret, those beside it as long as they can. */
function placesAround(before: Row, after: Row, [caret, newCaret]: Carets): Places {
  if (before[caret - 1] !== after[newCaret - 1]) return placesOf(before, after);
  const [left, newLeft] = [before.slice(0, caret).reverse(), after.slice(0, newCaret).reverse()];
  const ahead = (followLetters(left, newLeft, "own") ?? placesByCaret(left, newLeft)).toReversed();
  const behind = placesOf(before.slice(caret), after.slice(newCaret));
  return [
    ...ahead.map((place) => (place === undefined ? undefined : newCaret - 1 - place)),
    ...behind.map((place) => (place === undefined ? undefined : newCaret + place)),
  ];
}

/** What others have put between one's own words takes a blank along, on the side where these have theirs. */
function betweenWords(letters: Letters, places: Places, after: Row): Places {
  const result = [...places];
  let isBehindBlanks = false;
  for (const [index, letter] of letters.entries()) {
    const before = letters[index - 1];
    if (!before?.isOwn) isBehindBlanks = letter.text === " ";
    const [last, next] = [result[index - 1], result[index]];
    if (!before?.isOwn || !letter.isOwn || last === undefined || next === undefined || next === last + 1) continue;
    if (isBehindBlanks && before.text === " " && after[next - 1] === " ") result[index - 1] = next - 1;
    if (!isBehindBlanks && letter.text === " " && after[last + 1] === " ") result[index] = last + 1;
  }
  return result;
}

/** How many letters stood before it, and do now. */
type Carets = readonly [before: number, after: number];

export function received(letters: Letters, doc: Node, carets: Carets): Letters {
  const signs = signsOf(doc);
  const [before, after] = [letters.filter(isShown), textsOf(signs)];
  const places = placesAround(textsOf(before), after, carets);
  return renewed(letters, signs, betweenWords(before, places, after), false).letters;
}

export function joined(earlier: Changes, later: Changes): Changes {
  const changes = new Map(earlier);
  for (const [number, { before, after }] of later) {
    const first = changes.get(number);
    changes.set(number, { before: first ? first.before : before, after });
    if (!(first ? first.before : before) && !after) changes.delete(number);
  }
  return changes;
}

/** How many letters stand before the end of what has changed. */
export function endOf({ letters, changes }: Changed): number {
  const last = letters.findLastIndex(({ number }) => changes.has(number));
  return letters.slice(0, last + 1).filter(isShown).length;
}
