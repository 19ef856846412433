/*
 * Turns the list of stations into a long handbook deck: four general slides, five for each of the
 * eleven stops, and a closing one. A station's position in the list drives much of the result,
 * from the height of the sun or moon to the progress line, the assignee and the status. Small
 * drawing helpers are shared between the slides, and chapter puts together what belongs to one
 * stop. Headlines with fixed words, such as the fullest hour, are not computed and must be kept in
 * step with the station data.
 */
import type { DemoPerson } from "backend/seed/cast";
import {
  across,
  caption,
  chart,
  circle,
  deck,
  emblem,
  group,
  type Hex,
  header,
  heading,
  labelled,
  labelSizes,
  line,
  outline,
  paragraph,
  rect,
  rgb,
  type SlideDraft,
  slide,
  style,
  subheading,
  table,
  tinted,
  title,
  withoutScale,
} from "backend/seed/compose";
import { type Station, stations } from "backend/seed/decks/stations";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";
import { sum } from "lib/number";
import type { SlideStatus } from "model/types";

const [night, paper, lamp, signal, fog] = ["#0b1230", "#f6f1e7", "#ffcf5c", "#d6452d", "#d9d5d0"] as const;
const page = style("Handbook", { ground: paper, ink: night, accent: signal });
const outside = style("Outside", { ground: night, ink: paper, accent: lamp });

/**
 * The first colour of the pair is the start of the gradient and the second its end, so swapping
 * them turns the sky upside down.
 */
const skyOf = ([overhead, horizon]: Station["sky"]) => ({ start: rgb(overhead), stop: rgb(horizon), angle: 180 });

/**
 * The path uses slide coordinates: from 820 at the left it comes to 750 at the right, and 330
 * further down it meets the lower edge at 1080. The box, 700 + 380, ends there too. Only the
 * colour varies, so that the hills can take a tone of the station's sky.
 */
const farHills = (color: Hex) =>
  outline([0, 700, 1920, 380], "M0 820c260-130 520-110 800-30s620-110 1120-40v330H0z", color);
const nearHills = outline([0, 860, 1920, 220], "M0 960c380-90 700 10 1020-50 240-45 600-45 900-10v180H0z", night);

/**
 * Takes the height of the ground instead of the top edge, so that drawings of different sizes
 * stand on the same line. With a side of 440 on ground 910 the top is at 470.
 */
function landmark(path: string, left: number, side: number, ground: number) {
  return emblem([left, ground - side, side, side], path, night);
}

/** Where on the line we are. */
function progress(current: number, ink: Hex, mark: Hex) {
  // Eleven stops reach from 124 to 684, which leaves the right side free for the footer.
  const x = (index: number) => 124 + index * 56;
  const stops = stations.map((_, index) =>
    circle([x(index), 970], index === current ? 18 : 9, index === current ? mark : ink),
  );
  // The line goes first so that the dots cover it.
  return group(line([x(0), 970], [x(stations.length - 1), 970], ink, 4), stops);
}

/**
 * Aligned to the right, so 1810 is where the text ends and longer names grow to the left.
 */
const footer = ({ name, time }: Station) =>
  caption([1810, 982], `${name}, ${time}`, { textAlign: "right", fontWeight: 700 });

/**
 * Half a sine wave lifts the disc, and a smaller y is higher up: its centre is at 650 for the
 * first stop, 520 for the sixth and 650 again for the last. The lamp colour goes to stops 0, 1, 9
 * and 10. The division needs at least two stations. The hills follow the disc in the list so that
 * they can hide its lower part.
 */
function arrival(station: Station, index: number): SlideDraft {
  // The sun sets behind the first stops and rises behind the last; between them the moon stands high.
  const height = 620 - 130 * Math.sin((index / (stations.length - 1)) * Math.PI);
  return slide(
    outside,
    [
      circle([1540, height + 30], 230, index < 2 || index > 8 ? lamp : paper),
      farHills(station.sky[0]),
      landmark(station.landmark, 1320, 440, 910),
      nearHills,
      heading([108, 190], station.time, { size: 96, color: lamp }),
      title([100, 390], station.name, { size: 180 }),
      progress(index, paper, lamp),
    ],
    { backgroundGradient: skyOf(station.sky) },
  );
}

