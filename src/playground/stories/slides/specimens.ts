/*
 * Builds the sample slides for the stories: one for each kind of block or pair of kinds, one that
 * mixes them, and, on request, one for a given theme. All but the last kind are made once, when
 * the module loads, and share a theme. Places are x, y, width and height on a slide of 1920 by
 * 1080. Grids get theirs from cell() and the rest are written by hand, so whoever moves a block
 * has to check by arithmetic that it stays clear of its neighbours.
 */
import { stickerUrl } from "app/slides/block/sticker/core";
import { diagonalLines } from "model/block/core";
import { filters } from "model/presets";
import { expandTheme } from "model/theme/core";
import type { Block, LineMarker, ResolvedSlide, ResolvedTheme, Shadow, ShapeBlock, ShapeKind } from "model/types";
import {
  block,
  color,
  frameAt,
  group,
  html,
  image,
  moonUrl,
  type Place,
  palette,
  sceneUrl,
  shape,
  slide,
  text,
} from "playground/stories/slides/samples";

const { cream, pine, red, gold, peach, mint } = palette;
const shadow: Shadow = { enabled: true, preset: "large", opacity: 0.35 };

const theme = expandTheme({
  id: "5e5be000-0000-4000-8000-000000000001",
  name: "Vesper",
  backgroundColor: cream,
  textColor: pine,
  primaryColor: red,
  paragraphSpacing: 0.4,
  styles: {
    "headline-big": {
      fontFamily: "font-Outfit",
      fontWeight: 800,
      fontSize: 3,
      letterSpacing: -0.025,
      lineHeight: 1,
      color: pine,
    },
    "headline-medium": { fontFamily: "font-Outfit", fontWeight: 800, letterSpacing: -0.025, color: pine },
    paragraph: { fontSize: 0.9, lineHeight: 1.4 },
  },
});

const titled = (title: string, children: ResolvedSlide["children"]) =>
  slide([text("headline-medium", [110, 80, 1700, 96], title), ...children], { theme });

/** Places in rows under the title. */
function cell(index: number, columns: number, height: number, gap = 40): Place {
  // The gaps come off before the division, so a row fills the 1700 from 110 to 1810 whatever the
  // number of columns: 4 columns with gaps of 40 get (1700 - 120) / 4 = 395 each.
  const width = (1700 - (columns - 1) * gap) / columns;
  // The remainder gives the column and the whole quotient the row. With 7 columns and a height of
  // 208, index 8 is column 1 of row 1: x is 110 + 248.57 = 358.57 and y is 230 + 248 = 478.
  return [110 + (index % columns) * (width + gap), 230 + Math.floor(index / columns) * (height + gap), width, height];
}

/**
 * Six kinds leave the seventh place in each row of the shapes slide to the custom shape, at cells
 * 6 and 13. A kind added here would land on top of it.
 */
const FIGURES: readonly ShapeKind[] = ["rectangle", "ellipse", "triangle", "star", "basic-polygon", "button-shape"];
const WIDE: readonly ShapeKind[] = ["wide-shape-1", "wide-shape-2", "wide-shape-3", "wide-shape-4"];
const MARKERS: readonly LineMarker[] = ["arrow", "arrow-alt", "circle", "dot", "bar"];
const MOON = "M55 5A45 45 0 1 0 95 62C70 72 40 45 55 5z";

/**
 * The replace has no global flag and needs none: the template holds a single line break, between
 * its two paragraphs, and that white space would otherwise stay in the HTML. Done and open items
 * need separate lists, because the checked mark sits on the ul.
 */
