/*
 * The schema of everything a document consists of, as one union by `kind`; for blocks a second
 * union by `type` stands inside it. Entities don't contain each other: documents, slides and
 * groups hold lists of ids. Only the form of these ids is checked here, not whether an entity with
 * that id is there.
 */
import { optional, type Schema, schema, textOf, uuid } from "lib/schema";
import { blockTypes } from "model/specs/blocks";
import { color, flag, fontFamily, gradient, ids, number, placed, richText, text, typography } from "model/specs/values";
import type { ChartPaletteId, Entity, EntityKind } from "model/types";
import * as z from "zod/mini";

/**
 * A kind that `EntityKind` doesn't have won't compile. Blocks don't pass through here, as `block`
 * writes their `id` and `kind` itself.
 */
function entity<const Kind extends EntityKind, Shape extends z.core.$ZodShape>(kind: Kind, shape: Shape) {
  return z.object({ id: uuid, kind: z.literal(kind), ...shape });
}

const textStyle = z.object({ ...typography, color: z.optional(color) });
const colors = optional({ color, textColor: color, strokeColor: color });
/**
 * `fontFamily` is only a name here; the imported `fontFamily` is the shape of a whole font with
 * its variants.
 */
const font = optional({ fontFamily: text, fontSize: number });

/**
 * The first five names are those a text block can have as its `textStyle`, so a new one has to be
 * added in both places.
 */
const themeStyles = optional({
  "headline-big": textStyle,
  "headline-medium": textStyle,
  "headline-small": textStyle,
  paragraph: textStyle,
  "small-text": textStyle,
  shape: z.object(colors),
  chart: z.object({ ...font, ...colors, ...optional({ axisColor: color, palette: textOf<ChartPaletteId>() }) }),
  table: z.object({
    ...font,
    ...optional({
      color,
      backgroundColor: color,
      headerBackgroundColor: color,
      headerTextColor: color,
      alternateRowBackgroundColor: color,
      alternateRowTextColor: color,
      borderColor: color,
    }),
  }),
});

/**
 * A bullet's color may also be "currentColor", which no other color here accepts. The entries of
 * `fonts` have an `id` but no `kind`: they are parts of the style, not entities.
 */
export const styleType = entity("style", {
  name: text,
  ...optional({
    backgroundColor: color,
    backgroundGradient: gradient,
    textColor: color,
    fontFamily: text,
    primaryColor: color,
    baseSize: number,
    paragraphSpacing: number,
    link: textStyle,
    bullet: z.object({ ...typography, color: z.optional(z.union([color, z.literal("currentColor")])) }),
    styles: z.object(themeStyles),
    fonts: z.array(z.object({ id: uuid, ...fontFamily })),
    createdAt: number,
    workspaceStyleId: uuid,
  }),
});

const documentType = entity("document", {
  slides: ids,
  ...optional({ template: flag, templateId: uuid, customColors: z.array(color) }),
});

/**
 * "hidden" is the one value of `visibility`, so a visible slide has to go without it.
 */
const slideType = entity("slide", {
  children: ids,
  ...optional({
    theme: text,
    backgroundColor: color,
    backgroundGradient: gradient,
    backgroundImage: uuid,
    showSlideNumber: flag,
    visibility: z.literal("hidden"),
    status: z.enum(["none", "todo", "in-progress", "done"]),
    assignee: uuid,
    notes: richText,
    clips: ids,
    layout: z.object({ name: text, group: z.optional(text) }),
  }),
});

/**
 * Not the block of type "clip": that one has the kind "block", and `kind` is looked at first.
 */
const clipType = entity("clip", {
  segments: z.array(z.object({ slideId: uuid, time: number })),
  camera: z.object({ mediaKind: z.literal("mux"), playbackId: text, assetId: text, uploadId: text, duration: number }),
  createdAt: number,
  editorId: uuid,
});

const groupType = entity("group", { ...placed, children: ids });
const fontType = entity("font", fontFamily);
/**
 * `z.discriminatedUnion` wants a list with at least one member in its type, which `Object.values`
 * can't promise. One block taken out by name and put in front gives it that.
 */
const { text: textBlock, ...otherBlocks } = blockTypes;
const blockType = z.discriminatedUnion("type", [textBlock, ...Object.values(otherBlocks)]);

/** An entity of any kind. */
export const entitySchema: Schema<Entity> = schema(
  z.discriminatedUnion("kind", [documentType, slideType, groupType, blockType, clipType, styleType, fontType]),
  "entity",
);
