import { indexBy } from "lib/collections";
import { BLACK, WHITE } from "lib/color";
import { makeBlock } from "model/block/make";
import { slideEntities, travellingSlides } from "model/entities/travelling";
import { expandTheme } from "model/theme/core";
import type { Entity, StyleEntity } from "model/types";
import { expect, test } from "vitest";

const fontId = crypto.randomUUID();
const frame = { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 };
const carried: readonly Entity[] = [
  { id: "slide", kind: "slide", children: ["group"], theme: "style" },
  { id: "group", kind: "group", frame, children: ["text"] },
  makeBlock("text", { type: "text", fontFamily: `font-${fontId}` }),
  { id: fontId, kind: "font", type: "custom", fontFamily: "Ours", variants: [] },
];
const style: StyleEntity = {
  id: "style",
  kind: "style",
  name: "Own",
  textColor: BLACK,
  styles: { paragraph: { fontSize: 2 } },
};
const all: readonly Entity[] = [{ id: "deck", kind: "document", slides: ["slide"] }, style, ...carried];

const arrived = slideEntities(
  travellingSlides(
    indexBy(all, ({ id }) => id),
    "deck",
  ),
);

test("a slide arrives with its groups and its uploaded fonts", () => {
  for (const entity of carried) expect(arrived[entity.id]).toEqual(entity);
});

test("its style keeps what it set itself, and the rest still follows the style's colours", () => {
  const recoloured = expandTheme({ ...(arrived.style as StyleEntity), textColor: WHITE });
  expect(recoloured.styles.paragraph).toMatchObject({ fontSize: 2, color: WHITE });
});