function platform({ doors: [first, last] }: Station) {
  // Both ends count: doors 2 to 5 make 4 open ones. The wording below expects at least two, joined
  // by "and" for exactly two and by "to" for more.
  const open = last - first + 1;
  const words = open === 6 ? "All doors open" : `Doors ${first} ${open === 2 ? "and" : "to"} ${last} open`;
  const carriages = across([1, 2, 3, 4, 5, 6], 16, (number, left, width) => {
    const isOpen = number >= first && number <= last;
    return labelled(
      rect([left, 470, width, 170], isOpen ? night : fog, 36),
      String(number),
      84,
      isOpen ? lamp : "#8d8a90",
      { fontWeight: 900 },
    );
  });
  // The platform bar has to line up with the carriages, which are 270 wide with gaps of 16, hence
  // 286 a step. For doors 2 to 5 it starts at 396 and is 4 * 286 - 16 = 1128 wide, ending with the
  // fifth carriage. The length shown is 27 metres for each open door, here 108.
  return [
    header(
      words,
      open === 6 ? "The whole train stands at the platform" : "The others stay locked: there is nothing to step on",
    ),
    group(carriages),
    labelled(
      rect([110 + (first - 1) * 286, 668, open * 286 - 16, 84], lamp, 12),
      `Platform, ${open * 27} metres`,
      36,
      night,
    ),
  ];
}

/**
 * Shares of an average night. They add up to 7, so the mean over the week stays the number in the
 * headline; keep that sum when changing a day. The key order is the order of the bars.
 */
const weekdays = { Mon: 0.8, Tue: 0.7, Wed: 0.75, Thu: 1, Fri: 1.45, Sat: 1.05, Sun: 1.25 };

function passengers({ boarding, leaving }: Station) {
  // Shows the larger of the two movements, and a tie counts as leaving. At Hallow Hill 74 get on,
  // which gives 59 on Monday and 107 on Friday after rounding.
  const [usual, verb, color] = boarding > leaving ? [boarding, "on", night] : [leaving, "off", signal];
  const series = { Passengers: Object.values(weekdays).map((share) => Math.round(usual * share)) };
  return [
    header(`About ${usual} get ${verb}`, "Passengers by night of the week"),
    chart(
      "bar",
      [80, 340, 1760, 550],
      { categories: Object.keys(weekdays), series, colors: [color] },
      { ...withoutScale, ...labelSizes(44, 34), barWidth: 190, cornerRadius: 20 },
    ),
  ];
}

/**
 * The heading changes where nobody boards, which is the case at the terminus. In the picture the
 * landmark stands on 792, slightly inside the dark ground that begins at 790, so no gap shows.
 * That ground is two rectangles: the rounded one follows the lower corners of the card, and the
 * shorter square one fills in its upper corners.
 */
function checklist({ duties, boarding, sky, landmark: path }: Station) {
  const list = duties.map((duty) => `[ ] ${duty}`).join("\n");
  return [
    header(boarding > 0 ? "Before we leave" : "Before we go home", undefined, 1200),
    paragraph([110, 460], list, { size: 72, paragraphSpacing: 0.5, width: 1160 }),
    group(
      { ...rect([1330, 110, 480, 760], night, 32), fillColor: undefined, fillGradient: skyOf(sky) },
      circle([1570, 520], 150, paper),
      landmark(path, 1410, 320, 792),
      rect([1330, 790, 480, 50], night),
      rect([1330, 790, 480, 80], night, 32),
    ),
  ];
}

const writers: readonly DemoPerson[] = ["leyla", "jonas", "mira", "bram", "tomas", "mara"];

/** The handbook is being written from the front: the first stops are done, the last not begun. */
function statusAt(place: number): SlideStatus | undefined {
  // Places count from 0 over the station slides alone. With five to a stop, 18 falls after the
  // third slide of the fourth stop, and 50 is the first slide of the last stop.
  if (place < 18) return "done";
  if (place < 33) return "in-progress";
  return place < 50 ? "todo" : undefined;
}

/**
 * Makes the five slides of one stop. The progress line and footer are built once and shared by the
 * three paper slides; the dark saying slide needs its own progress line in lighter colours.
 */
