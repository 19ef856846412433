/*
 * Draws slides in a real browser and checks what comes out: colours at chosen points, differences
 * between screenshots, places of words, computed styles and measured text sizes. A test opens a
 * stage, shows slides built from the samples and then reads pixels or the page. Code passed to
 * evaluate runs in the page, where window.stage gives access to the application's functions.
 * Frames are in px of a slide 1920 wide. What depends on fonts or on a later update is polled with
 * eventually, since it may not be there yet when show returns.
 */
import { readFileSync } from "node:fs";
import { mapValues } from "lib/collections";
import { toCss } from "lib/color";
import { allBlocks } from "model/entities/groups";
import { filters } from "model/presets";
import { builtInThemes, defaultTheme, expandTheme } from "model/theme/core";
import type { Color, Entity, EntityMap } from "model/types";
import { block, color, group, html, image, type Place, shape, slide, text } from "playground/stories/slides/samples";
import { everything, specimens } from "playground/stories/slides/specimens";
import type { Route } from "playwright-core";
import sharp from "sharp";
import { deckOf } from "tests/slides/deck";
import { type Rgb, type Stage, sharedStage } from "tests/slides/stage";
import { eventually } from "tests/support/browser";
import { describe, expect, it } from "vitest";

const open = sharedStage();

/**
 * Any two of these differ by at least 127 in some channel, far more than twice the tolerance of
 * nameOf, so no measured colour can match two names.
 */
const NAMED: Readonly<Record<string, Rgb>> = {
  red: [255, 0, 0],
  green: [0, 255, 0],
  blue: [0, 0, 255],
  yellow: [255, 255, 0],
  cyan: [0, 255, 255],
  white: [255, 255, 255],
  black: [0, 0, 0],
  grey: [128, 128, 128],
};
/**
 * Each channel may be off by up to 23, which absorbs antialiasing and rounding: 250,5,10 is still
 * red. A colour near none of the names comes back as its numbers, such as "200,0,0", so that a
 * failed comparison shows what was drawn.
 */
const nameOf = (rgb: Rgb) =>
  Object.keys(NAMED).find((name) => NAMED[name]?.every((value, index) => Math.abs(value - (rgb[index] ?? 0)) < 24)) ??
  rgb.join();
/**
 * The array joins with commas inside the template, so red becomes rgb(255,0,0).
 */
const paint = (name: string): Color => color(`rgb(${NAMED[name]})`);

