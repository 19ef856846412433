// Texts grow and shrink while people move them. Numbers are px.
import { type Arrangement, arrange, restingPlaces } from "app/editor/operations/resting";
import { move, rectToUnits } from "lib/geometry";
import { makeBlock } from "model/block/make";
import { id } from "model/entities/fixtures";
import { pixelFrame } from "model/slide-size";
import { defaultTheme } from "model/theme/core";
import type { TextBlock } from "model/types";
import { expect, it } from "vitest";

type Row = readonly [top: number, height: number, left?: number, width?: number];

const textAt = (number: number, [top, height, left = 100, width = 1000]: Row) =>
  makeBlock(id(number), { type: "text", frame: pixelFrame(left, top, width, height) });

class Page {
  private known: Arrangement = { resting: [], left: [] };
  texts: readonly TextBlock[];

  constructor(rows: readonly Row[]) {
    this.texts = rows.map((row, number) => textAt(number, row));
  }

  /** To this height. */
  write(number: number, height: number): this {
    const resting = restingPlaces(this.known, this.texts, defaultTheme);
    const after = this.texts.map((text, index) => {
      const { yStart } = text.frame;
      return index === number ? { ...text, frame: { ...text.frame, yEnd: yStart + height / 1080 } } : text;
    });
    this.texts = arrange(resting, this.texts, after, defaultTheme);
    this.known = { resting, left: [...this.known.left, ...this.texts] };
    return this;
  }

  put(numbers: readonly number[], [x, y]: readonly [number, number]): this {
    this.texts = this.texts.map((text, index) =>
      numbers.includes(index) ? { ...text, frame: move(text.frame, [x / 1920, y / 1080]) } : text,
    );
    return this;
  }

  reload(): this {
    this.known = { resting: [], left: [] };
    return this;
  }

  get tops(): readonly number[] {
    return this.texts.map(({ frame }) => Math.round(rectToUnits(frame).yStart));
  }
}

const far: readonly Row[] = [
  [100, 50],
  [300, 50],
  [360, 50],
];
const columns: readonly Row[] = [
  [100, 100, 100, 400],
  [100, 100, 700, 400],
  [210, 50],
];

it.each<[string, readonly Row[], (page: Page) => Page, readonly number[]]>([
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
    [10, 416, 476],
  ],
  [
    "back, though it was moved up",
    far,
    (page) => page.write(0, 300).put([0], [0, -90]).write(0, 310).write(0, 50),
    [10, 300, 360],
  ],
  ["where somebody has put them", far, (page) => page.write(0, 300).put([1], [0, 300]).write(0, 50), [100, 716, 360]],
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
    [100, 360, 310],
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
    [100, 416, 476],
  ],
])("a text that grows and shrinks leaves the others %s", (_, rows, steps, expected) => {
  expect(steps(new Page(rows)).tops).toEqual(expected);
});
