// Lines that somebody has typed anew, and what others have corrected in them since.
import { type Change, changedStretch, changesInLines, changesOf, countWords } from "model/rich-html/changes";
import { type Comparison, textsOf } from "model/rich-html/merge";
import { readTokens, writeTokens } from "model/rich-html/tokens";
import type { RichTextHtml } from "model/types";

type Row = readonly string[];

/** Whether fewer words have stayed than were written: they may be there by chance. */
function isAnew(changes: readonly Change[], before: Row, after: Row): boolean {
  const removed = countWords(changes.flatMap(({ start, end }) => before.slice(start, end)));
  const added = countWords(changes.flatMap(({ newStart, newEnd }) => after.slice(newStart, newEnd)));
  return removed > 0 && added > 0 && countWords(before) - removed < Math.max(removed, added);
}

const linesOf = (row: Row): readonly Row[] => {
  const starts = row.flatMap((text, at) => (text === "\n" ? [at] : []));
  return starts.map((start, index) => row.slice(start, starts[index + 1]));
};

/** As `changesInLines`, but what was typed anew is one change. */
export const changesByLine: Comparison = (before, after) => {
  const changes = changesInLines(before, after);
  const whole = isAnew(changes, before, after) ? changedStretch(before, after) : undefined;
  const [old, now] = [linesOf(before), linesOf(after)];
  if (!whole) return changes;
  if (old.length !== now.length || old.length < 2) return [whole];
  let [from, newFrom] = [0, 0];
  return old.flatMap((line, index) => {
    const other = now[index] ?? [];
    const found = changesByLine(line, other).map(({ start, end, newStart, newEnd }) => ({
      start: from + start,
      end: from + end,
      newStart: newFrom + newStart,
      newEnd: newFrom + newEnd,
    }));
    [from, newFrom] = [from + line.length, newFrom + other.length];
    return found;
  });
};

/** What stands at its edge was added to it. */
const isWithin = (one: Change, { start, end }: Change) =>
  start <= one.start && one.end <= end && (one.start < one.end || (start < one.start && one.end < end));

/**
 * `mine` as somebody else has corrected it since: a few other words among many that were written at once are one with
 * these, and would mean nothing without them.
 */
export function corrected(mine: string, current: string, before: string): RichTextHtml {
  const [own, now] = [readTokens(mine), readTokens(current)];
  const [written, theirs] = [textsOf(own), textsOf(now)];
  const corrections = changesOf(written, theirs);
  const sizeOf = ({ start, end, newStart, newEnd }: Change) =>
    Math.max(countWords(written.slice(start, end)), countWords(theirs.slice(newStart, newEnd)));
  const few = changesByLine(written, textsOf(readTokens(before))).flatMap((change) => {
    const within = corrections.filter((one) => isWithin(one, change));
    const size = within.reduce((sum, one) => sum + sizeOf(one), 0);
    return 2 * size < countWords(written.slice(change.start, change.end)) ? within : [];
  });
  return writeTokens(
    few.reduceRight(
      (tokens, { start, end, newStart, newEnd }) =>
        tokens.toSpliced(start, end - start, ...now.slice(newStart, newEnd)),
      own,
    ),
  );
}