/** Red and green above, blue and yellow below. */
const quarters = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2 2" width="800" height="800"><path d="M0 0h1v1H0z" fill="red"/><path d="M1 0h1v1H1z" fill="lime"/><path d="M0 1h1v1H0z" fill="blue"/><path d="M1 1h1v1H1z" fill="yellow"/></svg>`,
)}`;
/** Four times as wide as high, green between red ends. */
const band = `data:image/png;base64,${(
  await sharp(
    Buffer.from(
      '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="100"><path d="M0 0h400v100H0z" fill="red"/><path d="M100 0h200v100H100z" fill="lime"/></svg>',
    ),
  )
    .png()
    .toBuffer()
).toString("base64")}`;
/**
 * The given properties come last and can replace the image. A test that swaps the url but keeps
 * the ratio of 1 gets the new image treated as a square one.
 */
const picture = (place: Place, own = {}) => image(place, { url: quarters, imageRatio: 1, ...own });
const onWhite = (...children: Parameters<typeof slide>[0]) => slide(children, { backgroundColor: paint("white") });

/** Mean difference of two pictures of a slide, 0 to 255, at the smaller one's size. */
async function difference(a: Buffer, b: Buffer, width: number): Promise<number> {
  // Both shots are brought to the same size and to three channels, so that the bytes at one index
  // belong to the same point and colour. The slight blur evens out differences in how edges are
  // smoothed at different sizes.
  const pixels = (shot: Buffer) =>
    sharp(shot)
      .removeAlpha()
      .resize(width, (width * 9) / 16, { fit: "fill" })
      .blur(1)
      .raw()
      .toBuffer();
  const [left, right] = await Promise.all([pixels(a), pixels(b)]);
  // The mean runs over channels, not pixels: at width 128 the picture is 72 high and gives 128 *
  // 72 * 3 = 27648 values.
  return left.reduce((total, value, index) => total + Math.abs(value - right.readUInt8(index)), 0) / left.length;
}

/** Of every word and block, in px of the reference slide. */
function boxes(stage: Stage): Promise<number[]> {
  return stage.page.evaluate(() => {
    const slide = document.querySelector(".slide") as HTMLElement;
    // Blocks come first and words after them, both in document order. Two drawings of one slide
    // therefore give lists that can be compared index by index.
    const rects = [...slide.querySelectorAll(".position")].map((block) => block.getBoundingClientRect());
    const walker = document.createTreeWalker(slide, NodeFilter.SHOW_TEXT);
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      for (const { index, 0: word } of String(node.textContent).matchAll(/\S+/g)) {
        // A range over the characters of one word gives its box without changing the page.
        // Comparing words instead of paragraphs shows when a line breaks elsewhere.
        const range = new Range();
        range.setStart(node, index);
        range.setEnd(node, index + word.length);
        rects.push(range.getBoundingClientRect());
      }
    }
    const { left, top, width } = slide.getBoundingClientRect();
    // Each box gives four numbers, left, top, right and bottom, relative to the slide and scaled
    // to a width of 1920. A word 48 px from the left of a slide drawn 960 px wide counts as 96.
    return rects.flatMap((rect) =>
      [rect.left - left, rect.top - top, rect.right - left, rect.bottom - top].map((value) => (value * 1920) / width),
    );
  });
}

describe("one slide at every width", () => {
  it.each(["Text", "All at once", "Table and chart"])("%s", async (name) => {
    const stage = await open();
    // A name without a specimen of its own shows everything.
    const shown = specimens[name] ?? everything;
    await stage.show(shown);
    const [full, fullBoxes] = [await stage.screenshot(), await boxes(stage)];
    // More than 100 numbers means over 25 boxes, so the comparisons below can't pass on an empty
    // slide.
    expect(fullBoxes.length).toBeGreaterThan(100);

    for (const [width, preview] of [
      [128, true],
      [832, false],
    ] as const) {
      await stage.page.evaluate(() => window.stage.clear());
      await stage.show(shown, { width, preview });
      // The small preview may differ more, because a glyph there covers only a few pixels.
      expect(await difference(full, await stage.screenshot(), width)).toBeLessThan(width < 200 ? 3 : 1.5);
      // A box without a counterpart becomes NaN, which makes the maximum NaN and fails the bound
      // below.
      const moved = (await boxes(stage)).map((value, index) => Math.abs(value - (fullBoxes[index] ?? Number.NaN)));
      expect(moved).toHaveLength(fullBoxes.length);
      // Back in px of the drawn width, nothing may move by a whole pixel. At width 128 a shift of
      // 10 reference px is 0.67 px and passes; at 832 a shift of 3 is already 1.3 px and fails.
      expect((Math.max(...moved) * width) / 1920).toBeLessThan(1);
    }
    expect(stage.consoleErrors).toEqual([]);
  });
});

it("mirrors, turns, crops, filters and stacks as the document says", async () => {
  const stage = await open();
  // Cells of 200 px stand 240 apart, eight to a row: index 10 lies at 500, 260. A factor of -1
  // makes the width or height negative, which mirrors the content while the frame stays in its
  // cell.
  const place = (index: number, x = 1, y = 1): Place => [
    (index % 8) * 240 + 20,
    Math.floor(index / 8) * 240 + 20,
    200 * x,
    200 * y,
  ];
  const box = (index: number, own = {}) => shape("rectangle", place(index), { fillColor: paint("red"), ...own });
  // Fills the upper half of a group's frame. Turned by 90 degrees clockwise it covers the right
  // half, mirrored on y the lower half, which is what the two group cases expect.
  const bar = shape("rectangle", [0, 0, 200, 100], { fillColor: paint("red") });
  // The angle counts as in CSS: at 90 black starts on the left, at 0 it starts at the bottom.
  const gradient = (angle: number) => ({ fillGradient: { start: paint("black"), stop: paint("white"), angle } });
  // The colours just inside the four corners: top left, top right, bottom left, bottom right.
  const cases = [
    ["plain", [picture(place(0))], "red green blue yellow"],
    ["mirrored on x", [picture(place(1, -1))], "green red yellow blue"],
    ["mirrored on y", [picture(place(2, 1, -1))], "blue yellow red green"],
    ["turned clockwise", [picture(place(3), { rotation: 90 })], "blue red yellow green"],
    ["mirrored, then turned", [picture(place(4, -1), { rotation: 90 })], "yellow green blue red"],
    ["cropped", [picture(place(5), { scale: 2, focalPoint: { x: 100, y: 0 } })], "green green green green"],
    [
      "cropped in the unmirrored image",
      [picture(place(6, -1), { scale: 2, focalPoint: { x: 0, y: 100 } })],
      "blue blue blue blue",
    ],
    [
      "filtered",
      [picture(place(7), { filter: filters.invert, scale: 2, focalPoint: { x: 0, y: 0 } })],
      "cyan cyan cyan cyan",
    ],
    ["round", [picture(place(8), { borderRadius: 1 })], "white white white white"],
    [
      "under an overlay",
      [picture(place(9), { overlayColor: paint("black"), overlayOpacity: 1 })],
      "black black black black",
    ],
    ["half transparent", [box(10, { fillColor: paint("black"), opacity: 0.5 })], "grey grey grey grey"],
    ["gradient to the right", [box(11, gradient(90))], "black white black white"],
    ["gradient to the top", [box(12, gradient(0))], "white white black black"],
    ["border inside", [box(13, { border: true, borderWidth: 12, borderColor: paint("blue") })], "blue blue blue blue"],
    [
      "stacked by place, not by id",
      [box(14, { id: "b" }), box(14, { id: "a", fillColor: paint("green") })],
      "green green green green",
    ],
    ["member of a turned group", [group(place(15), [bar], { rotation: 90 })], "white red white red"],
    ["member of a mirrored group", [group(place(16, 1, -1), [bar])], "white white red red"],
    ["cropped to its frame", [picture(place(17), { url: band, imageRatio: 4 })], "green green green green"],
    ["stretched to its frame", [picture(place(18), { url: band })], "red red red red"],
  ] as const;
  // All cases share one slide, so each must be given the place that matches its position in the
  // list; the sampling below works the cell out from that position again.
  await stage.show(onWhite(...cases.flatMap(([, children]) => [...children])));

  // Points lie 8 px inside the frame. That is within the 12 px border, yet outside the circle of
  // the round case, whose radius is 100 while such a point is about 130 from the centre. The band
  // squeezed into a square keeps red ends of 50 px, so it is red there, whereas cropping it leaves
  // only its green middle.
  const corners = cases.flatMap((_, index) => {
    const [x, y] = place(index);
    return [
      [x + 8, y + 8],
      [x + 192, y + 8],
      [x + 8, y + 192],
      [x + 192, y + 192],
    ] as const;
  });
  const names = (await stage.colorsAt(...corners)).map(nameOf);
  // Four colours belong to each case. They are compared together with the case's name, so that a
  // failure tells which drawing is wrong.
  expect(cases.map(([name], index) => [name, names.slice(index * 4, index * 4 + 4).join(" ")])).toEqual(
    cases.map(([name, , colors]) => [name, colors]),
  );
});

it("draws Nimbus Sans L in a face with its widths, which it fetches itself", async () => {
  const stage = await open();
  const fontFamily = "font-Nimbus Sans L";
  await stage.show(onWhite(text("paragraph", [100, 100, 1600, 200], "<p>Wit</p>", { fontFamily })));
  // The width of the word in ems, free of font size and letter spacing. Spacing is added after
  // each of the three letters, hence the 3; the value "normal" parses to NaN and counts as 0.
  const ems = () =>
    stage.page.getByText("Wit").evaluate((line) => {
      const range = new Range();
      range.selectNodeContents(line);
      const { fontSize, letterSpacing } = getComputedStyle(line);
      return (
        (range.getBoundingClientRect().width - 3 * (Number.parseFloat(letterSpacing) || 0)) /
        Number.parseFloat(fontSize)
      );
    });
  const loaded = () => [...document.fonts].filter(({ status }) => status === "loaded").map(({ family }) => family);
  await eventually(async () => String(await stage.page.evaluate(loaded))).toContain(fontFamily);
  // The sum is the widths of W, i and t, 1.444 em together. One digit of precision allows a
  // difference below 0.05, little enough to notice a fallback face with other widths.
  await eventually(ems).toBeCloseTo(0.944 + 0.222 + 0.278, 1);
});

it("fetches a face that failed, and a family that could not be declared, when the network is back", async () => {
  const stage = await open();
  // One file serves both families, since the test looks at the loading status and not at the
  // letters.
  const face = readFileSync("node_modules/@fontsource/lora/files/lora-latin-400-normal.woff2");
  // Declares a family whose file has an address of its own, encoded because of names with a space:
  // Noto Serif points to /files/Noto%20Serif.
  const sheet = (route: Route, family: string) =>
    route.fulfill({
      contentType: "text/css",
      body: `@font-face{font-family:"${family}";src:url("/files/${encodeURIComponent(family)}")}`,
    });
  const statuses = () =>
    stage.page.evaluate(() => Object.fromEntries([...document.fonts].map(({ family, status }) => [family, status])));
  await stage.serve(/fonts\/css\?family=Lora/, (route) => sheet(route, "Lora"));
  // Two kinds of failure arise here. Lora's style sheet arrives but its file doesn't, so the face
  // exists with an error; for Noto Serif the style sheet itself is refused, so there is no face to
  // ask about.
  await stage.serve(/\/files\/|Noto/, (route) => route.abort());
  const texts = ["Lora", "Noto Serif"].map((fontFamily, index) =>
    text("paragraph", [100, 100 + index * 300, 1600, 200], "<p>Wit</p>", { fontFamily }),
  );
  await stage.show(onWhite(...texts));
  await eventually(statuses).toMatchObject({ Lora: "error" });

  // These answers match requests that the aborting one matches too and have to win over it. They
  // must be in place before the event below, which sets off the new attempts.
  await stage.serve(/fonts\/css\?family=Noto/, (route) => sheet(route, "Noto Serif"));
  await stage.serve(/\/files\//, { body: face, contentType: "font/woff2" });
  await stage.page.evaluate(() => window.stage.dispatchSync(["page/back-online"]));
  await eventually(statuses).toMatchObject({ Lora: "loaded", "Noto Serif": "loaded" });
});

it("gives an embed without address the mark of its provider", async () => {
  const stage = await open();
  // With an empty url, the placeholder's img is what tells the providers apart.
  const providers = ["youtube", "vimeo", "gliffy", "googledata"];
  await stage.show(
    onWhite(
      ...providers.map((img, at) => block("embed", [at * 480, 100, 460, 400], { url: "", placeholder: { img } })),
    ),
  );
  // The call to all doesn't wait for elements to appear, so the slide has to be finished before
  // the marks are collected.
  await stage.settled();
  const marks = await stage.page.locator(".provider-mark").all();
  expect(marks).toHaveLength(providers.length);
  // A mask that didn't load leaves one even colour.
  for (const mark of marks)
    await eventually(async () => (await sharp(await mark.screenshot()).stats()).channels[0]?.stdev).toBeGreaterThan(20);
});

it("keeps a blur inside the frame, and lets a shadow fall below it", async () => {
  const stage = await open();
  // Full opacity makes the shadow dark enough to measure, and the third picture switches the same
  // shadow off as a control.
  const shadow = { enabled: true, preset: "large", opacity: 1 } as const;
  await stage.show(
    onWhite(
      picture([100, 100, 400, 400], { blur: 20 }),
      picture([800, 100, 400, 400], { shadow }),
      picture([1400, 100, 400, 400], { shadow: { ...shadow, enabled: false } }),
    ),
  );

  // The first point is 4 px left of the blurred picture's frame and must stay white. The second is
  // 40 px inside it and must be plain red, without white bleeding in from the edge. The others lie
  // 10 px above or below frames that run from 100 to 500.
  const [beside, inside, above, below, unshadowed] = await stage.colorsAt(
    [96, 200],
    [140, 150],
    [1000, 90],
    [1000, 510],
    [1600, 510],
  );
  expect([beside, inside, unshadowed].map((rgb) => rgb && nameOf(rgb))).toEqual(["white", "red", "white"]);
  // The shadow falls downwards, so the slide is darker below than above by more than 30 of 255. If
  // the upper point is missing, the bound becomes -30 and the check fails.
  expect(below?.[0]).toBeLessThan((above?.[0] ?? 0) - 30);
});

it("draws a turned, mirrored group as its members lie on the slide, with readable text", async () => {
  const stage = await open();
  await stage.show(everything, { width: 960 });
  const grouped = await stage.screenshot();
  // A group's members are drawn elsewhere in the page, so this compares two independent ways to the same picture.
  await stage.show({ ...everything, children: allBlocks(everything) }, { width: 960 });

  // Both shots have the same size, so the bound can be far tighter than in the comparison across
  // widths.
  expect(await difference(grouped, await stage.screenshot(), 960)).toBeLessThan(0.1);
});

it("draws the background image full-bleed under everything, whatever its frame and place", async () => {
  const stage = await open();
  // Of this frame only the mirroring from the negative width survives. Place, size, rotation,
  // round corners and link must have no effect once the picture is the background.
  const background = picture([500, 500, -100, 100], {
    rotation: 45,
    borderRadius: 1,
    link: { url: "https://example.org" },
  });
  await stage.show({
    ...onWhite(shape("rectangle", [0, 0, 100, 100], { fillColor: paint("black") }), background),
    backgroundImage: background.id,
  });

  // The square image covers the slide mirrored, so green is at the upper left, red at the upper
  // right and yellow at the lower left. The black shape stays on top although it comes first among
  // the children.
  expect((await stage.colorsAt([50, 50], [200, 5], [1915, 5], [5, 1075])).map(nameOf)).toEqual([
    "black",
    "green",
    "red",
    "yellow",
  ]);
  expect(await stage.page.locator("a").count()).toBe(0);
});

it("lets the slide's colour reach its edge under a drawing, and not beside a photo, where it ends between two pixels", async () => {
  const stage = await open();
  // Yellow has full green and the slide's black has none, so the green channel tells how much of
  // the slide's colour shows at the edge.
  const photo = await sharp({ create: { width: 16, height: 9, channels: 3, background: "yellow" } })
    .png()
    .toBuffer();
  // An empty drawing is transparent, so what is seen through it is the slide's own colour.
  const drawing = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="16" height="9"/>');
  const greenAtEdge = async (url: string) => {
    const background = picture([0, 0, 100, 100], { url });
    const onBlack = { ...onWhite(background), backgroundColor: paint("black"), backgroundImage: background.id };
    // At this width the last pixel column, 275, is covered to about two thirds. There a dark
    // colour under the photo would show as a line along its edge.
    await stage.show(onBlack, { width: 275.66 });
    const [[, green] = []] = await stage.colorsAt([275, 20]);
    return green;
  };
  expect(await greenAtEdge(`data:image/png;base64,${photo.toString("base64")}`)).toBeGreaterThan(220);
  expect(await greenAtEdge(`data:image/svg+xml;base64,${drawing.toString("base64")}`)).toBeLessThan(150);
});

it("keeps a filtered background on a layer of its own, and no other picture", async () => {
  const stage = await open();
  // A function, so that background and ordinary picture are two blocks with the same filter and
  // can be told apart by id.
  const filtered = () => picture([0, 0, 100, 100], { filter: { sepia: 1 } });
  const background = filtered();
  await stage.show({ ...onWhite(background, filtered()), backgroundImage: background.id });

  const layered = stage.page.locator('.position:has(img[style*="translateZ"])');
  // Reading an attribute fails when the locator matches more than one element, so this also proves
  // that the second filtered picture has no such layer.
  expect(await layered.getAttribute("data-test-id")).toBe(background.id);
});

it("follows links to slides that exist, in text, images and shapes", async () => {
  const stage = await open();
  const [there, gone] = [crypto.randomUUID(), crypto.randomUUID()];
  // The first row links to a slide that exists, the second to one that doesn't; each row has a
  // text, a picture and a shape.
  const linked = [there, gone].flatMap((slideId, row) => [
    text(
      "paragraph",
      [100, 100 + row * 400, 400, 60],
      `<p><a href="#slide-${slideId}">${row ? "gone" : "there"}</a></p>`,
    ),
    picture([600, 100 + row * 400, 200, 200], { link: { slideId } }),
    shape("rectangle", [900, 100 + row * 400, 200, 200], { link: { slideId }, body: html("Go") }),
  ]);
  await stage.show(onWhite(...linked, picture([1300, 100, 200, 200], { link: { email: "anna@example.org" } })), {
    slideIds: [there],
  });

  // The six clicks hit the three kinds of block in both rows. Only those at y 120 may be reported,
  // hence three times the same id.
  for (const y of [120, 520]) for (const x of [120, 700, 1000]) await stage.page.mouse.click(x, y);
  expect((await stage.seen()).links).toEqual([there, there, there]);
  // Dead links keep no href at all. Sorting puts # before m, so the mail link comes last.
  expect(
    await stage.page.locator("a[href]").evaluateAll((links) => links.map((link) => link.getAttribute("href")).sort()),
  ).toEqual([...Array(3).fill(`#slide-${there}`), "mailto:anna@example.org"]);
  // A link that opened a tab of its own would add a page to the context.
  expect(stage.page.context().pages()).toHaveLength(1);
});

