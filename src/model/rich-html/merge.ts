// Two people who write in one text at once each store it whole. What both have changed is put into the text that they
// began with. Every window and the backend do so by themselves, and come to the same text.
import { type Change, changedStretch, changesOf } from "model/rich-html/changes";
import { mergeLetters, type Writing } from "model/rich-html/letters";
import {
  type Formats,
  formatsOf,
  hasLetter,
  isLine,
  isWord,
  rankOf,
  readTokens,
  splitWords,
  type Token,
  writeTokens,
} from "model/rich-html/tokens";
import type { RichTextHtml } from "model/types";

export const textsOf = (tokens: readonly Token[]) => tokens.map(({ text }) => text);

type Row = readonly string[];
export type Comparison = (before: Row, after: Row) => readonly Change[];

export class Version {
  readonly changes: readonly Change[];

  constructor(
    private readonly base: readonly Token[],
    private readonly tokens: readonly Token[],
    compare: Comparison,
  ) {
    this.changes = compare(textsOf(base), textsOf(tokens));
  }

  /** A word of the base that has stayed, at its place there. */
  kept(index: number): Token | undefined {
    const before = this.changes.findLast(({ end }) => end <= index);
    return this.tokens[before ? index - before.end + before.newEnd : index];
  }

  removesWords(change: Change): boolean {
    return this.changes.includes(change) && this.base.slice(change.start, change.end).some(isWord);
  }

  addsWords(change: Change): boolean {
    return this.changes.includes(change) && this.tokens.slice(change.newStart, change.newEnd).some(isWord);
  }

  /** Whether a line of the base has been gone on with. A new line below it is another. */
  goesOn(line: number, end: number): boolean {
    const adds = ({ newStart, newEnd }: Change) => newStart < newEnd && !isLine(this.tokens[newStart] as Token);
    return this.changes.some((change) => line < change.start && change.start <= end && adds(change));
  }

  /** All that it has there, with what has stayed. */
  between({ start, end, changes }: Stretch): readonly Token[] {
    const own = changes.filter((change) => this.changes.includes(change));
    const [first, last] = [own[0], own.at(-1)];
    return first && last ? this.tokens.slice(first.newStart - first.start + start, last.newEnd - last.end + end) : [];
  }

  /**
   * Words of the base that stand between its changes, and that the other has changed, may have been typed anew like those
   * beside them. Where words were only added or only deleted, they weren't.
   */
  written(changes: readonly Change[]): readonly Token[] | undefined {
    const own = changes.filter((change) => this.changes.includes(change));
    if (own.length === 0) return undefined;
    if (own.some((change) => this.removesWords(change) && this.addsWords(change)))
      return this.tokens.slice(own[0]?.newStart, own.at(-1)?.newEnd);
    return own.flatMap(({ newStart, newEnd }) => this.tokens.slice(newStart, newEnd));
  }
}

interface Stretch {
  readonly start: number;
  readonly end: number;
  readonly changes: readonly Change[];
}

/** Changes that concern the same words, or lie at the same place, belong together. */
function stretchesOf(changes: readonly Change[]): readonly Stretch[] {
  const stretches: Stretch[] = [];
  for (const change of changes.toSorted((a, b) => a.start - b.start || a.end - b.end)) {
    const last = stretches.at(-1);
    const isSamePlace = change.start === last?.start && change.end === last.end;
    if (last && (change.start < last.end || isSamePlace)) {
      const end = Math.max(last.end, change.end);
      stretches.splice(-1, 1, { start: last.start, end, changes: [...last.changes, change] });
    } else stretches.push({ start: change.start, end: change.end, changes: [change] });
  }
  return stretches;
}

/** Letters that one has only added go into the word as the other has it; nothing when both wrote at the same place. */
function mergeWord(base: string, ...words: readonly [string, string]): string | undefined {
  const letters = [...base];
  const [first, last] = words
    .flatMap((word) => {
      const change = changedStretch(letters, [...word]);
      return change ? { ...change, added: [...word].slice(change.newStart, change.newEnd) } : [];
    })
    .sort((a, b) => a.start - b.start);
  if (!first || !last || first.end >= last.start) return undefined;
  if (first.start < first.end && last.start < last.end) return undefined;
  letters.splice(last.start, last.end - last.start, ...last.added);
  letters.splice(first.start, first.end - first.start, ...first.added);
  return letters.join("");
}

