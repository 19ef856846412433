// @vitest-environment happy-dom
import { cellLook } from "app/data/table/cells";
import {
  block,
  colleagueDoes,
  openEditor,
  placed,
  run,
  slide,
  slideId,
  undoSteps,
} from "app/editor/operations/fixtures";
import "app/editor/slides/fx";
import { inkOn, styledIn } from "app/text/styles/grounds";
import { groundFor } from "app/text/styles/grounds-of-words";
import { over } from "lib/collections";
import { BLACK, contrast, isReadable, toCss, toRgb, WHITE } from "lib/color";
import { seriesColors } from "model/chart/core";
import { documentId, id } from "model/entities/fixtures";
import { blockStyle, builtInThemes, homeOf } from "model/theme/core";
import type {
  ChartBlock,
  Color,
  Op,
  ResolvedBlock,
  RichTextHtml,
  ShapeBlock,
  TableBlock,
  TextBlock,
} from "model/types";
import type { AppEvent } from "store/registry";
import { getState, setState } from "store/state";
import { expect, it } from "vitest";
import "app/text/styles/fx";
// Hears of an edit before undo does.
import "app/text/styles/inks-fx";

/**
 * No ink reaches a contrast of 4.5 on both pale yellow and night, so going from one to the other
 * forces a change.
 */
const [paleYellow, night, blue] = ["#ffe9a8", "#14283c", "#2a6fd0"].map((hex) => toRgb(hex)) as [Color, Color, Color];
/**
 * Numbers of blocks, not their order: a block lies above those that come before it in the list
 * given to `openEditor`.
 */
const [card, words, chosen] = [2, 3, 4];
const set = (number: number, attributes: object): AppEvent => ["editor/set-attributes", [id(number)], attributes];
const asText = { type: "text", textStyle: "paragraph", body: "Bread and butter" as RichTextHtml } as const;
/**
 * Only the frame is kept, so the number 9 doesn't matter.
 */
const frameOf = (left: number, top: number, width: number, height: number) => ({
  frame: block(9, [left, top, width, height]).frame,
});

/**
 * The colour as it is seen: the block's own if it has one, else the style's.
 */
function inkOf(number: number): Color {
  const own = placed(number) as ResolvedBlock;
  return over(blockStyle(slide().theme, own), own).textColor as Color;
}

// The words span 150 to 650 across and 350 to 400 down, inside a card of 100 to 700 by 100 to 500.
// Made smaller, the card ends at 300 and leaves them on the slide. At an opacity of 0.15, `fillOf`
// mixes 15% of an opaque card with 85% of the slide.
it.each<[string, AppEvent]>([
  ["they are moved off the card", set(words, frameOf(1000, 350, 500, 50))],
  ["the card is moved away", set(card, frameOf(1000, 100, 600, 400))],
  ["the card is made smaller", set(card, frameOf(100, 100, 600, 200))],
  ["the card is deleted", ["editor/delete-entities", [id(card)]]],
  ["the card is made see-through", set(card, { opacity: 0.15 })],
  ["the card is made light", set(card, { fillColor: paleYellow })],
])("words on a card can be read, others keep their colour, and one undo brings all back, when %s", async (_, event) => {
  openEditor(
    [
      block(card, [100, 100, 600, 400]),
      block(words, [150, 350, 500, 50], { type: "text", textStyle: "paragraph" }),
      block(chosen, [150, 200, 500, 50], { type: "text", textStyle: "paragraph", textColor: blue }),
    ],
    { theme: builtInThemes.mono.id },
  );
  // On the card from elsewhere.
  await run(set(words, frameOf(1000, 350, 500, 50)), set(words, frameOf(150, 350, 500, 50)));
  // Moving the words off and back has given them the ink that they need here. This is the state
  // that a single undo must restore exactly.
  const before = slide();
  expect(isReadable(inkOf(words), before.theme.styles.shape.color)).toBe(true);
  const steps = undoSteps();

  await run(event);
  const { children } = slide();
  // Four of the events leave the words on the slide and two on a changed card, so the ground is
  // worked out instead of written down.
  const ground = groundFor(placed(words) as ResolvedBlock, slide(), children as readonly ResolvedBlock[]);
  expect(isReadable(inkOf(words), ground as Color)).toBe(true);
  expect(inkOf(chosen)).toEqual(blue);
  // One step more and not two, as the colours join the edit's own transaction.
  expect(undoSteps()).toBe(steps + 1);
  await run(["history/undo"]);
  expect(slide()).toEqual(before);
});

