/*
 * Checks what becomes of colours that blocks have of their own when the slide's style changes. The
 * first tests hand two themes to `withAccent`; the later ones hand `recoloring` the slide before,
 * the slide after and the blocks among which it looks for the ground. Either gives back a function
 * that takes one block. To test the way back, the slides are swapped and the already changed
 * blocks are passed in both places, so that grounds are judged by their new colours. `toBe` stands
 * where an untouched block has to come back as the same object.
 */
import { cellLook } from "app/data/table/cells";
import { withAccent } from "app/text/styles/accent-change";
import { asGiven } from "app/text/styles/grounds";
import { recoloring } from "app/text/styles/lost-colors";
import { mapValues, over } from "lib/collections";
import { BLACK, contrast, isReadable, toCss, toRgb, WHITE } from "lib/color";
import { makeBlock } from "model/block/make";
import { labelFont } from "model/chart/core";
import { pixelFrame } from "model/slide-size";
import { blockStyle, builtInThemes, defaultTheme, expandTheme } from "model/theme/core";
import type {
  ChartBlock,
  Color,
  ResolvedBlock,
  ResolvedSlide,
  ResolvedTheme,
  RichTextHtml,
  ShapeBlock,
  TableBlock,
  TextBlock,
} from "model/types";
import { image, shape, slide, text } from "playground/stories/slides/samples";
import { expect, it } from "vitest";

const [red, green, blue] = ["#d9291c", "#0f7a6b", "#1f5eff"].map((hex) => toRgb(hex)) as [Color, Color, Color];
const paleYellow = toRgb("#fff3b0") as Color;
/**
 * Two themes with the same id stand for one style that was edited, and different ids for a switch
 * to another style.
 */
const accented = (id: string, primaryColor: Color) => ({ ...defaultTheme, id, primaryColor });
/**
 * The first span has the same colour as `red`, the second that of `blue`, so one body shows both a
 * word that follows and one that stays.
 */
const words = '<p>Meeting <span style="color: #d9291c">42</span> <span style="color: #1f5eff">today</span></p>';
const block = text("paragraph", [0, 0, 900, 50], words, { textColor: red });

it("words in a style's accent follow when it is changed in the style, and others don't", () => {
  // The new colour is written in CSS form: #0f7a6b is 15, 122, 107. The blue span has to keep its
  // hex text to the letter.
  expect(withAccent(accented("a", red), accented("a", green))(block)).toMatchObject({
    textColor: green,
    body: words.replace("#d9291c", "rgb(15, 122, 107)") as RichTextHtml,
  });
});

it("so do a chart's series and a table's rows", () => {
  const follow = withAccent(accented("a", red), accented("a", green));
  const series = makeBlock("chart", { type: "chart", colors: [blue, red] });
  const rows = makeBlock("table", { type: "table", cellStyles: { "1,0": { background: red } } });
  expect(follow(series)).toEqual({ ...series, colors: [blue, green] });
  expect(follow(rows)).toEqual({ ...rows, cellStyles: { "1,0": { background: green } } });
  // A chart without colours of its own comes back as the same object. `chart` is declared further
  // down, which works because test bodies run after the whole module has been evaluated.
  expect(follow(chart)).toBe(chart);
});

it.each([
  ["another style is chosen", accented("a", red), accented("b", green)],
  ["another accent is changed", accented("a", blue), accented("a", blue)],
  ["the accent is white, as words on dark cards are", accented("a", WHITE), accented("a", green)],
])("words keep their colour when %s", (_, before, after) => {
  // The block is given the old accent first, so its colour does match; what keeps it is the pair
  // of themes.
  expect(withAccent(before, after)({ ...block, textColor: before.primaryColor })).toMatchObject({
    textColor: before.primaryColor,
  });
});

