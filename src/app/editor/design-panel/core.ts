// Which sections and controls a selection gets. The design panel and the bar at the selection hold no lists of their own.

import { isLine, isLocked } from "model/block/core";
import { isRecolorable } from "model/block/image";
import { isBlankHtml } from "model/rich-html";
import type {
  BlockId,
  BlockType,
  ChartBlock,
  ChartLabelKind,
  GroupId,
  ImageBlock,
  ResolvedBlock,
  ResolvedGroup,
  ShapeBlock,
  SlideId,
} from "model/types";

/** What can be selected of a chart, on the canvas and in the panel. */
export type ChartPart = ChartLabelKind | "background" | "grid" | "category-axis" | "legend";

/** The selection as every section and control gets it: values come from it, edits go to all `ids`. */
export interface SelectionContext {
  /** In the order of selection. Members chosen on their own count, members of a selected group don't. */
  readonly ids: readonly BlockId[];
  readonly blocks: readonly ResolvedBlock[];
  readonly types: ReadonlySet<BlockType>;
  readonly groupIds: readonly GroupId[];
  readonly groups: readonly ResolvedGroup[];
  /** Where it is drawn; goes into the edits' tracking. */
  readonly source: "design-panel" | "inline-editor" | "slide-inline-editor" | "clip-inline-editor";
}

// biome-ignore format: one line for each kind of block
export type PanelId =
  | "text-style" | "text" | "text-align" | "shrink-text"
  | "fill" | "border" | "line" | "corners"
  | "replace-image" | "background-image" | "crop" | "exit-crop" | "filter" | "effects"
  | "playback" | "replace-sticker" | "recording" | "embed-address" | "embed-zoom"
  | "chart-type" | "chart-colors" | "chart-shapes" | "chart-parts"
  | "table-colors" | "table-header" | "table-rows" | "table-borders" | "cells" | "tidy-table"
  | "link" | "opacity" | "shadow";

// biome-ignore format: one line for each kind of block
export type ControlId =
  | "text-style" | "style-changed" | "font-size" | "text-color" | "text-align" | "bold" | "italic"
  | "fill" | "border-color" | "border-width" | "line-color" | "line-thickness" | "dashes" | "shadow"
  | "replace-image" | "crop" | "image-color" | "crop-zoom" | "crop-done"
  | "playback" | "replace-sticker" | "record" | "poster"
  | "chart-type" | "chart-data" | "replace-chart-data" | "pie-style" | "bar-width" | "line-width"
  | "chart-colors" | "chart-parts" | "part-font-size" | "part-color" | "part-bold" | "part-italic"
  | "column-count" | "row-count" | "header" | "alternate-rows" | "borders"
  | "tidy-table" | "cell-font-size" | "cell-text-color" | "cell-align" | "cell-vertical-align"
  | "cell-bold" | "cell-italic" | "cell-background" | "reset-cells";

/** What the lists depend on besides the block itself. */
export interface BlockSituation {
  /** The slide's background image. */
  readonly background: boolean;
  readonly cropping: boolean;
  /** Cells of the table are selected. */
  readonly cells: boolean;
  readonly chartPart?: ChartPart;
  /** The only selected block. */
  readonly alone: boolean;
  /** Chosen inside a group. */
  readonly inGroup: boolean;
}

const panels = (...ids: readonly (PanelId | false)[]) => ids.filter((id) => id !== false);
const controls = (...ids: readonly (ControlId | false)[]) => ids.filter((id) => id !== false);

/** Cropping it, or making it the background, changes its frame. */
const isFree = (block: ResolvedBlock, { alone, inGroup }: BlockSituation) => alone && !inGroup && !isLocked(block);

function imagePanels(image: ImageBlock, situation: BlockSituation): readonly PanelId[] {
  if (situation.cropping) return ["exit-crop"];
  const filter = !isRecolorable(image) && "filter";
  if (situation.background) return panels("replace-image", "background-image", filter, "effects", "opacity");
  const free = isFree(image, situation);
  const link = situation.alone && "link";
  return panels(
    "replace-image",
    free && "background-image",
    free && "crop",
    filter,
    "effects",
    "corners",
    link,
    "opacity",
    "shadow",
  );
}

function shapePanels(shape: ShapeBlock, { alone }: BlockSituation): readonly PanelId[] {
  const corners = shape.shapeType === "rectangle" && "corners";
  return panels("fill", "border", corners, "text", "text-align", "shrink-text", alone && "link", "opacity", "shadow");
}