const texts = slide(
  [
    text(
      "headline-big",
      [104, 100, 1700, 150],
      'Nobody <span style="color:rgb(238, 75, 38)">sleeps</span> at the airport',
    ),
    text("headline-small", [110, 330, 760, 72], "What passengers said"),
    text(
      "paragraph",
      [110, 430, 760, 420],
      `<p>We asked <span style="font-weight:700">212 people</span> on the platform in March why they take the night train, and <span style="font-style:italic">not one</span> of them named the price.</p>
      <p>They named the <span style="text-decoration:underline">morning</span>: breakfast in bed, and a whole day ahead. The <a href="https://example.org/survey">answers in full</a> are worth an evening.</p>`.replace(
        /\n\s*/,
        "",
      ),
    ),
    text("small-text", [110, 950, 760, 34], "Asked at Hallow Hill and Port Ansel", {
      textTransform: "uppercase",
      letterSpacing: 0.1,
    }),
    text(
      "paragraph",
      [1030, 330, 780, 640],
      "<ol><li><p>Sleep through the night</p><ol><li><p>Quieter wheels</p><ol><li><p>31 decibels</p></li></ol></li><li><p>Darker blinds</p></li></ol></li><li><p>Arrive in the middle of town</p><ul><li><p>No bus from the airfield</p></li></ul></li></ol>" +
        '<ul data-checked="true"><li><p>New mattresses</p></li></ul><ul data-checked="false"><li><p>A second train</p></li></ul>',
    ),
  ],
  { theme, showSlideNumber: true, index: 1 },
);

/**
 * The first row shows the figures filled, the second as outlines, with the alpha of the fill at 0.
 * Below, colours and words are matched to the wide shapes by index. Four of them, 320 wide at
 * steps of 340, end at 1450, which leaves room for the button from 1490 to 1810.
 */
const shapes = titled("Shapes", [
  ...FIGURES.map((kind, index) =>
    shape(kind, cell(index, 7, 208), { cornerRadius: 0.25, fillColor: index % 2 ? pine : undefined }),
  ),
  shape("custom-shape", cell(6, 7, 208), { path: MOON, fillColor: gold }),
  ...FIGURES.map((kind, index) =>
    shape(kind, cell(index + 7, 7, 208), { fillColor: { ...pine, a: 0 }, border: true, borderWidth: 8 }),
  ),
  shape("custom-shape", cell(13, 7, 208), { path: MOON, fillColor: { ...pine, a: 0 }, border: true, borderWidth: 8 }),
  ...WIDE.map((kind, index) =>
    shape(kind, [110 + index * 340, 780, 320, 170], {
      fillColor: [gold, peach, mint, pine][index],
      body: html(["Board", "Dine", "Sleep", "Arrive"][index] ?? ""),
      fontWeight: 700,
      textColor: index === 3 ? cream : undefined,
    }),
  ),
  shape("rectangle", [1490, 805, 320, 120], {
    cornerRadius: 1,
    fillGradient: { start: red, stop: gold, angle: 90 },
    shadow,
    body: html("Book a bed"),
    fontWeight: 700,
    link: { url: "https://example.org" },
  }),
]);

const DASHES: readonly ShapeBlock["strokeStyle"][] = ["none", "dashed", "dotted"];

/**
 * The double arrow takes cell 6, so diagonalLines has room for six kinds. The straight lines fade
 * with alpha 1, 0.7 and 0.4. Below them each marker has a row and each stroke style a column;
 * column 0 is falsy, so its lines carry a marker at the end only.
 */
const lines = titled("Lines", [
  ...diagonalLines.map((kind, index) => shape(kind, cell(index, 7, 170, 60), { borderWidth: 6 })),
  shape("double-arrow-line", cell(6, 7, 170, 60), { borderWidth: 6, arrowHead: "open", borderColor: red }),
  ...(["plain-line2", "arrow-line2", "double-arrow-line2"] as const).map((kind, index) =>
    shape(kind, [110 + index * 590, 510, 520, 10], { borderColor: { ...red, a: 1 - index * 0.3 } }),
  ),
  ...MARKERS.flatMap((marker, row) =>
    DASHES.map((strokeStyle, column) =>
      shape("marker-line", [110 + column * 590, 630 + row * 84, 520, 8], {
        markerStart: column ? marker : "none",
        markerEnd: marker,
        strokeStyle,
      }),
    ),
  ),
]);

/**
 * Cells are 395 wide here. The third and seventh pictures are squares of 360 instead, set at 997
 * to stand in the middle of the slot that begins at 980. The negative width mirrors the third.
 */
