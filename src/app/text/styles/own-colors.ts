// Whoever tries another style and goes back finds the slide as it was, with the colours that were lost in between. They are
// kept with what had them: a colleague may be the one who goes back, and undo takes them along.
import { isKeyOf, refilled, replacedSeries } from "app/text/styles/chart-keys";
import { groundFor } from "app/text/styles/grounds-of-words";
import { HTML_COLOR, recoloring } from "app/text/styles/lost-colors";
import { isEqual } from "lib/equal";
import type { FormerColor, ResolvedBlock, ResolvedSlide, ResolvedTheme, ThemeId } from "model/types";

type Key = keyof ResolvedBlock;

/** Of written words the colours alone. What somebody deletes there must not stay in the deck. */
function lookOf(block: ResolvedBlock, name: string): unknown {
  const look = block[name as Key] as unknown;
  return name === "body" && typeof look === "string" ? Array.from(look.matchAll(HTML_COLOR), ([, , own]) => own) : look;
}

function withLook(block: ResolvedBlock, { name, own }: FormerColor): ResolvedBlock {
  if (name !== "body" || !("body" in block) || !Array.isArray(own)) return { ...block, [name]: own };
  const colors = own.values();
  return { ...block, body: block.body?.replace(HTML_COLOR, (_, tag) => tag + colors.next().value) } as ResolvedBlock;
}

/** Whatever somebody has chosen meanwhile isn't among them. */
const leftBy = (block: ResolvedBlock): readonly FormerColor[] =>
  (block.formerColors ?? []).filter(({ name, given }) => isEqual(lookOf(block, name), given));

/** With what can be seen in the next style, as if that had followed on the one that each block's own colours are from. */
function inNextStyle(
  [before, after]: readonly [ResolvedSlide, ResolvedSlide],
  blocks: readonly ResolvedBlock[],
  owns: readonly ResolvedBlock[],
  themeOf: (id: ThemeId) => ResolvedTheme,
): readonly ResolvedBlock[] {
  const themes = blocks.map((block) => {
    const [first] = leftBy(block);
    return first && themeOf(first.theme);
  });
  const nexts = owns.map((own, place) => {
    const theme = themes[place];
    return theme ? recoloring({ ...before, theme }, after, owns)(own) : recoloring(before, after, blocks)(own);
  });
  const replaced = replacedSeries(owns, nexts);
  return nexts.map((next, place) => {
    const own = owns[place];
    const key = own?.type === "shape" && replaced.find(isKeyOf(own));
    return key ? refilled(own, key.now, [themes[place] ?? before.theme, after.theme]) : next;
  });
}

const namesOf = (one: ResolvedBlock, other: ResolvedBlock): readonly Key[] =>
  (Object.keys(one) as Key[]).filter((name) => !isEqual(one[name], other[name]));

/** Gives a block what can be seen in the next style, or what it had there. */
export function returningTo(
  before: ResolvedSlide,
  after: ResolvedSlide,
  blocks: readonly ResolvedBlock[],
  themeOf: (id: ThemeId) => ResolvedTheme,
): (block: ResolvedBlock) => ResolvedBlock {
  if (before.theme.id === after.theme.id) return recoloring(before, after, blocks);
  const owns = blocks.map((block) => leftBy(block).reduce(withLook, block));
  const nexts = inNextStyle([before, after], blocks, owns, themeOf);
  const shown = blocks.map((block, place) => {
    const [left, own] = [leftBy(block), owns[place]];
    const ground = own && left.length > 0 ? groundFor(own, after, owns) : undefined;
    const back = left.filter((one) => one.theme === after.theme.id && isEqual(one.ground, ground));
    return back.reduce(withLook, nexts[place] ?? block);
  });
  // What is pale at home would be taken for lost there by whoever comes back from a style in which it is clear.
  const returned = shown.map(recoloring(after, before, shown));

  return (block) => {
    const next = shown[blocks.indexOf(block)] ?? block;
    const names = new Set([...namesOf(next, block), ...namesOf(returned[blocks.indexOf(block)] ?? next, next)]);
    if (names.size === 0) return block;

    const left = leftBy(block);
    const here = { theme: before.theme.id, ground: groundFor(block, before, blocks) };
    const lost = [...names]
      .filter((name) => !left.some((one) => one.name === name))
      .map((name): FormerColor => ({ ...here, name, own: lookOf(block, name) }));
    const isHome = left[0]?.theme === after.theme.id;
    const formerColors = [...left, ...lost]
      .map((one) => ({ ...one, given: lookOf(next, one.name) }))
      .filter((one) => !isHome || !isEqual(one.own, one.given));
    return { ...next, formerColors: formerColors.length > 0 ? formerColors : undefined };
  };
}