it("light words keep their colour on a background that was replaced, though it stands last and came small", () => {
  // The words end at y = 50 and the photo starts at y = 270, so they don't touch. The photo is
  // their ground just because the slide names it as its background.
  const [words, photo] = [
    text("paragraph", [0, 0, 900, 50], "Alder Wood", { textColor: WHITE }),
    image([480, 270, 960, 540]),
  ];
  const own = { backgroundImage: photo.id };
  const [dark, light] = [
    slide([words, photo], { ...own, backgroundColor: BLACK }),
    slide([words, photo], { ...own, backgroundColor: WHITE }),
  ];
  // The slide's colour goes from black to white, but the photo covers it in both, so white words
  // have lost nothing.
  expect(recoloring(dark, light, [words, photo])(words)).toBe(words);
  // Without the photo among the blocks the slide's own colour is the ground, and white on white is
  // lost. Dropping the colour or replacing it would both do.
  expect(recoloring(dark, light, [words])(words)).not.toHaveProperty("textColor", WHITE);
});

it.each(Object.values(builtInThemes).map(expandTheme))(
  "what lies on a card can be read in $name, and is as before after it",
  (style) => {
    // Order matters, as later blocks lie on earlier ones: an icon and two texts on the first card,
    // then a yellow card with words inside and a text on it.
    const blocks = [
      shape("rectangle", [100, 100, 600, 400]),
      image([300, 120, 100, 100], { fillColor: defaultTheme.textColor }),
      text("headline-big", [150, 250, 500, 80], "Boats"),
      text("paragraph", [150, 350, 500, 50], "Two for the juniors"),
      shape("rectangle", [800, 100, 600, 400], { fillColor: paleYellow, body: "Bring a friend" as RichTextHtml }),
      text("paragraph", [850, 350, 500, 50], "On Wednesdays"),
    ];
    const [before, after] = [slide(blocks), slide(blocks, { theme: style })];
    const changed = blocks.map(recoloring(before, after, blocks));
    // The first card has no ink to check and is left out. A text that got no colour of its own is
    // judged by the one that the style gives it.
    const inks = changed
      .slice(1)
      .map((one) => (one.type === "image" ? one.fillColor : over(blockStyle(style, one), one).textColor) as Color);
    const card = style.styles.shape.color;
    // Matched to `inks` by index: icon, headline and paragraph on the style's card, then the
    // yellow card's own words and the text on it. A block added above needs its ground here.
    const grounds = [card, card, card, paleYellow, paleYellow] as const;
    expect(grounds.filter((ground, index) => !isReadable(inks[index] as Color, ground))).toEqual([]);
    // `toEqual` passes over keys that are undefined. That is needed, since a recolored shape
    // carries `borderColor` and `textColor` even when they are empty.
    expect(changed.map(recoloring(after, before, changed))).toEqual(blocks);
  },
);

it("words in shapes turn dark when the style's accent gets too light for its own", () => {
  const yellow = { ...defaultTheme.styles.shape, color: paleYellow, textColor: WHITE };
  // The id stays that of the default theme, so the new ink has to come from the lost contrast and
  // not from a change of style.
  const light = { ...defaultTheme, styles: { ...defaultTheme.styles, shape: yellow } };
  const card = shape("rectangle", [100, 100, 600, 400], { body: "Bring a friend" as RichTextHtml });
  const changed = recoloring(slide([card]), slide([card], { theme: light }), [card])(card);
  // Read from the block itself: the style still says white, so a dark ink counts only if it was
  // written onto the card.
  expect(isReadable((changed as ShapeBlock).textColor as Color, paleYellow)).toBe(true);
});

const chart = makeBlock("chart", { type: "chart", frame: pixelFrame(200, 300, 1200, 600) });
/**
 * With an alpha of 0 the white fill doesn't count as ground, and the words have to be seen on the
 * slide behind.
 */
const outlined = shape("rectangle", [200, 300, 600, 300], {
  fillColor: { ...WHITE, a: 0 },
  body: "Bring a friend" as RichTextHtml,
});

