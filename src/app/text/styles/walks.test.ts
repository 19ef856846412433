// @vitest-environment happy-dom
// Somebody tries style after style on the slides of every template, recolours words in between, and goes back.
import { readFileSync } from "node:fs";
import { blocksIn } from "app/editor/operations/edit";
import { styledIn } from "app/text/styles/grounds";
import { groundFor } from "app/text/styles/grounds-of-words";
import { HTML_COLOR } from "app/text/styles/lost-colors";
import { returningTo } from "app/text/styles/own-colors";
import { contrast, toRgb } from "lib/color";
import { slideIdsOf } from "model/entities/read";
import { resolveSlide } from "model/presentation/resolve";
import { builtInThemes, expandTheme } from "model/theme/core";
import type { Color, EntityMap, ResolvedBlock, ResolvedSlide, ResolvedTheme, ThemeId } from "model/types";
import { seededRandom } from "tests/sync/random";
import { beforeAll, expect, it, vi } from "vitest";

interface Template {
  readonly key: string;
  readonly id: string;
  readonly entities: EntityMap;
}

const templates: readonly Template[] = JSON.parse(readFileSync("src/backend/resources/templates/gallery.json", "utf8"));
/**
 * A slide that doesn't resolve is left out, as `flatMap` drops the empty list.
 */
const slidesOf = ({ id, entities }: Template) =>
  slideIdsOf(entities, id).flatMap((slideId) => resolveSlide(entities, slideId, []) ?? []);
/**
 * Later entries win in a `Map`: where a template's theme has the id of a built-in one, the
 * template's is used.
 */
const themes = new Map<ThemeId, ResolvedTheme>(
  [...Object.values(builtInThemes).map(expandTheme), ...templates.flatMap(slidesOf).map(({ theme }) => theme)].map(
    (theme) => [theme.id, theme],
  ),
);
const paints = ["#14407a", "#ffd27a", "#c2185b", "#7cffcb", "#0b5e4f"].map((hex) => toRgb(hex) as Color);

type Worded = Extract<ResolvedBlock, { readonly type: "text" | "shape" }>;
/**
 * Tags are taken out first, so a body of "<p></p>" has no words, though its tag has a letter.
 * Without this, empty blocks would be measured and painted.
 */
const isWorded = (block: ResolvedBlock): block is Worded =>
  (block.type === "text" || block.type === "shape") && /\w/.test(block.body?.replace(/<[^>]*>/g, "") ?? "");

/** The least contrast of any of its words, where they lie on one colour. */
function contrastOf(block: Worded, slide: ResolvedSlide, blocks: readonly ResolvedBlock[]): number {
  // Colours set within the body count beside the block's own, or the style's where it has none.
  // Without a single ground there is nothing to measure against, and `Infinity` passes the check.
  const ground = groundFor(block, slide, blocks);
  const single = Array.from(block.body?.matchAll(HTML_COLOR) ?? [], ([, , color]) => toRgb(color?.trim() ?? ""));
  const inks = [block.textColor ?? styledIn(slide.theme, block).usual, ...single];
  return ground ? Math.min(...inks.map((ink) => contrast(ink as Color, ground))) : Infinity;
}

/** What is seen of them. */
const colorsOf = (blocks: readonly ResolvedBlock[]) =>
  blocks.map((block) =>
    Object.entries(block).filter(
      ([name, value]) =>
        /color|body|cellStyles/i.test(name) &&
        name !== "formerColors" &&
        value &&
        (name !== "textColor" || isWorded(block)),
    ),
  );

// The browser's, for which a drawing is as good as filled here.
beforeAll(() => {
  vi.stubGlobal("Path2D", class {});
  vi.stubGlobal(
    "OffscreenCanvas",
    class {
      getContext = () => undefined;
    },
  );
});

// One test for each template, in which every slide takes a walk of its own.
it.each(templates.map((template) => [template.key, template] as const))("%s", (_, template) => {
  for (const [place, slide] of slidesOf(template).entries()) {
    // The seed depends on the slide's place alone, so a walk that fails takes the same steps when
    // run again.
    const random = seededRandom(place + 1);
    const home = blocksIn(slide.children);
    let [theme, blocks, path] = [slide.theme, home, slide.theme.name];
    let isRecolored = false;
    for (const step of [1, 2, 3, 4, 5, 6]) {
      // Five steps go to any theme, and the sixth goes back to the slide's own, which the
      // comparison at the end relies on.
      const id = step === 6 ? slide.theme.id : random.pick([...themes.keys()]);
      const next = themes.get(id ?? "") ?? slide.theme;
      const [before, after] = [
        { ...slide, theme },
        { ...slide, theme: next },
      ];
      // Each block is restyled with all of `blocks` as they were before this step, not with
      // neighbours that are already changed.
      const shown = blocks.map(returningTo(before, after, blocks, (one) => themes.get(one) ?? slide.theme));
      // As a colleague gets it.
      blocks = JSON.parse(JSON.stringify(shown));
      theme = next;
      path += ` > ${theme.name}`;
      // Path and body stand on both sides, so that a failure shows which styles led to which
      // unreadable words.
      for (const block of blocks.filter(isWorded))
        expect([path, block.body, contrastOf(block, after, blocks) > 1.8]).toEqual([path, block.body, true]);
      // Slides at odd places are never painted, so that some walks reach the end with nothing
      // recoloured. The pick comes after the JSON copy, as the block is found again below by
      // identity.
      const painted = place % 2 === 0 ? random.pick(blocks.filter(isWorded)) : undefined;
      const ground = painted && groundFor(painted, after, blocks);
      // The first paint with a contrast above 4 is taken. Where none has it, or the ground isn't
      // known, the step leaves the words alone.
      const textColor = ground && paints.find((paint) => contrast(paint, ground) > 4);
      if (!textColor) continue;
      isRecolored = true;
      blocks = blocks.map((block) => (block === painted ? { ...painted, textColor } : block));
    }
    // One recolouring anywhere on the way may rightly leave other colours behind, so only
    // untouched slides are compared with their start.
    if (!isRecolored) expect(colorsOf(blocks)).toEqual(colorsOf(home));
  }
});
