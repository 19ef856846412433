// Until a blank stands behind it, a word that somebody begins in front of another is one with that: "nfive". So what is
// written there is followed by its letters, and not by its words.
import { isEqual } from "lib/equal";
import { type Change, changedStretch } from "model/rich-html/changes";
import { isLine, isWord, type Token } from "model/rich-html/tokens";

type Row = readonly string[];
type Tokens = readonly Token[];
/** Where each letter is now. Nothing for one that has gone. */
type Places = (number | undefined)[];

/** Whose letters come first where both have written at one place: those of whoever began there last. */
export type LastBegun = "own" | "other";

/** Comparing all letters of longer texts takes too long. */
const MOST_PAIRS = 250_000;
/** Letters that stand apart are more likely to have stayed than to have been deleted and written again. */
const [COST_OF_PIECE, COST_OF_DELETED] = [4, 6];

const isLetter = (text = " ") => isWord({ text, look: "" });

/** With as few pieces between the letters that have stayed as can be, and these as late as can be. */
function placesOf(before: Row, after: Row): Places | undefined {
  const whole = changedStretch(before, after);
  if (!whole) return before.map((_, index) => index);
  const from = whole.start;
  const more = Math.min(Math.abs(after.length - before.length), before.length - whole.end);
  const [end, newEnd] = [whole.end + more, whole.newEnd + more];
  const [height, width] = [end - from, newEnd - from];
  if (height * width > MOST_PAIRS) return undefined;
  // Of the rest of both, behind a letter that has stayed and within a piece.
  const [outside, within] = [0, 1].map(() => new Uint32Array((height + 1) * (width + 1))) as [Uint32Array, Uint32Array];
  const at = (i: number, j: number) => i * (width + 1) + j;
  const isSame = (i: number, j: number) => i < height && j < width && before[from + i] === after[from + j];
  for (let i = height; i >= 0; i--) {
    for (let j = width; j >= 0; j--) {
      if (i === height && j === width) continue;
      const added = j < width ? (within[at(i, j + 1)] ?? 0) : Number.POSITIVE_INFINITY;
      const deleted = i < height ? (within[at(i + 1, j)] ?? 0) + COST_OF_DELETED : Number.POSITIVE_INFINITY;
      const stayed = isSame(i, j) ? (outside[at(i + 1, j + 1)] ?? 0) : Number.POSITIVE_INFINITY;
      outside[at(i, j)] = Math.min(stayed, added + COST_OF_PIECE, deleted + COST_OF_PIECE);
      within[at(i, j)] = Math.min(stayed, added, deleted);
    }
  }
  const places: Places = before.map((_, index) => {
    if (index < from) return index;
    return index < end ? undefined : index + after.length - before.length;
  });
  let [i, j, costs, opening] = [0, 0, outside, COST_OF_PIECE];
  while (i < height && j < width) {
    const cost = costs[at(i, j)] ?? 0;
    if (isSame(i, j) && cost === outside[at(i + 1, j + 1)]) {
      places[from + i] = from + j;
      [i, j, costs, opening] = [i + 1, j + 1, outside, COST_OF_PIECE];
    } else {
      if (within[at(i, j + 1)] === cost - opening) j++;
      else i++;
      [costs, opening] = [within, 0];
    }
  }
  return places;
}

/** By how much a new piece may stand further ahead, since it ends as what is before it does. Best where a word begins. */
function slideOf(after: Row, places: Places, index: number, start: number, end: number): number {
  const isLong = after.slice(start, end).includes(" ");
  const isCut = (place: number) => Number(isLetter(after[place - 1]) && isLetter(after[place]));
  let [best, least] = [0, Number.POSITIVE_INFINITY];
  for (let by = 0; by <= index; by++) {
    if (by > 0 && (places[index - by] !== start - by || after[start - by] !== after[end - by])) break;
    const cost = isCut(start - by) + (isLong ? 2 * isCut(end - by) : 0);
    if (cost < least || (cost === least && !isLong)) [best, least] = [by, cost];
  }
  return best;
}

/** Where each letter of one's own text is, now that somebody else has written in it. */
export function followLetters(before: Row, after: Row, lastBegun: LastBegun = "other"): Places | undefined {
  const places = placesOf(before, after);
  if (!places || lastBegun === "own") return places;
  for (let index = before.length; index > 0; index--) {
    const [last, next] = [places[index - 1], index < before.length ? places[index] : after.length];
    if (last === undefined || next === undefined || next === last + 1) continue;
    const by = slideOf(after, places, index, last + 1, next);
    for (let at = index - by; at < index; at++) places[at] = (places[at] ?? 0) + next - last - 1;
  }
  return places;
}

