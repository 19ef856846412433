/*
 * Assembles the season report, the longest of these decks, from slides built in three ways. Slides
 * that need nothing from outside are constants, the charts and tables come ready-made from their
 * own module, and two functions wait for the library, which supplies pictures and the address of
 * the departure board. The exported function puts them in order, turns on slide numbers between
 * the cover and the closing slide, and attaches a recording to the last one.
 */
import {
  across,
  bold,
  caption,
  deck,
  group,
  header,
  heading,
  image,
  italic,
  labelled,
  line,
  linked,
  paragraph,
  pill,
  recording,
  rect,
  rgb,
  shape,
  slide,
  slideIds,
  speaker,
  sticker,
  subheading,
  title,
  video,
} from "backend/seed/compose";
import { annual, report, reportCover } from "backend/seed/decks/annual";
import { chartSlides } from "backend/seed/decks/numbers-charts";
import { departureBoard } from "backend/seed/drawings/departures";
import { demoFolder } from "backend/seed/folders";
import type { Library } from "backend/seed/library";
import { daysAgo } from "backend/seed/time";
import { demoVideos } from "backend/seed/videos";
import { pixelFrame } from "model/slide-size";

const { paper, ink, cobalt, pink, lime, orange, mist } = annual;
/**
 * Slide ids are derived from this key, so the deck, the link back to the start and the recording
 * all have to use the same one.
 */
const key = "numbers";
const madeAt = daysAgo(6.5);
const softShadow = { enabled: true, preset: "large", opacity: 0.25 } as const;

const cover = slide(reportCover, [
  group(
    [41, 58, 76, 93, 98].map((share, index) => {
      // A share of 100 would be 880 high. The first bar, 41, is 360.8 high and starts at about
      // 609; the last, 98, is 862.4 high. All of them end at 970, and the row ends at 1682 + 128 =
      // 1810.
      const [left, height] = [1090 + index * 148, share * 8.8];
      return pill([left, 970 - height, 128, height], ([pink, orange, paper, pink, lime] as const)[index] ?? paper);
    }),
  ),
  title([102, 290], "Season one\nin numbers", { size: 210, width: 1200 }),
  paragraph([112, 960], "March to October, 210 nights", { size: 52 }),
]);

/**
 * These repeat figures from the charts and tables: the nights are the sum of the sold series, and
 * 108 is the result in the accounts.
 */
const outcomes = [
  ["31,400", "nights slept", "star", lime],
  ["77%", "of beds sold", "basic-polygon", pink],
  ["+108", "thousand left over", "triangle", orange],
] as const;

const summary = slide(report, [
  header("It worked"),
  across(outcomes, 32, ([figure, words, kind, color], left, width) =>
    group(
      rect([left, 320, width, 650], ink, 32),
      shape(kind, [left + 52, 372, 150, 150], color),
      heading([left + 48, 830], figure, { size: 150, color: paper, width: width - 72 }),
      paragraph([left + 52, 906], words, { color: mist, width: width - 72 }),
    ),
  ),
]);

const stages = [
  ["07:10", "Arrive", "Strip 112 beds"],
  ["09:00", "Wash", "Inside and out"],
  ["13:00", "Mend", "What the night broke"],
  ["18:30", "Load", "Linen, water, coffee"],
] as const;

/**
 * The negative gap makes neighbouring shapes overlap by 50, so the stages join into one band. The
 * first has a shape of its own, as nothing comes before it. Stage 2, counted from 0, is lime and
 * needs dark text where the others have light.
 */
const turnaround = slide(report, [
  header("What a night train does all day"),
  across(stages, -50, ([time, stage, work], left, width, index) =>
    group(
      labelled(
        shape(index === 0 ? "wide-shape-1" : "wide-shape-2", [left, 440, width, 180], index === 2 ? lime : cobalt),
        stage,
        56,
        index === 2 ? ink : paper,
      ),
      subheading([left + width / 2, 400], time, { textAlign: "center" }),
      caption([left + width / 2, 690], work, { textAlign: "center" }),
    ),
  ),
  line([110, 850], [1810, 850], ink, 6, { markerStart: "bar", markerEnd: "arrow" }),
  paragraph([960, 940], `${bold("Eleven hours")} in March, ${bold("eight")} by October`, { textAlign: "center" }),
]);

/**
 * A function because the pictures come from the library. The third card reuses the first picture
 * with a negative width, so its frame runs from 1790 back to 1270. That leaves the same 50 between
 * all three cards, and the colour overlay sets the repeat apart.
 */
