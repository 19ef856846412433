/*
 * Runs the whole pipeline on small slides and checks the ranked ideas that come out; a few tests
 * call the mirroring, the placing or the search for steps directly. Frames are written in pixels
 * of a slide of 1920 by 1080 and come out as shares of it, so 960 px of width is 0.5. `ideasFor`
 * uses the template slides of the fixtures and names each idea after its layout. `ideasOn` and
 * `ideaOn` take slides built for one test, with annotations to go with them. `title`, `paragraph`
 * and `own` are the usual content of a source slide, and some expectations depend on where these
 * stand.
 */
import { maxY, move, overlaps, rectWidth } from "lib/geometry";
import { htmlFormats, sanitizeRichHtml } from "model/rich-html";
import { pixelFrame } from "model/slide-size";
import type { Block, ImageBlock, TemplateAnnotation } from "model/types";
import { isText, wordsOf } from "slide-design/blocks";
import { annotations, options, photo, slide, targetSlides, text } from "slide-design/layout-suggestions/fixtures";
import { rankedSuggestions, runPipeline } from "slide-design/layout-suggestions/pipeline";
import { mirrorSlide } from "slide-design/layout-suggestions/pipeline/stage/enhance";
import { transferPair } from "slide-design/layout-suggestions/pipeline/stage/placing";
import { transitionSteps } from "slide-design/layout-suggestions/pipeline/stage/transitions";
import type { PipelineOptions } from "slide-design/layout-suggestions/types";
import { type FlatSlide, flattenSlide } from "slide-design/slides";
import { expect, test } from "vitest";

const title = text("title", "headline-medium", [1200, 900, 700, 100], "Night trains");
const paragraph = (words: string, id = "words", left = 100) => text(id, "paragraph", [left, 700, 400, 100], words);
const own = photo("own", [100, 100, 300, 200]);

/**
 * Each idea comes as a flattened slide, best first, with `from` to tell its layout: the variant if
 * it is one, else the id of the template slide and how it was mirrored. Without mirroring the join
 * leaves a space at the end, hence the trim.
 */
async function ideasFor(blocks: readonly Block[], more?: Partial<FlatSlide>, other?: Partial<PipelineOptions>) {
  const sourceSlide = slide("source", blocks, more);
  const { items } = await runPipeline({ sourceSlide, targetSlides, annotations }, { ...options, ...other });
  return rankedSuggestions(items).map(({ slide: idea, info }) => ({
    ...flattenSlide(idea),
    from: info.variant ?? [info.templateSlideId, info.mirrored].join(" ").trim(),
  }));
}

/**
 * Sorted, so that words may move between blocks, while one that is lost, added or doubled still
 * makes a difference.
 */
const said = (blocks: readonly Block[]) =>
  blocks
    .flatMap((block) => wordsOf(block).split(/\s+/))
    .filter(Boolean)
    .sort();

// Each row has a name, the blocks of the source slide and the layouts that should be offered. An
// empty list means that no layout can take this content: 120 repeats are 240 words and still fit
// "plain", 900 repeats are 1800 and fit nowhere.
test.for<readonly [string, readonly Block[], readonly string[]]>([
  ["a title and a text", [title, paragraph("Beds")], ["plain", "pictured", "pictured mirror-x"]],
  ["a picture too", [title, paragraph("Beds"), own], ["pictured", "pictured mirror-x"]],
  [
    "a list of three",
    [title, paragraph("<ul><li><p>One</p></li><li><p>Two</p></li><li><p>Three</p></li></ul>")],
    ["columns", "plain"],
  ],
  [
    "three paragraphs",
    [title, ...["One", "Two", "Three"].map((one, index) => paragraph(one, one, 100 + 500 * index))],
    ["columns"],
  ],
  [
    "a footer",
    [title, paragraph("Beds"), own, text("mine", "small-text", [1100, 1000, 700, 40], "My footer")],
    ["pictured", "pictured mirror-x"],
  ],
  ["a text that fits only the wide layout", [title, paragraph("Many words. ".repeat(120))], ["plain"]],
  ["more text than fits anywhere", [title, paragraph("Many words. ".repeat(900))], []],
  ["more pictures than any layout has", [title, own, photo("second", [500, 100, 300, 200])], []],
  ["nothing but an empty text", [paragraph("")], []],
])(
  "%s: the ideas keep all content, clear of each other, and none of the template's words",
  async ([, blocks, layouts]) => {
    const ideas = await ideasFor(blocks);
    // Both sides are sorted, so the ranking plays no part here. Where no layout is expected, this
    // is the check that counts, as the loop below has nothing to go through.
    expect(ideas.map(({ from }) => from).sort()).toEqual(layouts.toSorted());
    for (const { children } of ideas) {
      expect(said(children)).toEqual(said(blocks));
      // The picture is looked up by its address, since its block may differ in frame and other
      // fields from the one on the source slide.
      if (blocks.includes(own)) expect(children).toContainEqual(expect.objectContaining({ url: own.url }));
      // Texts must end above the lower edge, which is 1, and touch no other block, be it a text, a
      // picture or an ornament.
      for (const { id, frame } of children.filter(isText)) {
        expect(maxY(frame)).toBeLessThan(1);
        expect(children.filter((other) => other.id !== id && overlaps(other.frame, frame))).toEqual([]);
      }
    }
  },
);

