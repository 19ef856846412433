import type { Color } from "lib/color";
import { toCss } from "lib/color/convert";
import { parseUrl } from "lib/net/url";
import { clamp } from "lib/number";

type Value = string | number | Color;
type Gate = (value: Value) => string | undefined;

const color: Gate = (value) => (typeof value === "number" ? undefined : toCss(value));

const oneOf =
  (...words: readonly string[]): Gate =>
  (value) =>
    words.find((word) => typeof value === "string" && word === value.trim().toLowerCase());

function readNumber(value: Value, unit: string): number | undefined {
  if (typeof value === "number") return Number.isFinite(value) ? value : undefined;
  const match = typeof value === "string" ? /^(-?(?:\d+(?:\.\d+)?|\.\d+))([a-z]*)$/.exec(value.trim()) : null;
  return match && (match[2] === unit || match[2] === "") ? Number(match[1]) : undefined;
}

/** The bounds lie far beyond what people set; they keep a text from being thrown across the page. */
const measure =
  (unit: "em" | "", min: number, max: number): Gate =>
  (value) => {
    const number = readNumber(value, unit);
    return number === undefined ? undefined : `${Number(clamp(number, min, max).toFixed(6))}${unit}`;
  };

const GENERIC_FAMILIES = new Set(["serif", "sans-serif", "monospace", "cursive", "fantasy", "system-ui"]);

const fontFamilies: Gate = (value) => {
  if (typeof value !== "string") return undefined;
  const families = value.split(",").map((name) => name.trim().replace(/^(["'])(.*)\1$/, "$2"));
  if (!families.every((name) => /^[\p{L}\p{N} _.+-]{1,100}$/u.test(name))) return undefined;
  return families.map((name) => (GENERIC_FAMILIES.has(name) ? name : `"${name}"`)).join(", ");
};

const URL_SCHEMES = /^(?:https?:|blob:|data:(?:image|font)\/)/;

const url: Gate = (value) => {
  if (typeof value !== "string") return undefined;
  const address = /^\/[^/\\\s]/.test(value) ? value : parseUrl(value)?.href;
  if (!address || !(address.startsWith("/") || URL_SCHEMES.test(address))) return undefined;
  return `url("${address.replace(/["\\<>\s]/g, encodeURIComponent)}")`;
};

const GATES = {
  color,
  "background-color": color,
  "border-color": color,
  fill: color,
  stroke: color,
  "font-family": fontFamilies,
  "font-size": measure("em", 0, 100),
  "font-weight": (value) => oneOf("normal", "bold")(value) ?? measure("", 1, 1000)(value),
  "font-style": oneOf("normal", "italic"),
  "letter-spacing": measure("em", -10, 10),
  "line-height": measure("", 0, 100),
  "text-transform": oneOf("none", "uppercase", "lowercase", "capitalize"),
  "text-decoration": oneOf("none", "underline", "line-through", "underline line-through"),
  "text-align": oneOf("left", "center", "right", "justify"),
  "margin-top": measure("em", 0, 100),
  padding: measure("em", 0, 100),
  url,
} satisfies Record<string, Gate>;

/** Properties that documents may set; "url" is an address, and comes back as the whole `url("…")`. */
export type DocumentCssProperty = keyof typeof GATES;

/**
 * The gate for style values, in style sheets and style attributes: read, checked and written anew, names and
 * addresses quoted; undefined: refused. Numbers of sizes and spacings are em.
 */
export function cssValue(property: DocumentCssProperty, value: Value | undefined): string | undefined {
  return value === undefined || value === null ? undefined : GATES[property](value);
}

export function px(value: number): string {
  return `${value}px`;
}
