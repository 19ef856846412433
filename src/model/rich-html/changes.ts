// What has been changed in a row of words, or of letters.

/** From `start` to before `end` stood something else than now from `newStart` to before `newEnd`. */
export interface Change {
  readonly start: number;
  readonly end: number;
  readonly newStart: number;
  readonly newEnd: number;
}

type Row = readonly string[];

/** Comparing all parts of longer rows with each other takes too long: they count as one change. */
const MOST_PAIRS = 4_000_000;

const hasLetters = (part: string) => /[\p{L}\p{N}]/u.test(part) && !part.startsWith("<");

/** The one stretch outside which both are alike. */
export function changedStretch(before: Row, after: Row): Change | undefined {
  const shorter = Math.min(before.length, after.length);
  let [start, rest] = [0, 0];
  while (start < shorter && before[start] === after[start]) start++;
  while (rest < shorter - start && before.at(-1 - rest) === after.at(-1 - rest)) rest++;
  const [end, newEnd] = [before.length - rest, after.length - rest];
  return start < end || start < newEnd ? { start, end, newStart: start, newEnd } : undefined;
}

/** One is the other with more in one place. */
export function isWrittenOn(text: string, other: string): boolean {
  const change = changedStretch([...text], [...other]);
  return !change || change.start === change.end || change.newStart === change.newEnd;
}

/** How much each rest of one row has in common with each rest of the other. Words count more than blanks. */
function likeness(before: Row, after: Row): (i: number, j: number) => number {
  const width = after.length + 1;
  const table = new Uint32Array((before.length + 1) * width);
  for (let i = before.length - 1; i >= 0; i--) {
    const [part = "", row] = [before[i], i * width];
    const weight = hasLetters(part) ? 10 : 1;
    for (let j = after.length - 1; j >= 0; j--) {
      const [below = 0, beside = 0, beyond = 0] = [
        table[row + width + j],
        table[row + j + 1],
        table[row + width + j + 1],
      ];
      table[row + j] = part === after[j] ? weight + beyond : Math.max(below, beside);
    }
  }
  return (i, j) => table[i * width + j] ?? 0;
}

function differences(before: Row, after: Row): readonly Change[] {
  const like = likeness(before, after);
  const changes: Change[] = [];
  let [i, j] = [0, 0];
  const isWithin = () => i < before.length || j < after.length;
  while (isWithin()) {
    const [start, newStart] = [i, j];
    while (isWithin() && before[i] !== after[j]) {
      if (i === before.length || (j < after.length && like(i, j + 1) >= like(i + 1, j))) j++;
      else i++;
    }
    if (i > start || j > newStart) changes.push({ start, end: i, newStart, newEnd: j });
    for (; i < before.length && before[i] === after[j]; i++) j++;
  }
  return changes;
}

/** What could as well have been added or deleted later has been: in "a x b", " x" behind "a" is "x " before "b". */
function slideOn(before: Row, after: Row, { start, end, newStart, newEnd }: Change): Change {
  let by = 0;
  const isPure = start === end || newStart === newEnd;
  while (isPure && start + by < before.length && before[start + by] === after[newStart + by]) by++;
  return { start: start + by, end: end + by, newStart: newStart + by, newEnd: newEnd + by };
}

/** In order. */
export function separateChanges(before: Row, after: Row): readonly Change[] {
  const whole = changedStretch(before, after);
  if (!whole) return [];
  const { start: from, end, newEnd } = whole;
  if ((end - from) * (newEnd - from) > MOST_PAIRS) return [whole];
  return differences(before.slice(from, end), after.slice(from, newEnd)).map((one) =>
    slideOn(before, after, {
      start: from + one.start,
      end: from + one.end,
      newStart: from + one.newStart,
      newEnd: from + one.newEnd,
    }),
  );
}

/** In order. What has only blanks and signs between it is one change: every text has those. */
export function changesOf(before: Row, after: Row, separates = hasLetters): readonly Change[] {
  const changes: Change[] = [];
  for (const one of separateChanges(before, after)) {
    const last = changes.at(-1);
    const isNear = last && !before.slice(last.end, one.start).some(separates);
    changes.push(isNear ? { ...one, start: last.start, newStart: last.newStart } : one);
    if (isNear) changes.splice(-2, 1);
  }
  return changes;
}

/** As `changesOf`, with no change that goes on into the next line. */
export const changesInLines = (before: Row, after: Row): readonly Change[] =>
  changesOf(before, after, (part) => part === "\n" || hasLetters(part));

export const countWords = (row: Row) => row.filter(hasLetters).length;

/** Fewer words are a phrase, and others may well stand in their place. */
export const isSentence = (row: Row) => countWords(row) >= 3;

/**
 * As `changesOf`, but a line that somebody has typed anew may hold a few of the old words by chance: they are no longer
 * the old ones.
 */
export function rewritingsOf(before: Row, after: Row): readonly Change[] {
  const sizesOf = ({ start, end, newStart, newEnd }: Change) =>
    [countWords(before.slice(start, end)), countWords(after.slice(newStart, newEnd))] as const;
  const rewritings: Change[] = [];
  for (const one of changesOf(before, after)) {
    const last = rewritings.at(-1);
    const between = before.slice(last?.end, one.start);
    const [[removed, added], [alsoRemoved, alsoAdded]] = [sizesOf(last ?? one), sizesOf(one)];
    const isAnew = removed + alsoRemoved > 0 && added + alsoAdded > 0 && !between.includes("\n");
    const mostByChance = Math.min(Math.max(removed, added), Math.max(alsoRemoved, alsoAdded));
    const isOne = last && isAnew && countWords(between) <= mostByChance;
    if (isOne) rewritings.pop();
    rewritings.push(isOne ? { ...one, start: last.start, newStart: last.newStart } : one);
  }
  return rewritings;
}
