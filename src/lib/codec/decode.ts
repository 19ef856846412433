import { readAttribute, readKey } from "lib/codec/keys";
import { beginsEvent, EVENT_ID, type Place, placeInMap, TOP } from "lib/codec/place";
import { NULLABLE } from "lib/codec/tables";
import { isTagged, scalarText, type Wire } from "lib/codec/wire";

/** The wire's forms as plain data. */
export function decode(wire: Wire, place: Place = TOP): unknown {
  if (wire === null) return NULLABLE.has(place.key) ? null : undefined;
  if (Array.isArray(wire)) return decodeVector(wire, place);
  if (!isTagged(wire)) return wire;
  const { "~#": tag, rep } = wire;
  if (tag === "map" && Array.isArray(rep)) return decodeMap(rep, place);
  if (tag === "set" && Array.isArray(rep)) return new Set(decodeVector(rep, { ...place }));
  if (tag === "list" && Array.isArray(rep) && (place.form || place === TOP)) return decodeVector(rep, place);
  return place.form && (tag === ":" || tag === "u") ? rep : wire;
}

function decodeVector(items: readonly Wire[], place: Place): unknown[] {
  const inner = place === TOP ? { key: "" } : place;
  return items.map((item, index) =>
    decode(item, index === 0 && beginsEvent(place, scalarText(item, ":")) ? EVENT_ID : inner),
  );
}

function decodeMap(items: readonly Wire[], place: Place): Record<string, unknown> {
  const entries = new Map<string, Wire>();
  for (let index = 0; index < items.length; index += 2) {
    entries.set(readKey(items[index] ?? null, place.key), items[index + 1] ?? null);
  }
  const attribute = entries.has("entity") ? readAttribute(entries.get("attribute") ?? null) : undefined;
  const decoded: [string, unknown][] = [];
  for (const [key, wire] of entries) {
    const value =
      key === "attribute" && attribute !== undefined ? attribute : decode(wire, placeInMap(place, key, attribute));
    if (value !== undefined) decoded.push([key, value]);
  }
  return Object.fromEntries(decoded);
}
