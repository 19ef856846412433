/*
 * Checks that a block which goes from theme to theme gets back the colours it lost on the way. A
 * case sends its blocks through restyled or restyledBoth, which build a slide in the old theme and
 * one in the new, and hands the result on to the next step. What was lost travels in the block's
 * own formerColors. So a block may be copied, renamed or edited between two steps, as long as that
 * property goes with it.
 */
import { returningTo } from "app/text/styles/own-colors";
import { toRgb, WHITE } from "lib/color";
import { defaultShadow } from "model/presets";
import { builtInThemes, expandTheme } from "model/theme/core";
import type { ChartBlock, Color, ResolvedBlock, ResolvedSlide, ResolvedTheme, TextBlock } from "model/types";
import { block, shape, slide, text } from "playground/stories/slides/samples";
import { expect, it } from "vitest";

const [night, light, forest] = [builtInThemes.dark, builtInThemes.light, builtInThemes.forest].map(expandTheme) as [
  ResolvedTheme,
  ResolvedTheme,
  ResolvedTheme,
];
const paleYellow = toRgb("#fff3b0");
/**
 * Differs from night in its id alone, so going from one to the other is a change of style in which
 * no colour has to give way.
 */
const dusk: ResolvedTheme = { ...night, id: "dusk" };
const amber = { ...light, id: "amber", backgroundColor: toRgb("#d87830") } as ResolvedTheme;

/**
 * A record in formerColors names the theme it was left in by id, and returningTo looks that theme
 * up here. An id that isn't listed counts as night.
 */
const themeOf = (id: string) => [night, dusk, light, forest, amber].find((theme) => theme.id === id) ?? night;

/**
 * One change of style for a block that is alone on its slide. `own` goes over the new slide only,
 * for a background that isn't the theme's.
 */
function restyled(block: ResolvedBlock, from: ResolvedTheme, to: ResolvedTheme, own?: Partial<ResolvedSlide>) {
  const [before, after] = [slide([block], { theme: from }), slide([block], { theme: to, ...own })];
  // The function that returningTo gives finds a block by identity in the list it was made with. A
  // copy passed here would come back as it is.
  return returningTo(before, after, [block], themeOf)(block);
}

const label = () =>
  text("paragraph", [100, 100, 900, 50], '<p>The <span style="color: #c05010">goal</span></p>', {
    textColor: paleYellow,
  });

it.each([
  ["the next style", [light, forest]],
  ["the one after the next", [dusk, light]],
  ["two styles, each its own", [light, amber]],
])("words that were lost in %s have their own colours again in their first one", (_, others) => {
  const words = label();
  // The last theme stays beside the block, so that the pair can be spread into the way back. With
  // dusk and light the record names dusk, not night, as nothing had changed until dusk was left.
  // The way back to night then follows from dusk's colours.
  const tried = others.reduce<readonly [ResolvedBlock, ResolvedTheme]>(
    ([block, from], to) => [restyled(block, from, to), to],
    [words, night],
  );
  expect(tried[0]).not.toHaveProperty("textColor", paleYellow);
  // A looser match than toEqual, because formerColors stays in the block when its oldest record is
  // from another style than the one it returns to, as with dusk.
  expect(restyled(...tried, night)).toMatchObject(words);
});

it("also in a window that hasn't seen the change, and for words that were written anew", () => {
  const words = label();
  const elsewhere = (block: ResolvedBlock) =>
    ({ ...block, id: "elsewhere", body: (block as TextBlock).body?.replace("goal", "aim") }) as ResolvedBlock;
  // The copy shares no object with the block it came from, so the way back can rest only on what
  // is written in it.
  const inLight = JSON.parse(JSON.stringify(restyled(words, night, light))) as ResolvedBlock;
  expect(JSON.stringify(inLight.formerColors)).not.toContain("goal");
  // toEqual passes over undefined properties, and formerColors is undefined once everything is
  // back.
  expect(restyled(elsewhere(inLight), light, night)).toEqual(elsewhere(words));
});

it("also after a style that changed nothing there, with the page loaded anew since", () => {
  const words = { ...label(), id: "visited" } as ResolvedBlock;
  const inDusk = restyled(words, night, dusk);
  // The very same object, not an equal one: refitted takes a block for changed as soon as it is
  // another object.
  expect(inDusk).toBe(words);
  const anew = { ...restyled({ ...inDusk, id: "anew" }, dusk, light), id: "and again" };
  expect(anew).not.toHaveProperty("textColor", paleYellow);
  expect(restyled(anew, light, night)).toMatchObject({ ...words, id: "and again" });
});

it("also where they are paler at home than in the next style", () => {
  const orange = toRgb("#ff5a36");
  const words = text("paragraph", [100, 100, 900, 50], "02", { textColor: orange });
  // The colour stays as it is in night and still leaves a record, because returningTo also notes
  // what the way back would change. Without that, light would treat it as lost.
  const inNight = restyled(words, light, night);
  expect(inNight).toHaveProperty("textColor", orange);
  expect(restyled({ ...inNight, id: "loaded anew" }, night, light)).toHaveProperty("textColor", orange);
});

