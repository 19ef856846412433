// What somebody takes back of lines that nobody else has changed since.
import { type Change, separateChanges } from "model/rich-html/changes";
import { isLine, readTokens, type Token, writeTokens } from "model/rich-html/tokens";
import type { RichTextHtml } from "model/types";

type Line = readonly Token[];

interface Changed extends Change {
  readonly added: readonly Line[];
}

function linesOf(html: string): readonly Line[] {
  const tokens = readTokens(html);
  const starts = tokens.flatMap((token, at) => (isLine(token) ? [at] : []));
  return starts.map((start, index) => tokens.slice(start, starts[index + 1]));
}

const keysOf = (lines: readonly Line[]) => lines.map((line) => line.map(({ text, look }) => text + look).join(""));

const changesOf = (before: readonly Line[], after: readonly Line[]): readonly Changed[] =>
  separateChanges(keysOf(before), keysOf(after)).map((change) => ({
    ...change,
    added: after.slice(change.newStart, change.newEnd),
  }));

const isDeletion = ({ added }: Changed) => added.length === 0;

/** Lines that others have deleted, too, are gone already. */
const withoutGone = (changes: readonly Changed[], others: readonly Changed[]) =>
  changes.filter(
    (one) =>
      !isDeletion(one) ||
      !others.some((other) => isDeletion(other) && other.start <= one.start && one.end <= other.end),
  );

/** Where both only add at one place, it is open whose lines come first. */
const meet = (one: Change, other: Change) =>
  (one.start < other.end && other.start < one.end) ||
  (one.start === other.start && (one.start === one.end || other.start === other.end));

/** As `takeBack`. Nothing when somebody has changed the same lines. */
export function takeBackLines(mine: string, current: string, before: string): RichTextHtml | undefined {
  const own = linesOf(mine);
  const all = changesOf(own, linesOf(current));
  const back = withoutGone(changesOf(own, linesOf(before)), all);
  const theirs = withoutGone(all, back);
  if (theirs.some((other) => back.some((one) => meet(one, other)))) return undefined;
  const lines = [...theirs, ...back]
    .toSorted((a, b) => b.start - a.start || b.end - a.end)
    .reduce((rest, { start, end, added }) => rest.toSpliced(start, end - start, ...added), own);
  return lines.length > 0 ? writeTokens(lines.flat()) : undefined;
}
