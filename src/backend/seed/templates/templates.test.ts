import { readFileSync } from "node:fs";
import type { Draft } from "backend/seed/compose/draft";
import { richText } from "backend/seed/compose/markup";
import { galleryTemplates } from "backend/seed/templates/gallery";
import { textHeight } from "backend/seed/templates/kit/measure";
import { keyLayouts } from "backend/seed/templates/layouts";
import { shippedFiles } from "backend/seed/templates/shipped";
import { entitiesOf, everydayDeck, slidesOf } from "backend/seed/templates/template";
import { contrast, isReadable } from "lib/color";
import { REFERENCE_HEIGHT } from "lib/geometry";
import { canHoldText } from "model/block/core";
import { layoutGroups } from "model/presets";
import { entitySchema } from "model/specs/entities";
import { expandTheme, textStyles } from "model/theme/core";
import type { EdgeRect, RichTextHtml, StyleEntity } from "model/types";
import { describe, expect, test } from "vitest";

test.for(Object.entries(shippedFiles))("%s is what scripts/templates/build.ts would write", ([path, content]) => {
  expect(readFileSync(path, "utf8") === content).toBe(true);
});

test("there are layouts of every group", () => {
  expect(new Set(keyLayouts.pages.flatMap(({ draft }) => draft.layout?.group ?? []))).toEqual(new Set(layoutGroups));
});

function overflows(text: Draft<"text">, style: StyleEntity): boolean {
  return textHeight(text, style) > (text.frame.yEnd - text.frame.yStart) * REFERENCE_HEIGHT + 1;
}

function liesOn(inner: EdgeRect, outer: EdgeRect): boolean {
  const across = outer.xStart <= inner.xStart && inner.xEnd <= outer.xEnd;
  return across && outer.yStart <= inner.yStart && inner.yEnd <= outer.yEnd;
}

function breaks(word: string, text: Draft<"text">, style: StyleEntity): boolean {
  const heightOf = (words: string) => textHeight({ ...text, body: richText(words) }, style);
  return heightOf(word) > heightOf("a");
}

test.for(galleryTemplates)("the first slide of $key takes the titles that people write", ({ pages: [first] }) => {
  const title = first?.texts.find(({ textStyle }) => textStyle === "headline-big");
  if (!first || !title) throw new Error("There is no title.");
  const { style } = first.draft;
  expect(overflows({ ...title, body: richText("The new reading room opens on Saturday") }, style)).toBe(false);
  expect(breaks("Sustainability", title, style)).toBe(false);
});

test.for(galleryTemplates)("the headlines and dates of $key break no long word", ({ pages }) => {
  const broken = pages.flatMap(({ draft, texts }) =>
    texts.flatMap((text) => {
      const words = text.body?.replace(/<[^>]*>/g, "") ?? "";
      const isHeadlineOrDate = text.textStyle.startsWith("headline") && /[a-z]{3} |\d [A-Z]/.test(words);
      return isHeadlineOrDate && breaks("September", text, draft.style) ? words : [];
    }),
  );
  expect(broken).toEqual([]);
});

const everydayDecks = galleryTemplates.flatMap((template) => everydayDeck(template) ?? []);

describe.for([...galleryTemplates, ...everydayDecks, keyLayouts])("$key", (template) => {
  test("holds only what a document may hold", () => {
    for (const entity of Object.values(entitiesOf(template))) entitySchema.parse(entity);
  });

  test("has room for its texts, and for headlines that are a third longer", () => {
    const cramped = template.pages.flatMap(({ draft, texts }) =>
      texts.flatMap((text) => {
        const words = text.body?.replace(/<[^>]*>/g, "") ?? "";
        const isHeadline = /^headline-(big|medium)/.test(text.textStyle) && words.length > 12;
        const more = isHeadline ? " and then some more of it, too".slice(0, words.length / 3) : "";
        const body = text.body?.replace(/<\/p>$/, `${more}</p>`) as RichTextHtml;
        return overflows({ ...text, body }, draft.style) ? words : [];
      }),
    );
    expect(cramped).toEqual([]);
  });

  test("has charts whose scale follows the figures that somebody puts in place of ours", () => {
    const charts = Object.values(entitiesOf(template)).filter((entity) => "chartType" in entity);
    expect(charts.filter((chart) => "scaleMin" in chart || "scaleMax" in chart)).toEqual([]);
  });

  test("keeps the colour of words on coloured cards, which stay when the slide gets another style", () => {
    const changing = template.pages.flatMap(({ draft }) => {
      const parts = draft.parts.flatMap((part) => ("members" in part ? part.members : part));
      return parts.flatMap((part, index) => {
        const below = parts[index - 1];
        const isCard = below?.type === "shape" && (below.fillGradient ?? below.fillColor?.a === 1);
        const onCard = isCard && liesOn(part.frame, below.frame);
        return part.type === "text" && onCard && !part.textColor ? part.body : [];
      });
    });
    expect(changing).toEqual([]);
  });

  test("shows the words that somebody writes in an empty card", () => {
    const lost = slidesOf(template).flatMap(({ theme, children }) =>
      children
        .flatMap((child) => ("children" in child ? child.children : child))
        .flatMap((block) => {
          if (block.type !== "shape" || !block.fillColor || !canHoldText(block.shapeType)) return [];
          const { textColor = theme.styles.shape.textColor, fillColor } = block;
          return fillColor.a === 1 && contrast(textColor, fillColor) < 3 ? [block] : [];
        }),
    );
    expect(lost).toEqual([]);
  });

  test("has styles in which new texts, shapes and tables can be read", () => {
    const faint = [...new Set(template.pages.map(({ draft }) => expandTheme(draft.style)))].flatMap(
      ({ name, backgroundColor, styles }) => {
        const pairs = [
          ...textStyles.map((text) => [text, styles[text].color, backgroundColor] as const),
          ["shape", styles.shape.textColor, styles.shape.color] as const,
          ["table header", styles.table.headerTextColor, styles.table.headerBackgroundColor] as const,
        ];
        return pairs.flatMap(([what, color, ground]) => (isReadable(color, ground) ? [] : `${name}: ${what}`));
      },
    );
    expect(faint).toEqual([]);
  });
});