const lettersOf = (tokens: Tokens): Tokens =>
  tokens.flatMap((token) => (isWord(token) ? Array.from(token.text, (text) => ({ text, look: token.look })) : token));
const textsOf = (tokens: Tokens): Row => tokens.map(({ text }) => text);
const keysOf = (tokens: Tokens): Row => tokens.map(({ text, look }) => look + text);

const moved = ({ start, end, newStart, newEnd }: Change, by: number): Change => ({
  start: start - by,
  end: end - by,
  newStart: newStart - by,
  newEnd: newEnd - by,
});

/** Where a letter comes twice, one may as well have written a bit further ahead: up to the caret, or where others have. */
function ownPlace(change: Change, own: Row, places: Places, caret: number | undefined): Change {
  const { start, end, newStart, newEnd } = change;
  for (let by = 0; start === end && by < start; by++) {
    const isBesideOthers = places[start - by] !== (places[start - by - 1] ?? 0) + 1;
    if (caret === undefined ? isBesideOthers : caret === newEnd - by) return moved(change, by);
    if (own[newStart - by - 1] !== own[newEnd - by - 1]) break;
  }
  return change;
}

const isWithinWord = (tokens: Tokens, place: number) =>
  isLetter(tokens[place - 1]?.text) && isLetter(tokens[place]?.text);

/** A word that only begins in front of another is anybody's own. Whole words, and letters within one, are a correction. */
const isCorrection = (before: Token | undefined, added: Tokens) =>
  (before !== undefined && isWord(before)) || !added.every(isWord);

/** What is known while one is writing. `caret`: how many letters stand before it, with one for each paragraph. */
export interface Writing {
  readonly caret: number;
  readonly lastBegun: LastBegun;
}

/**
 * `earlier` with what `later` has written in front of a word's letters. Nothing when that was written elsewhere, or over
 * what has gone.
 */
export function mergeLetters(base: Tokens, earlier: Tokens, later: Tokens, writing?: Writing): Tokens | undefined {
  const [old, other, own] = [lettersOf(base), lettersOf(earlier), lettersOf(later)];
  const changed = changedStretch(keysOf(old), keysOf(own));
  const places = changed && followLetters(textsOf(old), textsOf(other), writing?.lastBegun);
  if (!places) return undefined;
  const { start, end, newStart, newEnd } = ownPlace(changed, keysOf(own), places, writing?.caret);
  const added = own.slice(newStart, newEnd);
  const replaced = old.slice(start, end);
  if (!isLetter(old[end]?.text) || [...replaced, ...added].some(isLine)) return undefined;
  if (!replaced.every(isWord) && !isWithinWord(own, newEnd)) return undefined;
  // Behind the letter before, or those that it replaces.
  const around = places.slice(start - 1, end);
  if (around.includes(undefined)) return undefined;
  const place = (around.at(-1) ?? 0) + 1;
  const isMadeByBoth = start === end && isEqual(textsOf(other.slice(place, places[start])), textsOf(added));
  if (!writing && isMadeByBoth && isCorrection(old[start - 1], added)) return other;
  const left = other.slice(0, place).filter((_, at) => !around.includes(at, 1));
  return [...left, ...added, ...other.slice(place)];
}

/**
 * `current` without the letters that have come into `mine` since `before`. Nothing when they are whole words, or when
 * somebody has changed them.
 */
export function withoutLetters(mine: Tokens, current: Tokens, before: Tokens): Tokens | undefined {
  const [old, now, left] = [lettersOf(mine), lettersOf(current), lettersOf(before)];
  const changed = changedStretch(keysOf(old), keysOf(left));
  if (!changed || changed.newStart < changed.newEnd) return undefined;
  const { start, end, newStart } = changed;
  const isPartOfWord = isWithinWord(old, start) || isWithinWord(old, end) || isWithinWord(left, newStart);
  if (!isPartOfWord || old.slice(start, end).some(isLine)) return undefined;
  const written = followLetters(textsOf(old), textsOf(now))?.slice(start, end);
  return !written || written.includes(undefined) ? undefined : now.filter((_, at) => !written.includes(at));
}
