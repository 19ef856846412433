// Elements go by their local names: every program picks its own prefixes.

export type MaybeElement = Element | undefined;

export function children(parent: MaybeElement, name?: string): readonly Element[] {
  const found: Element[] = [];
  for (let element = parent?.firstElementChild; element; element = element.nextElementSibling) {
    if (name === undefined || element.localName === name) found.push(element);
  }
  return found;
}

/** Down this path of children, by the first of each name. */
export function child(parent: MaybeElement, ...path: readonly string[]): MaybeElement {
  return path.reduce((element, name) => children(element, name)[0], parent);
}

/** The first descendant of this name. */
export function find(parent: MaybeElement, name: string): MaybeElement {
  for (const element of children(parent)) {
    const found = element.localName === name ? element : find(element, name);
    if (found) return found;
  }
  return undefined;
}

export function attribute(element: MaybeElement, name: string): string | undefined {
  return element?.getAttribute(name) ?? undefined;
}

/** No measure of the format is larger. */
const LARGEST = 2 ** 45;

/** Percentages come in thousandths, also where the file says "50%". */
export function integer(element: MaybeElement, name: string): number | undefined {
  const text = attribute(element, name) ?? "";
  const value = Math.round(Number.parseFloat(text) * (text.endsWith("%") ? 1000 : 1));
  return Math.abs(value) <= LARGEST ? value : undefined;
}

/** Of a percentage: 1 for the whole. */
export function fraction(element: MaybeElement, name: string): number | undefined {
  const value = integer(element, name);
  return value === undefined ? undefined : value / 100_000;
}

export function flag(element: MaybeElement, name: string): boolean | undefined {
  const text = attribute(element, name);
  return text === undefined ? undefined : text === "1" || text === "true";
}

/** What the first item that has an answer says. */
export function firstOf<Item, Value>(
  items: readonly Item[],
  read: (item: Item) => Value | undefined,
): Value | undefined {
  for (const item of items) {
    const value = read(item);
    if (value !== undefined) return value;
  }
  return undefined;
}
