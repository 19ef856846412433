/*
 * Checks the query of a picture's address and turns its text into numbers and flags. A bad value
 * is refused with the parameter's name; unknown parameters are dropped, so they can't lead to
 * separate variants.
 */
import { malformed } from "backend/refusal";
import { z } from "zod";

export const LONGEST_SIDE = 4000;

/**
 * The limits apply after the check: 0.4 rounds to 0 and becomes 1, 9000 becomes 4000, while 0 or
 * an empty value is refused.
 */
const side = z.coerce
  .number()
  .positive()
  .transform((pixels) => Math.min(Math.max(1, Math.round(pixels)), LONGEST_SIDE));
const fraction = z.number().min(-1).max(2);

const schema = z.object({
  w: side.optional(),
  h: side.optional(),
  fit: z.literal("max").optional(),
  q: z.coerce.number().min(1).max(100).transform(Math.round).optional(),
  auto: z.enum(["format", "none"]).optional(),
  frame: z.literal("1").optional(),
  fm: z.string().optional(),
  rect: z
    .string()
    .transform((text) => text.split(",").map(Number))
    .pipe(z.tuple([fraction, fraction, fraction.positive(), fraction.positive()]))
    .optional(),
  "bg-remove": z.enum(["true", "1"]).optional(),
});

export type Sizing = z.infer<typeof schema>;

/** Parameters of other meanings, such as the notes in a stored address, are passed by. */
export function readSizing(url: URL): Sizing {
  const { data, error } = schema.safeParse(Object.fromEntries(url.searchParams));
  if (error) throw malformed(`The picture's "${String(error.issues[0]?.path[0])}" has no usable value.`);
  return data;
}
