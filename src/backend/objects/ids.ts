import { createHash } from "node:crypto";
import type { ObjectId } from "api/ids";
import { typeCodes } from "api/objects";

/** A UUID that is always the same for the same words. */
export function uuidOf(...words: readonly string[]): string {
  const digits = createHash("sha256").update(words.join("\n")).digest("hex");
  return digits.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, "$1-$2-4$3-8$4-$5");
}

/** The typed id of an object that exists once for its subject, so that it is found again without a search. */
export function derivedId(kind: keyof typeof typeCodes, ...subject: readonly string[]): ObjectId {
  return `ff${typeCodes[kind].toString(16).padStart(2, "0")}${uuidOf(kind, ...subject).slice(4)}`;
}
