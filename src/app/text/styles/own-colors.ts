// Whoever tries another style and goes back finds the slide as it was, with the colours that were lost in between. They are
// kept with what had them: a colleague may be the one who goes back, and undo takes them along.
import { withKeys } from "app/text/styles/chart-keys";
import { groundFor } from "app/text/styles/grounds-of-words";
import { HTML_COLOR, recoloring, showing } from "app/text/styles/lost-colors";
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
  const parts = Object.keys(chosen).map((key) => [key, sorted(now[key], given[key], kept[key], chosen[key])] as const);
  return Array.isArray(chosen) ? parts.map(([, part]) => part) : Object.fromEntries(parts);
}

/** All of it, or a part. */
const isKept = (now: unknown, given: unknown): boolean =>
  isEqual(now, given) ||
  (hasParts(now) && hasParts(given) && Object.keys(now).some((key) => key in given && isKept(now[key], given[key])));

/** Words in a colour of their own may have come or gone since: the others are found in their order. */
function inOrder(former: FormerColor, now: unknown): FormerColor {
  const { own, given } = former;
  if (!Array.isArray(own) || !Array.isArray(given) || !Array.isArray(now) || given.length === now.length) return former;
  let next = 0;
  const places = now.map((part) => {
    const place = given.findIndex((one, at) => at >= next && isEqual(one, part));
    if (place >= 0) next = place + 1;
    return place;
  });
  return { ...former, own: places.map((place) => own[place]), given: places.map((place) => given[place]) };
}

/** The oldest first. Nothing of which all has been recoloured since. */
const leftBy = (block: ResolvedBlock): readonly FormerColor[] =>
  (block.formerColors ?? []).flatMap((one) => {
    const now = lookOf(block, one.name);
    const former = inOrder(one, now);
    return isKept(now, former.given) ? former : [];
  });

/** With `kept` where the block is as it was given. */
function withKept(next: ResolvedBlock, block: ResolvedBlock, { name, given }: FormerColor, kept: unknown) {
  return withLook(next, name, sorted(lookOf(block, name), given, kept, lookOf(next, name)));
}

/** With what can be seen in the next style, as if it had followed on that theme, with the colours that were left there. */
function following(
  theme: ResolvedTheme,
  [before, after]: readonly [ResolvedSlide, ResolvedSlide],
  blocks: readonly ResolvedBlock[],
) {
  const owns = blocks.map((block) =>
    leftBy(block).reduce((own, one) => (one.theme === theme.id ? withKept(own, block, one, one.own) : own), block),
  );
  return { owns, nexts: owns.map(showing({ ...before, theme }, after, owns)) };
}

const namesOf = (one: ResolvedBlock, other: ResolvedBlock): readonly Key[] =>
  (Object.keys(one) as Key[]).filter((name) => !isEqual(one[name], other[name]));

/** All its colours, in their places. */
const inksOf = (theme: ResolvedTheme) =>
  JSON.stringify(theme, (key, value) => (typeof value === "object" || "rgba".includes(key) ? value : undefined));

/** Gives a block what can be seen in the next style, or what it had there. */
export function returningTo(
  before: ResolvedSlide,
  after: ResolvedSlide,
  blocks: readonly ResolvedBlock[],
  themeOf: (id: ThemeId) => ResolvedTheme,
): (block: ResolvedBlock) => ResolvedBlock {
  if (before.theme.id === after.theme.id)
    return inksOf(before.theme) === inksOf(after.theme) ? (block) => block : recoloring(before, after, blocks);
  const origins = new Set(blocks.flatMap((block) => leftBy(block).map(({ theme }) => theme)));
  const followed = new Map([...origins].map((id) => [id, following(themeOf(id), [before, after], blocks)]));
  const plain = following(before.theme, [before, after], blocks).nexts;
  const colored = blocks.map((block, place) => {
    const home = followed.get(after.theme.id)?.owns;
    const ground = home?.[place] && groundFor(home[place], after, home);
    const isHome = (one: FormerColor) => one.theme === after.theme.id && isEqual(one.ground, ground);
    const left = leftBy(block).toReversed();
    return [...left.filter((one) => !isHome(one)), ...left.filter(isHome)].reduce((next, one) => {
      const then = followed.get(one.theme)?.nexts[place] ?? block;
      return withKept(next, block, one, isHome(one) ? one.own : lookOf(then, one.name));
    }, plain[place] ?? block);
  });
  const shown = withKeys(blocks, colored, [before.theme, after.theme]);
  // What is pale at home would be taken for lost there by whoever comes back from a style in which it is clear.
  const returned = shown.map(showing(after, before, shown));

  return (block) => {
    const next = shown[blocks.indexOf(block)] ?? block;
    const names = new Set([...namesOf(next, block), ...namesOf(returned[blocks.indexOf(block)] ?? next, next)]);
    if (names.size === 0) return block;

    const left = leftBy(block);
    const here = { theme: before.theme.id, ground: groundFor(block, before, blocks) };
    const lost = [...names]
      .filter((name) => !left.some((one) => one.name === name && isEqual(lookOf(block, name), one.given)))
      .map((name): FormerColor => ({ ...here, name, own: lookOf(block, name), given: lookOf(next, name) }));
    const kept = left.map((one) => {
      const given = sorted(lookOf(block, one.name), one.given, lookOf(next, one.name), one.given);
      return { ...one, given };
    });
    const isBack = left[0]?.theme === after.theme.id;
    const formerColors = [...kept, ...lost].filter((one) => !isBack || !isEqual(one.own, one.given));
    return { ...next, formerColors: formerColors.length > 0 ? formerColors : undefined };
  };
}
