import { isEqual } from "lib/equal";

interface Left<Own, Given> {
  readonly own: Own;
  readonly given: Given;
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
      const others = known.get(id)?.filter((left) => !isEqual(left.given, given)) ?? [];
      known.set(id, [...others, { own, given }]);
    },
  };
}
