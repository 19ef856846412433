import type { Transform } from "app/import-export/importer/pptx/geometry";
import type { Master } from "app/import-export/importer/pptx/masters";
import type { PptxPackage } from "app/import-export/importer/pptx/package";
import type { PresetDefinitions } from "app/import-export/importer/pptx/presets";
import type { Block, Color, FontFamily, SlideId, Uuid } from "model/types";

/** English Metric Units: 12700 to a point. */
export type Emu = number;

export interface Size {
  readonly cx: Emu;
  readonly cy: Emu;
}

/** What holds for the whole file. */
export interface Source {
  readonly pptx: PptxPackage;
  /** Of the part that lists the slides. */
  readonly presentationPath: string;
  readonly slideSize: Size;
  /** The workspace's own; typefaces are looked for among them and the built-in ones. */
  readonly fonts: readonly FontFamily[];
  readonly presets: PresetDefinitions;
  readonly newId: () => Uuid;
  /** By the path of the slide's part, for links between slides. */
  readonly slideIds: ReadonlyMap<string, SlideId>;
  /** The list style of the presentation, below all others. */
  readonly defaultText?: Element;
}

/** What a step of the conversion knows; it hands on a copy with what it changes. */
export interface ImportContext extends Source, Pick<Master, "colors" | "typefaces" | "style"> {
  /** The part being read: its relationships count. */
  readonly path: string;
  /** Around the element, outermost first. */
  readonly groups: readonly Transform[];
  readonly placeholder?: Placeholder;
  /** The element belongs to the layout or master, and can't be changed on the slide. */
  readonly isBehind?: boolean;
}

/** What an element takes over from its layout and master. */
export interface Placeholder {
  /** "title", "body", "ftr" */
  readonly type: string;
  /** The nearest first. */
  readonly elements: readonly Element[];
  /** The master's style for titles or bodies. */
  readonly listStyle?: Element;
}

export type UnsupportedKind = "chart" | "diagram" | "image" | "custom-geometry" | "other";

/** A block and what the document must not hold of it. */
export interface ImportedBlock {
  readonly block: Block;
  /** The block is the note in place of such an element. */
  readonly unsupported?: UnsupportedKind;
  /** The colour of that element. */
  readonly own?: Color;
  /** Part to upload, for an image's `url` or an embed's thumbnail. */
  readonly picture?: string;
  /** The SVG that an image block shows, when it was drawn here. */
  readonly drawing?: string;
  /** The same shape with its text on top, for when its own text area is too small. */
  readonly textOnTop?: () => readonly ImportedBlock[];
  /** A text whose lines are never broken. */
  readonly unwrapped?: boolean;
  /** The same for all that moves as one in the file. */
  readonly group?: object;
  /** Those that its text asks for. */
  readonly typefaces?: readonly string[];
}
