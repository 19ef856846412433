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

function withLook(block: ResolvedBlock, name: string, look: unknown): ResolvedBlock {
  if (name !== "body" || !("body" in block) || !Array.isArray(look)) return { ...block, [name]: look };
  const colors = look.values();
  return { ...block, body: block.body?.replace(HTML_COLOR, (_, tag) => tag + colors.next().value) } as ResolvedBlock;
}

/** Words, series and cells have colours each. */
const hasParts = (look: unknown): look is Readonly<Record<string, unknown>> =>
  typeof look === "object" && look !== null && !("r" in look);

/** `kept` for what is as it was given, and `chosen` for what somebody has recoloured since. */
function sorted(now: unknown, given: unknown, kept: unknown, chosen: unknown): unknown {
  if (isEqual(now, given)) return kept;
  if (!hasParts(now) || !hasParts(given) || !hasParts(kept) || !hasParts(chosen)) return chosen;
  if (Array.isArray(chosen) && [now, given, kept].some(({ length }) => length !== chosen.length)) return chosen;
  const parts = Object.keys(chosen).map((key) => [key, sorted(now[key], given[key], kept[key], chosen[key])] as const);
  return Array.isArray(chosen) ? parts.map(([, part]) => part) : Object.fromEntries(parts);
}

const ownLook = (block: ResolvedBlock, { name, given, own }: FormerColor): unknown => {
  const now = lookOf(block, name);
  return sorted(now, given, own, now);
};

/** Nothing that somebody has chosen meanwhile. */
const leftBy = (block: ResolvedBlock): readonly FormerColor[] =>
  (block.formerColors ?? []).filter((one) => {
    const now = lookOf(block, one.name);
    return isEqual(now, one.given) || !isEqual(now, ownLook(block, one));
  });

const asOwn = (block: ResolvedBlock): ResolvedBlock =>
  leftBy(block).reduce((own, one) => withLook(own, one.name, ownLook(block, one)), block);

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
  const owns = blocks.map(asOwn);
  const nexts = inNextStyle([before, after], blocks, owns, themeOf);
  const recolor = recoloring(before, after, blocks);
  const shown = blocks.map((block, place) => {
    const [own = block, next = block, left] = [owns[place], nexts[place], leftBy(block)];
    if (left.length === 0) return next;
    const ground = groundFor(own, after, owns);
    const isHome = (one: FormerColor) => one.theme === after.theme.id && isEqual(one.ground, ground);
    const chosen = recolor(block);
    return [...left.filter((one) => !isHome(one)), ...left.filter(isHome)].reduce((now, one) => {
      const kept = isHome(one) ? one.own : lookOf(next, one.name);
      return withLook(now, one.name, sorted(lookOf(block, one.name), one.given, kept, lookOf(chosen, one.name)));
    }, chosen);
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
    const isBack = left[0]?.theme === after.theme.id;
    const formerColors = [...left.map((one) => ({ ...one, own: ownLook(block, one) })), ...lost]
      .map((one) => ({ ...one, given: lookOf(next, one.name) }))
      .filter((one) => !isBack || !isEqual(one.own, one.given));
    return { ...next, formerColors: formerColors.length > 0 ? formerColors : undefined };
  };
}
