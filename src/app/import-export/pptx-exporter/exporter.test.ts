// @vitest-environment happy-dom
import type { Loaders } from "app/import-export/pptx-exporter/context";
import { readParagraphs } from "app/import-export/pptx-exporter/paragraphs";
import { pathGeometry } from "app/import-export/pptx-exporter/paths";
import { exportPresentation } from "app/import-export/pptx-exporter/presentation";
import { strFromU8, unzipSync } from "fflate";
import { BLACK, isReadable, toHex, toRgb } from "lib/color";
import { documentId, entityMap, html, id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { builtInThemes } from "model/theme/core";
import type { Block, ResolvedTheme, SlideEntity } from "model/types";
import { describe, expect, it } from "vitest";

const red = { r: 255, g: 0, b: 0, a: 1 };
const blue = { r: 0, g: 0, b: 255, a: 1 };
const PHOTO = "https://pictures.example/a.png";

const loaders: Loaders = {
  // An address with "gone" in it stands for a picture that fails to load. The ratio of 2 matters
  // to the crop expected of the zoomed picture.
  picture: async ({ url }) => {
    if (url.includes("gone")) throw new Error("Not found");
    return { bytes: new Uint8Array([1]), extension: "png", ratio: 2 };
  },
  posterUrl: async () => PHOTO,
  // Letters bolder than 500 are a tenth wider, so a text can be seen to need more room when its
  // weight is raised.
  textWidth: async (_, { weight }) => (weight > 500 ? 110 : 100),
  // Only one file exists, so the other variants of that family, and other families, have to be
  // left out.
  fontFile: async (name) => (name === "RobotoSlab-regular.fntdata" ? new Uint8Array([2]) : undefined),
};

/** Two slides; the first has the blocks, with the ids 11, 12 and so on. */
async function exported(given: readonly object[], slide?: Partial<SlideEntity>) {
  // In EMU this is 914400, 514350, 3657600 and 1028700, the numbers that the expectations below
  // repeat: each px is 4762.5.
  const frame = pixelFrame(192, 108, 768, 216);
  // A block's own properties come last and can replace the frame. The ids follow the order given,
  // which lets a slide refer to a block by its position.
  const blocks = given.map((own, index) => ({ id: id(11 + index), kind: "block", frame, ...own }) as Block);
  // The second slide is empty: it serves as the target of links and shows that settings of the
  // first don't spill over.
  const entities = entityMap(
    { id: documentId, kind: "document", slides: [id(2), id(3)] },
    { id: id(2), kind: "slide", children: blocks.map((block) => block.id), ...slide },
    { id: id(3), kind: "slide", children: [] },
    ...blocks,
  );
  // The angle brackets in the title would break the XML if they were written unescaped.
  const request = { documentId, entities, title: "Q3 <review>", fonts: [], embedFonts: true };
  const { file, errors } = await exportPresentation(request, loaders);
  const parts = unzipSync(new Uint8Array(await file.arrayBuffer()));
  // A part that doesn't exist reads as empty text. Expectations that something is absent would
  // then pass, so they need a positive one beside them.
  const part = (path: string) => strFromU8(parts[path] ?? new Uint8Array());
  return { parts, part, errors, slide: part("ppt/slides/slide1.xml"), links: part("ppt/slides/_rels/slide1.xml.rels") };
}

const text = (body: string, own?: object) => ({ type: "text", textStyle: "paragraph", body, ...own });
const shape = (shapeType: string, own?: object) => ({ type: "shape", shapeType, ...own });
const image = (own?: object) => ({ type: "image", url: PHOTO, ...own });
/**
 * The comma in the number has to be understood as a separator: the chart must hold 1500.
 */
const chart = (chartType: string, own?: object) => ({ type: "chart", chartType, data: [["A", "1,500"]], ...own });

describe("rich text", () => {
  // Puts each paragraph into a short list: first its level and marker, where "more" is a further
  // paragraph of the same item, then each run's text followed by the values of its format.
  const shown = (markup: string) =>
    readParagraphs(html(markup)).map(({ runs, list }) => [
      ...(list ? [`${list.level} ${list.marker ?? "more"}`] : []),
      ...runs.map((run) => (run === "line-break" ? "⏎" : [run.text, ...Object.values(run.format)].join(" ").trim())),
    ]);

  // Sizes in em multiply through the nesting: 0.25em inside 2em is 0.5, and the size returns to 2
  // after the inner span. Empty input still gives one paragraph, and a lone line break in a
  // paragraph gives no runs. An indent class of 2 means level 3.
  it.each([
    ["", [[]]],
    ["<p>a<br>b</p><p><br></p>", [["a", "⏎", "b"], []]],
    [
      '<p><span style="font-size:2em">a<b><span style="font-size:0.25em">b</span></b>c</span>d</p>',
      [["a 2", "b 0.5 700", "c 2", "d"]],
    ],
    [
      '<ol><li><p>a</p><p>b</p><ul data-checked="true"><li>c</li></ul></li><li class="ql-indent-2">d</li></ol>',
      [
        ["1 number", "a"],
        ["1 more", "b"],
        ["2 checked", "c"],
        ["3 number", "d"],
      ],
    ],
  ])("%s", (markup, expected) => expect(shown(markup)).toEqual(expected));
});

// Each row has a name, a block and pieces that its slide must contain. In the first, sizes are in
// hundredths of a point: 30 points are 3000, and a line height of 1.5 makes 4500. When the letters
// get wider, a right-aligned box grows to the left: 508406 + 4063594 is the same right edge as
// 914400 + 3657600. The arrow, 16 px high from 100, becomes a line at 108 px, which is 514350. The
// zoomed picture is drawn at 1600 by 800 in a square of 400, so a quarter of its width and half
// its height show.
it.each<[string, object, ...string[]]>([
  [
    "a text",
    text('<p>a &amp; \u0008b</p><p><span style="color:rgba(255,0,0,0.5)">c</span></p>', {
      ...{ fontSize: 2, fontWeight: 400, lineHeight: 1.5, paragraphSpacing: 1, opacity: 0.8, rotation: -90 },
    }),
    '<a:xfrm rot="16200000"><a:off x="914400" y="514350"/><a:ext cx="3657600" cy="1028700"/>',
    "<a:t>a &amp; b</a:t>",
    'sz="3000" b="0"',
    '<a:spcPts val="4500"/></a:lnSpc><a:spcBef><a:spcPts val="3000"/>',
    '"FF0000"><a:alpha val="40000"/>',
  ],
  [
    "a list in a list",
    text("<ol><li>a<ol><li>b</li></ol></li></ol>"),
    'lvl="1"',
    '<a:buAutoNum type="alphaLcPeriod"/>',
  ],
  [
    "a text whose letters get bolder into a box with room for them",
    text("<p>a</p>", { fontWeight: 500, textAlign: "right" }),
    '<a:off x="508406" y="514350"/><a:ext cx="4063594"',
  ],
  ["a text as wide as its words", text("<p>a</p>", { autoResize: true }), 'wrap="none"', "<a:spAutoFit/>"],
  [
    "a huge text",
    text("<p>a</p>", { fontSize: 1e9, frame: pixelFrame(0, 0, 1e12, 1) }),
    'sz="400000"',
    'cx="1073741824"',
  ],
  [
    "a rounded rectangle",
    shape("rectangle", { cornerRadius: 0.5, border: true, fillGradient: { start: red, stop: blue, angle: 45 } }),
    'fmla="val 40000"',
    '<a:lin ang="18900000"',
    '<a:ln w="4763">',
  ],
  ["a border without width", shape("ellipse", { border: true, borderWidth: 0 }), "<a:ln><a:noFill/></a:ln>"],
  [
    "an arrow",
    shape("arrow-line2", { frame: pixelFrame(0, 100, 400, 16) }),
    'y="514350"/><a:ext cx="1905000" cy="0"/>',
    '<a:ln w="76200">',
    '<a:headEnd type="none"/><a:tailEnd type="triangle"/>',
  ],
  [
    "a zoomed picture",
    image({
      frame: pixelFrame(0, 0, 400, 400),
      scale: 2,
      focalPoint: { x: 0, y: 100 },
      opacity: 0.25,
      borderRadius: 1,
    }),
    '<a:srcRect l="0" t="50000" r="75000" b="0"/>',
    'amt="25000"',
    'prst="ellipse"',
  ],
  ["a mirrored picture", image({ frame: pixelFrame(400, 0, -400, 200) }), '<a:xfrm flipH="1"><a:off x="0"'],
  [
    "a table",
    {
      type: "table",
      cells: [["<p>a</p><p>b</p>"], ["<p>c</p>"]],
      header: true,
      headerPosition: "bottom",
      headerBackground: red,
    },
    'lastRow="1"',
    '"FF0000"/></a:solidFill></a:tcPr></a:tc></a:tr></a:tbl>',
    "</a:p><a:p>",
  ],
  [
    "the borders of a translucent stripe in a colour of its own",
    {
      ...{ type: "table", cells: [["<p>a</p>"], ["<p>b</p>"]], borders: true, borderColor: { ...blue, a: 0.5 } },
      ...{ alternateRows: true, alternateBackground: { ...red, a: 0.2 } },
    },
    '<a:lnL w="9525"><a:solidFill><a:srgbClr val="7E64E5"/>',
  ],
  ["a recording", { type: "clip" }, "We don't support exporting this element yet.", "Learn more"],
  ["a small recording", { type: "clip", frame: pixelFrame(0, 0, 90, 90) }, "<a:t>Unsupported</a:t>"],
  [
    "a page whose picture is gone",
    { type: "embed", url: "https://a.example/x", thumbnails: [{ href: "https://gone.example" }] },
    "<a:t>a.example</a:t>",
  ],
])("writes %s", async (_, block, ...expected) => {
  const { slide, errors } = await exported([block]);
  // A block that fails is left out and reported, so this check shows the cause before a missing
  // piece does.
  expect(errors).toEqual([]);
  for (const piece of expected) expect(slide).toContain(piece);
});

/**
 * The format stands second because the first cell of a row is its label and the numbers follow.
 */
const formats = (format: object) => ({ formats: [{}, format] });

// A hole of 0.95 is held at 90 percent. The percent sign is quoted in the format, as a bare one
// would make the spreadsheet multiply by 100. In the short form, the comma after the digits
// divides by 1000, which the k then names.
it.each<[string, object, ...string[]]>([
  ["pie", {}, "<c:pieChart>", '<c:legendPos val="b"/>', "<c:v>1500</c:v>"],
  ["pie", { showCategoryLabels: false, showLegend: true }, '<c:legendPos val="b"/>'],
  ["pie", { doughnut: true, holeSize: 0.95 }, "<c:doughnutChart>", '<c:holeSize val="90"/>'],
  ["stack-horizontal-bar", { scaleMax: 0.5 }, '<c:barDir val="bar"/><c:grouping val="stacked"/>', '<c:max val="0.5"/>'],
  ["stack-area", { colors: [red] }, '<c:areaChart><c:grouping val="stacked"/>', '"FF0000"><a:alpha val="75000"/>'],
  ["line", { showDots: true }, '<a:ln w="25400">', '<c:symbol val="circle"/><c:size val="5"/>', '<c:smooth val="1"/>'],
  [
    "line",
    { data: [["A", "5", "2"]], lineLabelPlacement: "above-below", labelColor: "auto", colors: [red, blue] },
    "</c:marker><c:dLbls><c:numFmt",
    '</c:marker><c:dLbls><c:dLbl><c:idx val="0"/>',
    '<c:dLblPos val="b"/>',
  ],
  ["bar", formats({ decimals: 2, locale: "de" }), 'formatCode="###,###,###,###,###,###,##0.00"'],
  ["bar", formats({ kind: "percentage", multiplier: 0.01 }), "##0&quot;%&quot;"],
  [
    "bar",
    formats({ kind: "currency", style: "short-form" }),
    "[&gt;=1000]&quot;$&quot;####################0,&quot;k&quot;;",
  ],
  ["bar", { formats: [{}, { kind: "currency" }, {}] }, '<c:numFmt formatCode="General"'],
])("writes a %s chart with %j", async (chartType, own, ...expected) => {
  const { part } = await exported([chart(chartType, own)]);
  for (const piece of expected) expect(part("ppt/charts/chart1.xml")).toContain(piece);
});

it("gives a chart the workbook that it refers to, with gaps where there is no number", async () => {
  // One cell isn't a number and one is empty: neither may turn into a 0.
  const data = [
    ["A & B", "1", "x"],
    ["C", "", "4"],
  ];
  const { parts, part } = await exported([chart("line", { data, seriesNames: ["North", "South"] })]);
  // The workbook is an archive inside the archive, so it is unpacked a second time.
  const book = unzipSync(parts["ppt/embeddings/workbook1.xlsx"] ?? new Uint8Array());
  // Takes the address of a cell and the first text after it. A cell written without a value would
  // be paired with the text of the next one, so gaps must have no text and no such cell.
  const cells = strFromU8(book["xl/worksheets/sheet1.xml"] ?? new Uint8Array()).matchAll(/<c r="(\w+)".*?>([^<>]+)</g);
  expect([...cells].map(([, at, value]) => `${at} ${value}`).join()).toBe(
    "B1 North,C1 South,A2 A &amp; B,B2 1,A3 C,C3 4",
  );
  // Each series refers to its name, its labels and its values. The first three references are
  // those of the first series, so the second one's remain.
  expect(
    part("ppt/charts/chart1.xml")
      .match(/Sheet1![^<]+/g)
      ?.slice(3),
  ).toEqual(["Sheet1!$C$1", "Sheet1!$A$2:$A$3", "Sheet1!$C$2:$C$3"]);
});

it("links to pages and slides, and leaves out links that lead nowhere or run something", async () => {
  // In order: a page, a slide that exists, a slide that doesn't, and a script. The ampersand is
  // escaped once for HTML here, and must be escaped once in the relationships too.
  const addresses = ["https://a.example/?b=1&amp;c=2", `#slide-${id(3)}`, `#slide-${id(99)}`, "javascript:alert(1)"];
  const { slide, links } = await exported([
    text(addresses.map((href) => `<p><a href="${href}">x</a></p>`).join("")),
    image({ url: "data:image/svg+xml,<svg/>", link: { url: "https://vector.example" } }),
  ]);
  // Two of the four addresses in the text remain, and the picture adds none.
  expect(slide.match(/<a:hlinkClick/g)).toHaveLength(2);
  expect(links).toContain('Target="https://a.example/?b=1&amp;c=2" TargetMode="External"');
  // The target is relative to the slide's own folder; id 3 is the second slide.
  expect(links).toContain('Target="slide2.xml"');
  // The relationships are searched because a refused address could linger there without any
  // element using it.
  expect(links).not.toMatch(/javascript|vector/);
});

it("writes links and markers in the theme's accent, and in the colour of their words where that would be lost", async () => {
  // A link inside a list item shows the colour of the marker and of the link at once.
  const point = '<ul><li><a href="https://a.example">a</a></li></ul>';
  const blocks = [text(point), shape("rectangle", { body: point }), { type: "table", cells: [[point]] }];
  const { primaryColor, styles } = builtInThemes.ocean as ResolvedTheme;
  // Gives the colour of the first marker and that of the first run. No marker colour means that
  // the marker follows its text.
  const inks = async (block: object, own?: Partial<SlideEntity>) => {
    const { slide } = await exported([block], { theme: "ocean", ...own });
    return [/<a:buClr><a:srgbClr val="(\w+)/, /<a:r><a:rPr.*?srgbClr val="(\w+)/].map((ink) => ink.exec(slide)?.[1]);
  };
  const [accent, words, onShapes] = [primaryColor, styles.paragraph.color, styles.shape.textColor].map((ink) =>
    toHex(ink)?.slice(1).toUpperCase(),
  );
  // The shape is the exception: its words have their own colour on its fill, so neither marker nor
  // link takes the accent.
  expect(await Promise.all(blocks.map((block) => inks(block)))).toEqual([
    [accent, accent],
    [undefined, onShapes],
    [accent, accent],
  ]);
  // On a slide in the accent colour itself, an accent link would vanish, so the paragraph's colour
  // is used.
  expect(await inks(text(point), { backgroundColor: primaryColor })).toEqual([undefined, words]);
  // The only row is the header, so the header's text colour must win over the accent.
  const head = { type: "table", cells: [[point]], header: true, headerPosition: "top" };
  expect(await inks(head)).toEqual([undefined, toHex(styles.table.headerTextColor)?.slice(1).toUpperCase()]);
});

it("keeps a slide's background, number, notes and being skipped", async () => {
  // The background picture is the second block, hence id 12. Its rotation of 30 degrees is there
  // to be ignored.
  const { slide, part } = await exported([text("<p>a</p>"), image({ rotation: 30 })], {
    ...{ backgroundImage: id(12), backgroundColor: red, showSlideNumber: true, visibility: "hidden" },
    notes: html("<p>Say this</p><ul><li>then that</li></ul>"),
  });
  expect(slide).toMatch(/show="0".*<p:bgPr><a:solidFill><a:srgbClr val="FF0000"/);
  // The picture fills the slide without a rotation, and comes before the text because later shapes
  // lie on top.
  expect(slide).toMatch(
    /<a:xfrm><a:off x="0" y="0"\/><a:ext cx="9144000" cy="5143500"\/>.*<\/p:pic><p:sp>.*"slidenum"/,
  );
  expect(part("ppt/notesSlides/notesSlide1.xml")).toMatch(/Say this.*<a:buChar.*then that/);
  expect(part("ppt/slides/slide2.xml")).not.toMatch(/show=|slidenum/);
});

it("writes a slide's number in a colour that can be read on the slide's own background", async () => {
  const { slide } = await exported([], { showSlideNumber: true, backgroundColor: BLACK });
  const [, ink] = /"slidenum".*?srgbClr val="(\w+)"/.exec(slide) ?? [];
  // If no colour is found or it can't be read, black takes its place, which fails on the black
  // ground.
  expect(isReadable(toRgb(`#${ink}`) ?? BLACK, BLACK)).toBe(true);
});

it("loses only the blocks that fail, and says which", async () => {
  // The first can't be loaded and the second has an incomplete frame. The last two are the same
  // picture, which must be stored once.
  const { slide, errors, parts } = await exported([
    image({ url: "https://gone.example/a.png" }),
    shape("ellipse", { frame: { xStart: "left" } }),
    image(),
    image(),
  ]);
  // Sorted, so that the order in which failures are reported doesn't matter.
  expect(errors.map(({ blockId }) => blockId).sort()).toEqual([id(11), id(12)]);
  expect(slide.match(/<p:pic>|<p:sp>/g)).toEqual(["<p:pic>", "<p:pic>"]);
  expect(Object.keys(parts).filter((path) => path.includes("media"))).toHaveLength(1);
});

it("embeds the fonts in use for which there is a file", async () => {
  const { part } = await exported([text("<p>a</p>", { fontFamily: "Roboto Slab" })]);
  // The family closes right after its regular variant, which shows that no reference is written
  // for a variant without a file.
  expect(part("ppt/presentation.xml")).toMatch(
    /<p:embeddedFontLst><p:embeddedFont><p:font typeface="Roboto Slab"\/><p:regular r:id="\w+"\/><\/p:embeddedFont><\//,
  );
});

// Closing a path returns to its start, so "l 5 0" ends at 15,10. T mirrors the last control point,
// 10,0, at 10,10 and gets 10,20. Arcs become one curve per quarter turn, whose control points lie
// about 0.55 of the radius along: 27.6 of 50, hence 22 and 28. The sweep flag decides to which
// side the arc bends.
it.each([
  ["m 10 10 h 20 v 20 z l 5 0", "10,10 30,10 30,30 15,10"],
  ["M 0 0 Q 10 0 10 10 T 20 20", "0,0 10,0 10,10 10,20 20,20"],
  ["M 0 50 A 50 50 0 0 1 100 50", "0,50 0,22 22,0 50,0 78,0 100,22 100,50"],
  ["M 0 50 A 50 50 0 0 0 50 0", "0,50 28,50 50,28 50,0"],
])("follows the path %s", (path, expected) => {
  // Control points are matched as well as ends. Coordinates are written in thousandths of the
  // path's units, so they are divided by 1000 and rounded.
  const points = [...pathGeometry(path, [0, 0, 100, 100]).matchAll(/x="(-?\d+)" y="(-?\d+)"/g)];
  expect(points.map(([, ...pair]) => pair.map((value) => Math.round(Number(value) / 1000)).join()).join(" ")).toBe(
    expected,
  );
});
