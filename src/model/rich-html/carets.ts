// Two people who begin to write at the same place in front of a word have each made one word of it with theirs, until a
// blank stands behind that: "one" is "xone" here and "yone" there. Neither has changed "one".
import type { Change } from "model/rich-html/changes";
import { isWord, type Token } from "model/rich-html/tokens";

type Tokens = readonly Token[];

interface Written {
  readonly tokens: Tokens;
  readonly changes: readonly Change[];
}

/** Whoever has changed more in one piece has written it anew. */
const MOST_CHANGED = 20;

/** Whether the word has been parted by words of others, who write behind `begun`. */
function isParted(row: Tokens, begun: string, rest: string): boolean {
  const start = row.findIndex(({ text }, at) => text === begun && row[at + 1]?.text === " ");
  return start >= 0 && row.findLastIndex(({ text }) => text.endsWith(rest)) > start;
}

/** Whether somebody has gone on behind `begun`. */
function goesOn(row: Tokens, begun: string, rest: string): boolean {
  const start = row.findIndex(({ text }) => text.startsWith(begun));
  const end = row.findLastIndex(({ text }) => text.endsWith(rest));
  const least = start === end ? begun.length + rest.length : 0;
  return start >= 0 && start <= end && (row[end]?.text.length ?? 0) >= least;
}

/** What stands behind the carets of both in a word, as each has it now. */
function restOf(word: string, rows: readonly [Tokens, Tokens]): string | undefined {
  if (rows.every((row) => row.some(({ text }) => text.endsWith(word)))) return word;
  for (const [row, other] of [rows, rows.toReversed() as [Tokens, Tokens]]) {
    for (const begun of new Set(row.map(({ text }) => text))) {
      const rest = word.slice(begun.length);
      const isBegun = rest !== "" && word.startsWith(begun);
      if (isBegun && isParted(row, begun, rest) && goesOn(other, begun, rest)) return rest;
    }
  }
  return undefined;
}

type Range = readonly [start: number, end: number];

/** Where that word of the base is now, with what has been written in front of it. Nothing when it stands beside the change. */
function placeOf(at: number, { start, end, newStart, newEnd }: Change): Range | undefined {
  return start <= at && at <= end ? [newStart, newEnd + Number(at === end)] : undefined;
}

/** Cuts the last of the words there that ends so. Gives whether there was more of it. */
function cut(tokens: Token[], [start, end]: Range, rest: string): boolean {
  const at = tokens.findLastIndex(({ text }, index) => start <= index && index < end && text.endsWith(rest));
  const word = tokens[at];
  if (!word || word.text === rest) return false;
  tokens.splice(at, 1, { ...word, text: word.text.slice(0, -rest.length) }, { ...word, text: rest, isJoined: true });
  return true;
}

/** The three texts with such words cut at the carets. Nothing when there are none. */
export function cutAtCarets(
  base: Tokens,
  [one, other]: readonly [Written, Written],
): readonly [Tokens, Tokens, Tokens] | undefined {
  const result: [Token[], Token[], Token[]] = [[...base], [...one.tokens], [...other.tokens]];
  let isCut = false;

  function cutIn(at: number, first: Change, second: Change): void {
    const word = base[at];
    if (!word || !isWord(word)) return;
    const [here, there] = [placeOf(at, first), placeOf(at, second)];
    const rows = [here ? one.tokens.slice(...here) : [word], there ? other.tokens.slice(...there) : [word]] as const;
    const rest = restOf(word.text, rows);
    if (rest === undefined || (rest !== word.text && !(here && there))) return;
    for (const [index, place] of [[at, at + 1] as const, here, there].entries()) {
      if (place && cut(result[index] as Token[], place, rest)) isCut = true;
    }
  }
  // From the end, so that the places before it stay.
  for (const first of one.changes.toReversed()) {
    for (const second of other.changes.toReversed()) {
      if (first.start > second.end || second.start > first.end) continue;
      const [from, to] = [Math.min(first.start, second.start), Math.max(first.end, second.end)];
      for (let at = to; at >= from && to - from <= MOST_CHANGED; at--) cutIn(at, first, second);
    }
  }
  return isCut ? result : undefined;
}
