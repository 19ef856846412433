/*
 * Tests the path from a brand to a document: what normalizeBrand makes of odd input, whether the
 * two styles can be read, and whether the generated slides hold together. lookOf and logo build
 * small inputs for this. Ids are random, so the tests compare ids with each other and not with
 * fixed values.
 */
import type { Brand } from "api/media";
import { documentOf } from "app/templates/core";
import { brandSummary, normalizeBrand } from "app/templates/generator/core";
import { generateSlides, withOwnStyles } from "app/templates/generator/slides";
import { accentStyle, primaryStyle } from "app/templates/generator/styles";
import { isReadable, toRgb, WHITE } from "lib/color";
import { overlaps, rectHeight } from "lib/geometry";
import { alignResizedRect } from "model/block/core";
import { entitySchema } from "model/specs/entities";
import { textStyles } from "model/theme/core";
import type { Block, Color } from "model/types";
import { expect, test } from "vitest";

const newId = () => crypto.randomUUID();
const lookOf = (hex: string) => ({ color: toRgb(hex) ?? WHITE, logoUrl: "https://a.example/logo.svg", font: "Lato" });
const logo = (type: string, format: string) => ({
  type,
  formats: [{ format, src: `https://a.example/${type}.${format}` }],
});

// From white to black, with middle tones such as #777777, where neither black nor white stands out
// by much.
test.each(["#ffffff", "#f7f1e3", "#f2b544", "#ff6b4a", "#777777", "#0000ff", "#14432a", "#000000"])(
  "all that the styles of %s write can be read",
  (hex) => {
    for (const { name, backgroundColor, styles, link, bullet } of [
      primaryStyle(lookOf(hex)),
      accentStyle(lookOf(hex)),
    ]) {
      const { shape, table, chart } = styles;
      // Each text colour is paired with the ground it is written on. Shapes and table cells bring
      // their own ground; the rest stands on the slide's.
      const pairs: Record<string, readonly [unknown, Color]> = {
        ...Object.fromEntries(textStyles.map((style) => [style, [styles[style].color, backgroundColor]])),
        link: [link.color, backgroundColor],
        bullet: [bullet.color, backgroundColor],
        shape: [shape.textColor, shape.color],
        cell: [table.color, table.backgroundColor],
        header: [table.headerTextColor, table.headerBackgroundColor],
        chart: [chart.textColor, backgroundColor],
      };
      // Collects the failing pairs first, so that a failure lists all of them and not just one.
      const unreadable = Object.entries(pairs).filter(([, [color, ground]]) => !isReadable(color as Color, ground));
      expect(unreadable, name).toEqual([]);
    }
  },
);

test.each<[string, Partial<Brand> | undefined, object]>([
  ["none", undefined, { name: "Company", colors: { length: 3 }, links: { length: 5 } }],
  [
    "a symbol that is no drawing",
    { logos: [logo("symbol", "png"), logo("icon", "jpeg")] },
    { logoUrl: "https://a.example/icon.jpeg" },
  ],
  ["links of other kinds", { links: [{ name: "fax", url: "https://a.example" }] }, { links: [] }],
  ["a link that is a script", { links: [{ name: "youtube", url: "javascript:alert(1)" }] }, { links: [] }],
  ["a colour that is none", { colors: [{ hex: "?", type: "dark" }] }, { colors: { length: 3 } }],
])("brand: %s", (_, brand, expected) => {
  // toMatchObject looks only at the fields that a row names. { length: 3 } counts a list and
  // leaves its content open, while [] demands an empty one.
  expect(normalizeBrand(brand)).toMatchObject(expected);
});

test("the log names what was found", () => {
  expect(brandSummary({ name: "Kiln", domain: "kiln.example", fonts: [] })).toBe(
    "domain: kiln.example – name: Kiln – fonts: 0",
  );
  expect(brandSummary(undefined)).toBe("No brand found");
});

test("the slides make a valid document whatever the name holds, with styles that no other template has", () => {
  const slides = generateSlides(normalizeBrand({ name: "<b>ACME & sons" }), lookOf("#14432a"), newId);
  // Two copies of the same slides stand for two templates made from one state.
  const [one, other] = [withOwnStyles(slides, newId), withOwnStyles(slides, newId)];
  const entities = Object.values(documentOf({ id: newId() }, one, newId));
  expect(entities.flatMap((entity) => entitySchema.explain(entity) ?? [])).toEqual([]);
  // Eight slides share two styles, and the document must hold each style once.
  expect(entities.filter(({ kind }) => kind === "style")).toHaveLength(2);
  expect(one[0]?.theme.id).not.toBe(other[0]?.theme.id);
  // The title is the last child of the first slide, after the logo and its card. No letter is a
  // capital, since the first character is the < and the rest is put in lower case.
  expect(one[0]?.children.at(-1)).toHaveProperty("body", "<p>&lt;b&gt;acme &amp; sons</p>");
});

test("a headline may take a second line without lying on what doesn't make way", () => {
  const slides = generateSlides(normalizeBrand(undefined), lookOf("#14432a"), newId);
  // The first and the last slide have no headline-medium and are passed over.
  const hidden = slides.flatMap(({ children }) => {
    const blocks = children.filter((child): child is Block => child.kind === "block");
    const headline = blocks.find((block) => block.type === "text" && block.textStyle === "headline-medium");
    if (headline?.type !== "text") return [];
    const { frame, verticalAlign = "top" } = headline;
    // Twice as high, as with a second line. On the slide with the single sentence the frame from
    // 420 to 660 grows to 900 and stops short of the logo's card at 916.
    const longer = { ...frame, yEnd: frame.yEnd + rectHeight(frame) };
    const grown = alignResizedRect(longer, frame, verticalAlign, "y");
    return blocks.filter((block) => block.type !== "text" && overlaps(block.frame, grown));
  });
  expect(hidden).toEqual([]);
});
