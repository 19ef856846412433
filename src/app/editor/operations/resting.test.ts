// Texts grow and shrink while people move them. Numbers are px.
import type { Drawn } from "app/editor/operations/dividing";
import {
  type Arrangement,
  arrange,
  keepResting,
  leave,
  restingPlace,
  restingPlaces,
} from "app/editor/operations/resting";
import { move, rectToUnits } from "lib/geometry";
import { alignResizedRect } from "model/block/core";
import { makeBlock } from "model/block/make";
import { id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { TextBlock } from "model/types";
import { expect, it } from "vitest";

/**
 * In px, with the top first because most cases here turn on heights. Left out, left and width give
 * a text from 100 to 1100, so rows without them lie in one column and push each other.
 */
type Row = readonly [top: number, height: number, left?: number, width?: number];
type Look = Pick<TextBlock, "textStyle" | "verticalAlign">;

/**
 * The number becomes the block's id and, in a page, is also its index. The frame wants left before
 * top, so the order of a row is turned round here.
 */
const textAt = (number: number, [top, height, left = 100, width = 1000]: Row) =>
  makeBlock(id(number), { type: "text", frame: pixelFrame(left, top, width, height) });

/**
 * Plays an editor session on one slide: each step changes the texts and returns the page, so that
 * steps can be chained. Only `write` arranges texts and updates what is remembered; the other
 * steps leave the arrangement as it is, apart from `reload`, which forgets it.
 */
class Page {
  /**
   * Handed from one `write` to the next, so that a text that was pushed down can find its way
   * back. Empty means that nothing is known about earlier places.
   */
  private known: Arrangement = { resting: [], left: [], drawn: [] };
  private drawn: Drawn = [];
  /**
   * In the order of the rows given, which the steps must keep: they address a text by its index.
   */
  texts: readonly TextBlock[];

  constructor(rows: readonly Row[]) {
    this.texts = rows.map((row, number) => textAt(number, row));
  }

  /** Cards, and lines, which have no height. */
  draw(rows: readonly Row[]): this {
    this.drawn = rows.map(([top, height, left = 80, width = 1040]) => pixelFrame(left, top, width, height));
    return this;
  }

  /**
   * Changes style or alignment without arranging anything; it takes effect at the next `write`.
   */
  look(number: number, look: Partial<Look>): this {
    this.texts = this.texts.map((text, index) => (index === number ? { ...text, ...look } : text));
    return this;
  }

  /** To this height. */
  write(number: number, height: number): this {
    // Worked out before the text changes its height, from where the texts lie now. A text that
    // `put` has moved since the last `write` differs from what was left then, and its resting
    // place has to take that in.
    const resting = restingPlaces(this.known, this.texts, { theme: defaultTheme });
    const after = this.texts.map((text, index) => {
      if (index !== number) return text;
      // Frames are fractions of the slide, so 108 px of height are 0.1. Only the lower edge is
      // moved here; the next step shifts the frame to suit the alignment.
      const grown = { ...text.frame, yEnd: text.frame.yStart + height / 1080 };
      // A text aligned to the bottom keeps its lower edge and grows upwards: one at 400 that goes
      // from 40 to 80 px begins at 360. Without an alignment the upper edge stays.
      return { ...text, frame: alignResizedRect(grown, text.frame, text.verticalAlign ?? "top", "y") };
    });
    // Takes the texts both as they were and as they are with the new height, so `this.texts` must
    // not be replaced any sooner.
    this.texts = arrange(resting, this.texts, after, { theme: defaultTheme, drawn: this.drawn });
    // Comes after the arranging, since it has to record where the texts have ended up. Recorded
    // earlier, the pushes themselves would look like moves by hand at the next `write`.
    this.known = leave(this.known, resting, this.texts, this.drawn);
    return this;
  }

  /**
   * By this many px, not to this place. What is remembered stays untouched, as it does when
   * somebody drags a text between two changes of the words.
   */
  put(numbers: readonly number[], [x, y]: readonly [number, number]): this {
    this.texts = this.texts.map((text, index) =>
      numbers.includes(index) ? { ...text, frame: move(text.frame, [x / 1920, y / 1080]) } : text,
    );
    return this;
  }

  /** With all that is drawn. */
  putAll([x, y]: readonly [number, number]): this {
    this.drawn = this.drawn.map((frame) => move(frame, [x / 1920, y / 1080]));
    return this.put([...this.texts.keys()], [x, y]);
  }

  /**
   * Afterwards a resting place can only be told from what is on the slide, such as cards, lines
   * and neighbours.
   */
  reload(): this {
    this.known = { resting: [], left: [], drawn: [] };
    return this;
  }

  /**
   * Rounded to whole px, as the arranging works with fractions of the slide and its results
   * needn't come out even.
   */
  get tops(): readonly number[] {
    return this.texts.map(({ frame }) => Math.round(rectToUnits(frame).yStart));
  }
}

/**
 * A wide gap of 150 px, then two texts 10 px apart. When the first grows to 300 it ends at 400,
 * and the others go to 435 and 495: 35 px below it, and still 60 from top to top.
 */
const far: readonly Row[] = [
  [100, 50],
  [300, 50],
  [360, 50],
];
/**
 * The last one is wide enough to lie below both columns, so it depends on whichever of the two
 * ends lower.
 */
const columns: readonly Row[] = [
  [100, 100, 100, 400],
  [100, 100, 700, 400],
  [210, 50],
];
const underHeadline: readonly Row[] = [
  [100, 40],
  [200, 40, 100, 400],
  [200, 40, 700, 400],
];
const rows: readonly Row[] = [
  [120, 40],
  [230, 40],
  [340, 40],
];
/**
 * The gap is 20 px, from 200 to 220. When the first shrinks to 40 on their common card, the second
 * follows to 180 and keeps that gap.
 */
const stack: readonly Row[] = [
  [120, 80],
  [220, 40],
];
/**
 * Each begins 20 px above its text in `rows`, which shows where the text belongs even when nothing
 * is remembered.
 */
const cards: readonly Row[] = [
  [100, 100],
  [210, 100],
  [320, 100],
];
/**
 * Each runs 15 px above the second and third text of `rows`.
 */
const lines: readonly Row[] = [
  [215, 0],
  [325, 0],
];

// Each case has the end of the test's name, the rows, the steps and the tops expected of all
// texts, the written one included. Where a step puts a pushed text elsewhere, the expected top is
// its old place plus that move: pushed from 300 to 435 and put 20 px lower, it comes back to 320.
it.each<[string, readonly Row[], (page: Page) => Page, readonly number[]]>([
  [
    "what a headline covers stays when it gets shorter, as after two have written in it at once",
    [
      [110, 285],
      [380, 95],
    ],
    (page) => page.write(0, 190).write(0, 95),
    [110, 380],
  ],
  [
    "back, though it was moved aside",
    far,
    (page) => page.write(0, 300).put([0], [40, 0]).write(0, 50),
    [100, 300, 360],
  ],
  [
    "where they are while it grows after it was moved up",
    far,
    (page) => page.write(0, 300).put([0], [0, -90]).write(0, 310),
    [10, 435, 495],
  ],
  [
    "back, though it was moved up",
    far,
    (page) => page.write(0, 300).put([0], [0, -90]).write(0, 310).write(0, 50),
    [10, 300, 360],
  ],
  ["where somebody has put them", far, (page) => page.write(0, 300).put([1], [0, 300]).write(0, 50), [100, 735, 360]],
  [
    "back, as far from their places as they were moved",
    far,
    (page) => page.write(0, 300).put([1], [30, 20]).put([2], [0, -10]).write(0, 50),
    [100, 320, 350],
  ],
  [
    "where somebody has put one in the next column",
    far,
    (page) => page.write(0, 300).put([1], [1100, 0]).write(0, 50),
    [100, 435, 360],
  ],
  [
    "back when one has been in the next column meanwhile",
    far,
    (page) => page.write(0, 300).put([1], [1100, 0]).write(0, 350).write(0, 300).put([1], [-1100, 0]).write(0, 50),
    [100, 300, 360],
  ],
  [
    "back when all were moved to the next column",
    far,
    (page) => page.write(0, 300).put([0, 1, 2], [1100, 0]).write(0, 50),
    [100, 300, 360],
  ],
  [
    "where somebody has put them back",
    far,
    (page) => page.write(0, 100).put([1], [0, 500]).write(0, 150).put([1], [0, -500]).write(0, 50),
    [100, 300, 360],
  ],
  [
    "as they lie when all are moved",
    far,
    (page) => page.write(0, 300).put([0, 1, 2], [0, 50]).write(0, 50),
    [150, 350, 410],
  ],
  [
    "off a place that was taken",
    far,
    (page) => page.write(0, 300).put([0], [1100, 0]).put([2], [0, -166]).write(0, 50),
    [100, 379, 329],
  ],
  ["off the text beside it", columns, (page) => page.write(0, 50), [100, 100, 210]],
  [
    "back from below two",
    columns,
    (page) => page.write(0, 200).write(1, 150).write(0, 100).write(1, 100),
    [100, 100, 210],
  ],
  [
    "where they are when nobody knows their places",
    far,
    (page) => page.write(0, 300).reload().write(0, 50),
    [100, 435, 495],
  ],
  ["on their cards", rows, (page) => page.draw(cards).write(0, 80).reload().write(0, 40), [120, 230, 340]],
  ["between their lines", rows, (page) => page.draw(lines).write(0, 80).reload().write(0, 40), [120, 230, 340]],
  ["in their columns", underHeadline, (page) => page.write(0, 70).reload().write(0, 40), [100, 200, 200]],
  [
    "where they are once the page is loaded anew, though it had come close to them",
    far,
    (page) => page.write(0, 170).reload().write(0, 50),
    [100, 305, 365],
  ],
  [
    "as close as before near the slide's foot",
    [
      [824, 77],
      [908, 46],
    ],
    (page) => page.write(0, 154).reload().write(0, 77),
    [824, 908],
  ],
  ["as close as before on the same card", stack, (page) => page.draw([[100, 400]]).write(0, 40), [120, 180]],
  [
    "back on the card that was moved with them",
    stack,
    (page) =>
      page
        .draw([[100, 400]])
        .write(0, 130)
        .putAll([0, 50])
        .write(0, 80),
    [170, 270],
  ],
  [
    "back, though they were pushed past a line and what stands below it",
    [
      [700, 50],
      [800, 50],
      [1000, 30],
    ],
    (page) =>
      page
        .draw([[900, 0]])
        .write(0, 400)
        .write(0, 50),
    [700, 800, 1000],
  ],
  [
    "back, though one was pushed to the height of what stands beside it",
    [
      [100, 50],
      [300, 50],
      [600, 50, 1200, 300],
    ],
    (page) => page.write(0, 450).write(0, 50),
    [100, 300, 600],
  ],
])("a text that grows and shrinks leaves the others %s", (_, rows, steps, expected) => {
  expect(steps(new Page(rows)).tops).toEqual(expected);
});

// The gap decides. A text 70 px below the title stays while the title grows by 30. One 40 px below
// moves to 540 when the title ends at 500. In the last case the title ends at 1000, and the 60 px
// gap shrinks to 40, as a 40 px text can't begin below 1040.
it.each([
  ["stays where it is when it isn't close", [100, 300], 500, 330, 500],
  ["keeps its gap when it is close", [100, 300], 440, 400, 540],
  ["gives up its gap rather than leave the slide", [600, 200], 860, 400, 1040],
] as const)("a small text below a large title that grows %s", (_, title, top, height, expected) => {
  const page = new Page([title, [top, 40]]).look(0, { textStyle: "headline-big" });
  expect(page.write(0, height).tops).toEqual([title[0], expected]);
});

// The reload matters: the place at 610 has to be found from the neighbours alone, 20 px below the
// end of the name.
it("a text follows the name above it, and not the large figure over that", () => {
  const page = new Page([
    [400, 140],
    [550, 40],
    [610, 40],
  ]).look(0, { textStyle: "headline-big" });
  expect(page.write(1, 80).reload().write(1, 40).tops).toEqual([400, 550, 610]);
});

it("a caption that stands on its card's edge grows away from it, close to a large figure as it is", () => {
  const page = new Page([
    [100, 200],
    [400, 40],
  ]).look(0, { textStyle: "headline-big" });
  expect(page.look(1, { verticalAlign: "bottom" }).write(1, 80).tops).toEqual([100, 360]);
});

// Pushed, the foot ends at the slide's edge: 1080 less its height of 54 or 113 gives 1026 or 967.
// It comes back while its place is remembered; after a reload nothing tells that it was pushed, so
// it stays.
it.each([
  ["a line", [130, 360], [916, 54], 900, 1026],
  ["two lines", [110, 280], [857, 113], 840, 967],
] as const)(
  "%s at the slide's foot stay on it below a title that grows, and there after a reload",
  (_, title, foot, height, pushed) => {
    const page = new Page([title, foot]).look(0, { textStyle: "headline-big" }).look(1, { verticalAlign: "bottom" });
    expect(page.write(0, height).tops).toEqual([title[0], pushed]);
    expect(page.write(0, title[1]).tops).toEqual([title[0], foot[0]]);
    expect(page.write(0, height).reload().write(0, title[1]).tops).toEqual([title[0], pushed]);
  },
);

// The title's lower edge is at 600, so 480 px reach up to 120. At 700 px it stops at 110 and ends
// at 810, which sends the text to 850 with its gap of 40. At 860 px the text can go no lower than
// 926, and the title gives way upwards to 26.
it("a title that grows upwards goes on downwards at the slide's margin, over which it goes for want of room, and comes back", () => {
  const page = new Page([
    [180, 420],
    [640, 100],
  ]).look(0, { textStyle: "headline-big", verticalAlign: "bottom" });
  expect(page.write(0, 480).tops).toEqual([120, 640]);
  expect(page.write(0, 700).tops).toEqual([110, 850]);
  expect(page.write(0, 860).tops).toEqual([26, 926]);
  expect(page.write(0, 420).tops).toEqual([180, 640]);
});

// Both middles are at 140 at first. The words can't grow up past the line at 100, so they run from
// 113 to 273 with their middle at 193, and the amount, 60 px high, begins at 163.
it("an amount stays beside the middle of words that go on downwards below the line above their row, and comes back", () => {
  const page = new Page([
    [120, 40, 100, 500],
    [110, 60, 800, 200],
  ]).draw([[100, 0]]);
  for (const number of [0, 1]) page.look(number, { verticalAlign: "center" });
  expect(page.write(0, 160).tops).toEqual([113, 163]);
  expect(page.write(0, 40).tops).toEqual([120, 110]);
});

// The second text is remembered as resting at 573, 153 px below where it lies, though it stands
// almost level with the first. The places returned must be the present ones, or the row would be
// torn apart at the next change.
it("takes texts in a row to rest where they are rather than far from each other", () => {
  const rows: readonly Row[] = [
    [411, 50, 100, 300],
    [420, 50, 500, 300],
  ];
  const texts = rows.map((row, number) => textAt(number, row));
  const resting = [textAt(0, rows[0] ?? [0, 0]), textAt(1, [573, 50, 500, 300])];
  const known = leave({ resting: [], left: [], drawn: [] }, resting, texts, []);
  expect(restingPlaces(known, texts, { theme: defaultTheme })).toEqual(texts);
});

/** Two columns of a name and a few words each. */
const grid = [200, 500].flatMap((top) =>
  [100, 800].flatMap((left): readonly Row[] => [
    [top, 50, left, 500],
    [top + 60, 100, left, 500],
  ]),
);

// Both have the same id, as one text in two places. The first argument holds the resting places,
// the second the texts as they lie; passing the same text for both overwrites the earlier place.
it("a text rests where it lies once all is in order, though it has passed for pushed there meanwhile", () => {
  const [text, lower] = [textAt(20, [400, 50]), textAt(20, [480, 50])];
  keepResting([lower], [text]);
  expect(restingPlace(text)).toEqual(lower.frame);
  keepResting([text], [text]);
  expect(restingPlace(text)).toEqual(text.frame);
});

// Indexes run name, words, left column before right, so 1 and 3 are the words of the upper row.
// With 1 at 300 px it ends at 560 and both lower names go to 595. Later 3 ends at 660 and holds
// them at 695, even after 1 is short again; they return only when both columns have shrunk.
it("names in a row go down as one with their words when a text above one gets longer, and come back", () => {
  const page = new Page(grid);
  const tops = page.tops;
  expect(page.write(1, 300).tops).toEqual([200, 260, 200, 260, 595, 655, 595, 655]);
  expect(page.write(2, 100).write(3, 350).tops).toEqual([200, 260, 200, 310, 695, 755, 695, 755]);
  expect(page.write(1, 100).tops).toEqual([200, 260, 200, 310, 695, 755, 695, 755]);
  expect(page.write(3, 100).write(2, 50).tops).toEqual(tops);
});

// The caption is the right lower name without its words, so it doesn't go down with the name
// beside it. In the second page the left name ends at 450 and pushes only its own words, to 485;
// the words on the right stay at 400.
it("what only happens to begin as high stays where it is: a caption, and the words beside those below a longer name", () => {
  const caption = new Page([...grid.slice(0, 2), ...grid.slice(4, 7)]);
  expect(caption.write(1, 300).tops).toEqual([200, 260, 595, 655, 500]);
  const columns = new Page(
    [100, 800].flatMap((left): readonly Row[] => [
      [200, 50, left, 500],
      [400, 100, left, 500],
    ]),
  );
  for (const name of [0, 2]) columns.look(name, { textStyle: "headline-small" });
  expect(columns.write(0, 250).tops).toEqual([200, 485, 200, 400]);
});
