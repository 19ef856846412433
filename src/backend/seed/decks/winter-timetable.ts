/*
 * Builds a five-slide deck in which one list of trains is shown three ways: as rings on a 24-hour
 * dial, as bars on a time axis and as a table. Hours are plain numbers that run past 24 after
 * midnight, so an arrival is larger than its departure and lengths come from subtraction. They are
 * turned into clock times only when written out. The list's order sets the rings and the bars,
 * while the table sorts a copy.
 */
import {
  across,
  caption,
  circle,
  deck,
  edged,
  group,
  type Hex,
  header,
  labelled,
  line,
  outline,
  paragraph,
  pill,
  rect,
  slide,
  style,
  subheading,
  table,
  title,
} from "backend/seed/compose";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";
import { type Point, roundTo } from "lib/geometry";

const [frost, snow, navy, steel, ember] = ["#dbe7ef", "#f4f8fa", "#11264a", "#5f86b8", "#ff7a3d"] as const;
const winter = style("Frost", { ground: frost, ink: navy, accent: ember });
const polarNight = style("Polar night", { ground: navy, ink: snow, accent: ember });

interface Train {
  readonly name: string;
  readonly to: string;
  /** Hours; those after midnight count on from 24. */
  readonly leaves: number;
  /**
   * Must be larger than leaves, and by less than 12, because the ring is drawn with the shorter of
   * the two possible arcs.
   */
  readonly arrives: number;
  readonly color: Hex;
}

/**
 * From the outermost ring to the innermost, and from the top bar down. The slides say in words
 * that there are five trains and that all are out at midnight, so a change here may need new text
 * there.
 */
const trains: readonly Train[] = [
  { name: "Vesper", to: "Port Ansel", leaves: 20 + 2 / 3, arrives: 31 + 1 / 6, color: ember },
  { name: "Owl", to: "Saltby", leaves: 21.5, arrives: 30, color: navy },
  { name: "Lantern", to: "North Quay", leaves: 22.25, arrives: 32.5, color: navy },
  { name: "Dormouse", to: "Inch", leaves: 19.25, arrives: 27.5, color: steel },
  { name: "Last Call", to: "Ember Moor", leaves: 23.5, arrives: 29.5, color: steel },
];

function clock(hour: number): string {
  // Rounding to whole minutes first keeps thirds and sixths exact and can't give 60 minutes: 31 +
  // 1/6 becomes 1870, which is written 07:10.
  const minutes = Math.round(hour * 60);
  return [Math.floor(minutes / 60) % 24, minutes % 60].map((part) => String(part).padStart(2, "0")).join(":");
}

const centre: Point = [1430, 540];

/** Noon is at the top of the dial. */
function onDial(hour: number, radius: number): Point {
  // A full turn is 24 hours, clockwise: 18 is on the right, midnight at the bottom and 6 on the
  // left. Hours past 24 need no wrapping, since sine and cosine repeat.
  const angle = (hour / 12 + 1) * Math.PI;
  return [roundTo(centre[0] + radius * Math.sin(angle), 1), roundTo(centre[1] - radius * Math.cos(angle), 1)];
}

function ring({ leaves, arrives, color }: Train, index: number) {
  // A band is 44 wide with 20 between bands. The fifth runs from 206 down to 162, which leaves
  // room for the numbers at 96.
  const [outer, inner] = [462 - index * 64, 418 - index * 64];
  // Clockwise along the outer edge, round the arrival end, back along the inner edge and round the
  // departure end. The caps have radius 22, half the band's width. A point in the template is
  // written as its two numbers with a comma between, which a path accepts.
  const arc = `M${onDial(leaves, outer)}A${outer} ${outer} 0 0 1 ${onDial(arrives, outer)}A22 22 0 0 1 ${onDial(arrives, inner)}A${inner} ${inner} 0 0 0 ${onDial(leaves, inner)}A22 22 0 0 1 ${onDial(leaves, outer)}z`;
  // The disc is filled, so the rings have to be drawn from the largest to the smallest, or a later
  // one would hide those inside it.
  return [
    edged(circle(centre, outer, snow), frost, 44),
    outline([centre[0] - outer, centre[1] - outer, 2 * outer, 2 * outer], arc, color),
  ];
}