it("what is recoloured in another style can be read in every next one, and the others go back", () => {
  // Puts `color` in the place of one colour declaration, counted from 0 through the body: 0 is
  // that of "Three", 1 that of "four". The whole declaration is replaced, so `color` has to bring
  // its "color: " along.
  const paint = (block: ResolvedBlock, place: number, color: string) => {
    let count = 0;
    const body = (block as TextBlock).body?.replace(/color: [^;"]+/g, (old) => (count++ === place ? color : old));
    return { ...block, body } as ResolvedBlock;
  };
  const spoken = '<p><span style="color: #14407a">Three</span> of <span style="color: #7a1f4b">four</span></p>';
  const inNight = restyled(text("paragraph", [100, 100, 900, 50], spoken), light, night);
  const inForest = restyled(paint(inNight, 0, "color: #ffd27a"), night, forest);
  // Once straight from night, and once by way of forest, where the record has to survive a further
  // step.
  for (const [from, other] of [
    [paint(inNight, 0, "color: #ffd27a"), night],
    [inForest, forest],
  ] as const) {
    const { body } = restyled(from, other, light) as TextBlock;
    expect(body).toContain('<span style="color: #7a1f4b">four');
    expect(body).not.toMatch(/ffd27a/);
  }
  expect((restyled(inForest, forest, night) as TextBlock).body).toContain('<span style="color: #ffd27a">Three');
  // Now the body has three colours and the record two. They are matched in order, so the places
  // found are 0, none and 1: "Three" and "four" get their own back, and the word between them is
  // treated as newly coloured.
  const added = (inNight as TextBlock).body?.replace(" of ", ' <span style="color: #ffd27a">of</span> ');
  const { body } = restyled({ ...inNight, body: added } as ResolvedBlock, night, light) as TextBlock;
  expect(body).toMatch(/#14407a">Three.*#7a1f4b">four/);
});

it("but for a colour that was chosen meanwhile, and where the background has become another", () => {
  const [chosen, lost] = [label(), label()];
  const red = toRgb("#ff6a5c");
  // The red no longer equals what the record says light had given, so the record for textColor is
  // dropped and red counts as chosen.
  const inRed = { ...restyled(chosen, night, light), textColor: red } as ResolvedBlock;
  expect(restyled(inRed, light, night)).toHaveProperty("textColor", red);
  // The theme is the one that was left, but the ground is not the recorded one. The yellow is
  // therefore judged against white like any other colour, and gives way.
  const onWhite = restyled(restyled(lost, night, light), light, night, { backgroundColor: WHITE });
  expect(onWhite).not.toHaveProperty("textColor", paleYellow);
});

it("a dot that a style has coloured follows to the next one, and one in a colour of somebody's choice doesn't", () => {
  const [dot, other] = [500, 700].map((y) => shape("ellipse", [900, y, 130, 130], { fillColor: night.textColor })) as [
    ResolvedBlock,
    ResolvedBlock,
  ];
  const inLight = restyled(restyled(dot, night, forest), forest, light);
  expect(inLight).toHaveProperty("fillColor", light.textColor);
  expect(restyled(inLight, light, night)).toEqual(dot);

  const green = toRgb("#0f7a6b");
  const chosen = { ...restyled(other, night, forest), fillColor: green } as ResolvedBlock;
  expect(restyled(chosen, forest, light)).toHaveProperty("fillColor", green);
});

it("a shape gets a shadow in a style that fills it like the slide, unless somebody has chosen one, and loses it in others", () => {
  const [card, flat] = [shape("star", [100, 100, 400, 400]), shape("star", [100, 100, 400, 400])] as const;
  const inLight = restyled(card, night, light);
  expect(inLight).toMatchObject({ shadow: { enabled: true } });
  for (const next of [night, forest]) expect(restyled(inLight, light, next).shadow).toBeUndefined();
  // It had no shadow in light to begin with, so it comes home without one, whereas `card`, which
  // started in night, gets one there.
  expect(restyled(restyled(flat, light, night), night, light).shadow).toBeUndefined();

  const chosen = { ...defaultShadow, preset: "large" } as const;
  expect(restyled({ ...card, shadow: chosen }, night, light).shadow).toEqual(chosen);
  expect(restyled({ ...inLight, shadow: chosen }, light, night).shadow).toEqual(chosen);
});

it("a dot that explains a chart's colour gets what that becomes where it is lost, and goes back with it", () => {
  const [ink, blue] = ["#14160b", "#4a90e2"].map((hex) => toRgb(hex)) as [Color, Color];
  const figures = block("chart", [100, 100, 600, 600], {
    chartType: "pie",
    data: [
      ["Land", "46"],
      ["Schools", "29"],
    ],
    colors: [ink, blue],
  });
  const dot = shape("ellipse", [900, 200, 40, 40], { fillColor: ink });
  // Both blocks go in as one list, since the dot can take its colour from the chart only if they
  // are restyled together.
  const restyledBoth = (blocks: readonly ResolvedBlock[], from: ResolvedTheme, to: ResolvedTheme) => {
    const [before, after] = [from, to].map((theme) => slide(blocks, { theme })) as [ResolvedSlide, ResolvedSlide];
    return blocks.map(returningTo(before, after, blocks, themeOf));
  };
  const dark = restyledBoth([figures, dot], light, night);
  const [slice] = (dark[0] as ChartBlock).colors ?? [];
  // Without this the next check would also pass if neither block had changed.
  expect(slice).not.toEqual(ink);
  expect(dark[1]).toHaveProperty("fillColor", slice);
  expect(restyledBoth(dark, night, light)).toMatchObject([{ colors: [ink, blue] }, { fillColor: ink }]);
});
