// Slides are composed in px of the 1920 × 1080 slide and in hex colours, as a designer would note them down.

import { toRgb } from "lib/color";
import type { Block, BlockOf, BlockType, Color, GroupEntity } from "model/types";

/** A negative length mirrors. */
export type Box = readonly [left: number, top: number, width: number, height: number];
export type Hex = `#${string}`;

/** A block that has no id yet: it gets one from its place in its deck. */
export type Draft<Type extends BlockType = BlockType> = Type extends unknown
  ? Omit<BlockOf<Type>, "id" | "kind">
  : never;

/** Whatever else a block of the type can have. */
export type Extras<Type extends BlockType> = Partial<Omit<BlockOf<Type>, keyof Pick<Block, "id" | "kind" | "type">>>;

export interface GroupDraft extends Pick<GroupEntity, "rotation"> {
  readonly members: readonly Draft[];
}

export type Nested<Item> = Item | readonly Nested<Item>[];

export const LEFT = 110;
export const RIGHT = 1810;

export function flatten<Item extends object>(nested: Nested<Item>): readonly Item[] {
  return Array.isArray(nested) ? nested.flatMap((inner) => flatten<Item>(inner)) : [nested as Item];
}

export function group(...members: readonly Nested<Draft>[]): GroupDraft {
  return { members: flatten<Draft>(members) };
}

export function rgb(hex: Hex): Color {
  const color = toRgb(hex);
  if (!color) throw new Error(`${hex} is no colour.`);
  return color;
}

/** Lays items side by side between the margins. */
export function across<Item, Drawn>(
  items: readonly Item[],
  gap: number,
  draw: (item: Item, left: number, width: number, index: number) => Drawn,
): readonly Drawn[] {
  const width = (RIGHT - LEFT + gap) / items.length - gap;
  return items.map((item, index) => draw(item, LEFT + index * (width + gap), width, index));
}
