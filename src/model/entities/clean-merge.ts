// What an undo takes back of a value that others have changed since: only windows that edit need it.
import { surplus } from "lib/collections";
import { isEqual } from "lib/equal";
import { hasSameRows, isRowThereAgain } from "model/chart/returned-rows";
import { mergedValue, type Write } from "model/entities/merge";
import { corrected } from "model/rich-html/anew";
import { stepsBack, takeBack, takeBackLetters, withoutEmptied, withRewritten } from "model/rich-html/take-back";
import { takeBackLines } from "model/rich-html/take-back-lines";
import { hasLetter, isLine, readTokens, tagsOf, withoutWords, wordsOf, writeTokens } from "model/rich-html/tokens";
import { isCells, replacesWritten } from "model/table/follow";

/** Each compares whole texts. */
const MOST_STEPS = 20;

type Words = readonly string[];

const withoutFormats = (word: string) => word.replace(/^(?:<[^<>]*>)+/, "");

const countLines = (html: string) => readTokens(html).filter(isLine).length;

/** Whether the word is still there with all formats that others have given it. */
function keepsFormats(word: string, ...texts: readonly [own: Words, now: Words, left: Words]): boolean {
  const isSameWord = (other: string) => withoutFormats(other) === withoutFormats(word);
  const [own = [], now = [], left = []] = texts.map((words) => words.filter(isSameWord));
  const theirs = surplus(tagsOf(word), own.flatMap(tagsOf));
  return left.length >= now.length && left.some((other) => theirs.every((format) => other.includes(format)));
}

/** Words may have changed places. One of `mine` may go with the format that somebody has given it, as may a line with its list. */
function losesOthersWords(mine: string, current: string, rest: string): boolean {
  const [own, now, left] = [wordsOf(mine), wordsOf(current), wordsOf(rest)];
  const [ownWords, leftWords] = [new Set(own.map(withoutFormats)), new Set(left.map(withoutFormats))];
  const lost = surplus(surplus(now, own), left);
  const words = lost.filter((word) => !isLine({ text: withoutFormats(word), look: "" }));
  return (
    lost.length - words.length > Math.max(0, countLines(current) - countLines(rest)) ||
    words.some((word) => {
      const text = withoutFormats(word);
      return !ownWords.has(text) || (leftWords.has(text) && !keepsFormats(word, own, now, left));
    })
  );
}

/** The op only takes a format from words, or gives it back to them, and they have gone with it. */
export function isOfGoneWords(current: unknown, { attribute, oldValue, value }: Write): boolean {
  const texts = [oldValue, value, current].filter((text) => typeof text === "string");
  const [mine, before, now] = texts.map(wordsOf);
  if (attribute !== "body" || !mine || !before || !now) return false;
  if (!isEqual(mine.map(withoutFormats), before.map(withoutFormats))) return false;
  const formatted = surplus(mine, before);
  const formats = surplus(formatted.flatMap(tagsOf), surplus(before, mine).flatMap(tagsOf));
  const words = new Set(formatted.map(withoutFormats));
  return !now.some((word) => words.has(withoutFormats(word)) || formats.some((format) => word.includes(format)));
}

/** What can be taken back when not everything can. */
function takeBackParts(mine: string, current: string, before: string): string {
  const steps = stepsBack(mine, before);
  if (steps.length > MOST_STEPS) return current;
  let now = current;
  for (const [index, step] of steps.entries()) {
    const from = steps[index - 1] ?? mine;
    const rest = takeBack(from, now, step);
    if (!losesOthersWords(from, now, rest)) now = rest;
  }
  return now;
}

/**
 * Words stand on the other side of each other where others had deleted what was between them. What only the step has
 * written goes wherever it stands now, and an old word that somebody else's undo has brought back comes only once.
 */
function withoutSurplus(mine: string, current: string, before: string, rest: string): string {
  const [own = [], now = [], old = [], left = []] = [mine, current, before, rest].map((text) =>
    wordsOf(text).map(withoutFormats),
  );
  const written = surplus(own, old);
  const isRewritten = 2 * surplus(own, now).length >= own.length;
  // A sentence of which only some words can be told from the others' stays whole.
  const isTelling =
    !isRewritten &&
    written.every((word) => now.includes(word) && !old.includes(word) && !surplus(now, own).includes(word));
  const strays = new Set(isTelling ? written : []);
  const doubles = new Set(surplus(surplus(left, now), surplus(old, now)).filter(hasLetter));
  return withoutWords(rest, (word, previous) => strays.has(word) || (word === previous && doubles.has(word)));
}

/** Signs that go on with a sentence, where none is. */
const strays = (html: string) => html.match(/(?:<p>|[.,;:!?]) ?[,;:]/g) ?? [];

/** The op as it takes nothing from what has been written since: it could be taken back. Nothing when it can't. */
export function cleanMerge<Some extends Write>(current: unknown, op: Some): Some | undefined {
  const { attribute, oldValue, value } = op;
  if (attribute === "data" && isCells(oldValue) && isCells(value) && isCells(current)) {
    if (replacesWritten(oldValue, value, current) || isRowThereAgain(oldValue, value, current)) return undefined;
  }
  const merged = mergedValue(current, op);
  if (typeof current !== "string" || typeof merged !== "string") {
    const restored = mergedValue(merged, { attribute, oldValue: value, value: oldValue });
    return (attribute === "data" ? hasSameRows : isEqual)(restored, current) ? op : undefined;
  }
  const [written, old] = [oldValue, value].map((text) => (typeof text === "string" ? text : "")) as [string, string];
  if (merged === value && (current === value || !losesOthersWords(written, current, old)))
    return { ...op, oldValue: current };
  // Written as what is taken back from it, so that the two compare.
  const now = writeTokens(readTokens(current));
  const apart = takeBackLines(written, now, old) ?? takeBackLetters(written, now, old);
  if (apart !== undefined) return apart === now ? undefined : { ...op, oldValue: current, value: apart };
  const mine = corrected(written, now, old);
  const before = withRewritten(mine, now, old);
  const whole = takeBack(mine, now, before);
  const isClean = whole !== now && !losesOthersWords(mine, now, whole);
  const left = withoutSurplus(mine, now, before, isClean ? whole : takeBackParts(mine, now, before));
  // A line that the step had added goes with its words.
  const lines = countLines(mine) - countLines(before) - (countLines(now) - countLines(left));
  const rest = lines > 0 ? withoutEmptied(now, left, lines) : left;
  if (rest === now || strays(rest).length > strays(now).length) return undefined;
  // The way back leads to the text of now, and not to words that others have deleted.
  return { ...op, oldValue: current, value: rest };
}
