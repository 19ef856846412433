// Lists in notes, mails and text files, where signs and blanks say what an item is.
import type { ResolvedPos } from "prosemirror-model";

interface Line {
  /** Without its sign. */
  readonly text: string;
  readonly indent: number;
  readonly isMarked: boolean;
}

const NUMBER = /^\s*(\d+)[.)]\s/;

/** Numbers are signs where they count the lines from 1; elsewhere they may begin a date. */
function isCounted(lines: readonly string[]): boolean {
  const numbers = new Set(lines.flatMap((line) => NUMBER.exec(line)?.[1] ?? []));
  return numbers.size > 1 && [...numbers].every((number) => Number(number) <= numbers.size);
}

/** The first of the lines goes on in the one that the caret is in. */
export function readPlainList(lines: readonly string[], caret: ResolvedPos): readonly Line[] {
  const sign = isCounted(lines) ? /^([-–*•]|\d+[.)])\s+/ : /^[-–*•]\s+/;
  return lines.map((line, index) => {
    const words = line.trimStart();
    const text = words.replace(sign, "");
    return {
      text: index === 0 && caret.parentOffset > 0 ? line : text,
      indent: line.replaceAll("\t", "    ").search(/\S/),
      isMarked: text !== words,
    };
  });
}
