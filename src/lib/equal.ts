/**
 * Compares plain data by walking both values together, with `isEqual` calling itself for array
 * items, set members and object keys. Class instances fail the prototype check here, so apart from
 * arrays, sets and dates they equal only themselves.
 */
export function isPlainObject(value: unknown): value is Record<string, unknown> {
  if (typeof value !== "object" || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

/** Plain data compared by content; a key that holds `undefined` counts as missing. */
export function isEqual(a: unknown, b: unknown): boolean {
  // `===` takes 0 and -0 as equal; `Object.is` adds NaN.
  if (a === b || Object.is(a, b)) return true;
  if (typeof a !== "object" || typeof b !== "object" || a === null || b === null) return false;
  if (Array.isArray(a)) return Array.isArray(b) && a.length === b.length && a.every((item, i) => isEqual(item, b[i]));
  if (a instanceof Set) return b instanceof Set && areSetsEqual(a, b);
  if (a instanceof Date) return b instanceof Date && a.getTime() === b.getTime();
  return isPlainObject(a) && isPlainObject(b) && areObjectsEqual(a, b);
}

function areSetsEqual(a: ReadonlySet<unknown>, b: ReadonlySet<unknown>): boolean {
  const isInB = (item: unknown) =>
    b.has(item) || (typeof item === "object" && [...b].some((other) => isEqual(item, other)));
  return a.size === b.size && [...a].every(isInB);
}

function areObjectsEqual(a: Record<string, unknown>, b: Record<string, unknown>): boolean {
  // A key that is undefined in `a` passes when `b` lacks it; the second loop finds keys that only
  // `b` has.
  for (const key in a) if (!isEqual(a[key], b[key])) return false;
  for (const key in b) if (b[key] !== undefined && !(key in a)) return false;
  return true;
}