/** Whether all have only added to the word, in its line. */
const addTo = (word: string, ...texts: readonly string[]) =>
  texts.every((text) => {
    const change = changedStretch([...word], [...text]);
    return change !== undefined && change.start === change.end && !text.includes("\n");
  });

const beginsLine = ([first]: readonly Token[]) => first !== undefined && isLine(first);

/** What both wrote over the same words stays, one after the other. */
function both(base: readonly Token[], earlier: readonly Token[], later: readonly Token[]): readonly Token[] {
  const [word, look = ""] = [base[0], later[0]?.look];
  if (word && base.length === 1 && isWord(word)) {
    const [first = "", second = ""] = [earlier, later].map((tokens) => textsOf(tokens).join(""));
    const areWords = [earlier, later].every((tokens) => tokens.length === 1 && tokens.every(isWord));
    const areAlike = [...earlier, ...later].every((token) => token.look === look);
    const isMerged = areWords || (areAlike && addTo(word.text, first, second));
    const text = isMerged ? mergeWord(word.text, first, second) : undefined;
    if (text !== undefined) return splitWords(text).map((part) => ({ text: part, look }));
  }
  const [one, other] = [earlier, later].map((tokens) => textsOf(tokens).join("").trim());
  // The same words are one correction, but a line that has nothing in it yet is for each to write in.
  if (one === other && (one || !earlier.some(isLine))) return later.length < earlier.length ? earlier : later;
  // Whoever goes on with a line does so before the other's new one.
  const isAbove = (beginsLine(later) && !beginsLine(earlier)) || (later.some(isLine) && !earlier.some(isLine));
  const [above, below] = isAbove ? [earlier, later] : [later, earlier];
  // Whoever ends with a blank goes on behind it, and must not write into the other's word.
  const [last, next] = [above.at(-1), below[0]];
  const blank = last?.text === " " && next && isWord(next) ? [last] : [];
  return [...above, ...blank, ...below];
}

/** Each format as whoever has changed it has it; where both have, it is the later one's, or that which is there already. */
function format(base: Token, earlier: Token = base, later: Token = base, keepsEarlier = false): Token {
  if (later.look === base.look) return earlier;
  if (earlier.look === base.look || isLine(base)) return later;
  const [old, one, other] = [base, earlier, later].map(({ look }) => formatsOf(look)) as [Formats, Formats, Formats];
  const names = [...new Set([...one.keys(), ...other.keys()])].toSorted((a, b) => rankOf(a) - rankOf(b));
  const tags = names.map((name) => {
    const isTheirs = other.get(name) === old.get(name) || (keepsEarlier && one.get(name) !== old.get(name));
    return (isTheirs ? one : other).get(name) ?? "";
  });
  return { ...later, look: tags.join("") };
}

/** Where two words meet that nobody wrote as one. */
const apart = (tokens: readonly Token[]): readonly Token[] =>
  tokens.flatMap((token, index) => {
    const before = tokens[index - 1];
    return before && isWord(before) && isWord(token) && !token.isJoined ? [{ ...before, text: " " }, token] : token;
  });

/** Whether what `earlier` has at these changes stays as it is. */
type Preference = (earlier: Version, later: Version, changes: readonly Change[]) => boolean;

/** The text of both, as far as it has been put together. */
class Merged {
  readonly tokens: Token[] = [];
  /** The latest line of the base, as each has it and as it is now. */
  private lines: readonly (Token | undefined)[] = [];

  constructor(
    private readonly base: readonly Token[],
    private readonly versions: readonly [earlier: Version, later: Version],
    private readonly keepsEarlier: boolean,
  ) {}

  keep(start: number, end: number): void {
    for (let index = start; index < end; index++) {
      const token = this.base[index] as Token;
      const [earlier, later] = this.versions.map((version) => version.kept(index));
      const now = format(token, earlier, later, this.keepsEarlier);
      if (isLine(token)) this.lines = [earlier, later, now];
      this.tokens.push(now);
    }
  }

