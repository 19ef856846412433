/*
 * Turns the tree that the parsers share into plain objects, arrays and sets. decode handles one
 * form and calls itself through decodeMap and decodeVector, handing down a place that tells how
 * the values there are to be read. Forms without a plain counterpart at their place stay tagged.
 */
import { readAttribute, readKey } from "lib/codec/keys";
import { BELOW_TOP, beginsEvent, EVENT_ID, type Place, placeInMap, TOP } from "lib/codec/place";
import { NULLABLE } from "lib/codec/tables";
import { isTagged, scalarText, type Wire } from "lib/codec/wire";

/** The wire's forms as plain data. */
export function decode(wire: Wire, place: Place = TOP): unknown {
  // In a map an undefined value leaves its key out; in a vector it remains as a gap.
  if (wire === null) return NULLABLE.has(place.key) ? null : undefined;
  if (Array.isArray(wire)) return decodeVector(wire, place);
  if (!isTagged(wire)) return wire;
  const { "~#": tag, rep } = wire;
  if (tag === "map" && Array.isArray(rep)) return decodeMap(rep, place);
  // The copy is no longer the same object as TOP, so items of a set at the top don't get
  // BELOW_TOP.
  if (tag === "set" && Array.isArray(rep)) return new Set(decodeVector(rep, { ...place }));
  if (tag === "list" && Array.isArray(rep) && (place.form || place === TOP)) return decodeVector(rep, place);
  // Keywords and UUIDs become bare texts only where the place has a form; elsewhere the tag stays,
  // so that the difference from a text isn't lost.
  return place.form && (tag === ":" || tag === "u") ? rep : wire;
}

function decodeVector(items: readonly Wire[], place: Place): unknown[] {
  const inner = place === TOP ? BELOW_TOP : place;
  return items.map((item, index) =>
    decode(item, index === 0 && beginsEvent(place, scalarText(item, ":")) ? EVENT_ID : inner),
  );
}

function decodeMap(items: readonly Wire[], place: Place): Record<string, unknown> {
  const keys: string[] = [];
  // Keys and values alternate, so key number i stands at 2 * i and its value at 2 * i + 1.
  for (let index = 0; index < items.length; index += 2) keys.push(readKey(items[index] ?? null, place.key));
  const attributeAt = keys.includes("entity") ? keys.indexOf("attribute") : -1;
  // Found before any value is decoded, because an op's value is read according to its attribute,
  // which may come later in the map.
  const attribute = attributeAt < 0 ? undefined : readAttribute(items[2 * attributeAt + 1] ?? null);
  const decoded: Record<string, unknown> = {};
  keys.forEach((key, index) => {
    const isAttribute = index === attributeAt && attribute !== undefined;
    const value = isAttribute ? attribute : decode(items[2 * index + 1] ?? null, placeInMap(place, key, attribute));
    if (value !== undefined) put(decoded, key, value);
  });
  return decoded;
}

/** An assignment to this one key would change the prototype. */
function put(map: Record<string, unknown>, key: string, value: unknown): void {
  if (key === "__proto__")
    Object.defineProperty(map, key, { value, writable: true, enumerable: true, configurable: true });
  else map[key] = value;
}
