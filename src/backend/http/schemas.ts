import { isPlainObject } from "lib/equal";
import { bareAddress, isValidEmail } from "lib/text/email";
import { z } from "zod";

/** Other writers send keywords and UUID values where the codec's tables expect text; they count as their text. */
function asText(value: unknown): unknown {
  return isPlainObject(value) && (value["~#"] === ":" || value["~#"] === "u") ? value.rep : value;
}

export function textual<Schema extends z.ZodType>(schema: Schema) {
  return z.preprocess(asText, schema);
}

export const uuid = textual(z.guid().toLowerCase());

/** Addresses are kept bare and in lower case, so that equal ones compare equal. */
export function normalEmail(text: string): string {
  return bareAddress(text).toLowerCase();
}

export const emailAddress = z.string().refine(isValidEmail, "Not an e-mail address").transform(normalEmail);
