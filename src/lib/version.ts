const VERSION = /^(\d+)\.(\d+)\.(\d+)(?:-([\w.-]+))?(?:\+[\w.-]+)?$/;

/** "1.2.3", with or without "-stage.4" and "+build". */
export function isVersion(text: string): boolean {
  return VERSION.test(text);
}

function compareParts(a: string | undefined, b: string | undefined): number {
  if (a === undefined || b === undefined) return Number(a !== undefined) - Number(b !== undefined);
  const [isNumberA, isNumberB] = [/^\d+$/.test(a), /^\d+$/.test(b)];
  if (isNumberA && isNumberB) return Number(a) - Number(b);
  if (isNumberA !== isNumberB) return isNumberA ? -1 : 1;
  return Number(a > b) - Number(a < b);
}

function compareLists(a: readonly string[], b: readonly string[]): number {
  const places = Array.from({ length: Math.max(a.length, b.length) }, (_, index) => compareParts(a[index], b[index]));
  return places.find((order) => order !== 0) ?? 0;
}

/** By semantic versioning: a release is newer than its pre-releases, and the build doesn't count. */
export function isNewerVersion(version: string, than: string): boolean {
  const [a, b] = [VERSION.exec(version), VERSION.exec(than)];
  if (!a || !b) return false;
  const order = compareLists(a.slice(1, 4), b.slice(1, 4));
  if (order !== 0) return order > 0;
  if (!a[4] || !b[4]) return !a[4] && Boolean(b[4]);
  return compareLists(a[4].split("."), b[4].split(".")) > 0;
}
