import { isEqual, isPlainObject } from "lib/equal";
import { isText, stored } from "lib/storage/local";

interface Left<Own, Given> {
  readonly own: Own;
  readonly given: Given;
}

/** How to take back what has been remembered since a trial began. */
let trial: (() => void)[] | undefined;

/** Of what may only be tried out: the way to forget what it has remembered. */
export function forgettable<Result>(run: () => Result): readonly [result: Result, forget: () => void] {
  const outer = trial;
  const own: (() => void)[] = [];
  const forget = () => {
    for (const takeBack of own.toReversed()) takeBack();
  };
  trial = own;
  try {
    return [run(), forget];
  } finally {
    trial = outer;
    outer?.push(...own);
  }
}

/**
 * What things had of their own before they were given something else. Undo may bring them back to anything that they
 * were given; what isn't found was chosen by somebody since.
 */
export function ownBefore<Own, Given = Own>() {
  const known = new Map<string, readonly Left<Own, Given>[]>();
  return {
    find: (id: string, isNow: (given: Given, own: Own) => boolean): Left<Own, Given> | undefined =>
      known.get(id)?.findLast(({ given, own }) => isNow(given, own)),
    forget(id: string, isNow: (given: Given) => boolean): void {
      const before = known.get(id) ?? [];
      trial?.push(() => known.set(id, before));
      known.set(
        id,
        before.filter(({ given }) => !isNow(given)),
      );
    },
    remember(id: string, own: Own, given: Given): void {
      const before = known.get(id) ?? [];
      trial?.push(() => known.set(id, before));
      known.set(id, [...before.filter((left) => !isEqual(left.given, given)), { own, given }]);
    },
  };
}

interface Kept<Own, Given> extends Left<Own, Given> {
  readonly id: string;
}

const MOST_KEPT = 500;

/** The same for plain values. What is kept is still known when the page is loaded anew. */
export function keptBefore<Own extends object, Given extends object = Own>(key: string) {
  const isKept = (value: unknown): value is readonly Kept<Own, Given>[] =>
    Array.isArray(value) && value.every((one) => isText(one?.id) && isPlainObject(one.own) && isPlainObject(one.given));
  const kept = stored(key, isKept);
  const known = ownBefore<Own, Given>();
  for (const { id, own, given } of kept.current ?? []) known.remember(id, own, given);
  return {
    ...known,
    keep(latest: readonly Kept<Own, Given>[]): void {
      if (latest.length === 0) return;
      for (const { id, own, given } of latest) known.remember(id, own, given);
      const isLatest = (one: Kept<Own, Given>) =>
        latest.some(({ id, given }) => id === one.id && isEqual(given, one.given));
      kept.current = [...(kept.current ?? []).filter((one) => !isLatest(one)), ...latest].slice(-MOST_KEPT);
    },
  };
}
