// What blocks, slides and styles are made of.

import { optional, textOf, uuid } from "lib/schema";
import type { RichTextHtml } from "model/types";
import * as z from "zod/mini";

export const flag = z.boolean();
export const number = z.number();
export const text = z.string();
/**
 * Order is kept, and neither an empty list nor an id that comes twice is refused.
 */
export const ids = z.array(uuid);
export const richText = textOf<RichTextHtml>();
/**
 * Both ends count. `check` gives a new schema, so `number` itself stays without limits.
 */
export const between = (min: number, max: number) => number.check(z.gte(min), z.lte(max));

const channel = between(0, 255);
/**
 * Channels go to 255, but `a` only to 1; fractions pass in each.
 */
export const color = z.object({ r: channel, g: channel, b: channel, a: between(0, 1) });
export const gradient = z.object({ start: color, stop: color, angle: number });
export const fontStyle = z.enum(["normal", "italic"]);
export const verticalAlign = z.enum(["top", "center", "bottom"]);

/**
 * Edges, not sizes: the width is `xEnd - xStart`. Values outside 0 to 1 pass, as for a box that
 * reaches over the slide's edge.
 */
const frame = z.object({ xStart: number, xEnd: number, yStart: number, yEnd: number });
const letters = z.object(optional({ fontSize: number, lineHeight: number }));
export const tableSizes = z.object({ columns: z.array(number), rows: z.array(number) });
const ownPlace = z.object({ frame, ...optional({ fontSize: number, sizes: tableSizes, rows: number }) });

/**
 * A plain shape and no schema, because blocks and groups spread it among their own attributes.
 */
export const placed = {
  frame,
  ...optional({
    rotation: number,
    lock: z.object({ type: z.literal("position") }),
    ownRoom: z.object(
      optional({
        letters: z.object({ own: letters, given: letters }),
        place: z.object({ own: ownPlace, given: frame }),
        rest: z.object({ own: frame, given: frame }),
      }),
    ),
  }),
};

export const typography = optional({
  fontFamily: text,
  fontSize: number,
  fontWeight: number,
  fontStyle,
  letterSpacing: number,
  lineHeight: number,
  paragraphSpacing: number,
  textTransform: z.enum(["uppercase", "none"]),
  textDecoration: z.enum(["underline", "line-through", "none"]),
});

const fontVariant = z.object({
  name: text,
  style: fontStyle,
  weight: number,
  files: z.array(z.object({ url: text, format: text, local: z.optional(text) })),
  familyOverride: z.optional(text),
});

/**
 * Also a shape: a font entity adds `id` and `kind` to it, a style only an `id`.
 */
export const fontFamily = {
  fontFamily: text,
  type: z.enum(["google", "custom", "user"]),
  variants: z.array(fontVariant),
  ...optional({ createdAt: number, updatedAt: number }),
};