it("draws links and the dots of lists like the words around them where the style's accent would be lost, and nowhere else", async () => {
  const stage = await open();
  const theme = expandTheme(builtInThemes.ocean);
  const point = html('<ul><li><p>On <a href="https://a.example">a.example</a></p></li></ul>');
  const place = [200, 200, 700, 100] as const;
  const wide = [100, 100, 1000, 600] as const;
  const words = () => text("paragraph", place, point);
  const table = (own: object) => block("table", wide, { cells: [[point]], ...own });
  const photo = picture(wide, { url: band });
  // The colour is set on the link itself, as an author's choice that has to outlast the automatic
  // one.
  const chosen = text("paragraph", place, point.replace("<a ", '<a style="color: red" '));

  async function seen(...given: Parameters<typeof slide>) {
    await stage.show({ ...slide(...given), theme });
    return stage.page.locator("li a").evaluate((link) => {
      const item = link.closest("p") as Element;
      // The dot is the paragraph's ::before, so its colour is read from the pseudo-element. For
      // the link and the surrounding text the second argument is undefined, which gives the
      // element's own style.
      const [own, around, dot] = [[link], [item], [item, "::before"] as const].map(
        ([element, part]) => getComputedStyle(element as Element, part as string).color,
      );
      // A colour equal to that of the surrounding text is reported as "words", which lets cases
      // with different text colours share one expectation.
      return [own, dot].map((ink) => (ink === around ? "words" : ink));
    });
  }
  const { primaryColor } = theme;
  const accent = Array(2).fill(toCss(primaryColor));
  const like = Array(2).fill("words");

  // Here the accent stands out from what lies behind it, so link and dot both keep it.
  expect({
    plain: await seen([words()]),
    "pale card": await seen([shape("rectangle", wide, { fillColor: paint("white") }), words()]),
    cell: await seen([table({})]),
  }).toEqual({ plain: accent, "pale card": accent, cell: accent });
  // Here the ground is a filled shape, a photo, a table head or the accent colour itself. In the
  // last case the table's own background has alpha 0, so the slide's colour behind it decides.
  expect({
    card: await seen([shape("rectangle", wide), words()]),
    "own background": await seen([words()], { backgroundColor: primaryColor }),
    picture: await seen([photo, words()], { backgroundImage: photo.id }),
    shape: await seen([shape("rectangle", wide, { body: point })]),
    head: await seen([table({ header: true, headerPosition: "top" })]),
    "coloured cell": await seen([table({ cellStyles: { "0,0": { background: primaryColor } } })]),
    "see-through cell": await seen([table({ background: { ...primaryColor, a: 0 } })], {
      backgroundColor: primaryColor,
    }),
  }).toEqual({
    ...{ card: like, "own background": like, picture: like, shape: like },
    ...{ head: like, "coloured cell": like, "see-through cell": like },
  });
  // The chosen red stays on the link, while the dot, which has no colour of its own, follows the
  // words.
  expect(await seen([chosen], { backgroundColor: primaryColor })).toEqual(["rgb(255, 0, 0)", "words"]);
});

