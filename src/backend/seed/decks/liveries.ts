/*
 * Builds a deck that compares three paint schemes for a carriage. One list of sketches drives it
 * all: the cover stacks every sketch in a column, and then each gets a slide of its own with its
 * thought, its colours and a larger drawing. A new entry therefore adds a slide without further
 * code.
 */
import {
  caption,
  circle,
  deck,
  group,
  type Hex,
  heading,
  paragraph,
  rect,
  slide,
  style,
  title,
} from "backend/seed/compose";
import { carriage, house, type Livery } from "backend/seed/decks/house";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";

const graphite = "#26242b";
const sketchbook = style("Sketchbook", {
  ground: "#efece6",
  ink: graphite,
  accent: house.red,
  face: { fontFamily: "Fraunces", fontWeight: 700, letterSpacing: -0.03 },
  fontFamily: "Work Sans",
});

/**
 * Wheels are left out because they are the same graphite in each sketch; both calls to carriage
 * add them after spreading the sketch.
 */
interface Sketch extends Omit<Livery, "wheels"> {
  readonly name: string;
  readonly thought: string;
  readonly ground: Hex;
}

/**
 * The order is that of the cover rows, which start at 120, 420 and 720. A fourth would start at
 * 1020, almost at the bottom edge of 1080.
 */
const sketches: readonly Sketch[] = [
  {
    name: "Pine",
    thought: "What we have, with warmer windows.",
    ground: "#d5e5d8",
    body: house.pine,
    stripe: house.red,
    windows: house.gold,
  },
  {
    name: "Dusk",
    thought: "Seen from far away. Shows every scratch.",
    ground: "#fbdcc6",
    body: "#d9482b",
    stripe: house.cream,
    windows: "#4a1f33",
  },
  {
    name: "Midnight",
    thought: "My favourite, and all but invisible after ten.",
    ground: "#d6dcf0",
    body: "#1b2559",
    stripe: "#e9b949",
    windows: "#bcd4f5",
  },
];

/**
 * Circles of radius 60 sit 180 apart, at 1390, 1570 and 1750, with the hex code centred 110 below
 * each middle.
 */
function swatches({ body, stripe, windows }: Sketch) {
  return [body, stripe, windows].map((color, index) =>
    group(
      circle([1390 + index * 180, 170], 60, color),
      caption([1390 + index * 180, 280], color.toUpperCase(), { size: 28, textAlign: "center" }),
    ),
  );
}

export const liveries = deck(
  "liveries",
  {
    name: "Three liveries for the new carriages",
    place: demoFolder("liveries"),
    made: { by: "mira", at: daysAgo(13) },
  },
  [
    slide(sketchbook, [
      sketches.map((sketch, row) => group(carriage([1010, 120 + row * 300], 800, { ...sketch, wheels: graphite }))),
      title([104, 490], "Three\nliveries", { width: 840 }),
      paragraph([112, 800], "Sketches, not promises", { size: 50 }),
    ]),
    sketches.map((sketch) =>
      slide(
        sketchbook,
        [
          heading([104, 204], sketch.name),
          paragraph([110, 282], sketch.thought, { size: 38 }),
          swatches(sketch),
          group(carriage([160, 450], 1600, { ...sketch, wheels: graphite })),
          rect([0, 930, 1920, 16], graphite),
        ],
        { ground: sketch.ground },
      ),
    ),
  ],
);
