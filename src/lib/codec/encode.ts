/*
 * Turns plain data into wire values by walking it from the top. Each value comes with a `Place`;
 * arrays and maps work out the place of what lies inside them, and `encodeString` uses its form to
 * choose between text, keyword and UUID.
 */
import { writeAttribute, writeKey } from "lib/codec/keys";
import { BELOW_TOP, beginsEvent, EVENT_ID, type Place, placeInMap, TOP } from "lib/codec/place";
import { isKeywordName, isTagged, keyword, tagged, uuid, type Wire } from "lib/codec/wire";
import { AppError } from "lib/error";
import { isUuid } from "lib/id";

/** Plain data in the wire's forms. */
export function encode(value: unknown, place: Place = TOP): Wire {
  if (typeof value === "string") return encodeString(value, place);
  if (typeof value === "number" || typeof value === "boolean" || typeof value === "bigint") return value;
  if (value === undefined || value === null) return null;
  if (typeof value !== "object") throw new AppError(`A ${typeof value} at "${place.key}" can't be written.`, {});
  if (Array.isArray(value)) {
    // `beginsEvent` knows the top by identity. Inner arrays get an equal copy instead, so that
    // they don't pass for events.
    const inner = place === TOP ? BELOW_TOP : place;
    return Array.from(value, (item, index) => encode(item, index === 0 && beginsEvent(place, item) ? EVENT_ID : inner));
  }
  // The copy is no longer `TOP`, so a set's first item is not taken for an event's name.
  if (value instanceof Set) return tagged("set", encode([...value], { ...place }));
  return value instanceof Date || isTagged(value) ? value : encodeMap(value as Record<string, unknown>, place);
}

function encodeString(text: string, { form }: Place): Wire {
  if ((form === "uuid" || form === "id") && isUuid(text)) return uuid(text);
  return (form === "keyword" || form === "id") && isKeywordName(text) ? keyword(text) : text;
}

function encodeMap(map: Readonly<Record<string, unknown>>, place: Place): Wire {
  // With the attribute "parent", a UUID at "value" is written as a UUID, as it would be at
  // "parent" itself.
  const attribute = "entity" in map && typeof map.attribute === "string" ? map.attribute : undefined;
  const entries: Wire[] = [];
  for (const [key, value] of Object.entries(map)) {
    // The key is left out, whereas an undefined item of an array becomes null and keeps its
    // position.
    if (value === undefined) continue;
    entries.push(
      writeKey(key, place.key, typeof value === "boolean"),
      key === "attribute" && attribute !== undefined
        ? writeAttribute(attribute)
        : encode(value, placeInMap(place, key, attribute)),
    );
  }
  return tagged("map", entries);
}
