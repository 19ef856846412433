/*
 * Prints a wire value as Transit JSON. `print` builds the JSON tree, using `scalarString` for what
 * fits in one string, and `cached` puts a short code for a name already written. Names must be
 * visited in the order of the output, since a code is the name's position in the reader's cache.
 */
import { CACHE_SIZE, cacheCode, isCacheable, MAP_MARK } from "lib/codec/transit-cache";
import { isTagged, type Tagged, type Wire } from "lib/codec/wire";

/** The string that stands for a scalar; nothing for collections and for what JSON says itself. */
function scalarString(wire: Wire, asKey: boolean): string | undefined {
  // Text that begins like a tag or a reference gets a "~" in front, so "^0" is written as "~^0".
  if (typeof wire === "string") return /^[~^`]/.test(wire) ? `~${wire}` : wire;
  if (typeof wire === "bigint") return `~n${wire}`;
  if (wire instanceof Date) return `~m${wire.getTime()}`;
  if (isTagged(wire))
    return wire["~#"].length === 1 && typeof wire.rep === "string" ? `~${wire["~#"]}${wire.rep}` : undefined;
  if (typeof wire === "number" && !Number.isFinite(wire)) return `~z${wire}`.replace("Infinity", "INF");
  // From here on JSON has its own form, but a map's key has to be a string: 5 becomes "~i5" as a
  // key.
  if (!asKey) return undefined;
  if (typeof wire === "number") return `~${Number.isSafeInteger(wire) ? "i" : "d"}${wire}`;
  if (typeof wire === "boolean") return wire ? "~?t" : "~?f";
  return wire === null ? "~_" : undefined;
}

export function printTransit(top: Wire): string {
  const codes = new Map<string, string>();

  function cached(text: string, asKey: boolean): string {
    if (!isCacheable(text, asKey)) return text;
    const code = codes.get(text);
    if (code) return code;
    if (codes.size === CACHE_SIZE) codes.clear();
    // The size is taken before the name is added, so the first code is "^0" and the one at index
    // 44 is "^10".
    codes.set(text, cacheCode(codes.size));
    return text;
  }

  function print(wire: Wire, asKey = false): unknown {
    const scalar = scalarString(wire, asKey);
    if (scalar !== undefined) return cached(scalar, asKey);
    if (Array.isArray(wire)) return wire.map((item) => print(item));
    return isTagged(wire) ? printTagged(wire) : wire;
  }

  function printTagged({ "~#": tag, rep }: Tagged): unknown {
    if (tag !== "map" || !Array.isArray(rep)) return [cached(`~#${tag}`, false), print(rep)];
    const hasScalarKeys = rep.every((item, index) => index % 2 === 1 || scalarString(item, true) !== undefined);
    // A key such as a vector fits in no string, so keys and values are printed as plain items
    // under the tag "cmap".
    if (!hasScalarKeys) return [cached("~#cmap", false), print(rep)];
    return [MAP_MARK, ...rep.map((item, index) => print(item, index % 2 === 0))];
  }

  const json = print(top);
  return JSON.stringify(Array.isArray(json) ? json : ["~#'", json]);
}
