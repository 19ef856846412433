import { isEqual } from "lib/equal";
import { BASE_FONT_SIZE, centeredPixels } from "model/slide-size";
import type {
  BlockOf,
  BlockType,
  ClipBlock,
  Color,
  EdgeRect,
  MediaFilter,
  RichTextHtml,
  Shadow,
  ShadowPreset,
} from "model/types";

/** Choices in ascending order, and the limits of what is typed; px of 1920. */
export interface Scale {
  readonly values: readonly number[];
  readonly min: number;
  readonly max: number;
}

export const fontSizes: Scale = {
  values: [8, 10, 12, 14, 16, 18, 20, 24, 28, 32, 36, 40, 48, 56, 60, 64, 72, 80, 96, 120, 160, 200, 240, 320, 400],
  min: 8,
  max: 400,
};
/** Of borders and lines. */
export const strokeWidths: Scale = { values: [1, 2, 3, 4, 6, 8, 10, 12, 16, 20, 24, 32, 40, 60, 80], min: 1, max: 200 };
/** A chart sets the upper limit itself. */
export const barWidths: Scale = {
  values: [5, 10, 20, 30, 40, 60, 80, 100, 120, 160, 200, 300],
  min: 5,
  max: Number.POSITIVE_INFINITY,
};
export const chartLineWidths: Scale = { values: [1, 2, 3, 4, 6, 8, 10, 12, 16, 20], min: 1, max: 20 };

/** What a new button says until somebody writes what it is for. */
export const UNNAMED_BUTTON = "<p>Button</p>" as RichTextHtml;

/** Of arrow keys, in fields and for blocks; large: with Shift. */
export const arrowSteps: { readonly default: number; readonly large: number } = { default: 1, large: 10 };

/** The next larger (1) or smaller (-1) choice; at the end the value itself. */
export function nextStep({ values, min, max }: Scale, value: number, direction: 1 | -1): number {
  const allowed = values.filter((step) => step >= min && step <= max);
  return (direction === 1 ? allowed.find((step) => step > value) : allowed.findLast((step) => step < value)) ?? value;
}

/** The same for a text's size, in base sizes. */
export function nextFontSize(size: number, direction: 1 | -1): number {
  return nextStep(fontSizes, Math.round(size * BASE_FONT_SIZE), direction) / BASE_FONT_SIZE;
}

type Limited =
  "letterSpacing" | "lineHeight" | "paragraphSpacing" | "padding" | "blur" | "percent" | "cropZoom" | "embedZoom";

/** Of fields and sliders without such choices; percent: opacity and rounding. */
export const limits: Readonly<Record<Limited, { readonly min: number; readonly max: number; readonly step: number }>> =
  {
    letterSpacing: { min: -0.1, max: 1, step: 0.01 },
    lineHeight: { min: 0.5, max: 3, step: 0.1 },
    paragraphSpacing: { min: 0, max: 3, step: 0.1 },
    padding: { min: 0, max: 2, step: 0.1 },
    blur: { min: 0, max: 40, step: 1 },
    percent: { min: 0, max: 100, step: 1 },
    cropZoom: { min: 1, max: 5, step: 0.01 },
    embedZoom: { min: 0.25, max: 2, step: 0.25 },
  };

/** ClipBlock.preset */
export type RecordingPreset = "circle" | "corner" | "side" | "half" | "full";

/** Place and shape of a recording on its slide. Beside the small ones is room for the number of the slide. */
export const recordingPresets: Readonly<
  Record<RecordingPreset, { readonly frame: EdgeRect } & Pick<ClipBlock, "borderRadius">>
> = {
  circle: { frame: { xStart: 0.79, xEnd: 0.97, yStart: 0.64, yEnd: 0.96 }, borderRadius: 1 },
  corner: { frame: { xStart: 0.68, xEnd: 0.95, yStart: 0.7, yEnd: 0.97 }, borderRadius: 0.1 },
  side: { frame: { xStart: 2 / 3, xEnd: 1, yStart: 0, yEnd: 1 } },
  half: { frame: { xStart: 0.5, xEnd: 1, yStart: 0, yEnd: 1 } },
  full: { frame: { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 } },
};

/** What a new block of each type has; for tables and charts newTable and newChartBlock say it. */
export const blockDefaults: {
  readonly [Type in Exclude<BlockType, "table" | "chart">]: Partial<BlockOf<Type>> & { readonly frame: EdgeRect };
} = {
  text: { frame: centeredPixels(1720, 60), textStyle: "paragraph" },
  shape: { frame: centeredPixels(400, 400), shapeType: "rectangle" },
  embed: { frame: centeredPixels(1280, 720), url: "" },
  image: { frame: centeredPixels(960, 540), url: "" },
  video: { frame: centeredPixels(960, 540), sources: [] },
  sticker: { frame: centeredPixels(320, 320) },
  clip: recordingPresets.corner,
};
/** Of a new line, in place of a shape's. */
export const lineFrame: EdgeRect = centeredPixels(600, 8);

export type FilterPreset =
  "none" | "vivid" | "warm" | "cool" | "fade" | "vintage" | "sepia" | "mono" | "noir" | "invert";

export const filters: Readonly<Record<FilterPreset, MediaFilter>> = {
  none: {},
  vivid: { saturate: 1.4, contrast: 1.1 },
  warm: { sepia: 0.25, saturate: 1.2 },
  cool: { hueRotate: -12, saturate: 0.9, brightness: 1.05 },
  fade: { contrast: 0.8, brightness: 1.1, saturate: 0.8 },
  vintage: { sepia: 0.5, contrast: 0.9, brightness: 1.05 },
  sepia: { sepia: 1 },
  mono: { grayscale: 1 },
  noir: { grayscale: 1, contrast: 1.4 },
  invert: { invert: 1 },
};

/** The one with these very amounts. */
export function filterPresetOf(filter: MediaFilter | undefined): FilterPreset | undefined {
  return (Object.keys(filters) as FilterPreset[]).find((preset) => isEqual(filters[preset], filter ?? {}));
}

/** px, straight down; for shadowStyle and the PowerPoint export. "box": all but text. */
export const shadows: Readonly<
  Record<"box" | "text", Readonly<Record<ShadowPreset, { readonly offsetY: number; readonly blur: number }>>>
> = {
  box: { small: { offsetY: 4, blur: 8 }, medium: { offsetY: 8, blur: 24 }, large: { offsetY: 16, blur: 48 } },
  text: { small: { offsetY: 2, blur: 4 }, medium: { offsetY: 4, blur: 8 }, large: { offsetY: 8, blur: 16 } },
};
export const defaultShadow: Shadow = { enabled: false, preset: "medium", opacity: 0.2 };
export const defaultOverlay: { readonly overlayColor: Color; readonly overlayOpacity: number } = {
  overlayColor: { r: 0, g: 0, b: 0, a: 1 },
  overlayOpacity: 0.3,
};
export const defaultChartBackground: Color = { r: 255, g: 255, b: 255, a: 1 };

/** LayoutAnnotation.group */
export const layoutGroups: readonly string[] = [
  "title",
  "text",
  "image",
  "list",
  "comparison",
  "quote",
  "chart",
  "team",
  "closing",
];
