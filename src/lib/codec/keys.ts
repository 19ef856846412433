/*
 * Translates map keys between plain strings and wire values, depending on the key at which the map
 * lies. `readKey` takes the plain spelling that `ownKey` finds, and otherwise holds the wire value
 * as a mark with its EDN, which `writeKey` parses again. Attributes of ops take the same path with
 * an empty holder.
 */
import { parseEdn } from "lib/codec/edn-parser";
import { printEdn } from "lib/codec/edn-printer";
import { FLAGS, MAP_BY_ADDRESS, MAPS_BY_NAME } from "lib/codec/tables";
import { isKeywordName, keyword, scalarText, uuid, type Wire } from "lib/codec/wire";
import { memoLimit } from "lib/collections/memo";
import { isUuid } from "lib/id";
import { camelCase, kebabCase } from "lib/text/format";

/** A foreign key that the rules would not give back is held as this mark followed by its EDN. */
const FOREIGN = "~";
const CAMEL_CASE = /^[a-z]\w*\??$/;

const attributeKeyword = memoLimit((key: string): Wire | undefined => {
  if (key.includes("/")) return isKeywordName(key) ? keyword(key) : undefined;
  // The keyword "enabled?" is read as the flag "enabled", so a key that is itself spelled
  // "enabled?" gets no keyword and stays text.
  const isFlagSpelling = key.endsWith("?") && FLAGS.has(key.slice(0, -1));
  return CAMEL_CASE.test(key) && !isFlagSpelling ? keyword(kebabCase(key)) : undefined;
}, 2000);

const attributeOfKeyword = memoLimit((name: string): string | undefined => {
  const key = name.includes("/") ? name : camelCase(name);
  // This has to come before the comparison below, because `attributeKeyword` refuses a flag
  // spelled with "?".
  if (key.endsWith("?") && FLAGS.has(key.slice(0, -1))) return key.slice(0, -1);
  // A name that would not be written back as the same keyword gives nothing and so becomes a
  // foreign key.
  return scalarText(attributeKeyword(key) ?? null, ":") === name ? key : undefined;
}, 2000);

function foreignKey(key: string, holder: string): Wire | undefined {
  try {
    const wire = parseEdn(key.slice(FOREIGN.length));
    // Text that merely begins with the mark must not change its meaning: it counts as foreign when
    // reading its wire value gives exactly this key.
    return readKey(wire, holder) === key ? wire : undefined;
  } catch {
    return undefined;
  }
}

/** `holder`: the key at which the map lies. */
export function writeKey(key: string, holder: string, isFlag = false): Wire {
  if (isUuid(key)) return uuid(key);
  if (key.startsWith(FOREIGN)) return foreignKey(key, holder) ?? key;
  if (MAPS_BY_NAME.has(holder)) return isKeywordName(key) ? keyword(key) : key;
  // Without leading zeros and with nine digits at most, the numbers join to the same text again.
  if (holder === MAP_BY_ADDRESS && /^(?:0|[1-9]\d{0,8}),(?:0|[1-9]\d{0,8})$/.test(key))
    return key.split(",").map(Number);
  if (isFlag && FLAGS.has(key)) return keyword(`${kebabCase(key)}?`);
  return attributeKeyword(key) ?? key;
}

function ownKey(wire: Wire, holder: string): string | undefined {
  const name = scalarText(wire, ":");
  if (name !== undefined) {
    if (!MAPS_BY_NAME.has(holder)) return attributeOfKeyword(name);
    return isKeywordName(name) ? name : undefined;
  }
  // A map with this key would pass for a `Tagged`, and be written as whatever it says.
  if (wire === "~#") return undefined;
  // Outside the maps by name, the string "name" would be written as a keyword, so it is held as
  // the mark and "name" in quotes.
  if (typeof wire === "string") return isUuid(wire) || writeKey(wire, holder) === wire ? wire : undefined;
  if (holder === MAP_BY_ADDRESS && Array.isArray(wire)) {
    return Array.isArray(writeKey(wire.join(), holder)) ? wire.join() : undefined;
  }
  return scalarText(wire, "u");
}

export function readKey(wire: Wire, holder: string): string {
  return ownKey(wire, holder) ?? FOREIGN + printEdn(wire);
}

/** An op's attribute names a key. Nothing for a value that can't be one. */
export function readAttribute(wire: Wire): string | undefined {
  if (typeof wire === "string") return wire.startsWith(FOREIGN) ? readKey(wire, "") : wire;
  return (scalarText(wire, ":") ?? scalarText(wire, "u")) === undefined ? undefined : readKey(wire, "");
}

export function writeAttribute(name: string): Wire {
  // No value is at hand to show a boolean, so a name among the flags is taken for one.
  const wire = writeKey(name, "", true);
  return readAttribute(wire) === undefined ? name : wire;
}