function postcards({ viaduct, coffee }: Library) {
  const edge = { shadow: softShadow, radius: 16 };
  return slide(
    report,
    [
      header("Three postcards sold out"),
      image(viaduct, [130, 380, 520, 540], { ...edge, rotation: 355, focalPoint: { x: 85, y: 50 } }),
      image(coffee, [700, 340, 520, 540], { ...edge, rotation: 2 }),
      image(viaduct, [1790, 400, -520, 540], {
        ...edge,
        rotation: 5,
        focalPoint: { x: 85, y: 50 },
        filter: { grayscale: 1, contrast: 1.1 },
        overlayColor: rgb(cobalt),
        overlayOpacity: 0.45,
      }),
      sticker("look-at-this/hot.apng", [1070, 740, 260], 10),
    ],
    { ground: pink },
  );
}

const film = slide(
  report,
  [
    video(demoVideos.viaduct, [690, 225, 1120, 630], 24),
    heading([104, 380], "Eight\nseconds\nof fame", { width: 540 }),
    paragraph([110, 790], "Seen 410,000 times,\nmostly after midnight.", { width: 540 }),
  ],
  { ground: lime },
);

/**
 * The embed is written out as a plain block, so its frame has to go through pixelFrame here. The
 * still picture of the board serves as thumbnail, and its own width and height give the aspect
 * ratio, which stays right if the drawing changes size.
 */
function departures({ departuresUrl }: Library) {
  return slide(report, [
    heading([104, 380], "Tonight,\nas it\nhappens", { width: 560 }),
    paragraph([110, 790], "The board in the hall\nis now on the web.", { width: 560 }),
    {
      type: "embed",
      frame: pixelFrame(730, 200, 1080, 680),
      url: departuresUrl,
      title: "Hallow Hill, departures",
      thumbnails: [{ href: departureBoard.url }],
      aspectRatio: departureBoard.width / departureBoard.height,
      shadow: softShadow,
    },
  ]);
}

/**
 * The points are one string each: the dash or number at the start of every line makes the list, so
 * a new point needs both a line break and its marker.
 */
const lessonCards = [
  [
    "Keep",
    `- Breakfast in bed\n- The baker at Inch\n- Quiet hours, ${italic("strictly")}`,
    "hands/hands_thumbup.png",
    lime,
  ],
  [
    "Change",
    "1. Sell March in November\n2. Fewer seats, more bunks\n3. A second train in summer",
    "craft-a-plan/whats-next.png",
    mist,
  ],
] as const;

/**
 * The callback returns the card and its sticker side by side, not in one group, so the sticker
 * keeps its own tilt and can be moved alone.
 */
const lessons = slide(report, [
  header("What we take into season two"),
  across(lessonCards, 32, ([verb, points, badge, color], left, width) => [
    group(
      rect([left, 320, width, 650], color, 32),
      heading([left + 56, 480], verb, { size: 110 }),
      paragraph([left + 60, 700], points, { size: 50, paragraphSpacing: 0.4, width: width - 100 }),
    ),
    sticker(badge, [left + width - 290, 350, 250], 6),
  ]),
]);

/**
 * The button is spread into a new object to add the link, whose target is slide 1, the cover.
 */
const thanks = slide(
  reportCover,
  [
    title([102, 330], "Thank you", { size: 250 }),
    paragraph([112, 470], `Questions go to ${linked("mailto:mara@vesper.example", "mara@vesper.example")}`, {
      size: 52,
    }),
    {
      ...labelled(pill([110, 860, 440, 110], paper), "Back to the start", 40, ink),
      link: { slideId: slideIds(key)(1) },
    },
    speaker([1560, 720], 250),
  ],
  {
    backgroundGradient: { start: rgb(cobalt), stop: rgb(ink), angle: 160 },
  },
);

/** The one with every type of block, every kind of chart, and tables. */
export function numbers(library: Library) {
  // One summary, eleven charts and tables and five more slides make 17. With the cover in front
  // they are slides 2 to 18, so the closing slide is 17 + 2 = 19, the id the recording gets. The
  // sum holds for any length, as long as one slide comes before this list and the closing slide
  // follows directly.
  const inside = [summary, ...chartSlides, turnaround, postcards(library), film, departures(library), lessons];
  return deck(
    key,
    { name: "Season one in numbers", place: demoFolder("seasonTwo"), made: { by: "mara", at: madeAt } },
    [
      cover,
      inside.map((draft) => ({ ...draft, showSlideNumber: true })),
      { ...thanks, clip: recording([slideIds(key)(inside.length + 2)], madeAt) },
    ],
  );
}