// Night has a contrast of just under 2 to the first fill and about 3.2 to the second. The latter
// is above `LEGIBLE`, so it is lost only by the stricter 4.5 that `lostOn` asks for where contrast
// has fallen to less than half.
it.each(["#0b5e4f", "#c2521f"])(
  "words that a template has coloured can be read when their card becomes %s",
  async (fill) => {
    openEditor(
      [block(card, [100, 100, 600, 400]), block(words, [150, 350, 500, 50], { ...asText, textColor: night })],
      {
        theme: builtInThemes.light.id,
      },
    );
    await run(set(card, { fillColor: toRgb(fill) as Color }));
    expect(isReadable(inkOf(words), toRgb(fill) as Color)).toBe(true);
  },
);

it("a chart's series can be seen on any background, and are as before after it", async () => {
  const [own, styled] = [card, chosen];
  const type = { type: "chart", data: [["Mon", "1", "2", "3"]] } as const;
  openEditor(
    [
      block(own, [100, 100, 800, 400], { ...type, colors: [blue, paleYellow, night] }),
      block(styled, [1000, 100, 800, 400], type),
    ],
    { theme: builtInThemes.light.id },
  );
  // The colours that are drawn, whether they come from the block or from the style, so both charts
  // are judged alike.
  const seen = (chart: number) => seriesColors(placed(chart) as ChartBlock, slide().theme);
  const before = seen(styled);
  // Each background equals a series colour: first that of the styled chart's first series, then
  // the third of the chart with its own. Unchanged, these would vanish with a contrast of 1.
  for (const color of [before[0] as Color, night]) {
    await run(["slides/set-background", [slide().id], { color }]);
    for (const colors of [seen(own), seen(styled)]) {
      expect(Math.min(...colors.map((one) => contrast(one, color)))).toBeGreaterThan(1.3);
      // Series that were recoloured must not end up alike either.
      expect(new Set(colors.map(toCss)).size).toBe(3);
    }
  }
  // The background is still night, on which pale yellow can be seen, so this series has to show
  // its own colour.
  expect(seen(own)[1]).toEqual(paleYellow);
  // Without a colour the slide returns to the style's background. `colors` must then be gone from
  // the block, not merely equal to the style's, or the chart would no longer follow it.
  await run(["slides/set-background", [slide().id]]);
  expect(placed(styled)).not.toHaveProperty("colors");
});

it.each([
  { type: "image", url: "data:image/svg+xml,%3Csvg/%3E" },
  { type: "shape", shapeType: "custom-shape" },
] as const)(
  "a title that reaches into the empty edge of a drawing can be read on any background: %o",
  async (drawing) => {
    // The title ends at 560 and the drawing begins at 500, so they overlap by 60 and neither holds
    // the other. `groundBelow` doesn't count a drawing as something near, so the slide is still
    // the ground.
    openEditor([block(card, [0, 500, 1920, 580], drawing), block(words, [100, 300, 900, 260], asText)], {
      theme: builtInThemes.light.id,
    });
    await run(["slides/set-background", [slide().id], { color: night }]);
    expect(isReadable(inkOf(words), night)).toBe(true);
  },
);

