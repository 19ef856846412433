// Whoever tries another style and goes back finds the slide as it was, with the colours that were lost in between.
import { groundFor } from "app/text/styles/grounds";
import { isEqual } from "lib/equal";
import type { BlockId, ResolvedBlock, ResolvedSlide, ThemeId } from "model/types";

type Key = keyof ResolvedBlock;

interface Left {
  readonly key: Key;
  /** What it had in this style, on this ground. */
  readonly own: unknown;
  readonly theme: ThemeId;
  readonly ground: unknown;
  /** What it was given since. Whatever somebody has chosen meanwhile stays. */
  readonly now: unknown;
}

const known = new Map<BlockId, readonly Left[]>();

/** `recolor`: gives a block what can be seen in the next style. */
export function returningTo(
  before: ResolvedSlide,
  after: ResolvedSlide,
  blocks: readonly ResolvedBlock[],
  recolor: (block: ResolvedBlock) => ResolvedBlock,
): (block: ResolvedBlock) => ResolvedBlock {
  if (before.theme.id === after.theme.id) return recolor;
  return (block) => {
    const left = (known.get(block.id) ?? []).filter(({ key, now }) => isEqual(block[key], now));
    const ground = left.length > 0 && groundFor(block, after, blocks);
    const back = left.filter((one) => one.theme === after.theme.id && isEqual(one.ground, ground));
    const recolored = recolor(block);
    const shown =
      back.length > 0 ? { ...recolored, ...Object.fromEntries(back.map(({ key, own }) => [key, own])) } : recolored;
    const keys = (Object.keys(shown) as Key[]).filter((key) => !isEqual(shown[key], block[key]));
    if (keys.length === 0) return block;

    const here = { theme: before.theme.id, ground: groundFor(block, before, blocks) };
    const others = left
      .filter(({ key, theme }) => theme !== here.theme || !keys.includes(key))
      .map((one) => (keys.includes(one.key) ? { ...one, now: shown[one.key] } : one));
    known.set(block.id, [...others, ...keys.map((key) => ({ ...here, key, own: block[key], now: shown[key] }))]);
    return shown;
  };
}
