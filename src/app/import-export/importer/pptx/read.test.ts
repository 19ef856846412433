// @vitest-environment happy-dom
import {
  cell,
  design,
  EMU_PER_PX,
  graphic,
  group,
  imported,
  type Parts,
  page,
  paragraph,
  picture,
  place,
  pptxFile,
  presentation,
  preset,
  rels,
  run,
  type SlideSource,
  shape,
  solid,
  table,
  words,
  xfrm,
} from "app/import-export/importer/pptx/fixtures";
import { typefaceToFont } from "app/import-export/importer/pptx/fonts";
import { toHex } from "lib/color";
import { minX, minY, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import type { Block, FontFamily, ImageBlock, ShapeBlock, TableBlock, TextBlock } from "model/types";
import sharp from "sharp";
import { describe, expect, it } from "vitest";

/**
 * Channels run from 0 to 255 and alpha from 0 to 1, the form in which blocks hold their colours.
 */
const RED = { r: 255, g: 0, b: 0, a: 1 };
/**
 * The fixtures' theme colour `accent1`, #4472c4, which the tests expect wherever a shape, table or
 * style refers to it.
 */
const ACCENT = { r: 68, g: 114, b: 196, a: 1 };
/**
 * A plain red rectangle at the given place. Tests about position use it because it becomes exactly
 * one block, with no text to add another.
 */
const box = (transform: string) => shape(transform + preset("rect") + solid("FF0000"));
const scheme = (name: string, modifiers = "") => `<a:schemeClr val="${name}">${modifiers}</a:schemeClr>`;
/**
 * A picture element names its image by relationship id, here `image`, and the target is relative
 * to the part that holds the relationship, hence the `../`.
 */
const withImage = { related: { image: ["image", "../media/a.png"] } } as const;
const media = { "ppt/media/a.png": "", "ppt/media/a.emf": "" };

/**
 * Imports a file of one slide. It throws where nothing came back, so that a test fails here and
 * not later on an undefined slide.
 */
async function slideOf(source: SlideSource, parts?: Parts) {
  const [slide] = await imported(pptxFile([source], parts));
  if (!slide) throw new Error("No slide.");
  return slide;
}

/**
 * `shapes` is spread last and so wins over any in `source`. The type argument is only a cast: a
 * test that asks for a `TextBlock` gets whatever block the importer made.
 */
async function blocksOf<Some extends Block = Block>(shapes: string, source?: SlideSource, parts?: Parts) {
  return (await slideOf({ ...source, shapes }, parts)).blocks.map(({ block }) => block as Some);
}

/**
 * Gives left, top, width and height in whole pixels of a 1920 by 1080 slide. The minimum is taken
 * of each axis, so a mirrored frame, whose start lies right of its end, gives the same numbers.
 * Adding 0 turns a rounded -0 into 0, which `toEqual` would otherwise tell apart. No block gives
 * an empty list.
 */
function pixels(block: Block | undefined): readonly number[] {
  const rect = block && rectToUnits(block.frame);
  return rect ? [minX(rect), minY(rect), rectWidth(rect), rectHeight(rect)].map((px) => Math.round(px) + 0) : [];
}

describe("places", () => {
  const member = box(xfrm([0, 0, 100, 50]));
  // The third list of `xfrm` is the group's inner coordinate space. Here 200 by 100 inner units
  // fill 400 by 200 pixels, so members double in size and start from (400, 400).
  const around = (attributes: string, members = member) =>
    group(xfrm([400, 400, 400, 200], attributes, [0, 0, 200, 100]), members);
  // Angles in the file are 60000ths of a degree, so 5400000 is 90. In the turned group the
  // member's centre (500, 450) lies (-100, -50) from the group's centre (600, 500). A quarter turn
  // makes that (50, -100), a centre of (650, 400), and thus a left top of (550, 350) for the
  // unturned 200 by 100 frame. Mirroring moves the centre to (700, 450) instead and reverses the
  // member's own angle, from 30 to 330.
  it.each([
    ["a turned shape", box(xfrm([0, 0, 960, 540], 'rot="-5400000"')), [0, 0, 960, 540], 270, false],
    ["a mirrored shape", box(xfrm([0, 0, 960, 540], 'flipH="1"')), [0, 0, 960, 540], undefined, true],
    ["a member", around(""), [400, 400, 200, 100], undefined, false],
    ["a member of a turned group", around('rot="5400000"'), [550, 350, 200, 100], 90, false],
    [
      "a turned member of a mirrored group",
      around('flipH="1"', box(xfrm([0, 0, 100, 50], 'rot="1800000"'))),
      [600, 400, 200, 100],
      330,
      true,
    ],
    [
      "a member of a member",
      around("", group(xfrm([100, 50, 100, 50], "", [0, 0, 200, 100]), member)),
      [600, 500, 100, 50],
      undefined,
      false,
    ],
    [
      "a member of a group without extent",
      group(xfrm([9, 9, 0, 0], "", [0, 0, 0, 0]), member),
      [0, 0, 100, 50],
      undefined,
      false,
    ],
  ])("%s", async (_, shapes, expected, rotation, isMirrored) => {
    // Every case yields one block: a group leaves none of its own, only its members with the
    // group's transform worked into them.
    const [block] = await blocksOf(shapes);
    // Mirroring shows only in the order of the frame's ends, so it is checked apart from the
    // pixels. An unturned block has a rotation of undefined, not 0.
    expect([pixels(block), block?.rotation, block && block.frame.xStart > block.frame.xEnd]).toEqual([
      expected,
      rotation,
      isMirrored,
    ]);
  });

  it("stretches a slide of 4:3, but neither its letters nor its pictures", async () => {
    const shapes = box(xfrm([720, 0, 720, 540])) + picture("image", xfrm([0, 0, 720, 540])) + shape(place, words("a"));
    // This slide is 1440 by 1080 pixels, so widths have to grow by 4/3 to fill 1920 while heights
    // stay as they are.
    const [half, image, text] = await blocksOf(shapes, withImage, {
      ...media,
      "ppt/presentation.xml": presentation(1, [1440, 1080]),
    });
    // The box goes from 720 to 960 in both left and width. The picture's place also becomes 960
    // wide, but the picture keeps its 720 and is centred there, which leaves (960 - 720) / 2 = 120
    // on the left.
    expect([pixels(half), pixels(image)]).toEqual([
      [960, 0, 960, 540],
      [120, 0, 720, 540],
    ]);
    // Sizes are in units of 20 points, as 24 points give 1.2 in a later test. The 0.9 is therefore
    // 18 points, where stretching by 4/3 would have given 1.2.
    expect(text).toMatchObject({ fontSize: 0.9 });
  });
});

describe("shapes", () => {
  // `lumMod` multiplies the HSL lightness and `lumOff` adds to it: accent1 has about 0.52, and
  // 0.52 × 0.4 + 0.6 gives the 0.81 of #b4c7e7. A hue of 7200000 is 120 degrees, and percentages
  // are read both as `100%` and as 100000ths. A system colour takes the value last stored in the
  // file.
  it.each([
    [scheme("accent1", '<a:lumMod val="75000"/>'), "#2f5597"],
    [scheme("accent1", '<a:lumMod val="40000"/><a:lumOff val="60000"/>'), "#b4c7e7"],
    [scheme("tx2"), "#44546a"],
    ['<a:hslClr hue="7200000" sat="100%" lum="50000"/>', "#00ff00"],
    ['<a:prstClr val="dkBlue"/>', "#00008b"],
    ['<a:sysClr val="windowText" lastClr="010203"/>', "#010203"],
  ])("reads the colour %s", async (color, hex) => {
    // Case is levelled before comparing, so the test doesn't depend on how `toHex` writes its
    // letters.
    const [block] = await blocksOf<ShapeBlock>(shape(`${place}${preset("rect")}<a:solidFill>${color}</a:solidFill>`));
    expect(toHex(block?.fillColor)?.toLowerCase()).toBe(hex);
  });

  // A block has one fill colour, so the two colours of a pattern are mixed by the share that the
  // foreground covers. With 20% black on white that is 0.8 × 255 = 204, or cc; the diagonal lines
  // count as about a third black.
  it.each([
    ["pct20", "#cccccc"],
    ["ltUpDiag", "#ababab"],
  ])("gives a pattern of black on white, %s, the grey that it seems to have", async (pattern, hex) => {
    const colors = '<a:fgClr><a:srgbClr val="000000"/></a:fgClr><a:bgClr><a:srgbClr val="FFFFFF"/></a:bgClr>';
    const fill = `<a:pattFill prst="${pattern}">${colors}</a:pattFill>`;
    const [block] = await blocksOf<ShapeBlock>(shape(place + preset("rect") + fill));
    expect(toHex(block?.fillColor)?.toLowerCase()).toBe(hex);
  });

  // The style refers to the theme for line, fill and text colour. The text colour `lt1` is what
  // the later check for a red channel of 255 relies on.
  const style = `<p:style><a:lnRef idx="2">${scheme("accent1")}</a:lnRef><a:fillRef idx="1">${scheme("accent1")}</a:fillRef><a:fontRef idx="minor">${scheme("lt1")}</a:fontRef></p:style>`;
  // Each part is settled by itself. An own `noFill` is a decision and gives a transparent fill,
  // not the style's. An own line without a width comes out at 1, not at the style's 2. A line with
  // `noFill` loses colour and width together, even though it states a width.
  it.each([
    ["", [ACCENT, ACCENT, 2]],
    [`<a:noFill/><a:ln>${solid("FF0000")}</a:ln>`, [expect.objectContaining({ a: 0 }), RED, 1]],
    [`${solid("FF0000")}<a:ln w="25400"><a:noFill/></a:ln>`, [RED, undefined, undefined]],
  ])("takes from its style what %j leaves open", async (own, expected) => {
    const [block] = await blocksOf<ShapeBlock>(shape(place + preset("ellipse") + own, words("In"), { style }));
    expect([block?.fillColor, block?.borderColor, block?.borderWidth]).toEqual(expected);
    // An ellipse has a counterpart in the editor, so its words go into the shape's own body and
    // don't become a second block.
    expect(block).toMatchObject({ shapeType: "ellipse", textColor: { r: 255 }, body: expect.stringContaining("In") });
  });

  // Rotation is clockwise from pointing right, so a line from the top left to the bottom right of
  // a square has 45. An arrow at the start only is turned round, 45 + 180 = 225, because a single
  // arrow points to its line's end. An end element without a type still counts as an arrow; only
  // `none` removes it.
  it.each([
    ["", "", "plain-line2", 45],
    ["", "<a:tailEnd/>", "arrow-line2", 45],
    ["", '<a:headEnd type="triangle"/><a:tailEnd type="none"/>', "arrow-line2", 225],
    ['flipV="1"', "<a:tailEnd/>", "arrow-line2", 315],
    ['rot="5400000"', "<a:tailEnd/>", "arrow-line2", 135],
    ["", "<a:headEnd/><a:tailEnd/>", "double-arrow-line2", 45],
  ])("points a line with %j and %j", async (attributes, ends, shapeType, rotation) => {
    const line = shape(
      `${xfrm([0, 0, 300, 300], attributes)}${preset("straightConnector1")}<a:ln>${solid("FF0000")}${ends}</a:ln>`,
    );
    // The angle is computed from fractions of the slide, hence the comparison with a tolerance.
    expect(await blocksOf(line)).toMatchObject([{ shapeType, rotation: expect.closeTo(rotation), borderColor: RED }]);
  });

  it("draws a shape that the editor lacks, and lays its text over it", async () => {
    // A star has no counterpart among the editor's shapes, so it becomes an SVG picture. A picture
    // can't hold text, which is why the words follow as a block of their own and, coming later,
    // lie on top.
    const blocks = await blocksOf(shape(place + preset("star5") + solid("FF0000"), words("Star")));
    expect(blocks).toMatchObject([
      { type: "image", url: expect.stringMatching(/^data:image\/svg\+xml;base64,/) },
      { type: "text" },
    ]);
  });

  // What the note says depends on kind and room: the diagram, 200 by 60, gets only a short link,
  // and the custom geometry no words at all. The last two cases are a shape whose formula can't be
  // evaluated and a table of 26 rows.
  it.each([
    ["chart", graphic("chart"), /support importing this element yet.*Learn more/],
    ["diagram", graphic("diagram", "", xfrm([0, 0, 200, 60])), /^<p><a [^>]*>Unsupported<\/a><\/p>$/],
    ["custom-geometry", shape(`${xfrm([0, 0, 20, 20])}<a:custGeom/>${solid("FF0000")}`), /^$/],
    ["image", picture("emf"), /Learn more/],
    ["other", shape(place + preset("star5", '<a:gd name="adj" fmla="nonsense 1"/>') + solid("FF0000")), /Learn more/],
    ["other", table(Array(26).fill([cell("a")])), /Learn more/],
  ])("puts a note in place of the kind %s, and goes on", async (unsupported, element, text) => {
    // The box after the element shows that one thing the importer can't convert doesn't stop the
    // rest of the slide.
    const { blocks } = await slideOf(
      { shapes: element + box(place), related: { emf: ["image", "../media/a.emf"] } },
      media,
    );
    // Exactly two blocks in the file's order: the note with its kind, then the box, which carries
    // none.
    expect(blocks.map((block) => block.unsupported)).toEqual([unsupported, undefined]);
    expect((blocks[0]?.block as ShapeBlock | undefined)?.body ?? "").toMatch(text);
  });
});

describe("pictures", () => {
  // Crops and fills are 100000ths of the picture and of its frame. Cropping 10% left, 40% right
  // and 50% below leaves half of each side in 1000 by 500, so the whole picture is 2000 by 1000:
  // ratio 2, scale 2, and a focal point at 10 / (10 + 40) = 20%. A negative crop leaves a margin:
  // 1000 / 1.25 = 800 wide, from 200 on. A crop on one axis only changes the ratio and leaves the
  // scale at 1.
  it.each([
    ['l="50000"', "", [0, 0, 1000, 500], { imageRatio: 4, scale: 1, focalPoint: { x: 100, y: 50 } }],
    [
      'l="10000" r="40000" b="50000"',
      "",
      [0, 0, 1000, 500],
      { imageRatio: 2, scale: 2, focalPoint: { x: expect.closeTo(20), y: 0 } },
    ],
    ['l="-25000"', "", [200, 0, 800, 500], { imageRatio: 1.6, scale: 1 }],
    [
      "",
      't="-60000" b="-40000"',
      [0, 0, 1000, 500],
      { imageRatio: expect.closeTo(1), focalPoint: { x: 50, y: expect.closeTo(60) } },
    ],
    ['l="50000"', 'r="20000"', [0, 0, 800, 500], { imageRatio: 3.2, focalPoint: { x: 100, y: 50 } }],
  ])("crops by %j and fills by %j", async (crop, fill, expected, attributes) => {
    // The fill is put in by replacing text in the fixture's markup, so `picture` has to go on
    // writing `<a:fillRect/>` in just this form; otherwise the fill would silently be left out.
    const [block] = await blocksOf(
      picture("image", xfrm([0, 0, 1000, 500]) + preset("ellipse"), crop).replace(
        "<a:fillRect/>",
        `<a:fillRect ${fill}/>`,
      ),
      withImage,
      media,
    );
    expect(pixels(block)).toEqual(expected);
    // The ellipse preset of a picture is expressed as the largest corner radius, whatever the
    // crop.
    expect(block).toMatchObject({ ...attributes, borderRadius: 1 });
  });

  // A video on the web becomes an embed that keeps the element's picture. One that points to a
  // media file of the package becomes a note.
  it.each([
    [
      "https://video.example/1",
      { block: { type: "embed", url: "https://video.example/1" }, picture: "ppt/media/a.png" },
    ],
    ["../media/film.mp4", { unsupported: "other" }],
  ])("makes what it can of the video %s", async (target, expected) => {
    const shapes = picture("image", place, "", '<a:videoFile r:link="video"/>');
    const { blocks } = await slideOf({ shapes, related: { ...withImage.related, video: ["video", target] } }, media);
    // Matching against a list also fixes its length, so the picture must not appear as a second
    // block next to the video.
    expect(blocks).toMatchObject([expected]);
  });
});

describe("texts", () => {
  // The body of the first block only. `mark` makes the shape a placeholder, which then takes its
  // bullets and sizes from layout and master.
  const bodyOf = async (paragraphs: string, source?: SlideSource, mark = "") =>
    (await blocksOf<TextBlock>(shape(place, paragraphs, { mark }), source))[0]?.body;

  // There is one `text-decoration`, and a strike wins over an underline. Spacing is in hundredths
  // of a point and divided by the run's own size, -1.26 / 36 = -0.035em. The size is relative to
  // the block's, 36 / 18 = 2em.
  it.each([
    [
      'b="1" i="true" u="dbl" cap="small"',
      "font-weight:700;font-style:italic;text-decoration:underline;text-transform:uppercase",
    ],
    ['u="sng" strike="sngStrike"', "text-decoration:line-through"],
    ['u="sng" strike="noStrike"', "text-decoration:underline"],
    ['sz="3600" spc="-126"', "letter-spacing:-0.035em;font-size:2em"],
  ])("styles a run with %s", async (attributes, style) => {
    // The slide number field is expected to leave no trace in the text, since the editor shows
    // numbers by a setting of the slide.
    const field = '<a:fld type="slidenum"><a:t>7</a:t></a:fld>';
    // The first run checks that text which looks like a tag stays escaped. `<br />` is the form
    // that the sanitizer gives to the `<br>` written for a line break.
    expect(await bodyOf(paragraph(`${run("&lt;b>")}<a:br/>${field}${run("x", attributes)}`))).toBe(
      `<p><span>&lt;b&gt;</span><br /><span style="${style}">x</span></p>`,
    );
  });

  it("keeps the size of a text box also where it is that of the file's own style", async () => {
    const [own, body] = await blocksOf<TextBlock>(
      shape(place, paragraph(run("Heading", 'sz="2400"'))) + shape(place, words("Body"), { mark: 'idx="1"' }),
    );
    // A plain text box has to state its 24 points, 1.2, itself. The placeholder leaves its size
    // undefined and so follows the presentation's style.
    expect([own?.fontSize, body?.fontSize]).toEqual([1.2, undefined]);
  });

  it("nests lists, by the bullets and sizes of the master", async () => {
    // Levels count from 0, so `lvl="1"` is the second level, and its list has to end up inside the
    // item before it.
    const numbered = paragraph(run("b"), '<a:pPr lvl="1"><a:buAutoNum startAt="3"/></a:pPr>');
    const plain = paragraph(run("d"), '<a:pPr lvl="1"><a:buNone/></a:pPr>');
    const ticked = paragraph(run("e"), '<a:pPr><a:buChar char="☑"/></a:pPr>');
    // The empty paragraph has no runs and so shows no bullet. It closes the open list, and the
    // unbulleted paragraph after it stays outside any list despite its level.
    const html = await bodyOf(`${words("a")}${numbered}${words("c")}${ticked}<a:p/>${plain}`, {}, 'idx="1"');
    // Runs of double size are turned into capitals and the remaining spans removed, which keeps
    // the expected markup readable: A, C and E have the first level's size, b and d the second's.
    expect(
      html
        ?.replace(/<span style="font-size:2em">(.)<\/span>/g, (_, letter) => letter.toUpperCase())
        .replace(/<\/?span>/g, ""),
    ).toBe(
      '<ul><li><p>A</p><ol start="3"><li><p>b</p></li></ol></li><li><p>C</p></li></ul>' +
        '<ul data-checked="true"><li><p>E</p></li></ul><p><br /></p><p>d</p>',
    );
  });

  it("follows links only to the web and to slides; those of notes by their own relationships", async () => {
    // The id serves both as the run's text and as its relationship, so each link can be told by
    // its words.
    const linked = (id: string) => run(id, "", `<a:hlinkClick r:id="${id}"/>`);
    // `javascript:` is no web address, and `gone`, used below, has no entry here at all. Both have
    // to lose their link but may keep their text.
    const related = {
      web: ["hyperlink", "https://slide.example/"],
      script: ["hyperlink", "javascript:alert(1)"],
      next: ["slide", "1.xml"],
      notes: ["notesSlide", "../notes.xml"],
    } as const;
    const shapes = shape(place, paragraph(["web", "script", "next", "gone"].map(linked).join("")));
    // The second slide exists only as a target. The notes use the same id `web` with another
    // address, so looking it up in the slide's relationships would give the wrong link.
    const [first, second] = await imported(
      pptxFile([{ shapes, related }, {}], {
        "ppt/notes.xml": page("notes", { shapes: shape("", paragraph(linked("web")), { mark: 'type="body"' }) }),
        "ppt/_rels/notes.xml.rels": rels({ web: ["hyperlink", "https://notes.example/"] }),
      }),
    );
    const addresses = (html = "") => [...html.matchAll(/href="(.*?)"/g)].map(([, href]) => href);
    // A link to a slide carries the id of the imported slide, although that slide comes later in
    // the file and is read later.
    expect(addresses((first?.blocks[0]?.block as TextBlock | undefined)?.body)).toEqual([
      "https://slide.example/",
      `#slide-${second?.slide.id}`,
    ]);
    expect(addresses(first?.slide.notes)).toEqual(["https://notes.example/"]);
  });

  // Names match regardless of case, and a weight at the end, as in SemiBold, is dropped. Common
  // system fonts are replaced by web fonts of like shape, and a custom family is referred to by
  // its id.
  it.each([
    ["open sans SemiBold", "Open Sans"],
    ["Times New Roman", "Tinos"],
    ["Microsoft Sans Serif", "Arimo"],
    ["House", "font-1"],
  ])("finds a font for %s", (typeface, font) => {
    const house: FontFamily = { id: "1", fontFamily: "House", type: "custom", variants: [] };
    expect(typefaceToFont(typeface, [house])).toBe(font);
  });
});

describe("masters", () => {
  it("become styles, one for each, and hidden slides stay hidden", async () => {
    const shapes = shape("", words("1"), { mark: 'type="sldNum"' });
    // The first and third slides use the default layout and the second one the dark design. Two
    // styles for three slides show that a shared master is read once.
    const slides = await imported(
      pptxFile([{ shapes }, { shapes, layout: "night", attributes: 'show="0"' }, {}], design("night", { dark: true })),
    );
    // Each imported slide carries the style of its master, so the same style turns up more than
    // once in this list.
    const [day, night] = slides.map(({ style }) => style);
    expect(slides.map(({ slide }) => [slide.theme, slide.visibility, slide.showSlideNumber])).toEqual([
      [day?.id, undefined, true],
      [night?.id, "hidden", false],
      [day?.id, undefined, false],
    ]);
    expect(night).toMatchObject({
      name: "Harbour",
      fontFamily: "Lora",
      textColor: { r: 255 },
      backgroundColor: { r: 16 },
      primaryColor: ACCENT,
    });
    // The sizes are in units of 20 points and come in the order of the style's own keys, from the
    // largest to the smallest.
    expect(Object.values(day?.styles ?? {}).map(({ fontSize }) => fontSize)).toEqual([4.8, 2.4, 1.6008, 1.2, 0.96]);
    expect(day?.styles?.["headline-medium"]).toMatchObject({ fontWeight: 700, lineHeight: 2 });
  });

  it("give placeholders their place and look, unless the layout does", async () => {
    // The two columns differ only in index and left edge, 500 and 1000, so a placeholder matched
    // to the wrong one shows in its position.
    const column = (index: number) =>
      shape(xfrm([index * 500, 300, 400, 600]), words("Layout"), {
        mark: `idx="${index}"`,
        body: '<a:bodyPr lIns="0" tIns="0" rIns="0" bIns="0" anchor="b"/>',
      });
    // None of these has a place of its own. The title finds none in the layout either and falls
    // back on the master; the other two are matched to the columns by `idx`.
    const shapes = [
      ["Title", 'type="title"'],
      ["Right", 'idx="2"'],
      ["", 'idx="1"'],
    ].map(([text = "", mark]) => shape("", words(text), { mark }));
    const [title, right, ...rest] = await blocksOf<TextBlock>(
      shapes.join(""),
      {},
      design("main", { layout: { shapes: column(1) + column(2) } }),
    );
    // The empty placeholder leaves no block, which is why the rest is an empty list.
    expect([pixels(title), pixels(right), rest]).toEqual([[114, 47, 1691, 186], [1000, 300, 400, 600], []]);
    expect(title).toMatchObject({ textStyle: "headline-medium", textAlign: "center" });
    // Undefined means that the title follows its text style instead of fixing size and font. The
    // bottom alignment comes from the layout's `anchor="b"`.
    expect([title?.fontSize, title?.fontFamily, right?.verticalAlign]).toEqual([undefined, undefined, "bottom"]);
  });

  // The master's background is red in every case, so red in a result shows that the layout's own
  // was passed over.
  const filled = `<p:bgPr>${solid("FF0000")}</p:bgPr>`;
  // A reference without a colour falls back on the master's red. A picture fill that names no
  // picture can't be shown, so it is recorded as lost and the slide gets no colour.
  it.each([
    [`<p:bgRef idx="1001">${scheme("accent1")}</p:bgRef>`, ACCENT, []],
    ['<p:bgRef idx="1001"/>', RED, []],
    // The style's own, which the slides go on following.
    [`<p:bgRef idx="1001">${scheme("bg1")}</p:bgRef>`, undefined, []],
    ["<p:bgPr><a:blipFill/></p:bgPr>", undefined, ["image"]],
  ])("lie behind a layout's background of %s", async (background, color, lost) => {
    const slide = await slideOf({}, design("main", { master: { background: filled }, layout: { background } }));
    expect([slide.slide.backgroundColor, [...slide.lost.values()]]).toEqual([color, lost]);
  });

  it("draw their free forms under a slide, as one picture, where those of the slide itself become notes", async () => {
    // A right triangle that covers the upper left half of its box. Turned by 180 degrees it covers
    // the lower right half.
    const corner = (transform: string, text = "") =>
      shape(
        `${transform}<a:custGeom><a:pathLst><a:path w="2" h="2"><a:moveTo><a:pt x="0" y="0"/></a:moveTo><a:lnTo><a:pt x="2" y="0"/></a:lnTo><a:lnTo><a:pt x="0" y="2"/></a:lnTo><a:close/></a:path></a:pathLst></a:custGeom>${solid("FF0000")}`,
        text,
      );
    const shapes = corner(xfrm([0, 0, 960, 1080])) + corner(xfrm([960, 0, 960, 1080], 'rot="10800000"'));
    const slide = await slideOf({ shapes: corner(place, words("Red")) }, design("main", { master: { shapes } }));
    const [behind, note, text] = slide.blocks;
    // Two master shapes make one picture of the whole slide, followed by the note and the text of
    // the slide's own shape. Nothing counts as lost, since the master's shapes were drawn.
    expect([slide.lost.size, slide.blocks.length, pixels(behind?.block)]).toEqual([0, 3, [0, 0, 1920, 1080]]);
    expect(note).toMatchObject({ unsupported: "custom-geometry", own: RED });
    expect(text?.block).toMatchObject({ type: "text" });

    // Cuts off everything up to the comma of the data URL, which leaves the base64 of the SVG.
    const svg = (behind?.block as ImageBlock | undefined)?.url.replace(/.*,/, "") ?? "";
    const data = await sharp(Buffer.from(svg, "base64")).ensureAlpha().raw().toBuffer();
    // Pixels lie row by row with four bytes each, and `ensureAlpha` guarantees the fourth. Only
    // opacity is tested. The index assumes that the SVG renders 1920 pixels wide.
    const isRed = (x: number, y: number) => data[4 * (1920 * y + x) + 3] === 255;
    // Two points in each half, one on either side of the diagonal. In the turned right half (1800,
    // 1000) corresponds to (120, 80) of the unturned triangle and is therefore covered.
    expect([isRed(100, 100), isRed(900, 1000), isRed(1000, 100), isRed(1800, 1000)]).toEqual([
      true,
      false,
      false,
      true,
    ]);
  });

  it("lay their background picture under a slide, by their own relationships", async () => {
    // Only the layout has a relationship named `image`; the slide below has none. Looking it up
    // from the slide would find no picture.
    const parts = {
      ...design("main", {
        layout: { background: '<p:bgPr><a:blipFill><a:blip r:embed="image"/></a:blipFill></p:bgPr>' },
      }),
      "ppt/slideLayouts/_rels/main.xml.rels": rels(withImage.related),
    };
    const { blocks } = await slideOf({ shapes: box(place) }, { ...parts, ...media });
    // The background comes first, and so lowest, as a picture over the whole slide, before the
    // slide's own box.
    expect([blocks[0]?.picture, pixels(blocks[0]?.block), blocks.length]).toEqual([
      "ppt/media/a.png",
      [0, 0, 1920, 1080],
      2,
    ]);
  });

  it("lay what they have drawn under the slides that show it", async () => {
    const parts = design("main", { master: { shapes: box(place) + graphic("chart") } });
    const shapes = shape(place, words("On the band"));
    const [shown, bare] = await imported(pptxFile([{ shapes }, { shapes, attributes: 'showMasterSp="0"' }], parts));
    // The band is locked in position, because it belongs to the background rather than to what the
    // slide itself holds.
    expect(shown?.blocks).toMatchObject([
      { block: { fillColor: RED, lock: { type: "position" } } },
      { block: { type: "text" } },
    ]);
    // The master's chart is counted as lost and gets no note on the slide. With `showMasterSp="0"`
    // only the slide's own text remains.
    expect([shown?.lost.size, bare?.blocks.length]).toEqual([1, 1]);
  });
});

describe("tables", () => {
  it("keep each cell's fill, and have nothing of a style without one", async () => {
    // The bottom edge is written first and in green, yet the test expects the red of the left edge
    // as the border of the whole table.
    const edges = `<a:lnB>${solid("00FF00")}</a:lnB><a:lnL>${solid("FF0000")}</a:lnL>`;
    const [block] = await blocksOf<TableBlock>(
      table([
        [cell(""), cell("b", solid("FF0000"))],
        [cell("c"), cell("d", edges)],
      ]),
    );
    expect(block).toMatchObject({
      fontSize: 0.5,
      header: false,
      alternateRows: false,
      borders: true,
      borderColor: RED,
    });
    // Cell styles are keyed by row and column, both from 0, and hold only cells with a fill of
    // their own. Column widths and row heights are fractions of the slide.
    expect([block?.cellStyles, block?.sizes]).toEqual([
      { "0,1": { background: RED } },
      { columns: [0.125, 0.125], rows: [0.1, 0.1] },
    ]);
    // The block's size is 0.5, so a text of 0.9, or 18 points, needs 0.9 / 0.5 = 1.8em. An empty
    // cell stays an empty string without markup.
    expect(block?.cells[0]).toEqual(["", '<p><span style="font-size:1.8em">b</span></p>']);
  });

  // One unit of padding is 20 pixels: 30 gives 1.5 and 16 gives 0.8. A margin of 4 would give 0.2
  // and is raised to 0.5.
  it.each([
    [[30, 30, 30, 30], 1.5],
    [[30, 30, 16, 16], 0.8],
    [[14, 14, 4, 4], 0.5],
  ])("have room for the narrowest of the margins %j, and at least a new table's", async ([l, r, t, b], padding) => {
    // Builds the cell attributes `marL`, `marR`, `marT` and `marB`, converted from pixels to the
    // file's units.
    const margins = Object.entries({ l, r, t, b }).map(
      ([side, px = 0]) => `mar${side.toUpperCase()}="${px * EMU_PER_PX}"`,
    );
    expect(await blocksOf(table([[cell("a", "", margins.join(" "))]]))).toMatchObject([{ padding }]);
  });

  it("take header, bands and border from their style", async () => {
    const section = (name: string, color: string) =>
      `<${name}><tcStyle><fill><solidFill><schemeClr val="${color}"/></solidFill></fill></tcStyle></${name}>`;
    // The left edge only refers to a line of the theme, in `tx1`, while the top edge has a line of
    // its own in `accent1`. The expected border colour is that of the line spelled out.
    const border =
      '<wholeTbl><tcStyle><tcBdr><left><lnRef><schemeClr val="tx1"/></lnRef></left><top><ln><solidFill><schemeClr val="accent1"/></solidFill></ln></top></tcBdr></tcStyle></wholeTbl>';
    // There is a fill for the first of the two bands only, so the other one has to come out
    // transparent.
    const styles = `<tblStyleLst><tblStyle styleId="{1}">${border}${section("firstRow", "accent1")}${section("band1H", "bg2")}</tblStyle></tblStyleLst>`;
    const styled = table(
      [[cell("a")]],
      '<a:tblPr firstRow="1" firstCol="1" bandRow="1"><a:tableStyleId>{1}</a:tableStyleId></a:tblPr>',
    );
    // Header and bands are switched on by the table itself. `both` stands for a first row and a
    // first column together.
    const layout = { header: true, headerPosition: "both", alternateRows: true };
    expect(await blocksOf(styled, {}, { "ppt/tableStyles.xml": styles })).toMatchObject([
      {
        ...layout,
        headerBackground: ACCENT,
        background: { r: 231 },
        alternateBackground: { a: 0 },
        borderColor: ACCENT,
      },
    ]);
    // The same table in a file without that style keeps its layout, which doesn't depend on
    // finding the style.
    expect(await blocksOf(styled)).toMatchObject([layout]);
  });
});