// The slide's picture is left out by `coversBelow` and caught by `isOnPicture`; another is a block
// for which `fillOf` has no colour. Either way the words have no known ground until the picture
// goes.
it.each([
  ["the slide's", { backgroundImage: id(card) }, ["editor/delete-background-image"]],
  ["another", {}, ["editor/delete-entities", [id(card)]]],
] as const)("pale words that lay on %s picture can be read when that is removed", async (_, own, event) => {
  const photo = block(card, [0, 0, 1920, 1080], { type: "image", url: "/mountain.jpg" });
  const title = block(words, [100, 300, 900, 60], { ...asText, textColor: paleYellow });
  openEditor([photo, title], { theme: builtInThemes.light.id, ...own });
  await run(event as AppEvent);
  // Without an old ground, `lostOn` has no earlier contrast that could excuse pale words, so only
  // the new ground counts.
  expect(isReadable(inkOf(words), homeOf(slide().theme))).toBe(true);
  await run(["history/undo"]);
  expect(inkOf(words)).toEqual(paleYellow);
});

it("pale words of a template can be read when their dark card is deleted, and keep their colour while it is moved", async () => {
  const title = block(words, [150, 350, 500, 50], { ...asText, textColor: paleYellow });
  openEditor([block(card, [100, 100, 600, 400], { fillColor: night }), title], { theme: builtInThemes.light.id });
  await run(set(card, frameOf(1000, 100, 600, 400)));
  // Pale words now lie on the light slide, but moving a card leaves a chosen colour alone.
  expect(inkOf(words)).toEqual(paleYellow);
  // Back under the words first, so that it is the deletion that takes their ground away.
  await run(set(card, frameOf(100, 100, 600, 400)));
  await run(["editor/delete-entities", [id(card)]]);
  expect(isReadable(inkOf(words), homeOf(slide().theme))).toBe(true);
});

it("a card that gets its colour before its words has readable ones", async () => {
  openEditor([block(card, [100, 100, 600, 400])], { theme: builtInThemes.mono.id });
  await run(set(card, { fillColor: paleYellow }));
  // The card is its own ground here: for a shape that isn't see-through, `groundFor` gives the
  // fill, with or without words.
  expect(isReadable(inkOf(card), paleYellow)).toBe(true);
});

it("what is added to a slide with a dark colour of its own can be read, and a table's see-through rows, too", async () => {
  openEditor([], { theme: builtInThemes.light.id, backgroundColor: night });
  await run(["editor/insert-block", { ...asText }], ["editor/insert-block", { type: "table" }]);
  const [text, table] = slide().children as readonly [ResolvedBlock, TableBlock];
  expect(isReadable(over(blockStyle(slide().theme, text), text).textColor as Color, night)).toBe(true);
  // Read from the block without falling back to the style, so the colour must have been written
  // when the table was inserted.
  expect(isReadable(table.alternateTextColor as Color, night)).toBe(true);
});

it("words half on a card keep a colour that can be seen on both, and get the card's when they lie on it", async () => {
  openEditor([block(card, [100, 100, 600, 400]), block(words, [1000, 350, 500, 50], asText)], {
    theme: builtInThemes.mono.id,
  });
  // The words now reach from 400 to 900 and the card ends at 700. Lying partly on both, they get
  // no colour of their own.
  await run(set(words, frameOf(400, 350, 500, 50)));
  expect(placed(words)).not.toHaveProperty("textColor");
  await run(set(words, frameOf(150, 350, 500, 50)));
  expect(isReadable(inkOf(words), slide().theme.styles.shape.color)).toBe(true);
});