function dialHour(hour: number) {
  // The extra 18 lowers the text so that the figure, not its baseline, sits on the point.
  const [x, y] = onDial(hour, 96);
  return paragraph([x, y + 18], String(hour), { size: 50, fontWeight: 900, textAlign: "center" });
}

/**
 * 100 units an hour from 19:00 at 420, so 23:30 is at 870. An earlier departure would run towards
 * the names on the left.
 */
const onAxis = (hour: number) => 420 + (hour - 19) * 100;

function journey({ name, leaves, arrives, color }: Train, row: number) {
  const bar = pill([onAxis(leaves), 400 + row * 120, onAxis(arrives) - onAxis(leaves), 84], color);
  return [
    paragraph([110, 458 + row * 120], name, { fontWeight: 900 }),
    labelled(bar, `${clock(leaves)} to ${clock(arrives)}`, 38, color === ember ? navy : snow),
  ];
}

const changes = [
  ["+2", "More trains", "Dormouse and Last Call\nrun until the end of March."],
  ["30", "Minutes earlier", "The doors open at once:\nnobody waits in the cold."],
  ["19°", "In every bunk", "And a second blanket\nunder the seat."],
] as const;

/** These two steps scatter points evenly without falling into rows. */
const flakes = Array.from({ length: 36 }, (_, index) =>
  circle(
    [1080 + ((index * 0.7549) % 1) * 780, 60 + ((index * 0.5698) % 1) * 700],
    5 + ((index * 7) % 12),
    index % 3 ? snow : steel,
  ),
);

/**
 * In the table the heading is row 0 and Dormouse, leaving first, is row 1, so the marked row 2 is
 * Vesper. Another train leaving before 20:40 would move the mark to the wrong line.
 */
export const winterTimetable = deck(
  "winter-timetable",
  { name: "Winter timetable", place: demoFolder("autumnTimetable"), made: { by: "tomas", at: daysAgo(5.5) } },
  [
    slide(winter, [
      group(circle(centre, 490, snow), trains.map(ring), [0, 6, 12, 18].map(dialHour)),
      title([104, 470], "Winter\ntimetable", { size: 170, width: 820 }),
      paragraph([112, 740], "Five trains a night,\nfrom 3 November", { size: 50, lineHeight: 1.28 }),
    ]),
    slide(winter, [
      header("At midnight, all five are out"),
      [20, 22, 24, 26, 28, 30, 32].map((hour) =>
        group(
          line([onAxis(hour), 366], [onAxis(hour), 990], hour === 24 ? navy : snow, 4),
          caption([onAxis(hour), 340], clock(hour), { textAlign: "center", fontWeight: hour === 24 ? 900 : 400 }),
        ),
      ),
      trains.map(journey),
    ]),
    slide(winter, [
      header("From Hallow Hill", "Every night but 24 December"),
      table(
        [110, 360],
        { columns: [480, 570, 320, 320], rowHeight: 100, figuresFrom: 2, marked: { row: 2, fill: ember, color: navy } },
        [
          ["Train", "To", "Leaves", "Arrives"],
          ...trains
            .toSorted((a, b) => a.leaves - b.leaves)
            .map(({ name, to, leaves, arrives }) => [name, to, clock(leaves), clock(arrives)]),
        ],
      ),
    ]),
    slide(winter, [
      header("What winter brings"),
      across(changes, 32, ([figure, what, how], left, width, index) =>
        group(
          rect([left, 340, width, 630], snow, 40),
          title([left + 44, 570], figure, { color: index === 0 ? ember : steel, width: width - 88 }),
          subheading([left + 48, 780], what, { width: width - 88 }),
          paragraph([left + 48, 854], how, { size: 36, width: width - 88 }),
        ),
      ),
    ]),
    slide(polarNight, [
      group(flakes),
      outline([0, 800, 1920, 280], "M0 960c340-70 620-30 940-70s640-130 980-60v250H0z", snow),
      title([104, 400], "On sale\ntomorrow", { size: 190 }),
      paragraph([114, 710], "From eight, at the counter and online", { size: 50, color: frost }),
    ]),
  ],
);