it("puts all slides on one page, each in its theme and within reach of its links", async () => {
  const stage = await open();
  // The first of the four ids becomes the document's, the other three those of its slides.
  const [documentId = "", ...ids] = Array.from({ length: 4 }, () => crypto.randomUUID());
  const link = text("paragraph", [100, 100, 400, 60], `<p><a href="#slide-${ids[2]}">To the end</a></p>`);
  // The first slide has no theme and holds the link to the third; the other two are dark and
  // empty. That makes two different themes for three slides.
  const slides = ids.map((id, index) => ({
    id,
    kind: "slide",
    theme: index ? "dark" : undefined,
    showSlideNumber: true,
    children: index ? [] : [link.id],
  }));
  const entities = Object.fromEntries(
    [{ id: documentId, kind: "document", slides: ids }, link, ...slides].map((entity) => [entity.id, entity]),
  );
  await stage.page.evaluate((given) => window.stage.showPages(given as EntityMap), entities as unknown);

  // Two style elements for three slides show that slides with the same theme share one.
  await eventually(() => stage.page.locator(".slide-number").allTextContents()).toEqual(["1", "2", "3"]);
  // Those of the slides shown before leave a little later.
  await eventually(() => stage.page.locator("style[data-scope]").count()).toBe(2);
  await stage.page.getByText("To the end").click();
  // The index counts from 0, so "2" is the third slide.
  expect(await stage.page.locator(":target").getAttribute("data-slide-index")).toBe("2");
});

