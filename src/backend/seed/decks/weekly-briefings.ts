/*
 * Builds thirty two-slide decks, one for each entry in the list of weeks. The entry's position
 * decides its week number, palette, writer, date, tile pattern and bed sales by plain arithmetic,
 * with no random numbers, so the patterns and figures come out the same on each run. Inserting or
 * moving an entry therefore renumbers and restyles those after it. The first slide sets the
 * headline beside the tiles, the second sets the figure beside a bar chart.
 */
import type { DemoPerson } from "backend/seed/cast";
import {
  type Box,
  chart,
  deck,
  emblem,
  group,
  type Hex,
  heading,
  labelSizes,
  paragraph,
  rect,
  slide,
  style,
  title,
  withoutScale,
} from "backend/seed/compose";
import { demoFolder } from "backend/seed/folders";
import type { DeckStory } from "backend/seed/store-deck";
import { daysAgo } from "backend/seed/time";

/** Oldest first: the week's headline, its figure, and what the figure counts. */
const weeks = [
  ["We are\nrunning", "1", "train out, one train back,\nand both on time"],
  ["The kettle\nquestion", "9", "minutes until it boils.\nWe need a second one."],
  ["Pillows,\nplease", "40", "more are on their way,\nhalf of them firm"],
  ["Late at\nBrack", "14", "minutes behind the timber\ntrain, on three nights"],
  ["A full\nFriday", "160", "beds made, and for the\nfirst time all slept in"],
  ["New\nfaces", "6", "conductors start on Monday.\nShow them the kettle."],
  ["Mind the\nbicycles", "23", "in one night. The van\nhas hooks for twenty."],
  ["Warm\nrolls", "140", "from the baker at Inch,\nevery morning from now on"],
  ["The long\nweekend", "3", "nights without a free bed.\nThank you, all of you."],
  ["Door four\nsticks", "2", "hands are needed until\nthe new latch comes"],
  ["Shortest\nnight", "5", "hours of darkness.\nOffer the eye masks."],
  ["School\nis out", "61", "children on board, and\nevery one wants the top bunk"],
  ["Too hot\nto sleep", "27°", "in carriage five.\nFans arrive on Thursday."],
  ["In the\npapers", "900", "bookings in the two days\nafter the article"],
  ["Sold\nout", "98%", "of all beds this month.\nThe rest were ours."],
  ["Water\nfor all", "400", "litres more at Lower Tarn,\nwhile the engines change"],
  ["A wedding\non board", "44", "guests in carriage one,\nall quiet by midnight"],
  ["Shooting\nstars", "20", "minutes with the lights off\non the moor, by request"],
  ["Sand in\nthe bunks", "12", "new brushes, one for\neach end of each carriage"],
  ["Back to\nwork", "35%", "travel on business now,\nand ask for an early call"],
  ["Bed twenty\nthousand", "1", "surprised dentist, who\nrides free for a year"],
  ["Fog on\nthe moor", "30", "kilometres an hour\nuntil the signal is seen"],
  ["Apples at\nFennick", "8", "crates, a gift from the\norchard. Help yourselves."],
  ["Leaves on\nthe line", "11", "minutes lost on the climb,\nand won back by Inch"],
  ["Heating\nis on", "19°", "in the bunks, and\nsixteen in the corridor"],
  ["A perfect\nweek", "0", "minutes late, complaints\nor missed stops"],
  ["First\nfrost", "4", "buckets of grit, by the\ndoors for Upper Tarn"],
  ["The clocks\ngo back", "60", "minutes at a standstill.\nLet everybody sleep."],
  ["Count the\nblankets", "312", "are here. We began\nthe season with 320."],
  ["That was\nseason one", "210", "nights on the rails.\nSleep well, everybody."],
] as const;

/**
 * Unpacked by position, so the order matters. The first three also become the deck's ground, ink
 * and accent; the fourth appears in the tiles alone.
 */
type Colors = readonly [ground: Hex, ink: Hex, first: Hex, second: Hex];

const palettes: readonly (readonly [name: string, Colors])[] = [
  ["Brick", ["#f6e7d3", "#33201c", "#d9532f", "#f0b13c"]],
  ["Harbour", ["#12395b", "#f2f5f0", "#4fb3bf", "#ffc857"]],
  ["Orchard", ["#dcebc8", "#1f3d2b", "#5c9e4a", "#f28f6b"]],
  ["Heather", ["#3d2352", "#fbeef4", "#e86f9c", "#a88be0"]],
  ["Mustard", ["#f5c542", "#25221b", "#fff4d6", "#e2622f"]],
  ["Shell", ["#fbd9d3", "#4a1f33", "#e5485d", "#fff6ee"]],
  ["Moss", ["#1e4638", "#f4efdc", "#9ccc7a", "#e9a23b"]],
];

/**
 * Two columns from 1200 end at 1920 and three rows end at 1080, so the tiles run to the slide's
 * right and bottom edges.
 */