const pictures = titled("Images", [
  image(cell(0, 4, 360)),
  image(cell(1, 4, 360), { scale: 2, focalPoint: { x: 78, y: 50 }, borderRadius: 0.25, shadow }),
  image([997, 230, -360, 360], { borderRadius: 1, focalPoint: { x: 90, y: 50 } }),
  image(cell(3, 4, 360), { filter: filters.noir, rotation: 4 }),
  image(cell(4, 4, 360), { blur: 12, borderRadius: 0.25 }),
  image(cell(5, 4, 360), { overlayColor: pine, overlayOpacity: 0.5 }),
  image([997, 630, 360, 360], { url: moonUrl, imageRatio: 1, fillColor: gold, shadow }),
  image(cell(7, 4, 360), { url: "" }),
]);

/**
 * Kept in a constant because the slide needs the same block twice: among its children and, by its
 * id, as the background.
 */
const backdrop = image([0, 0, 400, 300]);
const background = slide(
  [
    text("headline-big", [104, 110, 1500, 200], "Vesper Line", { fontSize: 5 }),
    backdrop,
    text("headline-small", [114, 320, 1200, 70], "Plan for the second season", { fontWeight: 400, fontSize: 1.3 }),
  ],
  { theme, backgroundImage: backdrop.id },
);

const hosted = (mediaId: string) => ({ type: "jwplayer", mediaId }) as const;
const videos = titled("Videos", [
  block("video", [110, 230, 1120, 630], { sources: [hosted("viaduct")], loop: true, borderRadius: 0.1, shadow }),
  block("video", [1290, 230, 520, 292], {
    sources: [hosted("breakfast"), { type: "poster-image", posterUrl: sceneUrl }],
    filter: filters.mono,
  }),
  block("video", [1290, 568, 520, 292], { sources: [] }),
]);

/**
 * Two recordings below carry this one object and so the same id. Code that has to tell them apart
 * must compare the blocks, not their clips.
 */
const clip = {
  id: crypto.randomUUID(),
  kind: "clip",
  segments: [],
  camera: { mediaKind: "mux", playbackId: "", assetId: "", uploadId: "", duration: 0 },
  createdAt: 0,
  editorId: "",
} as const;
const posterFrame = { type: "image", url: sceneUrl } as const;
const clips = titled("Recordings", [
  { ...block("clip", [110, 300, 560, 560], { borderRadius: 1, posterFrame, shadow }), clip },
  { ...block("clip", [740, 380, 600, 400], { borderRadius: 0.1, posterFrame, filter: filters.vintage }), clip },
  block("clip", [1410, 380, 400, 400], { borderRadius: 1 }),
]);

const embeds = titled("Embeds", [
  block("embed", [110, 230, 1120, 750], {
    url: `${globalThis.location?.origin}${stickerUrl("spot", "hello.png")}`,
    title: "Timetable",
    thumbnails: [{ href: sceneUrl }],
  }),
  block("embed", [1290, 230, 520, 350], { url: "", placeholder: { img: "youtube" } }),
  block("embed", [1290, 630, 520, 350], { url: "ftp://files.example.org/timetable", title: "Last winter's timetable" }),
]);

/**
 * Eight stickers fill two rows of four. A ninth would start at 230 + 2 * 400 = 1030 and run off a
 * slide that is 1080 high.
 */
const STICKERS = [
  ["look-at-this", "look_animated2.apng"],
  ["teamwork", "teamwork_postit_idea.png"],
  ["spot", "hooray.png"],
  ["business-lingo", "ship-it.png"],
  ["make-your-point", "arrow_looped.apng"],
  ["thrive-together", "shine-on.png"],
  ["office-flashback", "floppy-disk.apng"],
  ["craft-a-plan", "whats-next.png"],
] as const;
const stickers = titled(
  "Stickers",
  STICKERS.map(([stickerCategory, stickerName], index) =>
    block("sticker", cell(index, 4, 380, 20), { stickerCategory, stickerName }),
  ),
);

/**
 * Puts the block together without block(), so it has to supply the id, kind and frame itself. Each
 * call makes a new id, so tables on different slides stay distinct.
 */
