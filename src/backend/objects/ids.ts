import { createHash } from "node:crypto";
import type { ObjectId } from "api/ids";
import { typeCodes } from "api/objects";
import { isUuid } from "lib/id";

/** A UUID that is always the same for the same words. */
export function uuidOf(...words: readonly string[]): string {
  const digits = createHash("sha256").update(words.join("\n")).digest("hex");
  return digits.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, "$1-$2-4$3-8$4-$5");
}

/** Like a random typed id, but always the same for the same words. */
export function typedIdOf(kind: keyof typeof typeCodes, ...words: readonly string[]): ObjectId {
  return `ff${typeCodes[kind].toString(16).padStart(2, "0")}${uuidOf(kind, ...words).slice(4)}`;
}

/** Where a random UUID has its version, 4. */
const derivedMark = "8";

/** The typed id of an object that exists once for its subject, so that it is found again without a search. */
export function derivedId(kind: keyof typeof typeCodes, ...subject: readonly string[]): ObjectId {
  const id = typedIdOf(kind, ...subject);
  return id.slice(0, 14) + derivedMark + id.slice(15);
}

/** Anybody can work such an id out before its object exists, so only the backend may bring one into use. */
export function isDerivedId(id: ObjectId): boolean {
  return isUuid(id) && id.startsWith("ff") && id[14] === derivedMark;
}
