/*
 * Turns a component name and its props back into JSX text. printElement lays out the tag,
 * printProp gives each prop its attribute form, and printValue recurses through nested arrays and
 * objects.
 */
import { isValidElement } from "react";

const LINE_LENGTH = 72;

/** A value as it would stand in code; what can't be written out is only hinted at. */
export function printValue(value: unknown): string {
  if (typeof value === "function") return "() => …";
  // Has to precede the object branch: an element is an object too, and its inner fields would be
  // spelled out.
  if (isValidElement(value)) return "<… />";
  if (Array.isArray(value)) return `[${value.map(printValue).join(", ")}]`;
  if (typeof value !== "object" || value === null) return JSON.stringify(value) ?? "undefined";
  return `{ ${Object.entries(value)
    .map(([key, member]) => `${key}: ${printValue(member)}`)
    .join(", ")} }`;
}

function printProp([key, value]: readonly [string, unknown]): string {
  // For example, true gives `open`, false gives `open={false}` and "a" gives `label="a"`.
  if (value === true) return key;
  return typeof value === "string" ? `${key}=${printValue(value)}` : `${key}={${printValue(value)}}`;
}

export function printElement(name: string, { children, ...props }: { readonly children?: unknown }): string {
  const printed = Object.entries(props)
    .filter(([, value]) => value !== undefined)
    .map(printProp);
  const inOneLine = printed.map((prop) => ` ${prop}`).join("");
  // Measures the props alone, with their leading spaces, not the name or the children.
  const long = inOneLine.length > LINE_LENGTH;
  const opening = `<${name}${long ? `\n  ${printed.join("\n  ")}\n` : inOneLine}`;
  if (children === undefined) return `${opening}${long ? "" : " "}/>`;
  return `${opening}>${typeof children === "string" ? children : `{${printValue(children)}}`}</${name}>`;
}
