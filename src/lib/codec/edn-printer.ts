/*
 * Spells a wire value as EDN text. `printEdn` writes the forms that EDN has itself and hands an
 * object with a tag to `printTagged`, which comes back to it for what the tag holds.
 */
import type { Tagged, Wire } from "lib/codec/wire";

const BRACKETS = new Map([
  ["map", ["{", "}"]],
  ["set", ["#{", "}"]],
  ["list", ["(", ")"]],
]);

export function printEdn(wire: Wire): string {
  if (wire === null) return "nil";
  if (typeof wire === "string") return JSON.stringify(wire);
  if (typeof wire === "bigint") return `${wire}N`;
  if (typeof wire === "boolean") return String(wire);
  // EDN spells these ##NaN, ##Inf and ##-Inf.
  if (typeof wire === "number") return Number.isFinite(wire) ? String(wire) : `##${wire}`.replace("Infinity", "Inf");
  if (wire instanceof Date) return `#inst "${wire.toISOString()}"`;
  return "~#" in wire ? printTagged(wire) : `[${wire.map(printEdn).join(" ")}]`;
}

function printTagged({ "~#": tag, rep }: Tagged): string {
  const brackets = BRACKETS.get(tag);
  // The content is the separator between the two brackets: "#{" and "}" joined by "1 2" give "#{1
  // 2}".
  if (brackets && Array.isArray(rep)) return brackets.join(rep.map(printEdn).join(" "));
  if (tag === "u") return `#uuid "${rep}"`;
  // A space, comma, bracket or quote would end the name early, so such a name takes the tagged
  // form below.
  const isToken = typeof rep === "string" && /^[^\s,()[\]{}";\\]+$/.test(rep);
  if (tag === ":" && isToken) return `:${rep}`;
  if (tag === "$" && isToken && /^[a-z]/i.test(rep)) return rep;
  if (tag === "f" && isToken) return `${rep}M`;
  if (tag === "c" && typeof rep === "string") return `\\u${rep.charCodeAt(0).toString(16).padStart(4, "0")}`;
  // Transit allows tags and names that EDN can't spell.
  return /^[a-z][\w./-]+$/i.test(tag) ? `#${tag} ${printEdn(rep)}` : `#transit/tagged ${printEdn([tag, rep])}`;
}
