import type { Color, FontFamilyName, SlideId, StyleId, Theme, ThemeStyleName } from "model/types";

export type StyleKey = ThemeStyleName | "link" | "bullet";

type StylesOf = Required<NonNullable<Theme["styles"]>> & Required<Pick<Theme, "link" | "bullet">>;

type Change<Key extends StyleKey, Attribute extends keyof StylesOf[Key]> = readonly [
  style: Key,
  attribute: Attribute,
  value: StylesOf[Key][Attribute],
];

/** undefined: what follows from the theme's colours, font and size. */
export type StyleChange = {
  [Key in StyleKey]: { [Attribute in keyof StylesOf[Key]]-?: Change<Key, Attribute> }[keyof StylesOf[Key]];
}[StyleKey];

/** A colour or font and the translated names of the places that have it. */
export interface Used<Value> {
  readonly value: Value;
  readonly places: readonly string[];
}

export interface Recoloring {
  readonly old: Color;
  readonly value: Color;
  /** The working copies as the picker found them: a colour that passes through another one must not take it along. */
  readonly since: StyleEditorState["styles"];
}

export interface StyleEditorState {
  readonly current: StyleId;
  /** Working copies of all open styles; nothing is stored before "style-editor/save". */
  readonly styles: Readonly<Record<StyleId, Theme>>;
  readonly selected?: StyleKey;
  readonly overlay: "guide" | "grid";
  /** All working copies at a glance. */
  readonly overview: boolean;
  /** Of the current style. */
  readonly colors: readonly Used<Color>[];
  readonly fonts: readonly Used<FontFamilyName>[];
  /** Of all working copies. */
  readonly allColors: readonly Color[];
  readonly allFonts: readonly FontFamilyName[];
  readonly customColors: readonly Color[];
  /** The current style is not in the document yet. */
  readonly isNew: boolean;
  /** The slides that get one of the new styles. */
  readonly assign: Readonly<Record<SlideId, StyleId>>;
  /** Slides drawn with the current style. */
  readonly slideCount: number;
}
