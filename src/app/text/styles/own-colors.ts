// Whoever tries another style and goes back finds the slide as it was, with the colours that were lost in between.
import { groundFor } from "app/text/styles/grounds-of-words";
import { isEqual } from "lib/equal";
import type { BlockId, ResolvedBlock, ResolvedSlide, ThemeId } from "model/types";

type Key = keyof ResolvedBlock;

interface Place {
  readonly theme: ThemeId;
  readonly ground: unknown;
}

interface Left extends Place {
  readonly key: Key;
  /** What it had in this place. */
  readonly own: unknown;
  /** What it was given since. Whatever somebody has chosen meanwhile stays. */
  readonly now: unknown;
}

const known = new Map<BlockId, readonly Left[]>();
/** Where it has been, and how it left. */
const passed = new Map<BlockId, readonly (Place & { readonly block: ResolvedBlock })[]>();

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

    const here = { theme: before.theme.id, ground: groundFor(block, before, blocks), block };
    const places = [...(passed.get(block.id) ?? []).filter(({ theme }) => theme !== here.theme), here];
    passed.set(block.id, places);
    if (keys.length === 0) return block;

    const own = places.flatMap(({ block: then, ...place }) =>
      keys
        .filter((key) => isEqual(then[key], block[key]))
        .map((key) => ({ ...place, key, own: block[key], now: shown[key] })),
    );
    const others = left
      .filter(({ key, theme }) => !own.some((one) => one.key === key && one.theme === theme))
      .map((one) => (keys.includes(one.key) ? { ...one, now: shown[one.key] } : one));
    known.set(block.id, [...others, ...own]);
    return shown;
  };
}
