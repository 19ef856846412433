/*
 * One zod schema per type of block, each made by `block` from the shared head and the attributes
 * of its own. Groups that several types have in common, as those for text or media, are plain
 * shapes spread into them, so a change to a group reaches all its types. `model/specs/entities`
 * joins the results into a union that goes by `type`. The schemas check single values; whether the
 * values fit each other, as cells and sizes of a table, is left to the code that reads them.
 */
import { optional, textOf, uuid } from "lib/schema";
import type { RecordingPreset } from "model/presets";
import { chartAttributes } from "model/specs/chart";
import {
  between,
  color,
  flag,
  fontStyle,
  gradient,
  number,
  placed,
  richText,
  tableSizes,
  text,
  typography,
  verticalAlign,
} from "model/specs/values";
import type { MediaSource, ShapePresetId } from "model/types";
import * as z from "zod/mini";

/**
 * `own` and `given` are `unknown`: anything passes, so a reader has to look at their form itself.
 */
const formerColor = z.object({
  theme: text,
  name: text,
  ...optional({ ground: color, own: z.unknown(), given: z.unknown() }),
});

/**
 * `const Type` keeps the name a literal type, so that the union over all blocks can be narrowed by
 * `type`. `shape` is spread last: an attribute that also stands in the common part would replace
 * it.
 */
function block<const Type extends string, Shape extends z.core.$ZodShape>(type: Type, shape: Shape) {
  // Zod's plain object leaves unknown keys out of its result and doesn't refuse them: a sticker
  // with a `zoom` parses, without the `zoom`. An attribute not named here is thus lost in the
  // parsed value.
  return z.object({
    id: uuid,
    kind: z.literal("block"),
    type: z.literal(type),
    ...placed,
    ...optional({
      opacity: between(0, 1),
      link: z.union([z.object({ slideId: text }), z.object({ url: text }), z.object({ email: text })]),
      shadow: z.object({ enabled: flag, preset: z.enum(["small", "medium", "large"]), opacity: number }),
      focus: z.object({ type: z.literal("none") }),
      lockProportions: flag,
      createdAt: number,
      sourceIds: z.set(uuid),
      formerColors: z.array(formerColor),
    }),
    ...shape,
  });
}

/**
 * A whole table may be justified by these, but a single cell may not: `cellStyle` has its own,
 * shorter list.
 */
const textAttributes = {
  ...typography,
  ...optional({ textColor: color, textAlign: z.enum(["left", "center", "right", "justify"]), verticalAlign }),
};

/**
 * `filter` takes any name, but its value must be a number or undefined.
 */
const mediaAttributes = optional({
  borderRadius: number,
  blur: number,
  filter: z.record(text, z.optional(number)),
  overlayColor: color,
  overlayOpacity: number,
});

const shapeType = z.enum([
  ...(["rectangle", "ellipse", "triangle", "star", "basic-polygon", "button-shape", "custom-shape"] as const),
  ...(["wide-shape-1", "wide-shape-2", "wide-shape-3", "wide-shape-4"] as const),
  ...(["plain-line", "arrow-line", "double-arrow-line", "curved-line", "angled-line", "comment-line"] as const),
  ...(["plain-line2", "arrow-line2", "double-arrow-line2", "marker-line"] as const),
]);
const lineMarker = z.enum(["none", "arrow", "arrow-alt", "circle", "bar", "dot"]);

/**
 * `type` decides which id is required: a "jwplayer" source with a `playbackId` but no `mediaId`
 * fails.
 */
const videoSource = z.discriminatedUnion("type", [
  z.object({ type: z.literal("mux"), playbackId: text, assetId: z.optional(text) }),
  z.object({ type: z.literal("jwplayer"), mediaId: text }),
  z.object({ type: z.literal("poster-image"), posterUrl: text }),
]);

const cellStyle = z.object(
  optional({
    fontSize: number,
    background: color,
    textColor: color,
    fontWeight: number,
    cellFontStyle: fontStyle,
    textAlign: z.enum(["left", "center", "right"]),
    verticalAlign,
  }),
);

/**
 * The unions go by the literal given to `block`, not by the key here, so the two have to agree. A
 * table's cell can be null because `subTable` leaves null between the selected cells. Keys of
 * `cellStyles` are "row,column" without blanks or signs: "0,1" passes, "0, 1" and "-1,0" fail. A
 * key beyond the last row passes too; `soundTable` drops it on reading.
 */
export const blockTypes = {
  text: block("text", {
    textStyle: z.enum(["headline-big", "headline-medium", "headline-small", "paragraph", "small-text"]),
    ...textAttributes,
    ...optional({ body: richText, autoResize: flag, whiteSpace: z.enum(["normal", "pre-wrap", "pre"]) }),
  }),
  image: block("image", {
    url: text,
    ...mediaAttributes,
    ...optional({
      imageRatio: number,
      focalPoint: z.object({ x: number, y: number }),
      scale: number,
      fillColor: color,
      removeBackground: flag,
      sourceAssetId: uuid,
      sourceMeta: z.object({
        mediaSource: textOf<MediaSource>(),
        ...optional({ id: text, author: text, authorUrl: text }),
      }),
    }),
  }),
  shape: block("shape", {
    shapeType,
    ...textAttributes,
    ...optional({
      fillColor: color,
      fillGradient: gradient,
      border: flag,
      borderWidth: number,
      borderColor: color,
      clipToOutline: flag,
      cornerRadius: number,
      body: richText,
      textFit: number,
      preset: textOf<ShapePresetId>(),
      arrowHead: z.enum(["triangle", "open"]),
      markerStart: lineMarker,
      markerEnd: lineMarker,
      strokeStyle: z.enum(["none", "dashed", "dotted"]),
      path: text,
      viewBox: z.tuple([number, number, number, number]),
      pathOptions: z.object(optional({ scaleWithHeight: flag, scaleWithWidth: flag })),
    }),
  }),
  video: block("video", {
    sources: z.array(videoSource),
    ...mediaAttributes,
    ...optional({ aspectRatio: number, duration: number, autoplay: flag, loop: flag, muted: flag, chromeless: flag }),
  }),
  sticker: block("sticker", { stickerCategory: text, stickerName: text }),
  clip: block("clip", {
    ...mediaAttributes,
    ...optional({
      videoKey: z.literal("camera"),
      posterFrame: z.discriminatedUnion("type", [
        z.object({ type: z.literal("frame"), time: number }),
        z.object({ type: z.literal("image"), url: text }),
      ]),
      preset: textOf<RecordingPreset>(),
    }),
  }),
  table: block("table", {
    cells: z.array(z.array(z.nullable(richText))),
    ...textAttributes,
    ...optional({
      sizes: tableSizes,
      cellStyles: z.record(text.check(z.regex(/^\d+,\d+$/)), cellStyle),
      padding: number,
      borders: flag,
      borderWidth: number,
      borderColor: color,
      background: color,
      header: flag,
      headerPosition: z.enum(["top", "left", "both", "bottom"]),
      headerBackground: color,
      headerTextColor: color,
      headerFontWeight: number,
      headerFontStyle: fontStyle,
      alternateRows: flag,
      alternateBackground: color,
      alternateTextColor: color,
    }),
  }),
  chart: block("chart", chartAttributes),
  embed: block("embed", {
    url: text,
    ...optional({
      title: text,
      iconUrl: text,
      forbidsFraming: flag,
      thumbnails: z.array(z.object({ href: text })),
      aspectRatio: number,
      zoom: number,
      placeholder: z.object({ img: text }),
    }),
  }),
};
