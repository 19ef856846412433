/*
 * Builds the table of shapes that can be picked, arranged in four groups. The entries come from
 * the small builders shape and outline, which merge shared attribute sets with what is particular
 * to one entry and attach a preview size. Line entries are generated by crossing stroke styles
 * with pairs of line ends. The table is built once, when the module loads, and holds plain data
 * without ids or frames.
 */
import { UNNAMED_BUTTON } from "model/presets";
import type { LineMarker, ShapeBlock, ShapeKind, ShapePresetId } from "model/types";

export type ShapeGroup = "basic-shapes" | "line" | "button" | "wide-shapes";

export interface ShapePreset {
  /** What the new block gets. */
  readonly attributes: Pick<ShapeBlock, "shapeType"> & Partial<Omit<ShapeBlock, "id" | "kind" | "type" | "frame">>;
  /** Of the preview, px. */
  readonly size: readonly [width: number, height: number];
  /** Of the preview. */
  readonly rotation?: number;
}

/**
 * The fill is white with alpha 0, so the inside stays see-through and the border alone draws the
 * shape.
 */
const OUTLINE = { fillColor: { r: 255, g: 255, b: 255, a: 0 }, border: true, borderWidth: 8 } as const;
const BUTTON = { shapeType: "rectangle", body: UNNAMED_BUTTON } as const;
const ROUNDED = { cornerRadius: 0.25 } as const;

/**
 * Width and height are pixels of the preview and default to 45 by 45. The attributes are spread
 * after arrowHead, so an entry could replace "triangle" with its own value.
 */
function shape(attributes: ShapePreset["attributes"], width = 45, height = 45): ShapePreset {
  return { attributes: { arrowHead: "triangle", ...attributes }, size: [width, height] };
}

/**
 * Sizes left out arrive in shape as undefined and take its defaults: outline("star") is 45 by 45,
 * though the filled star is 48 by 48.
 */
function outline(shapeType: ShapeKind, width?: number, height?: number): ShapePreset {
  // The cast switches off the compiler's check, so a new shapeType needs a matching "-outline" id
  // among the presets. The rounded outline is written out in the table because this would name it
  // "rectangle-outline".
  return shape({ shapeType, ...OUTLINE, preset: `${shapeType}-outline` as ShapePresetId }, width, height);
}

/**
 * Start and end marker of a line. Six pairs fill one row of the grid, and three stroke styles make
 * 18 entries in three rows; another pair would break that alignment.
 */
const LINE_ENDS: readonly (readonly [LineMarker, LineMarker])[] = [
  ["none", "none"],
  ["none", "arrow"],
  ["arrow", "arrow"],
  ["arrow-alt", "arrow-alt"],
  ["circle", "arrow-alt"],
  ["bar", "arrow-alt"],
];

/**
 * Four shapes and two "empty" places make a full row of six, so the outlines start on the second
 * row. A fifth shape here needs one "empty" fewer.
 */
const WIDE_SHAPES = ["wide-shape-1", "wide-shape-2", "wide-shape-3", "wide-shape-4"] as const;

/** Six to a row; "empty" leaves a place of the grid free. */
export const shapePresets: readonly {
  readonly group: ShapeGroup;
  readonly entries: readonly (ShapePreset | "empty")[];
}[] = [
  {
    group: "basic-shapes",
    entries: [
      shape({ shapeType: "rectangle" }),
      shape({ shapeType: "rectangle", ...ROUNDED, preset: "rounded-rectangle" }),
      shape({ shapeType: "ellipse" }, 50, 50),
      shape({ shapeType: "triangle" }, 52, 45),
      shape({ shapeType: "basic-polygon" }, 51, 51),
      shape({ shapeType: "star" }, 48, 48),
      outline("rectangle"),
      shape({ shapeType: "rectangle", ...OUTLINE, ...ROUNDED, preset: "rounded-rectangle-outline" }),
      outline("ellipse", 51, 51),
      outline("triangle", 52, 45),
      outline("basic-polygon", 51, 51),
      outline("star"),
    ],
  },
  {
    group: "line",
    entries: (["none", "dashed", "dotted"] as const).flatMap((strokeStyle) =>
      LINE_ENDS.map(([markerStart, markerEnd]) =>
        shape({ shapeType: "marker-line", strokeStyle, markerStart, markerEnd }, 50, 2),
      ),
    ),
  },
  {
    group: "button",
    entries: [
      shape({ ...BUTTON, preset: "button-rectangle" }, 57, 23),
      shape({ ...BUTTON, cornerRadius: 1, preset: "button-pill" }, 57, 23),
      { ...shape({ shapeType: "button-shape" }, 35, 35), rotation: 90 },
    ],
  },
  {
    group: "wide-shapes",
    entries: [
      ...WIDE_SHAPES.map((shapeType) => shape({ shapeType }, 51, 33)),
      "empty",
      "empty",
      ...WIDE_SHAPES.map((shapeType) => outline(shapeType, 51, 33)),
    ],
  },
];