describe("measuring", () => {
  const spaced = expandTheme({ ...builtInThemes.ocean, paragraphSpacing: 0.5, styles: undefined });
  const words = "Nobody sleeps at the airport, but everybody does on the train";

  it("gives the size at which texts are drawn", async () => {
    const stage = await open();
    // The frames are only 10 high, so the heights compared below come from the text and not from
    // the frame. The samples cover wrapping, an empty paragraph, a list, spacing set on the block
    // and a text that sets its own width.
    const blocks = [
      text("headline-big", [0, 0, 900, 10], words),
      text("paragraph", [0, 0, 400, 10], `<p>${words}</p><p></p><ul><li><p>${words}</p></li><li><p>b</p></li></ul>`),
      text("paragraph", [0, 0, 400, 10], `<p>${words}</p><p>b</p>`, {
        paragraphSpacing: 2,
        lineHeight: 2,
        fontSize: 0.5,
        letterSpacing: 0.2,
      }),
      text("small-text", [0, 0, 10, 10], `<p>${words}<br>b</p>`, { autoResize: true }),
    ];
    await stage.show(slide(blocks, { theme: spaced }));

    const sizes = await stage.page.evaluate(
      ([given, theme]) =>
        given.map((block) => {
          const drawn = document.querySelector(`[data-uuid="${block.id}"]`) as HTMLElement;
          return {
            measured: window.stage.textSize(block, theme).map(Math.round),
            drawn: [drawn.scrollWidth, drawn.offsetHeight],
          };
        }),
      [blocks, spaced] as const,
    );
    for (const { measured, drawn } of sizes) expect(measured).toEqual(drawn);
    // Four different heights rule out a measurement that gives the same answer for every block.
    expect(new Set(sizes.map(({ drawn }) => drawn[1])).size).toBe(blocks.length);
    // The element used for measuring must be gone afterwards.
    expect(await stage.page.locator("#offscreen-canvas").count()).toBe(0);
  });

  it("finds the largest scale at which a shape's text fits, and leaves no trace", async () => {
    const stage = await open();
    await stage.show(
      slide([shape("rectangle", [0, 0, -600, 400], { body: html("<p>a</p>".repeat(5)), fontSize: 2, textFit: 0.5 })]),
    );

    const { scales, before, after } = await stage.page.evaluate(() => {
      const area = document.querySelector(".text-in-shape") as HTMLElement;
      // Scales go down in steps of 0.05 to the largest that fits. Five lines need 480 px: one
      // pixel less gives 0.95, and the area's own 320 px give 320 / 480 = 0.667, so 0.65. A height
      // of 3 stops at the lowest step, 0.05, while a height of 0 gives 1.
      const fit = (height?: number) => window.stage.fitFontScale(area.firstElementChild as HTMLElement, { height });
      // Declarations are split and sorted, because setting a style and putting it back may change
      // their order without changing the result.
      const styles = () =>
        [area, ...area.children].map((element) => element.getAttribute("style")?.split(/; ?/).sort());
      const before = styles();
      return {
        before,
        scales: [fit(480), fit(479), fit(), fit(3), fit(0), window.stage.fitFontScale(document.body)],
        after: styles(),
      };
    });
    // Five lines of 96 px; the text area is 320 px high.
    expect(scales).toEqual([1, 0.95, 0.65, 0.05, 1, 1]);
    expect(after).toEqual(before);
  });

  it.each([0, 30, 180])("restyles a text turned by %i degrees without moving its first word", async (rotation) => {
    const stage = await open();
    const block = text("paragraph", [700, 400, 500, 51], `<p><span style="font-size:0.5em">${words}</span></p>`, {
      rotation,
    });
    // An empty element at the wrapper's start marks its upper left corner and turns with it,
    // whereas the wrapper's own bounding box would give the corner of the upright box around it.
    // Absolute position keeps the mark from pushing the text.
    const corner = () =>
      stage.page.locator(".position").evaluate((wrapper) => {
        const { x, y } =
          wrapper
            .insertAdjacentElement(
              "afterbegin",
              Object.assign(document.createElement("i"), { style: "position:absolute" }),
            )
            ?.getBoundingClientRect() ?? {};
        return [x, y].map((value) => Math.round(value ?? 0));
      });
    await stage.show(slide([block]));
    const before = await corner();

    // A block turns about its centre, so a taller frame alone would shift the first word. At 180
    // degrees that corner is seen at 1200, 451, the frame's lower right, so the frame has to grow
    // upwards from there.
    const restyled = await stage.page.evaluate((given) => window.stage.restyleBlock(given, { fontSize: 2 }), block);
    await stage.show(slide([restyled]));

    expect(await corner()).toEqual(before);
    // Frame values are fractions of the slide, hence the factor 1080. The height started at 51, so
    // the restyling really made the text grow.
    expect((restyled.frame.yEnd - restyled.frame.yStart) * 1080).toBeGreaterThan(500);
  });

  it("adapts slides to a theme: only the first version shrinks for a wide font", async () => {
    const stage = await open();
    // Local fonts stand in for the family, so the widths don't depend on the network.
    await stage.serve(/fonts\/css/, {
      contentType: "text/css",
      body: '@font-face{font-family:"Noto Sans";src:local("DejaVu Sans"),local("Liberation Sans");size-adjust:70%}',
    });
    await stage.show(
      slide([
        text("paragraph", [0, 0, 500, 50], words, { fontFamily: "Noto Sans" }),
        text("paragraph", [0, 0, 500, 50], words),
      ]),
    );
    await stage.page.evaluate(() =>
      window.stage.installFontFaces(document, [
        {
          id: "",
          type: "google",
          fontFamily: "Noto Sans",
          variants: [{ name: "", weight: 400, style: "normal", files: [] }],
        },
      ]),
    );
    const source = slide([text("paragraph", [0, 0, 500, 50], words), text("headline-medium", [0, 0, 500, 50], words)], {
      notes: html("Secret"),
    });
    const target = {
      ...defaultTheme,
      name: "Target",
      styles: { paragraph: { fontSize: 0.8 }, "headline-medium": { fontSize: 1 } },
    };

    // Each version returns a list with one slide for the one given, so flattening yields the three
    // results in order.
    const [first, second, third] = await stage.page.evaluate(
      ([theme, given]) =>
        ([1, 2, 3] as const).flatMap((version) => window.stage.adaptSlidesToTheme(theme, { version, slides: [given] })),
      [target, source] as const,
    );
    const sizes = (adapted = source) =>
      adapted.children.map((child) => ("fontSize" in child ? child.fontSize : undefined));
    // The theme asks for 0.8, and the first version must go at least 4 per cent lower, below
    // 0.768. The second sets only the headline's size, and the third leaves both sizes to the
    // theme.
    expect(sizes(first)[0]).toBeLessThan(0.8 * 0.96);
    expect([sizes(second), sizes(third)]).toEqual([
      [undefined, 1.2],
      [undefined, undefined],
    ]);
    // The notes of the source slide don't come along.
    expect([first?.notes, first?.theme.name]).toEqual([undefined, "Target"]);
  });
});