test("a large quotation mark is an ornament beside the quote, and no headline", async () => {
  const mark = text("mark", "headline-big", [100, 100, 300, 340], "“");
  // Whole ideas are compared, with ids and frames, so the mark may neither take the place of a
  // headline nor change the ranking.
  expect(await ideasFor([mark, title, paragraph("Beds")])).toEqual(await ideasFor([title, paragraph("Beds")]));
});

test("the layout that needs nothing added comes first, and the slide's own isn't offered", async () => {
  const [first] = await ideasFor([title, paragraph("Beds")]);
  expect(first?.from).toBe("plain");
  // The first idea becomes the source slide, which then already has the layout "plain".
  expect((await ideasFor(first?.children ?? [])).map(({ from }) => from)).not.toContain("plain");
});

test("the slide's own layout isn't offered either when a text of another length has moved the others a little", async () => {
  const words = ["One", "Two", "Three"].map((one, index) => paragraph(one, one, 100 + 500 * index));
  const [columns] = await ideasFor([title, ...words]);
  // All but the title go up by 0.04, as if a shorter text had left them higher. The comparison
  // with the slide's own layout has to tolerate that much.
  const pushed = columns?.children.map((block) =>
    block.id === "title" ? block : { ...block, frame: move(block.frame, [0, -0.04]) },
  );
  // The name of the layout is checked along with the empty list. Without it, a run that had no
  // first idea would pass too, because an empty slide gets no ideas either.
  expect([columns?.from, await ideasFor(pushed ?? [])]).toEqual(["columns", []]);
});

// The frame is the same in both cases; only the focal point depends on what `pictureFn` finds, and
// without an answer it falls back to the middle, 50 and 50.
test.for([
  ["is framed by what matters in it", options.pictureFn, { x: 20, y: 50 }],
  ["that doesn't load is centred", async () => undefined, { x: 50, y: 50 }],
] as const)("a picture %s", async ([, pictureFn, focalPoint]) => {
  const [idea] = await ideasFor([title, paragraph("Beds"), own], {}, { pictureFn });
  expect(idea?.children[0]).toMatchObject({ url: own.url, focalPoint, frame: pixelFrame(1000, 0, 920, 1080) });
});

// The place is 960 px wide, half of the slide. A cut-out takes all of that from another cut-out,
// but in the place of a photo it gets 0.42, which leaves 0.08 of the slide's width free.
test("a cut-out fills another's place and keeps off the edges of a photo's", () => {
  const cutOut = { ...photo("lamp", [0, 0, 300, 300]), removeBackground: true };
  const place = photo("place", [960, 0, 960, 1080]);
  const widthIn = (target: ImageBlock) =>
    rectWidth(transferPair(cutOut, target, slide("target", [target])).placed?.frame ?? target.frame);
  expect(widthIn({ ...place, removeBackground: true })).toBeCloseTo(0.5);
  expect(widthIn(place)).toBeCloseTo(0.42);
});

test("a background picture stays behind, or fills a free place", async () => {
  const behind = photo("behind", [0, 0, 1920, 1080]);
  const ideas = await ideasFor([behind, title, paragraph("Beds")], { backgroundImage: behind.id });
  // One entry for each image, with whether it is the background, so an idea that showed the
  // picture twice would have an entry too many.
  const pictures = ideas.map(({ children, backgroundImage }) =>
    children.flatMap((block) => (block.type === "image" ? [block.url, block.id === backgroundImage] : [])),
  );
  expect(pictures).toEqual([
    [behind.url, true],
    [behind.url, false],
    [behind.url, false],
  ]);
});

