/*
 * Lists what can be inserted into a slide: texts, an image, a table, shapes and charts, each with
 * its label, icon and the block to insert. The small tables are turned into one map, from which
 * the command catalogue makes its "insert/" commands. Labels are looked up once, when the module
 * loads.
 */
import { t } from "app/editor/commands/texts";
import type { IconName } from "components/kit/icon/types";
import type { RichTextHtml, ShapeBlock, TextStyleName } from "model/types";
import type { EventArgs } from "store/events";

interface TextEntry {
  /**
   * Tells the entries apart, which `textStyle` can't do: the three lists and the plain paragraph
   * all have the style "paragraph".
   */
  readonly key: TextStyleName | "bullet-list" | "numbered-list" | "checklist";
  readonly textStyle: TextStyleName;
  readonly label: string;
  /** Stands before the label in the text popover. */
  readonly prefix?: string;
  readonly body: RichTextHtml;
}

/**
 * The label doubles as the sample text of the new block: a label "Title" gives the body
 * "<p>Title</p>".
 */
function text(textStyle: TextStyleName): TextEntry {
  const label = t(`insert/${textStyle}`);
  return { key: textStyle, textStyle, label, body: `<p>${label}</p>` as RichTextHtml };
}

/**
 * `around` wraps the paragraph in the list's markup. The prefix has a second use: `insertions`
 * gives entries that have one the list icon instead of the text icon.
 */
function list(key: TextEntry["key"], prefix: string, around: (content: string) => string): TextEntry {
  const label = t(`insert/${key}`);
  return { key, textStyle: "paragraph", label, prefix, body: around(`<p>${label}</p>`) as RichTextHtml };
}

/** The texts that can be inserted. */
export const textEntries: readonly TextEntry[] = [
  ...(["headline-big", "headline-medium", "headline-small", "paragraph", "small-text"] as const).map(text),
  list("bullet-list", "• ", (content) => `<ul><li>${content}</li></ul>`),
  list("numbered-list", "1. ", (content) => `<ol><li>${content}</li></ol>`),
  list("checklist", "☐ ", (content) => `<ul data-checked="false"><li>${content}</li></ul>`),
];

export interface Insertion {
  readonly label: string;
  readonly iconName: IconName;
  /**
   * The first argument of the insert event, taken from its type, so that a change to the event
   * shows up here when compiling.
   */
  readonly block: EventArgs<"editor/insert-block">[0];
}

/**
 * The keys name the command and the label, and can differ from the model's own names, as "circle"
 * does from "ellipse". The values are spread into the block, so they can carry more than the type,
 * as the arrow does with its head.
 */
const shapes = {
  rectangle: { shapeType: "rectangle" },
  circle: { shapeType: "ellipse" },
  triangle: { shapeType: "triangle" },
  polygon: { shapeType: "basic-polygon" },
  star: { shapeType: "star" },
  line: { shapeType: "plain-line" },
  arrow: { shapeType: "arrow-line", arrowHead: "triangle" },
} satisfies Record<string, Partial<ShapeBlock>>;

/**
 * Shapes that aren't listed get the general "shape" icon.
 */
const shapeIcons: Readonly<Record<string, IconName>> = {
  star: "command-star",
  line: "command-line",
  arrow: "command-seq-arrow",
};

/**
 * Each name with "-chart" after it is the key, the end of the label's key and the icon's name, so
 * a new type needs a text and an icon to match. The ending also keeps the chart "line" apart from
 * the shape "line" in the map.
 */
const charts = [
  "bar",
  "stack-bar",
  "horizontal-bar",
  "stack-horizontal-bar",
  "line",
  "area",
  "stack-area",
  "pie",
] as const;

type Row = readonly [key: string, Insertion];

/** By the name of their command. */
export const insertions: ReadonlyMap<string, Insertion> = new Map([
  ...textEntries.map(
    ({ key, label, textStyle, body, prefix }): Row => [
      key,
      { label, iconName: prefix ? "list-generic" : "text", block: { type: "text", textStyle, body } },
    ],
  ),
  ...(["image", "table"] as const).map(
    (type): Row => [type, { label: t(`insert/${type}`), iconName: type, block: { type } }],
  ),
  ...(Object.keys(shapes) as (keyof typeof shapes)[]).map(
    (key): Row => [
      key,
      { label: t(`insert/${key}`), iconName: shapeIcons[key] ?? "shape", block: { type: "shape", ...shapes[key] } },
    ],
  ),
  ...charts.map(
    (chartType): Row => [
      `${chartType}-chart`,
      { label: t(`insert/${chartType}-chart`), iconName: `${chartType}-chart`, block: { type: "chart", chartType } },
    ],
  ),
]);