function timetable(place: Place): Block {
  const cells = [
    ["Stop", "Arrives", "Beds"],
    ["Hallow Hill", "20:40", "84"],
    ["Lower Tarn", "00:30", "112"],
    ["Port Ansel", "07:10", "96"],
  ];
  const [, , width, height] = place;
  // Sizes are shares of the whole slide, not of the table. At 760 by 480 the first column is 0.44
  // * 760 / 1920, about 0.174, and each row 120 / 1080, about 0.111. The column shares add up to
  // 1, and the 4 has to equal the number of rows above, or the rows no longer fill the frame's
  // height.
  const sizes = {
    columns: [0.44, 0.3, 0.26].map((share) => (share * width) / 1920),
    rows: cells.map(() => height / 4 / 1080),
  };
  return {
    type: "table",
    header: true,
    alternateRows: true,
    borders: true,
    id: crypto.randomUUID(),
    kind: "block",
    frame: frameAt(place),
    sizes,
    fontSize: 0.7,
    verticalAlign: "center",
    cells: cells.map((row) => row.map(html)),
  };
}

const bedsSold = (place: Place) =>
  block("chart", place, {
    chartType: "bar",
    cornerRadius: 10,
    data: [
      ["Mar", "41"],
      ["Apr", "58"],
      ["May", "76"],
      ["Jun", "93"],
      ["Jul", "98"],
    ],
    seriesNames: ["Beds sold"],
  });

/** Mirrored, turned, grouped, cropped, filtered, shadowed, with gradients and links: all at once. */
export const everything = slide(
  [
    group(
      [1010, 170, -780, 700],
      [
        image([0, 0, 780, 520], {
          scale: 1.5,
          focalPoint: { x: 80, y: 60 },
          filter: filters.vivid,
          borderRadius: 0.15,
          shadow,
          link: { url: "https://example.org" },
        }),
        shape("wide-shape-1", [300, 440, 480, 140], {
          fillGradient: { start: gold, stop: peach, angle: 90 },
          body: html("To the sea"),
          fontWeight: 700,
          rotation: 352,
          shadow,
        }),
        text("paragraph", [0, 610, 480, 100], "In a mirrored group the words stay readable."),
      ],
      { rotation: 5 },
    ),
    text("headline-big", [104, 230, 800, 360], "Eleven stops, one night and no alarm clock"),
    text(
      "paragraph",
      [110, 680, 740, 200],
      "The train leaves Hallow Hill at twenty to nine, waits an hour in the hills so that nobody arrives before breakfast, and reaches Port Ansel with the first ferry.",
    ),
    shape("marker-line", [110, 940, 700, 8], {
      markerStart: "dot",
      markerEnd: "arrow",
      strokeStyle: "dotted",
      borderColor: red,
    }),
    block("sticker", [1600, 50, 260, 260], {
      stickerCategory: "business-lingo",
      stickerName: "north-star.png",
      rotation: 12,
    }),
  ],
  { theme, backgroundGradient: { start: cream, stop: color("#ffe0c4"), angle: 160 } },
);

/**
 * The keys become the titles on the page, in this order. The story finds "Recording" by its key,
 * so a change of that name has to be made there too.
 */
export const specimens: Readonly<Record<string, ResolvedSlide>> = {
  Text: texts,
  Shape: shapes,
  Line: lines,
  Image: pictures,
  "Background image": background,
  Video: videos,
  Recording: clips,
  Embed: embeds,
  Sticker: stickers,
  "Table and chart": titled("Full by June", [timetable([110, 330, 760, 480]), bedsSold([980, 250, 830, 700])]),
  "All at once": everything,
};

/** Nothing on it has a colour or a font of its own. */
export function themeSpecimen(theme: ResolvedTheme): ResolvedSlide {
  // The arrow, 8 high at 231, and the button, 110 high at 180, both have their middle at 235. The
  // chart and the small print both end at 980.
  return slide(
    [
      text("headline-small", [110, 90, 1700, 72], "The second season"),
      text("headline-big", [104, 164, 1700, 144], "Full by June"),
      text(
        "paragraph",
        [110, 340, 780, 200],
        '<ul><li><p>31,400 nights slept on board</p></li><li><p>Nine in ten would <a href="https://example.org">book again</a></p></li></ul>',
      ),
      timetable([110, 540, 760, 360]),
      text("small-text", [110, 940, 780, 40], "Beds sold, in per cent"),
      bedsSold([1010, 330, 800, 650]),
      shape("marker-line", [1130, 231, 300, 8], { markerStart: "dot", markerEnd: "arrow" }),
      shape("rectangle", [1460, 180, 350, 110], { cornerRadius: 1, body: html("<p>98% in July</p>") }),
    ],
    { theme },
  );
}
