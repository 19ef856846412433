// What somebody takes back of a text in which others may have written since.
import { surplus } from "lib/collections";
import { changesByLine } from "model/rich-html/anew";
import { type Change, isSentence, rewritingsOf, separateChanges } from "model/rich-html/changes";
import { withoutLetters } from "model/rich-html/letters";
import { type Comparison, fromItsLine, mergeVersions, textsOf, Version } from "model/rich-html/merge";
import { isLine, isWord, readTokens, type Token, writeTokens } from "model/rich-html/tokens";
import type { RichTextHtml } from "model/types";

const exactly =
  (compare: Comparison): Comparison =>
  (before, after) =>
    compare(before, after).map((change) => {
      const { start, end, newStart, newEnd } = change;
      if (start === end || newStart === newEnd) return fromItsLine(change, [before, after], true);
      // A blank that both end with has stayed: what follows it may be somebody else's to change.
      const kept = Number(before[end - 1] === " " && after[newEnd - 1] === " ");
      return { ...change, end: end - kept, newEnd: newEnd - kept };
    });

const changesOfLines = exactly(changesByLine);

/** `before`, and those of the lines that have come since on which others have gone on. */
function withLinesInUse(mine: readonly Token[], before: readonly Token[], current: Version): readonly Token[] {
  if (mine.filter(isLine).length <= before.filter(isLine).length) return before;
  const result = [...before];
  for (const { start, end, newStart, newEnd } of changesOfLines(textsOf(mine), textsOf(before)).toReversed()) {
    if (newStart < newEnd || (end < mine.length && !isLine(mine[end] as Token))) continue;
    const lines = mine.slice(start, end).flatMap((token, index) => (isLine(token) ? [start + index] : []));
    const inUse = lines.filter((line, index) => current.goesOn(line, lines[index + 1] ?? end));
    result.splice(newStart, 0, ...inUse.map((line) => mine[line] as Token));
  }
  return result;
}

const wordsOf = (tokens: readonly Token[]) => textsOf(tokens.filter(isWord));

/** Whether others have deleted a word beside which old ones would come back. */
function isBesideGone(mine: readonly Token[], place: number, { start, end }: Change): boolean {
  const isSeen = ({ text }: Token) => text !== " ";
  const beside = [
    mine.slice(0, place).findLastIndex(isSeen),
    mine.findIndex((token, at) => at >= place && isSeen(token)),
  ];
  return beside.some((at) => start <= at && at < end && isWord(mine[at] as Token));
}

/** Whether others have replaced words where the change is, or deleted them with those beside it. */
function isRewritten(mine: readonly Token[], { start, end }: Change, current: Version): boolean {
  const hasWords = (from: number, to: number) => mine.slice(from, Math.max(from, to)).some(isWord);
  return current.changes.some((other) => {
    if (start === end) return isBesideGone(mine, start, other);
    const isOver = hasWords(Math.max(start, other.start), Math.min(end, other.end));
    return isOver && (hasWords(other.start, start) || hasWords(end, other.end) || current.addsWords(other));
  });
}

/** Whether others have gone on with a sentence that was typed anew. What they begin behind it stands for itself. */
function isGoneOnWith(mine: readonly Token[], change: Change, now: readonly Token[], current: Version): boolean {
  const { start, end, newStart, newEnd } = change;
  if (newStart === newEnd || !isSentence(textsOf(mine.slice(start, end)))) return false;
  return current.changes.some((other) => {
    const first = now.slice(other.newStart, other.newEnd).find(({ text }) => text !== " ");
    return other.start === other.end && other.start === end && first && (isWord(first) || first.text === ",");
  });
}

/**
 * `before` with the words of `mine` wherever others have rewritten these since: taking back what is left of them would
 * leave a sentence that nobody wrote.
 */
export function withRewritten(mine: string, current: string, before: string): RichTextHtml {
  const [own, now, old] = [readTokens(mine), readTokens(current), readTokens(before)];
  const others = new Version(own, now, changesOfLines);
  const isAllThere = surplus(wordsOf(own), wordsOf(now)).length === 0;
  const isMoved = ({ start, end }: Change) =>
    isAllThere &&
    wordsOf(now)
      .join(" ")
      .includes(wordsOf(own.slice(start, end)).join(" "));
  const kept = changesOfLines(textsOf(own), textsOf(old)).filter(
    (change) => (!isMoved(change) && isRewritten(own, change, others)) || isGoneOnWith(own, change, now, others),
  );
  const tokens = kept.reduceRight(
    (rest, { start, end, newStart, newEnd }) => rest.toSpliced(newStart, newEnd - newStart, ...own.slice(start, end)),
    old,
  );
  return writeTokens(tokens);
}

/** The same where only a part of a word was written, as its letters tell. Nothing for all else. */
export function takeBackLetters(mine: string, current: string, before: string): RichTextHtml | undefined {
  const letters = withoutLetters(readTokens(mine), readTokens(current), readTokens(before));
  return letters && writeTokens(letters);
}

/** `current` without what somebody has written who had found `before` and left `mine`. Words that others have changed since stay as these have left them. */
export function takeBack(mine: string, current: string, before: string): RichTextHtml {
  const old = readTokens(mine);
  const now = new Version(old, readTokens(current), exactly(rewritingsOf));
  const versions = [now, new Version(old, withLinesInUse(old, readTokens(before), now), changesOfLines)] as const;
  return mergeVersions(
    old,
    versions,
    (now, back, changes) =>
      changes.some((change) => now.removesWords(change)) && changes.some((change) => back.addsWords(change)),
  );
}

/** `rest` without the lines that have only lost their words since `now`, up to `most`. A text keeps one line. */
export function withoutEmptied(now: string, rest: string, most: number): RichTextHtml {
  const [before, after] = [now, rest].map(readTokens) as [readonly Token[], readonly Token[]];
  const isEnd = (at: number) => after.slice(at, at + 1).every(isLine);
  const emptied = separateChanges(textsOf(before), textsOf(after)).flatMap(({ start, end, newStart, newEnd }) => {
    const isEmptied =
      newStart === newEnd && !before.slice(start, end).some(isLine) && isEnd(newStart - 1) && isEnd(newEnd);
    return isEmptied ? [newStart - 1] : [];
  });
  const gone = emptied.slice(0, Math.min(most, after.filter(isLine).length - 1));
  return writeTokens(after.filter((_, at) => !gone.includes(at)));
}

/** The steps from `mine` to `before`, a word or a few at a time. The last one is `before`, which may have other formats. */
export function stepsBack(mine: string, before: string): readonly RichTextHtml[] {
  const [from, to] = [readTokens(mine), readTokens(before)];
  let now = from;
  const steps = changesByLine(textsOf(from), textsOf(to))
    .toReversed()
    .map(({ start, end, newStart, newEnd }) => {
      now = now.toSpliced(start, end - start, ...to.slice(newStart, newEnd));
      return writeTokens(now);
    });
  return [...steps, writeTokens(to)];
}
