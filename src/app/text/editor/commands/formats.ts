import { changeMarks, selectedRuns } from "app/text/editor/commands/runs";
import { markToAttributes, markType } from "app/text/editor/schema";
import { cssValue } from "lib/css";
import { isEqual } from "lib/equal";
import { nextFontSize } from "model/presets";
import type { InlineAttribute } from "model/rich-html";
import type { Color, TextAttributes } from "model/types";
import type { Mark } from "prosemirror-model";
import type { Command } from "prosemirror-state";

const MARK_NAMES = {
  textColor: "color",
  fontFamily: "font-family",
  fontSize: "font-size",
  letterSpacing: "letter-spacing",
  fontStyle: "font-style",
  fontWeight: "font-weight",
  textTransform: "text-transform",
  textDecoration: "text-decoration",
} as const satisfies Record<InlineAttribute, string>;

type StyleMarkName = (typeof MARK_NAMES)[InlineAttribute];
type Formats = Pick<TextAttributes, InlineAttribute>;

/** Linked text keeps its colour and decoration in the link. */
export function withMark(marks: readonly Mark[], name: StyleMarkName, value: unknown): readonly Mark[] {
  const link = name === "color" || name === "text-decoration" ? markType("link").isInSet(marks) : undefined;
  const rest = markType(name).removeFromSet(marks);
  if (link) return link.type.create({ ...link.attrs, [name]: value ?? (name === "color" ? "" : null) }).addToSet(rest);
  if (value === undefined) return rest;
  return markType(name)
    .create({ [name]: value })
    .addToSet(rest);
}

function withFormat(marks: readonly Mark[], attribute: InlineAttribute, value: Formats[InlineAttribute]) {
  const name = MARK_NAMES[attribute];
  const gated = cssValue(name, value);
  return withMark(marks, name, gated && typeof value === "number" ? Number.parseFloat(gated) : gated);
}

export function formatsOf(marks: readonly Mark[]): Formats & { readonly href?: string } {
  return Object.assign({}, ...marks.map(markToAttributes));
}

/** What is undefined, or as the text around has it (`base`), needs no mark. Sizes in em. */
export function setFormats(formats: Formats, base: Formats = {}): Command {
  const attributes = Object.keys(formats) as InlineAttribute[];
  const own = (attribute: InlineAttribute) =>
    isEqual(formats[attribute], base[attribute]) ? undefined : formats[attribute];
  return changeMarks((marks) => attributes.reduce((next, name) => withFormat(next, name, own(name)), marks));
}

/** With the digits that browsers keep. Else a colleague's window would read another size, and save it as its own change. */
export const inEm = (size: number, base: number) => Number((size / base).toPrecision(6));

/** Each run from its own size. `base`: their block's. */
export function stepFontSize(direction: 1 | -1, base: number): Command {
  return changeMarks((marks) => {
    const { fontSize = 1 } = formatsOf(marks);
    const em = inEm(nextFontSize(fontSize * base, direction), base);
    return withFormat(marks, "fontSize", em === 1 ? undefined : em);
  });
}

/** The other line stays as it is. */
export function toggleDecoration(line: "underline" | "line-through"): Command {
  return (state, dispatch) => {
    const isOn = selectedRuns(state).every(({ marks }) => formatsOf(marks).textDecoration?.includes(line));
    return changeMarks((marks) => {
      const { textDecoration = "" } = formatsOf(marks);
      const lines = ["underline", "line-through"].filter((one) =>
        one === line ? !isOn : textDecoration.includes(one),
      );
      return withMark(marks, "text-decoration", lines.join(" ") || undefined);
    })(state, dispatch);
  };
}

/** The default colour removes the text's own; a link has another default, so it keeps the colour. */
export function setTextColor(color: Color, defaultColor: Color | undefined): Command {
  return changeMarks((marks) => {
    const isDefault = isEqual(color, defaultColor) && !markType("link").isInSet(marks);
    return withFormat(marks, "textColor", isDefault ? undefined : color);
  });
}
