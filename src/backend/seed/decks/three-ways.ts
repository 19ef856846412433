/*
 * Builds a six-slide demo deck that compares three railway routes and recommends the slowest. Each
 * route is one record, and its points, colour, time and name feed the overview map, its own slide
 * and the comparison table. The order of the routes decides where their slides stand, so links and
 * the highlighted table row depend on it.
 */
import {
  circle,
  deck,
  edged,
  group,
  type Hex,
  header,
  heading,
  labelled,
  line,
  paragraph,
  pill,
  slide,
  slideIds,
  style,
  table,
  title,
} from "backend/seed/compose";
import { contourMap, type Way } from "backend/seed/drawings/map";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";

const [land, paper, ink, white] = ["#dfe3b8", "#eff0dc", "#1d2b2a", "#ffffff"] as const;
const survey = style("Survey", { ground: land, ink, accent: "#17794a" });
const offshore = style("Offshore", { ground: "#0b5260", ink: paper, accent: land });
const slideId = slideIds("three-ways");

/**
 * Adds what the slides say about a route to the points the map draws. The last point matters
 * twice, since the time sign is placed there.
 */
interface Route extends Way {
  readonly color: Hex;
  readonly name: string;
  readonly time: string;
  readonly character: string;
}

/**
 * All three routes begin at 330, 840, so that they part from one junction. Their stretches run
 * level, upright or at 45 degrees, as from 1030, 550 to 1280, 300; keep to that when moving a
 * point.
 */
const ridge: Route = {
  name: "Over the ridge",
  time: "3 h 50",
  character: "The quickest, and the sun rises on the left.\nIn snow it needs a second engine.",
  color: "#17794a",
  points: [
    [330, 840],
    [330, 690],
    [470, 550],
    [1030, 550],
    [1280, 300],
    [1580, 300],
  ],
};

const valley: Route = {
  name: "Up the valley",
  time: "4 h 10",
  character: "Level, smooth and open all year.\nWe would wait behind the timber trains.",
  color: "#e4482f",
  points: [
    [330, 840],
    [700, 840],
    [860, 680],
    [1180, 680],
    [1360, 500],
    [1580, 500],
  ],
};

const marsh: Route = {
  name: "Round the marsh",
  time: "5 h 05",
  character: "Slow, cheap and empty at night.\nAn hour longer is an hour more of sleep.",
  color: "#7a3ea8",
  points: [
    [330, 840],
    [450, 960],
    [1110, 960],
    [1240, 830],
    [1500, 830],
  ],
};

/**
 * The order of the slides: the first route becomes slide 2, the next slide 3, then slide 4. The
 * links on the opening slide count on it.
 */
const routes = [ridge, valley, marsh];

/**
 * This order concerns the map alone and differs from the one above, so it has no effect on links
 * or slide numbers.
 */
export const threeWaysMap = contourMap([valley, marsh, ridge]);

/**
 * Hangs the travel time on the end of a route. The pill is centred on the point's height but
 * reaches further right than left: for the ridge, ending at 1580, 300, it spans 1500 to 1736 and
 * 254 to 346.
 */
function timeSign({ points, color, time }: Route) {
  // Without any points the sign would be placed around 0, 0, partly off the slide, instead of
  // failing.
  const [x = 0, y = 0] = points.at(-1) ?? [];
  return labelled(pill([x - 80, y - 46, 236, 92], color), time, 54, white, { fontWeight: 900 });
}

/**
 * The thread sits on slide 5, the table, after the opening and the three routes. The marked row is
 * the marsh, so its number has to move if the rows do. On the last slide the marsh sign is reused
 * with a single replaced point: at 1654 it spans 1574 to 1810 and covers the end of the line at
 * 1600.
 */
export const threeWays = deck(
  "three-ways",
  {
    name: "Three ways to the sea",
    place: demoFolder("springPlans"),
    made: { by: "mira", at: daysAgo(5) },
    threads: [
      { by: "mara", at: daysAgo(4), slideId: slideId(5), message: "<p>Is the track fee for one way or for both?</p>" },
    ],
  },
  [
    slide(
      survey,
      [
        routes.map((route, index) => ({ ...timeSign(route), link: { slideId: slideId(index + 2) } })),
        title([104, 250], "Three ways\nto the sea", { size: 160 }),
      ],
      { backdrop: threeWaysMap },
    ),
    routes.map((route) =>
      slide(
        survey,
        [
          timeSign(route),
          heading([104, 220], route.name, { size: 140, color: route.color }),
          paragraph([112, 320], route.character, { fontWeight: 700 }),
        ],
        { backdrop: contourMap([route]) },
      ),
    ),
    slide(survey, [
      header("Side by side", "From the junction at Lower Tarn to the coast"),
      table(
        [110, 410],
        {
          columns: [500, 260, 290, 300, 338],
          rowHeight: 136,
          figuresFrom: 1,
          fontSize: 1.1,
          marked: { row: 3, fill: marsh.color, color: white },
        },
        [
          ["Way", "Time", "Distance", "Track fee", "Nights closed"],
          [ridge.name, ridge.time, "268 km", "2,140", "19"],
          [valley.name, valley.time, "291 km", "2,620", "2"],
          [marsh.name, marsh.time, "334 km", "1,380", "4"],
        ],
      ),
    ]),
    slide(offshore, [
      title([104, 310], "Take the\nslow one", { size: 240 }),
      paragraph(
        [116, 680],
        "Nobody wants to reach the sea at six in the morning.\nRound the marsh we arrive after breakfast.",
        { size: 52 },
      ),
      group(
        line([130, 920], [1600, 920], land, 22),
        [130, 520, 1180].map((x) => edged(circle([x, 920], 25, white), ink, 11)),
        timeSign({ ...marsh, points: [[1654, 920]] }),
      ),
    ]),
  ],
);