test("words that were white on a dark card can still be read when the card is gone", async () => {
  const card: Block = {
    id: "card",
    kind: "block",
    type: "shape",
    shapeType: "rectangle",
    frame: pixelFrame(50, 650, 500, 200),
  };
  // The words lie within the card, which spans 50 to 550 px across and 650 to 850 px down. Only
  // the red may be left as an inline colour: the white has to be removed, not swapped for another,
  // so that the word follows the colour of its text.
  const words = paragraph('<p><span style="color: #ffffff">White</span> <span style="color: #cc0000">red</span></p>');
  const [idea] = await ideasFor([card, title, words]);
  expect(idea?.children.filter(isText).flatMap(({ body }) => [...(htmlFormats(body).textColor ?? [])])).toEqual([
    { r: 204, g: 0, b: 0, a: 1 },
  ]);
});

/**
 * All targets share the same annotation. The suggestions are returned as they are, so that a test
 * can read their `info`.
 */
async function ideasOn(targets: readonly FlatSlide[], roles: TemplateAnnotation, blocks: readonly Block[]) {
  const slides = Object.fromEntries(targets.map(({ id }) => [id, new Set([roles])]));
  const input = { sourceSlide: slide("source", blocks), targetSlides: targets, annotations: { slides } };
  return rankedSuggestions((await runPipeline(input, options)).items);
}

/**
 * The blocks of all ideas for the one target end up in a single list, so a test that expects an
 * exact list also expects just one idea.
 */
const ideaOn = async (target: FlatSlide, roles: TemplateAnnotation, blocks: readonly Block[]) =>
  (await ideasOn([target], roles, blocks)).flatMap(({ slide: idea }) => flattenSlide(idea).children);

test("the second idea isn't the first one with its sides exchanged", async () => {
  // "left" and "right" are exact mirror images: a text from 1100 to 1800 px lands on 120 to 820
  // when its sides are exchanged. Whichever of them comes first, "below" has to come before the
  // other.
  const pictured = (id: string, place: Parameters<typeof photo>[1], left: number, top: number) =>
    slide(id, [
      photo(`${id}-photo`, place),
      text(`${id}-heading`, "headline-medium", [left, top, 700, 100], "Sample heading"),
      text(`${id}-text`, "paragraph", [left, top + 120, 700, 110], "Sample text"),
    ]);
  const targets = [
    pictured("left", [0, 0, 960, 1080], 1100, 450),
    pictured("right", [960, 0, 960, 1080], 120, 450),
    pictured("below", [0, 480, 1920, 600], 120, 100),
  ];
  const ideas = await ideasOn(targets, {}, [title, paragraph("Beds"), own]);
  const order = ideas.flatMap(({ info }) => (info.variant || info.mirrored ? [] : info.templateSlideId));
  expect(order[1]).toBe("below");
});

test("a row of items is filled alike, however long each is", async () => {
  const cells = [0, 1, 2].map((index) => [
    text(`name ${index}`, "headline-small", [120 + 580 * index, 500, 520, 80], "Sample"),
    text(`words ${index}`, "paragraph", [120 + 580 * index, 600, 520, 200], "A sample that goes on for a while"),
  ]);
  // One grouping of three items, each made of a name and the words below it.
  const groups = new Set([new Set(cells.map((cell) => new Set(cell.map(({ id }) => id))))]);
  const heading = text("heading", "headline-medium", [120, 110, 1680, 100], "Sample heading");
  const points = ["One", "A second, which is longer", "Three"].map((one, index) =>
    paragraph(one, one, 100 + 500 * index),
  );
  // The second point is long enough to suit the paragraph of its cell better, yet all three must
  // take the small headline.
  const idea = await ideaOn(slide("cells", [heading, ...cells.flat()]), { groups }, [title, ...points]);
  expect(idea.filter(isText).map(({ textStyle }) => textStyle)).toEqual([
    "headline-medium",
    "headline-small",
    "headline-small",
    "headline-small",
  ]);
});

test("an ornament loses its sample words, and words beside its outline can be read on the slide", async () => {
  const [navy, white] = [0, 255].map((channel) => ({ r: channel, g: channel, b: 90 + 0.65 * channel, a: 1 }));
  // The outline rises from the lower left to the upper right and leaves the rest of its frame
  // open. At the middle of the heading, 570 px across, it runs at about 794 px, far below the
  // heading's 340 to 440. So the words stand on the background, and the template's white must give
  // way to the colour of the text style.
  const hill: Block = {
    id: "hill",
    kind: "block",
    type: "shape",
    shapeType: "custom-shape",
    path: "M0 90L100 0V100H0z",
    fillColor: navy,
    body: sanitizeRichHtml("<p>Sample</p>"),
    frame: pixelFrame(0, 300, 1920, 780),
  };
  const heading = text("heading", "headline-medium", [120, 340, 900, 100], "Sample heading", { textColor: white });
  const dark = slide("cover", [hill, heading], { backgroundColor: navy });
  const [ornament, words] = await ideaOn(dark, { decorative: new Set([hill.id]) }, [title]);
  expect(ornament).toMatchObject({ id: "hill", body: undefined });
  expect(words).toMatchObject({ id: title.id, textColor: undefined });
});