  /** By both. A new line goes on as the one above it, also when somebody has made that an item of a list meanwhile. */
  written(changes: readonly Change[]): readonly (readonly Token[] | undefined)[] {
    const now = this.lines[2];
    return this.versions.map((version, index) =>
      version
        .written(changes)
        ?.map((token) => (now && isLine(token) && token.look === this.lines[index]?.look ? now : token)),
    );
  }
}

/** Both write in the first of two empty lines, since both have pressed Enter there: each means a line of their own. */
function haveOwnLines(
  base: readonly Token[],
  { start, end }: Stretch,
  written: readonly (readonly Token[])[],
): boolean {
  const [line, next, after = next] = base.slice(start - 1, start + 2);
  if (start < end || ![line, next, after].every((token) => token && isLine(token))) return false;
  const [one, other] = written.map((tokens) => textsOf(tokens).join("").trim());
  return Boolean(one && other) && one !== other && !written.flat().some(isLine);
}

export function mergeVersions(
  old: readonly Token[],
  versions: readonly [Version, Version],
  prefersEarlier?: Preference,
): RichTextHtml {
  const merged = new Merged(old, versions, prefersEarlier !== undefined);
  const stretches = stretchesOf(versions.flatMap(({ changes }) => changes));
  const isAllNew = old.every((one, at) => !isWord(one) || stretches.some(({ start, end }) => start <= at && at < end));
  let position = 0;
  let latest = "";
  for (const stretch of stretches) {
    const { start, end, changes } = stretch;
    merged.keep(position, start);
    const [first, second] = merged.written(changes);
    if (first && second && !prefersEarlier && haveOwnLines(old, stretch, [first, second])) {
      merged.tokens.push(...second);
      merged.keep(end, end + 1);
      merged.tokens.push(...first);
      [position, latest] = [end + 1, ""];
      continue;
    }
    let written = first ?? second ?? [];
    if (first && second)
      written = prefersEarlier?.(...versions, changes)
        ? versions[0].between(stretch)
        : both(old.slice(start, end), first, second);
    const words = textsOf(written).join("").trim();
    // Two people who have written over each other's words, and both undo it, get the old ones back once. Two figures in
    // a row may well be alike, and so may two words of a longer text.
    const isTelling = words.includes(" ") || (isAllNew && hasLetter(words));
    const isBeside = old.slice(position, start).every(({ text }) => text === " " && isTelling);
    const isAgain = isBeside && words !== "" && words === latest;
    if (!isAgain) merged.tokens.push(...written);
    [position, latest] = [end, words];
  }
  merged.keep(position, old.length);
  return writeTokens(apart(merged.tokens));
}

/**
 * Lines that have come or gone from between others do so with their own beginning, and not with that of the next one.
 * `isFilled`: words that stand in a line which was empty, above a new empty one, have been written into it.
 */
export function fromItsLine(change: Change, [before, after]: readonly [Row, Row], isFilled: boolean): Change {
  const { start, end, newStart, newEnd } = change;
  if (start < end && newStart < newEnd) return change;
  const [row, first, next] = start < end ? [before, start, end] : [after, newStart, newEnd];
  const isLate = row[first - 1] === "\n" && row[next - 1] === "\n";
  if (!isLate || (isFilled && [undefined, "\n"].includes(row[next]))) return change;
  return { start: start - 1, end: end - 1, newStart: newStart - 1, newEnd: newEnd - 1 };
}

const changesOfBoth: Comparison = (before, after) =>
  changesOf(before, after).map((change) => fromItsLine(change, [before, after], false));

/** `earlier` and `later` both come from `base`. */
export function mergeTexts(base: string, earlier: string, later: string, writing?: Writing): RichTextHtml {
  const [old, one, other] = [readTokens(base), readTokens(earlier), readTokens(later)];
  const letters = mergeLetters(old, one, other, writing);
  if (letters) return writeTokens(letters);
  return mergeVersions(old, [new Version(old, one, changesOfBoth), new Version(old, other, changesOfBoth)]);
}