it("the words of a table's rows and cells can be read when these get a colour, and a chosen one stays", async () => {
  openEditor([block(card, [100, 100, 900, 400], { type: "table" })], { theme: builtInThemes.light.id });
  // Row 0 is the header, row 1 the first one below it.
  const look = (row: number) => cellLook(placed(card) as TableBlock, [row, 0], slide().theme).text.textColor as Color;
  await run(set(card, { background: night, headerBackground: paleYellow }));
  expect([isReadable(look(1), night), isReadable(look(0), paleYellow)]).toEqual([true, true]);
  // The key is row and column, so this is the very cell that `look(1)` reads.
  await run(set(card, { cellStyles: { "1,0": { background: paleYellow } } }));
  expect(isReadable(look(1), paleYellow)).toBe(true);
  // Pale yellow on itself has a contrast of 1, yet it stays, because this time the change names
  // the text colour too.
  await run(set(card, { cellStyles: { "1,0": { background: paleYellow, textColor: paleYellow } } }));
  expect(look(1)).toEqual(paleYellow);
  // The header keeps its fill, but the ink given for the table's background has to go with that
  // background.
  await run(set(card, { background: undefined, cellStyles: undefined }));
  expect(placed(card)).not.toHaveProperty("textColor");
});

it.each(["chart", "table"] as const)(
  "words that are moved from a dark card onto a %s can be read there",
  async (type) => {
    openEditor(
      [
        block(card, [100, 100, 600, 400], { fillColor: night }),
        block(chosen, [1000, 100, 800, 800], { type }),
        block(words, [1000, 950, 500, 50], asText),
      ],
      { theme: builtInThemes.light.id },
    );
    await run(set(words, frameOf(150, 350, 500, 50)));
    expect(isReadable(inkOf(words), night)).toBe(true);
    // A chart without a background is see-through, so the slide is the ground there, while a table
    // counts with its own fill. The light style's colour suits both, so the ink from the dark card
    // must be removed, not just replaced.
    await run(set(words, frameOf(1100, 350, 500, 50)));
    expect(placed(words)).not.toHaveProperty("textColor");
  },
);

it("what a colleague has put on a card can be read when its colour is undone, and done again", async () => {
  openEditor(
    [block(card, [100, 100, 600, 400], { fillColor: paleYellow }), block(words, [1000, 350, 500, 50], asText)],
    { theme: builtInThemes.light.id },
  );
  await run(set(card, { fillColor: night }));
  // As `inkOn` makes it, so that `isGiven` knows it for nobody's choice.
  const white = inkOn(night, styledIn(slide().theme, placed(words) as ResolvedBlock));
  for (const [attribute, value] of Object.entries({ ...frameOf(150, 350, 500, 50), textColor: white }))
    colleagueDoes({ op: "set", entity: id(words), attribute, value } as Op);
  // This takes back the fill alone. The colleague's move and ink stay, and that ink was meant for
  // night, not for pale yellow.
  await run(["history/undo"]);
  expect(isReadable(inkOf(words), paleYellow)).toBe(true);
  await run(["history/redo"]);
  expect(isReadable(inkOf(words), night)).toBe(true);
});

it("a colour that a colleague has chosen in another style can be seen when that is undone, and comes back with it", async () => {
  openEditor([block(words, [100, 300, 900, 50], asText)], { theme: builtInThemes.dark.id });
  // The dark style's background serves as the colleague's text colour below: it can be seen in the
  // light style, but has a contrast of 1 once the dark one is back.
  const ground = homeOf(slide().theme);
  await run(["styles/apply", builtInThemes.light.id]);
  colleagueDoes({ op: "set", entity: id(words), attribute: "textColor", value: ground } as Op);
  await run(["history/undo"]);
  expect(slide().theme.id).toBe("dark");
  expect(isReadable(inkOf(words), ground)).toBe(true);
  await run(["history/redo"]);
  // The colleague's exact colour returns, not the one that stood in for it in the dark style.
  expect(inkOf(words)).toEqual(ground);
});

