import { AppError } from "lib/error";

/**
 * A value of the wire that JavaScript has no form for: a keyword, a UUID, a list, anything with a tag. It is a plain
 * object, so a foreign writer's value also survives the local database and is written back as it was read.
 */
export interface Tagged {
  /** One character for Transit's scalars (":" keyword, "u" UUID, "$" symbol), else the tag's name. */
  readonly "~#": string;
  readonly rep: Wire;
}

/** What Transit and EDN both can say. A map is the tag "map" around its keys and values in turn, a set the tag "set". */
export type Wire = null | boolean | number | bigint | string | Date | Tagged | readonly Wire[];

export const MAX_DEPTH = 200;

export const tagged = (tag: string, rep: Wire): Tagged => ({ "~#": tag, rep });
export const keyword = (name: string): Tagged => tagged(":", name);
export const uuid = (text: string): Tagged => tagged("u", text);

export function isTagged(value: unknown): value is Tagged {
  return typeof value === "object" && value !== null && "~#" in value && "rep" in value;
}

/** The text of a scalar with this tag; nothing for every other value. */
export function scalarText(value: Wire, tag: string): string | undefined {
  return isTagged(value) && value["~#"] === tag && typeof value.rep === "string" ? value.rep : undefined;
}

/** Can stand after the colon in EDN. */
export function isKeywordName(text: string): boolean {
  return /^[A-Za-z][\w.*+!?<>=-]*(?:\/[\w.*+!?<>=-]+)?$/.test(text);
}

export function malformed(format: "Transit" | "EDN", what: string, where: string): AppError {
  return new AppError(`Not valid ${format}: ${what} at ${where}.`, { reason: "malformed" });
}