it("walks a long list of thumbnails by pointer and keys, and follows the document's changes", async () => {
  const { page } = await open();
  const deck = deckOf(40);
  // Loading again with the same document id is how the test delivers a change to the deck that is
  // already open.
  const load = (entities: EntityMap) =>
    page.evaluate((given) => window.stage.openDeck(...(given as [string, EntityMap])), [
      deck.documentId,
      entities,
    ] as unknown);
  const shownTitle = () => page.locator(".current-slide .headline-big").textContent();
  await load(deck.entities);

  // Without exact, the name would also match slides 30 to 39.
  await page.getByRole("option", { name: "Slide 3", exact: true }).click();
  await eventually(shownTitle).toBe("Stop number 3");
  await page.keyboard.press("End");
  await eventually(shownTitle).toBe("Stop number 40");

  // Only the title of the last slide contains this text; everything else passes through unchanged.
  const rename = (entity: Entity) =>
    "body" in entity && entity.body?.includes("number 40") ? { ...entity, body: html("Port Ansel") } : entity;
  await load(mapValues(deck.entities, rename));
  // The last slide stays selected across the reload, and its thumbnail shows the new title.
  await eventually(() => page.getByRole("option", { selected: true }).textContent()).toContain("Port Ansel");
  // The thumbnail of slide 3 has left the page now that the list stands at its end, so a long deck
  // doesn't keep all of them drawn.
  expect(await page.getByText("Stop number 3", { exact: true }).count()).toBe(0);
});