test("a layout of bars whose names would all be lost is no idea", async () => {
  const bars = [0, 1, 2].map(
    (index): Block => ({
      id: `bar ${index}`,
      kind: "block",
      type: "shape",
      shapeType: "rectangle",
      body: sanitizeRichHtml(`<p>Step ${index}</p>`),
      frame: pixelFrame(120 + 300 * index, 400 + 120 * index, 500, 90),
    }),
  );
  const heading = text("heading", "headline-medium", [120, 110, 900, 100], "Sample heading");
  const countFor = async (shown: readonly Block[]) =>
    (await ideasOn([slide("bars", [heading, ...shown])], { decorative: new Set(bars.map(({ id }) => id)) }, [title]))
      .length;
  // A single bar may lose its name and the layout is still offered, so it is not the loss of any
  // one name that rules a layout out.
  expect([await countFor(bars), (await countFor(bars.slice(0, 1))) > 0]).toEqual([0, true]);
});

test("a locked block stays where it is, and no layout covers it", async () => {
  // The photo of "pictured" covers 1000 to 1920 px and would hide the logo at 1700. Mirrored it
  // covers 0 to 920, so that layout remains.
  const logo = { ...photo("logo", [1700, 900, 100, 100]), lock: { type: "position" } } as const;
  const ideas = await ideasFor([title, paragraph("Beds"), logo]);
  expect(ideas.map(({ from }) => from)).toEqual(["plain", "pictured mirror-x"]);
  for (const { children } of ideas) expect(children).toContainEqual(logo);
});

test("a run tells the times of its stages, also without annotations", async () => {
  const { items, trace } = await runPipeline({ sourceSlide: slide("source", [title]), targetSlides }, options);
  expect(items).toEqual([]);
  // Every stage is timed even when there are no items to work on.
  expect(trace.map(({ stage }) => stage).join(" ")).toBe(
    "preprocess match enhance inject transfer fill postprocess rank vary",
  );
});

// Counts of blocks by type, before and after. No steps at all (0) differs from no way to get there
// (undefined): a text can be added but not taken away, and eleven texts would need more than the
// ten steps allowed.
test.for([
  [{ text: 2 }, { text: 2 }, 0],
  [{ text: 2 }, { text: 4 }, 2],
  [{ sticker: 1 }, { image: 1 }, 1],
  [{ text: 2 }, { text: 1 }, undefined],
  [{ text: 1 }, { image: 1 }, undefined],
  [{ text: 1 }, { text: 1, chart: 1 }, undefined],
  [{}, { text: 11 }, undefined],
] as const)("from %o to %o takes %s steps", ([start, goal, length]) => {
  expect(transitionSteps(start, goal, { maxDepth: 10 })?.length).toBe(length);
});

test("mirroring turns the gradient and the alignment, but not that of a list and what lines up with it", () => {
  const black = { r: 0, g: 0, b: 0, a: 1 };
  const blocks = [title, paragraph("<ul><li><p>One</p></li></ul>"), paragraph("Caption", "caption")];
  const original = slide("source", blocks, { backgroundGradient: { start: black, stop: black, angle: 45 } });
  const mirrored = mirrorSlide(original, "mirror-x", new Set());
  // The caption starts at the same left edge as the list, 100 px, and therefore keeps its
  // alignment as well.
  expect(mirrored.children.filter(isText).map(({ textAlign }) => textAlign)).toEqual(["right", undefined, undefined]);
  // The title ends at 1900 px, 20 px from the right edge, so that is where it starts when
  // mirrored. The angle of 45 becomes 360 - 45 = 315 with the sides exchanged, and 180 - 45 = 135
  // with top and bottom exchanged.
  expect(mirrored.children[0]?.frame.xStart).toBeCloseTo(20 / 1920);
  expect(mirrored.backgroundGradient?.angle).toBe(315);
  expect(mirrorSlide(original, "mirror-y", new Set()).backgroundGradient?.angle).toBe(135);
});