it.each([
  ["a chart", chart, (block: ResolvedBlock) => labelFont(block as ChartBlock, "category-labels", defaultTheme).color],
  ["an outlined shape", outlined, (block: ResolvedBlock) => over(blockStyle(defaultTheme, block), block).textColor],
] as const)(
  "the words in %s can be read on a slide that keeps its own dark ground in a light style",
  (_, block, colorOf) => {
    // Both slides have this ground, so nothing changes under the words. What changes is the
    // style's ink, which was made for a light slide.
    const dark = { backgroundColor: toRgb("#14283c") };
    const [before, after] = [slide([block], { ...dark, theme: expandTheme(builtInThemes.dark) }), slide([block], dark)];
    const changed = recoloring(before, after, [block])(block);
    expect(isReadable(colorOf(changed) as Color, dark.backgroundColor as Color)).toBe(true);
    expect(recoloring(after, before, [changed])(changed)).toEqual(block);
  },
);

it("a colour that could just be read on a dark slide is lost on a slide of the same colour", () => {
  const chosen = text("headline-big", [100, 300, 900, 200], "For", { textColor: red });
  // The second ground is the very colour of the words, where contrast is at its lowest, 1.
  const [before, after] = ["#1a1b26", toCss(red)].map((color) => slide([chosen], { backgroundColor: toRgb(color) }));
  expect(recoloring(before, after as ResolvedSlide, [chosen])(chosen)).not.toHaveProperty("textColor", red);
});

it("single words that stood out on a dark slide do so in the accent of each light style, and dark ones stay", () => {
  const pale = text("headline-big", [100, 300, 900, 200], words.replace("#d9291c", "#ffd0a0"));
  const { dark, forest, ocean } = mapValues(builtInThemes, (theme) => slide([pale], { theme: expandTheme(theme) }));
  const inForest = recoloring(dark, forest, [pale])(pale);
  // Starts from the result of the first step: the span now has the accent of `forest`, and has to
  // be known as given by that style to move on to that of `ocean`.
  const inOcean = recoloring(forest, ocean, [inForest])(inForest);
  // Built with `asGiven` and `toCss`, as the code under test does, so that the strings agree to
  // the letter. The blue span stays as written.
  const inAccent = ({ theme }: ResolvedSlide) =>
    words.replace("#d9291c", toCss(asGiven(theme.primaryColor as Color)) ?? "");
  expect([inForest, inOcean]).toMatchObject([{ body: inAccent(forest) }, { body: inAccent(ocean) }]);
});

it.each([
  ["a drawing", "data:image/svg+xml,<svg/>", false],
  ["a photo", "https://files.example/night.jpg", true],
])("single pale words of a headline on %s turn readable in a light style, unless it is a photo", (_, url, stays) => {
  // The two cases differ in the url alone. A drawing may change with the style, while a photo
  // looks the same in both, and so pale words on it stay.
  const drawn = { ...image([0, 0, 1920, 1080]), url };
  const pale = text("headline-big", [100, 300, 900, 200], words.replace("#d9291c", "#ffd0a0"));
  const [dark, light] = [builtInThemes.dark, builtInThemes.light].map((theme) =>
    slide([drawn, pale], { theme: expandTheme(theme), backgroundImage: drawn.id }),
  ) as [ResolvedSlide, ResolvedSlide];
  const changed = recoloring(dark, light, [drawn, pale])(pale);
  expect((changed as TextBlock).body?.includes("#ffd0a0")).toBe(stays);
});

it("a chart on a slide with its own background has the next style's colours, but for those that are lost there", () => {
  const figures = { ...chart, data: [["Mon", "1"]] } as ChartBlock;
  const [forest, ocean] = [builtInThemes.forest, builtInThemes.ocean].map(expandTheme) as [
    ResolvedTheme,
    ResolvedTheme,
  ];
  const green = forest.styles.chart.color;
  // The ground is the series colour of `forest` itself, so in that style an unchanged chart would
  // vanish into its slide.
  const onGreen = (theme: ResolvedTheme) => slide([figures], { theme, backgroundColor: green });
  const changed = recoloring(onGreen(ocean), onGreen(forest), [figures])(figures) as ChartBlock;
  expect(contrast(changed.colors?.[0] as Color, green)).toBeGreaterThan(2);
  const next = slide([changed], { theme: ocean });
  // This slide has no background of its own. The colour that was put in for the green one has to
  // go, so that the chart takes that of the style again.
  expect(recoloring(onGreen(forest), next, [changed])(changed)).not.toMatchObject({ colors: expect.anything() });
});

