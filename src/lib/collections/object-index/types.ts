export interface MapDefinition<Item, Value = unknown> {
  map(id: string, item: Item): Iterable<readonly [key: string, value: Value]>;
  /** Gets one or two values, each mapped or reduced already. */
  reduce?(values: readonly Value[]): Value;
}

/** `map`: keys with values, the last one for a key counts; `reduce`: one value of them all; `indexes`: several results under their names. */
export type IndexDefinition<Item, Value = unknown> =
  MapDefinition<Item, Value> | { readonly indexes: Readonly<Record<string, IndexDefinition<Item>>> };

export interface ObjectIndex<Item, Result> {
  /** Keeps its identity while nothing changes. */
  result(): Result;
  update(changed: Readonly<Record<string, Item>>): Result;
  reset(): void;
}
