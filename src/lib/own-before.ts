import { isEqual, isPlainObject } from "lib/equal";

export interface Left<Own, Given = Own> {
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
    remember(id: string, own: Own, given: Given): void {
      const before = known.get(id) ?? [];
      trial?.push(() => known.set(id, before));
      known.set(id, [...before.filter((left) => !isEqual(left.given, given)), { own, given }]);
    },
  };
}

/** The same for what things carry with them, so that it is known wherever they go. */
export function carriedBefore<Thing extends { readonly id: string }, Own extends object, Given extends object = Own>(
  carriedBy: (thing: Thing) => Left<Own, Given> | undefined,
) {
  /** Without its own what was forgotten, so that it isn't learnt again. */
  const known = ownBefore<Own | undefined, Given>();
  function learn(thing: Thing): void {
    const { own, given } = carriedBy(thing) ?? {};
    if (!isPlainObject(own) || !isPlainObject(given) || known.find(thing.id, (one) => isEqual(one, given))) return;
    known.remember(thing.id, own as Own, given as Given);
  }
  function find(thing: Thing, isNow: (given: Given, own: Own) => boolean): Left<Own, Given> | undefined {
    learn(thing);
    return known.find(thing.id, (given, own) => own !== undefined && isNow(given, own)) as Left<Own, Given> | undefined;
  }
  return {
    find,
    forget(thing: Thing, isNow: (given: Given) => boolean): void {
      for (let left = find(thing, isNow); left; left = find(thing, isNow))
        known.remember(thing.id, undefined, left.given);
    },
    remember: ({ id }: Thing, own: Own, given: Given): void => known.remember(id, own, given),
  };
}
