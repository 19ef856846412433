// What people put on a slide before they care how it looks.
import type { Block } from "model/types";
import { block, html, image, type Place, text } from "playground/stories/slides/samples";

/**
 * Its box ends at y 170, above everything that follows: `high` begins at 260 and the photos at
 * 640.
 */
const title = (words: string) => text("headline-medium", [200, 60, 1400, 110], words);
/**
 * The default place starts at y 520, below `high`, which ends at 420, so both fit on one slide. It
 * does cross the chart's and photos' areas, so slides with those pass `high` instead.
 */
const paragraph = (words: string, place: Place = [260, 520, 900, 200]) => text("paragraph", place, words);
/**
 * Points go into the markup unescaped, so one with `&` or `<` must already be written as HTML. The
 * box stays 300 high however many points there are.
 */
const list = (...points: readonly string[]) =>
  paragraph(`<ul>${points.map((point) => `<li><p>${point}</p></li>`).join("")}</ul>`, [500, 560, 1100, 300]);

const SENTENCE =
  "We asked two hundred riders what keeps them from the night train, and most of them named the price of a bed.";
/**
 * File names without their extension. `photos` takes them from the front, so the first is on every
 * slide with a picture, and a count above four still gives four.
 */
const PHOTOS = ["two-dogs-at-a-gate", "nuthatch-on-a-trunk", "ladybird-on-a-stalk", "fallen-maple-leaves"];

/** `origin`: the backend's, which serves the photos. */
export function ordinarySlides(origin: string) {
  // Places zigzag from left to right: index 0 is at 150, 640, index 1 at 570, 730, index 2 at 990,
  // 640. A step of 420 leaves 20 between pictures 400 wide. The frame's ratio is about 1.43, not
  // quite the 1.5 given as `imageRatio`.
  const photos = (count: number) =>
    PHOTOS.slice(0, count).map((name, index) =>
      image([150 + index * 420, 640 + (index % 2) * 90, 400, 280], {
        url: `${origin}/photos/${name}.webp`,
        imageRatio: 1.5,
      }),
    );
  // Each row is a label and then one value for each series name, so a second series would need a
  // third item in every row.
  const chart = () =>
    block("chart", [900, 500, 700, 450], {
      chartType: "bar",
      seriesNames: ["Riders"],
      data: [
        ["May", "12"],
        ["June", "18"],
        ["July", "27"],
      ],
    });
  // `map` also hands `html` the index and the row, so a second parameter added to `html` would be
  // filled by accident.
  const cells = [
    ["Line", "Beds"],
    ["North", "120"],
    ["Coast", "86"],
  ].map((row) => row.map(html));
  const high: Place = [260, 260, 900, 160];
  // `satisfies` checks that each value is a list of blocks and still keeps the exact keys in the
  // type, so a misspelt slide name fails to compile.
  return {
    "a title": [text("headline-big", [300, 100, 1400, 190], "Night trains")],
    "a long title": [title("Why the night train to the coast should run all year round")],
    "title and subtitle": [
      text("headline-big", [300, 100, 1400, 190], "Autumn review"),
      paragraph("Mira Novak, 12 October"),
    ],
    "title and paragraph": [title("What riders told us"), paragraph(`${SENTENCE} Few minded the time it takes.`)],
    "two paragraphs": [
      title("For and against"),
      paragraph(SENTENCE, high),
      paragraph("Those who have tried it once book again within a year, and bring somebody along."),
    ],
    "a list of three": [
      title("Next steps"),
      list("Lower the price of a bed", "Add a stop at the harbour", "Serve breakfast"),
    ],
    "a list of four": [title("Agenda"), list("Where we stand", "What riders want", "The plan", "Questions")],
    "a list of seven": [
      title("Before we leave"),
      list(
        ...["Linen", "Water", "Brakes", "Doors", "Lights", "Tickets", "Breakfast"].map(
          (one) => `${one} checked and signed`,
        ),
      ),
    ],
    "a quote": [
      paragraph("“I fell asleep in the city and woke up to the sea. I have not flown since.”", high),
      text("small-text", [260, 900, 600, 50], "Jonas Berg, rider"),
    ],
    "a figure": [text("headline-big", [200, 100, 600, 190], "87%"), paragraph("of the beds were taken in July")],
    "a picture": photos(1),
    "title and picture": [title("Our new passengers"), ...photos(1)],
    "title, text and picture": [
      title("Dogs ride free"),
      paragraph("From May, every compartment has room for one dog and its basket.", high),
      ...photos(1),
    ],
    "two pictures": [title("Seen on the way"), ...photos(2)],
    "three pictures": [title("From the window"), ...photos(3)],
    "four pictures": [title("A year on the line"), paragraph("Taken by our riders", high), ...photos(4)],
    "a chart": [title("Riders by month"), chart()],
    "chart and text": [title("Summer was strong"), paragraph("July doubled what we carried in May.", high), chart()],
    "a table": [title("Beds by line"), block("table", [500, 700, 900, 240], { cells, header: true, borders: true })],
    "far too much text": [title("The whole story"), paragraph(`${SENTENCE} `.repeat(9), [100, 200, 1100, 860])],
  } satisfies Record<string, readonly Block[]>;
}
