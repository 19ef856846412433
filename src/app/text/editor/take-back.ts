// One's own changes to a text are taken back letter by letter, and what others have written between them stays.
import { docToHtml, htmlToDoc } from "app/text/editor/html";
import {
  type Change,
  type Changed,
  type Changes,
  docWith,
  isSame,
  isShown,
  joined,
  type Letter,
  type Letters,
  type Look,
  rewritten,
} from "app/text/editor/letters";
import { isEqual } from "lib/equal";
import { cleanMerge, isOfGoneWords } from "model/entities/clean-merge";

/** What others have changed since stays. */
function lookBack(now: Look, before: Look, after: Look): Look {
  if (now.line) return isEqual(now.line, after.line) ? before : now;
  const types = new Set([...before.marks, ...after.marks].map(({ type }) => type));
  let { marks } = now;
  for (const type of types) {
    const [old, own, current] = [before, after, now].map((look) => type.isInSet(look.marks));
    if (own ? !current?.eq(own) : current) continue;
    marks = old ? old.addToSet(marks) : type.removeFromSet(marks);
  }
  return { marks };
}

/** The letter as it was before the change. */
function takenBack(letter: Letter, { before, after }: Change): Letter {
  if (!before) return { ...letter, isGone: true };
  if (!after) return { ...letter, isGone: false };
  return { ...letter, look: lookBack(letter.look, before, after) };
}

interface WrittenLine {
  readonly start: Letter;
  readonly words: Letter[];
}

/** `isStart`: whether the beginning of a line still counts. */
function linesOf(letters: Letters, isStart: (letter: Letter) => boolean): readonly WrittenLine[] {
  const lines: WrittenLine[] = [];
  for (const letter of letters) {
    if (letter.look.line && isStart(letter)) lines.push({ start: letter, words: [] });
    else if (isShown(letter)) lines.at(-1)?.words.push(letter);
  }
  return lines;
}

/** Lines that would go, though others have gone on with them or with the one above. */
function linesInUse(before: Letters, after: Letters, since: number): ReadonlySet<Letter> {
  const going = new Set(after.filter(({ isGone }, index) => isGone && !before[index]?.isGone));
  const lines = linesOf(after, (letter) => isShown(letter) || going.has(letter));
  const isOthers = ({ words }: WrittenLine) => words.length > 0 && words.every(({ number }) => number >= since);
  const inUse = lines.filter((line, index) => {
    const above = lines[index - 1];
    return going.has(line.start) && (isOthers(line) || (line.words.length > 0 && above && isOthers(above)));
  });
  return new Set(inUse.map(({ start }) => start));
}

const textOf = (letters: Letters) => letters.map(({ text }) => text).join("");

/** Words that would come back beside the same ones, which others have brought back since. */
function backAlready(before: Letters, after: Letters, since: number): ReadonlySet<Letter> {
  const returning = new Set(after.filter((letter, index) => isShown(letter) && before[index]?.isGone));
  const found = new Set<Letter>();
  const shown = after.filter(isShown);
  for (let start = 0, end = 0; start < shown.length; start = end + 1) {
    end = start;
    while (returning.has(shown[end] as Letter)) end++;
    const words = textOf(shown.slice(start, end)).trim();
    if (words.length < 2) continue;
    const isOthers = ({ number, text }: Letter) => number >= since || text === " ";
    const firstKept = shown.findIndex((letter, index) => index >= end && !isOthers(letter));
    const behind = shown.slice(end, firstKept < 0 ? shown.length : firstKept);
    const ahead = shown.slice(shown.findLastIndex((letter, index) => index < start && !isOthers(letter)) + 1, start);
    if (textOf(behind).trimStart().startsWith(words) || textOf(ahead).trimEnd().endsWith(words))
      for (const letter of shown.slice(start, end)) found.add(letter);
  }
  return found;
}

const isOfWord = ({ text }: Letter) => /\S/.test(text);
const isTheirs = (letter: Letter, since: number) =>
  letter.number >= since && !letter.isOwn && isShown(letter) && isOfWord(letter);

/** Whether others have gone on with the step's sentence behind a comma, which would be left alone. */
function areOthersInSentence(letters: Letters, changes: Changes, since: number): boolean {
  const shown = letters.filter(isShown);
  return shown.some(
    (letter, index) =>
      /[,;:]/.test(letter.text) && isTheirs(letter, since) && changes.has(shown[index - 1]?.number ?? since),
  );
}

/**
 * Whether one of them has deleted where the other has written: letter by letter, a part of a word would be left, or old
 * words would come back among new ones.
 */
export function isOverwritten(letters: Letters, changes: Changes, since: number): boolean {
  const isDeleted = ({ isGone, number }: Letter) => isGone && changes.get(number)?.before !== undefined;
  return (
    letters.some(({ isTaken }) => isTaken) ||
    (letters.some(isDeleted) && letters.some((letter) => isTheirs(letter, since))) ||
    areOthersInSentence(letters, changes, since)
  );
}

/** Whether others have deleted letters that would get another format: the rest of their word alone would have it. */
export const isPartlyTaken = (letters: Letters, changes: Changes): boolean =>
  letters.some(({ isTaken, number }) => isTaken && changes.get(number)?.before && changes.get(number)?.after);

/** `since`: the number of the first letter that others can have written meanwhile. */
export function withoutChanges(letters: Letters, changes: Changes, since: number): Changed {
  const reverted = letters.map((letter) => {
    const change = changes.get(letter.number);
    return change ? takenBack(letter, change) : letter;
  });
  const left = new Set([...linesInUse(letters, reverted, since), ...backAlready(letters, reverted, since)]);
  const back = new Map<number, Change>();
  const result = reverted.map((letter, index) => {
    const old = letters[index] as Letter;
    const [before, after] = [old, letter].map(({ isGone, look }) => (isGone ? undefined : look));
    const isUnchanged = before && after ? isSame(before, after) : before === after;
    if (isUnchanged || left.has(letter)) return old;
    back.set(letter.number, { before, after });
    return letter;
  });
  return { letters: result, changes: back };
}

const wordsIn = (letters: Letters) => textOf(letters.filter(isShown)).split(/\s+/);

/** Whether there are words that were in none of the others. */
export function isTorn(letters: Letters, others: readonly Letters[]): boolean {
  const known = new Set(others.flatMap(wordsIn));
  return wordsIn(letters).some((word) => !known.has(word));
}

/**
 * The same by whole words, where others have rewritten some of the step's. `left`: as the step had left the text. Nothing
 * when what others have written wouldn't make sense without it.
 */
export function withoutWords(letters: Letters, changes: Changes, since: number, left: Letters): Changed | undefined {
  const before = withoutChanges(left, changes, since).letters;
  const htmlOf = (some: Letters) => docToHtml(docWith(some));
  const now = htmlOf(letters);
  const step = { attribute: "body", oldValue: htmlOf(left), value: htmlOf(before) } as const;
  if (isOfGoneWords(now, step)) return { letters, changes: new Map() };
  const rest = cleanMerge(now, step)?.value;
  if (typeof rest !== "string" || rest === now) return undefined;
  // Old words come back as the letters that they were.
  const back = withoutChanges(letters, changes, since);
  const whole = rewritten(back.letters, htmlToDoc(rest));
  return { letters: whole.letters, changes: joined(back.changes, whole.changes) };
}
