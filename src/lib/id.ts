/** Lower-case UUID text; a UUID value on the wire. */
export type Uuid = string;

const UUID = /^[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}$/;

/** Lower-case UUID text. */
export function isUuid(value: unknown): boolean {
  return typeof value === "string" && UUID.test(value);
}

/** A new id that names its type in its first four digits. The codes: `typeCodes` in "api/objects". */
export function typedUuid(code: number): string {
  return `ff${code.toString(16).padStart(2, "0")}${crypto.randomUUID().slice(4)}`;
}
