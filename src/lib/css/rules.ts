/*
 * Turns nested arrays into style sheet text, one flat rule per line. A list is read from left to
 * right: strings gather as selectors, and the object or array after them is written for those
 * selectors. Nested arrays are rendered by the same function, with the combined selectors as their
 * outer ones.
 */
import { AppError } from "lib/error";
import { kebabCase } from "lib/text/format";

type Declarations = Readonly<Record<string, string | number | undefined>>;

/** Selectors, then what holds for them: declarations or further rules; "&" is the selector outside. */
export type CssRules = readonly (string | Declarations | CssRules | undefined)[];

/** Values from documents pass `cssValue` first. */
export function css(rules: CssRules): string {
  return render(rules, []).join("\n");
}

function render(rules: CssRules, outer: readonly string[]): string[] {
  const rendered: string[] = [];
  let selectors: string[] = [];
  // A string after a block starts a new selector list, while two blocks in a row share theirs.
  let afterBlock = false;
  for (const item of rules) {
    if (item === undefined) continue;
    if (typeof item === "string") selectors = afterBlock ? [item] : [...selectors, item];
    else if (Array.isArray(item)) rendered.push(...render(item, selectors.length ? nest(outer, selectors) : outer));
    else rendered.push(rule(outer, selectors, item as Declarations));
    afterBlock = typeof item !== "string";
  }
  return rendered;
}

function nest(outer: readonly string[], inner: readonly string[]): readonly string[] {
  if (outer.length === 0) return inner;
  // Outer "a", "b" with inner "&:hover", "i" gives "a:hover", "a i", "b:hover", "b i".
  return outer.flatMap((parent) =>
    inner.map((own) => (own.startsWith("&") ? parent + own.slice(1) : `${parent} ${own}`)),
  );
}

function rule(outer: readonly string[], selectors: readonly string[], block: Declarations): string {
  if (selectors.length === 0) throw new AppError("Unsupported syntax", { invalid: JSON.stringify(block) });
  if (typeof block !== "object") throw new AppError("Unsupported css block type", { block });
  // Custom property names are case-sensitive, so they skip kebabCase.
  const declarations = Object.entries(block).flatMap(([name, value]) =>
    value === undefined ? [] : `${name.startsWith("--") ? name : kebabCase(name)}:${value};`,
  );
  return `${nest(outer, selectors).join(", ")} {${declarations.join("")}}`;
}