const TILE = 360;

/** In a square of 100: a quarter, a half, a leaf, a sail, a round and an arch. */
const motifs = [
  "M0 100V0a100 100 0 0 1 100 100z",
  "M0 0a50 50 0 0 0 100 0zM0 50a50 50 0 0 0 100 0z",
  "M0 100A100 100 0 0 1 100 0 100 100 0 0 1 0 100z",
  "M0 0l100 100H0z",
  "M0 50a50 50 0 0 1 100 0A50 50 0 0 1 0 50z",
  "M0 100V50a50 50 0 0 1 100 0v50z",
];

/** Six tiles, laid differently every week. */
function pattern(week: number, [ground, ink, first, second]: Colors) {
  // The colour behind, then the motif's. Steps of two through five pairs reach them all: week 1
  // takes 1, 3, 0, 2, 4, and the sixth tile repeats 1.
  const pairs: readonly (readonly [Hex, Hex])[] = [
    [first, ink],
    [ground, second],
    [ink, first],
    [second, ground],
    [ground, first],
  ];
  return [0, 1, 2, 3, 4, 5].map((place) => {
    const [left, top] = [1200 + (place % 2) * TILE, Math.floor(place / 2) * TILE];
    // Each a little larger than what lies under it, or a thumbnail would show seams.
    const grown = (by: number): Box => [left - by, top - by, TILE + 2 * by, TILE + 2 * by];
    const [behind, fill] = pairs[(week + place * 2) % pairs.length] ?? [ground, ink];
    // The step between tiles is 1 to 4, depending on the week. Week 4 steps by 1 and shows all six
    // motifs; week 1 steps by 2 and repeats 5, 1, 3.
    const path = motifs[(week * 5 + place * (1 + (week % 4))) % motifs.length] ?? "";
    // A square number leaves 0 or 1 when divided by four, so a column shares one turn: in week 1
    // it is 90 degrees on the left and 180 on the right.
    const motif = { ...emblem(grown(1), path, fill), rotation: ((week + place * place) % 4) * 90 };
    // The slide already shows the ground colour, so such a tile needs no rect. Elsewhere the rect
    // comes first, or it would cover the motif.
    return behind === ground ? motif : [rect(grown(0.25), behind), motif];
  });
}

/** More in summer, and more towards the weekend. */
function bedsSold(week: number): readonly number[] {
  // Part of a half sine wave. The extra four weeks keep the end of the season above its start:
  // about 78 in week 1, 155 in week 17 and 101 in week 30.
  const season = 70 + 85 * Math.sin((Math.PI * week) / (weeks.length + 4));
  // Monday first, to match the chart's categories. The remainder adds 0 to 6 for variety, and 160
  // is the cap: Friday comes to 159 in week 4 and is first capped in week 5, as that week's
  // headline says.
  return [-14, -22, -17, 0, 56, 8, 21].map((more, night) =>
    Math.min(160, Math.round(season + more + ((week * night) % 7))),
  );
}

const writers: readonly DemoPerson[] = ["leyla", "tomas", "jonas"];

function briefing([headline, figure, counted]: (typeof weeks)[number], index: number): DeckStory {
  const week = index + 1;
  const [name, colors] = palettes[index % palettes.length] as (typeof palettes)[number];
  const [ground, ink, first] = colors;
  const look = style(name, { ground, ink, accent: first });
  // Counts back from the newest: week 30 is 14 days old, week 1 is 217.
  const made = { by: writers[index % writers.length] ?? "leyla", at: daysAgo(14 + 7 * (weeks.length - week)) };
  const nights = { categories: ["M", "T", "W", "T", "F", "S", "S"], series: { Beds: bedsSold(week) }, colors: [ink] };
  // The slide keeps the headline's line break, while the deck's name swaps it for a space. Only
  // the first break is replaced, so a headline must not have more than two lines.
  return deck(
    `briefing-${week}`,
    { name: `Week ${week}: ${headline.replace("\n", " ")}`, place: demoFolder("weeklyBriefings"), made },
    [
      slide(look, [
        group(pattern(week, colors)),
        paragraph([112, 160], `Briefing, week ${week}`, { size: 52, fontWeight: 700 }),
        title([102, 780], headline, { size: 180, width: 1060, verticalAlign: "bottom" }),
      ]),
      slide(look, [
        heading([100, 560], figure, { size: 300, width: 860 }),
        paragraph([110, 690], counted, { size: 52, width: 820 }),
        paragraph([1022, 182], "Beds sold each night", { size: 38, fontWeight: 700 }),
        chart("bar", [1008, 250, 816, 730], nights, {
          ...withoutScale,
          ...labelSizes(36, 34),
          barWidth: 88,
          cornerRadius: 44,
        }),
      ]),
    ],
  );
}

export const weeklyBriefings = weeks.map(briefing);