it("words on what a colleague has recoloured in another style can be read when that is undone", async () => {
  // Colours within the markup of a body have to follow as well, not only `textColor`.
  const spoken = '<p>Bread and <span style="color: #0b5e4f">butter</span></p>' as RichTextHtml;
  openEditor(
    [
      block(card, [100, 100, 600, 400], { fillColor: paleYellow }),
      block(words, [150, 350, 500, 50], { ...asText, textColor: night }),
      block(chosen, [1000, 350, 500, 50], { ...asText, body: spoken }),
    ],
    { theme: builtInThemes.light.id },
  );
  await run(["styles/apply", builtInThemes.dark.id]);
  // Three colours that suit the dark style: a dark card, words without a colour of their own, and
  // a pale span. The undo brings the light style back under all of them.
  colleagueDoes(
    { op: "set", entity: id(card), attribute: "fillColor", value: night } as Op,
    { op: "set", entity: id(words), attribute: "textColor", value: undefined } as unknown as Op,
    { op: "set", entity: id(chosen), attribute: "body", value: spoken.replace("#0b5e4f", "#ffe9a0") } as Op,
  );
  await run(["history/undo"]);
  expect(slide().theme.id).toBe("light");
  expect(isReadable(inkOf(words), night)).toBe(true);
  expect((placed(chosen) as TextBlock).body).not.toContain("#ffe9a0");
});

const background = (color: Color): AppEvent => ["slides/set-background", [slideId], { color }];
const fill = (fillColor: Color) => set(card, { fillColor });
const style: AppEvent = ["styles/apply", builtInThemes.dark.id];

it.each<[string, AppEvent, AppEvent]>([
  ["a background, then a style", background(night), style],
  ["a pale background, then a style", background(paleYellow), style],
  ["a style, then a background", style, background(paleYellow)],
  ["a background, then another", background(night), background(BLACK)],
  ["a card's colour, then a style", fill(night), style],
  ["a style, then a card's colour", style, fill(night)],
  ["a card's colour, then another", fill(night), fill(BLACK)],
])(
  "words can always be read where one chose %s, and who chose first undoes first, and does it again",
  async (_, ...steps) => {
    openEditor(
      [
        block(card, [100, 100, 600, 400], { fillColor: WHITE }),
        block(words, [150, 350, 500, 50], asText),
        block(chosen, [1000, 350, 500, 50], { ...asText, textColor: night }),
      ],
      { theme: builtInThemes.light.id },
    );
    for (const step of steps) await run(step);
    const state = getState();
    const { undoStack = [], redoStack = [] } = state.histories[documentId] ?? {};
    // Turned round, the stack gives up the first step first, as when two people each undo their
    // own.
    setState({ ...state, histories: { [documentId]: { undoStack: undoStack.toReversed(), redoStack } } });
    // After the first undo the later change stands without the earlier one, a mixture that hasn't
    // been on the slide before, so the words are checked after every step.
    for (const step of ["undo", "undo", "redo", "redo"] as const) {
      await run([`history/${step}`]);
      const blocks = slide().children as readonly ResolvedBlock[];
      for (const number of [words, chosen]) {
        const ground = groundFor(placed(number) as ResolvedBlock, slide(), blocks) as Color;
        // Measured against 3, as `LEGIBLE` has it, since a chosen colour may stay while it is
        // above that.
        expect(contrast(inkOf(number), ground), step).toBeGreaterThan(3);
      }
    }
  },
);

it("a line that left its first style in another deck can be seen in every next one", async () => {
  // The line was night in a style that this deck doesn't have, and white is what it was given in
  // place of that.
  const line = block(card, [100, 300, 900, 6], {
    type: "shape",
    shapeType: "rectangle",
    fillColor: WHITE,
    formerColors: [{ theme: id(77), name: "fillColor", own: night, given: WHITE }],
  });
  openEditor([line], { theme: builtInThemes.dark.id });
  await run(["styles/apply", builtInThemes.light.id, [slide().id]]);
  // White would be lost on the light background. A line only has to be seen, not read, so 1.3 is
  // enough, as for a chart's series.
  expect(contrast((placed(card) as ShapeBlock).fillColor as Color, homeOf(slide().theme))).toBeGreaterThan(1.3);
});
