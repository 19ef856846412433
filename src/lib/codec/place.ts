import { OP_VALUES, type StringForm, stringForm, TEXT_ONLY } from "lib/codec/tables";

/** Where a value lies, as far as the tables care. */
export interface Place {
  readonly key: string;
  /** Absent outside the tables: text stays text, and foreign keywords and UUIDs stay what they are. */
  readonly form: StringForm | undefined;
  readonly textOnly: boolean;
}

export const TOP: Place = { key: "", form: undefined, textOnly: false };
export const BELOW_TOP: Place = { ...TOP };
/** The first item of an event, or of a message between page and shell. */
export const EVENT_ID: Place = { ...TOP, form: "keyword" };

/** `attribute`: of the op, when the map is one. */
export function placeInMap(map: Place, ownKey: string, attribute: string | undefined): Place {
  const key = attribute !== undefined && OP_VALUES.has(ownKey) ? attribute : ownKey;
  if (map.textOnly || key === TEXT_ONLY) return { key, form: "text", textOnly: true };
  return { key, form: stringForm(key, map.key), textOnly: false };
}

/** Whether a vector at this place is an event when it begins with this name. */
export function beginsEvent(place: Place, name: unknown): boolean {
  return (
    (place === TOP || place.key === "dispatchEvent") &&
    typeof name === "string" &&
    /^[a-z][a-z0-9-]*\/[a-z0-9-]+$/.test(name)
  );
}