it.each(Object.values(builtInThemes).map(expandTheme))(
  "words on rows and cells with a colour of their own can be read in $name, and are as before after it",
  (style) => {
    // Keys and cells give the row first: "2,1" is the second cell of the third row. The other
    // cells below the header lie on the table's yellow.
    const table = makeBlock("table", {
      type: "table",
      cells: [
        ["", ""],
        ["", ""],
        ["", ""],
      ],
      header: true,
      alternateRows: false,
      background: paleYellow,
      cellStyles: { "2,1": { background: toRgb("#c8f0d0") as Color } },
    });
    const [before, after] = [slide([table]), slide([table], { theme: style })];
    const changed = recoloring(before, after, [table])(table) as TableBlock;
    const looks = (
      [
        [1, 0],
        [1, 1],
        [2, 1],
      ] as const
    ).map((cell) => cellLook(changed, cell, style));
    expect(looks.filter(({ text, background }) => !isReadable(text.textColor as Color, background as Color))).toEqual(
      [],
    );
    // The header row has to look as if the table had never been changed: ink meant for the yellow
    // rows must not reach it.
    expect(cellLook(changed, [0, 0], style)).toEqual(cellLook(table, [0, 0], style));
    expect(recoloring(after, before, [changed])(changed)).toEqual(table);
  },
);

it("a mark in the style's ink is seen on the ground of the next style, and a background's drawing keeps its colour", () => {
  const red = { ...defaultTheme, id: "red", backgroundColor: toRgb("#dd3512") as Color, textColor: WHITE };
  const drawn = (place: readonly [number, number, number, number]) =>
    shape("custom-shape", place, { path: "M0 0H100V100H0Z", fillColor: WHITE });
  // On a slide of 1920 by 1080 the second drawing ends at 1200 + 720 and 540 + 540, right at the
  // edges, so it belongs to the background. The first one touches none and is a mark.
  const blocks = [drawn([100, 100, 130, 130]), drawn([1200, 540, 720, 540])];
  const [before, after] = [slide(blocks, { theme: red }), slide(blocks, { theme: defaultTheme })];
  const [mark, arch] = blocks.map(recoloring(before, after, blocks));
  expect(mark).toMatchObject({ fillColor: defaultTheme.textColor });
  expect(arch).toBe(blocks[1]);

  // White is seen on a dark ground as well, whose own ink is a little darker.
  const dark = slide(blocks, {
    theme: { ...red, id: "dark", backgroundColor: BLACK, textColor: toRgb("#f4f5fa") as Color },
  });
  expect(blocks.map(recoloring(before, dark, blocks))[0]).toBe(blocks[0]);
  // The mark is still pure white, not the ink of `dark`. Their contrast is about 1.09, under the
  // limit of 1.2, so it counts as drawn in that ink and follows.
  expect(blocks.map(recoloring(dark, after, blocks))[0]).toMatchObject({ fillColor: defaultTheme.textColor });
});

it("a line that has kept an earlier style's ink is seen in a dark style, and one in a colour that can be seen stays", () => {
  const line = (fillColor: Color) => shape("rectangle", [100, 110, 400, 10], { fillColor });
  // Lines this thin are looked at whatever their fill is, even if it isn't the old style's ink.
  // Then contrast decides: near-black is lost on the dark ground, red is not.
  const blocks = [line(toRgb("#14130f") as Color), line(red)];
  const [ocean, dark] = [builtInThemes.ocean, builtInThemes.dark].map((theme) =>
    slide(blocks, { theme: expandTheme(theme) }),
  ) as [ResolvedSlide, ResolvedSlide];
  const changed = blocks.map(recoloring(ocean, dark, blocks));
  expect(changed).toEqual([{ ...blocks[0], fillColor: dark.theme.textColor }, blocks[1]]);
});