function chapter(station: Station, index: number): readonly SlideDraft[] {
  const onPaper = [progress(index, night, signal), footer(station)];
  const slides = [
    arrival(station, index),
    slide(page, [platform(station), onPaper]),
    slide(page, [passengers(station), onPaper]),
    slide(
      outside,
      [
        heading([104, 340], station.saying, { size: 150, lineHeight: 1.05 }),
        progress(index, paper, lamp),
        footer(station),
      ],
      { ground: station.sky[0] },
    ),
    slide(page, [checklist(station), onPaper]),
  ];
  // The six writers take turns, so the seventh stop goes back to leyla. The last stop gets nobody,
  // which fits its slides having no status.
  const assignee = index < 10 ? writers[index % writers.length] : undefined;
  return slides.map((draft, number) => ({ ...draft, assignee, status: statusAt(index * slides.length + number) }));
}

/**
 * The landmarks are 156 wide and start 172 apart, from 22 to 1898, so eleven of them fill the
 * width with equal margins. They stand 2 below the top of the dark strip, which is drawn after
 * them.
 */
const cover = slide(
  outside,
  [
    circle([1590, 270], 130, lamp),
    stations.map((station, index) => landmark(station.landmark, 22 + index * 172, 156, 942)),
    rect([0, 940, 1920, 140], night),
    title([100, 300], "Station\nhandbook", { size: 220 }),
    paragraph([114, 620], "Eleven stops, and what to know at each", { size: 52 }),
  ],
  { backgroundGradient: skyOf(["#2b2a6e", "#ff9a62"]), status: "done" },
);

const timetable = slide(page, [
  heading([104, 204], "The night\nat a glance", { width: 680 }),
  table([830, 104], { columns: [400, 190, 190, 190], rowHeight: 70, figuresFrom: 1, fontSize: 0.8, padding: 0.45 }, [
    ["Stop", "Time", "On", "Off"],
    ...stations.map(({ name, time, boarding, leaving }) => [name, time, String(boarding), String(leaving)]),
  ]),
  paragraph([110, 900], "Passengers on an\naverage night", { size: 38 }),
]);

/**
 * Adds up those who got on minus those who got off, up to and including each stop: 74, 92, 127 and
 * so on to 153 at Lower Tarn, then down to 97 after Saltby. The last stop is left out because the
 * train goes no further.
 */
const onBoard = stations
  .slice(0, -1)
  .map((_, index) => sum(stations.slice(0, index + 1).map(({ boarding, leaving }) => boarding - leaving)));

const load = slide(page, [
  header("Fullest at half past twelve", "Passengers on board as we leave each stop"),
  chart(
    "line",
    [110, 350, 1700, 630],
    { categories: stations.slice(0, -1).map(({ time }) => time), series: { "On board": onBoard }, colors: [signal] },
    { ...withoutScale, ...labelSizes(40, 34), showCategoryAxis: true, lineWidth: 10, showDots: true, dotRadius: 12 },
  ),
]);

const rules = [
  ["Step out first", "Nobody leaves the train\nbefore you have seen\nthe ground."],
  ["Count twice", "Once on the list,\nand once with\nyour own eyes."],
  ["Never run", "A running conductor\nwakes a whole\ncarriage."],
] as const;

/**
 * The number in the circle comes from the position in the rules, so reordering them renumbers
 * them.
 */
const everywhere = slide(page, [
  header("At every stop"),
  across(rules, 40, ([rule, why], left, width, index) =>
    group(
      labelled(circle([left + 80, 490], 80, lamp), String(index + 1), 84, night, { fontWeight: 900 }),
      subheading([left, 690], rule, { size: 68, width }),
      paragraph([left, 774], why, { width }),
    ),
  ),
]);

const end = slide(outside, [title([100, 500], `And tonight,\n${tinted(lamp, "all the way back")}`)]);

/** The long one: 60 slides, with statuses and assignees. */
export const stationHandbook = deck(
  "station-handbook",
  { name: "Station handbook", place: demoFolder("peopleOnBoard"), made: { by: "leyla", at: daysAgo(7) } },
  [cover, timetable, load, everywhere, stations.map(chapter), end],
);