export function blockPanels(block: ResolvedBlock, situation: BlockSituation): readonly PanelId[] {
  const { background, alone } = situation;
  switch (block.type) {
    case "text":
      return ["text-style", "text", "text-align", "opacity", "shadow"];
    case "shape":
      return isLine({ type: "shape", shapeType: block.shapeType })
        ? ["line", "opacity", "shadow"]
        : shapePanels(block, situation);
    case "image":
      return imagePanels(block, situation);
    case "video":
      return background
        ? ["background-image", "playback", "filter", "effects", "opacity"]
        : ["playback", "filter", "effects", "corners", "opacity", "shadow"];
    case "clip":
      return panels(alone && "recording", "filter", "effects", "corners", "opacity", "shadow");
    case "sticker":
      return panels(background && "background-image", "replace-sticker", "opacity");
    case "table":
      return situation.cells
        ? ["tidy-table", "cells"]
        : ["text", "text-align", "table-colors", "table-header", "table-rows", "table-borders", "opacity"];
    case "chart":
      return ["chart-type", "chart-colors", "chart-shapes", "chart-parts", "opacity"];
    case "embed":
      return panels(alone && "embed-address", "embed-zoom", "opacity");
    default:
      // Made by a later version.
      return [];
  }
}

const TEXT_CONTROLS: readonly ControlId[] = ["font-size", "text-color", "text-align", "bold", "italic"];
const CELL_CONTROLS: readonly ControlId[] = [
  "tidy-table",
  "cell-font-size",
  "cell-text-color",
  "cell-align",
  "cell-vertical-align",
  "cell-bold",
  "cell-italic",
  "cell-background",
  "reset-cells",
];

function shapeControls(shape: ShapeBlock): readonly ControlId[] {
  if (isLine({ type: "shape", shapeType: shape.shapeType }))
    return controls("line-color", "line-thickness", shape.shapeType === "marker-line" && "dashes");
  const border: readonly ControlId[] = shape.border ? ["border-color", "border-width"] : [];
  return ["fill", ...border, "shadow", ...(isBlankHtml(shape.body) ? [] : TEXT_CONTROLS)];
}

function imageControls(image: ImageBlock, situation: BlockSituation): readonly ControlId[] {
  if (situation.cropping) return ["crop-zoom", "crop-done"];
  if (situation.background) return ["replace-image"];
  return controls("replace-image", isFree(image, situation) && "crop", isRecolorable(image) && "image-color", "shadow");
}

function chartControls({ chartType }: ChartBlock, part: ChartPart | undefined): readonly ControlId[] {
  if (part?.endsWith("-labels")) return ["part-font-size", "part-color", "part-bold", "part-italic"];
  if (part === "background" || part === "category-axis") return ["part-color"];
  const shape = chartType === "pie" ? "pie-style" : chartType.endsWith("bar") ? "bar-width" : "line-width";
  return ["chart-type", "chart-data", "replace-chart-data", shape, "chart-colors", "chart-parts"];
}

export function blockControls(block: ResolvedBlock, situation: BlockSituation): readonly ControlId[] {
  switch (block.type) {
    case "text":
      return ["text-style", "style-changed", ...TEXT_CONTROLS];
    case "shape":
      return shapeControls(block);
    case "image":
      return imageControls(block, situation);
    case "video":
      return controls("playback", !situation.background && "shadow");
    case "clip":
      return situation.alone ? ["record", "poster"] : [];
    case "sticker":
      return ["replace-sticker"];
    case "table":
      return situation.cells ? CELL_CONTROLS : ["column-count", "row-count", "header", "alternate-rows", "borders"];
    case "chart":
      return chartControls(block, situation.chartPart);
    default:
      return [];
  }
}

/** What all lists have, in the order of the first. */
export function mergeLists<Id extends PanelId | ControlId>(lists: readonly (readonly Id[])[]): readonly Id[] {
  const [first = [], ...others] = lists;
  return first.filter((id) => others.every((list) => list.includes(id)));
}

/** What an edit of the shown slide changes: that slide, then the selected ones. */
export function slidePanelTargets(current: SlideId, selected: ReadonlySet<SlideId>): readonly SlideId[] {
  return [...new Set([current, ...selected])];
}
