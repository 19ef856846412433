/*
 * Guards the shipped template files and the decks of the gallery, library and layouts against what
 * goes wrong once people put in their own words. The tests of room walk the pages of a deck, swap
 * longer words or figures into a text, measure it with textHeight and collect what fails in a list
 * that must stay empty, so a failure names the text at fault. Small helpers turn the measured
 * height into answers: does a text overflow its frame, does a word break, does one frame lie on
 * another. The describe block at the end also checks entities, charts and colours.
 */
import { readFileSync } from "node:fs";
import type { SlideDraft } from "backend/seed/compose/deck";
import type { Draft } from "backend/seed/compose/draft";
import { richText } from "backend/seed/compose/markup";
import { galleryTemplates } from "backend/seed/templates/gallery";
import type { Page } from "backend/seed/templates/kit";
import { textHeight } from "backend/seed/templates/kit/measure";
import { keyLayouts } from "backend/seed/templates/layouts";
import { libraryDecks } from "backend/seed/templates/library";
import { shippedFiles } from "backend/seed/templates/shipped";
import { entitiesOf, everydayDeck, slidesOf } from "backend/seed/templates/template";
import { contrast, isReadable } from "lib/color";
import { REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import { canHoldText } from "model/block/core";
import { makeBlock } from "model/block/make";
import { layoutGroups } from "model/presets";
import { BASE_FONT_SIZE } from "model/slide-size";
import { entitySchema } from "model/specs/entities";
import { blockStyle, builtInThemes, expandTheme, textStyles } from "model/theme/core";
import type { EdgeRect, RichTextHtml, Theme } from "model/types";
import { describe, expect, test } from "vitest";

// Comparing to a boolean first keeps a mismatch from printing a diff of two whole files.
test.for(Object.entries(shippedFiles))("%s is what scripts/templates/build.ts would write", ([path, content]) => {
  expect(readFileSync(path, "utf8") === content).toBe(true);
});

// The sets must be equal both ways: a group without a layout fails, and so does a layout whose
// group is not in layoutGroups. Pages without a layout add nothing.
test("there are layouts of every group", () => {
  expect(new Set(keyLayouts.pages.flatMap(({ draft }) => draft.layout?.group ?? []))).toEqual(new Set(layoutGroups));
});

/** In px, with one for what is rounded. */
function roomOf({ frame }: Draft<"text">): number {
  // Frames hold fractions of the slide, so one from 0.25 to 0.5 has a quarter of REFERENCE_HEIGHT.
  return (frame.yEnd - frame.yStart) * REFERENCE_HEIGHT + 1;
}

function overflows(text: Draft<"text">, style: Theme): boolean {
  return textHeight(text, style) > roomOf(text);
}

/**
 * Edges that touch count as inside, so a frame lies on itself.
 */
function liesOn(inner: EdgeRect, outer: EdgeRect): boolean {
  const across = outer.xStart <= inner.xStart && inner.xEnd <= outer.xEnd;
  return across && outer.yStart <= inner.yStart && inner.yEnd <= outer.yEnd;
}

function breaks(word: string, text: Draft<"text">, style: Theme): boolean {
  // A lone "a" gives the height of one line in the same frame and style; anything taller has
  // wrapped. For "28 September" a wrap at the space counts too.
  const heightOf = (words: string) => textHeight({ ...text, body: richText(words) }, style);
  return heightOf(word) > heightOf("a");
}

test.for(galleryTemplates)("the first slide of $key takes the titles that people write", ({ pages: [first] }) => {
  const title = first?.texts.find(({ textStyle }) => textStyle === "headline-big");
  // Without this, a template that has no headline-big text on its first page would have nothing to
  // measure.
  if (!first || !title) throw new Error("There is no title.");
  const { style } = first.draft;
  // The sentence may wrap as long as it fits the frame, while the single words have to stay on one
  // line.
  expect(overflows({ ...title, body: richText("The new reading room opens on Saturday") }, style)).toBe(false);
  expect(["Sustainability", "communication", "neighbourhood"].filter((word) => breaks(word, title, style))).toEqual([]);
});

/**
 * Templates without everyday slides give undefined, which becomes an empty list and drops out.
 */
const everydayDecks = galleryTemplates.flatMap((template) => everydayDeck(template) ?? []);

/** Layouts are shown in whatever style a presentation has. */
const everyStyle: ReadonlySet<Theme> = new Set([
  ...Object.values(builtInThemes),
  ...galleryTemplates.flatMap(({ pages }) => pages.map(({ draft }) => draft.style)),
]);

/**
 * Compared by identity: only the keyLayouts object itself is tried in every style, any other deck
 * in the style of the draft.
 */
function stylesOf(template: { readonly key: string }, { style }: SlideDraft): readonly Theme[] {
  return template === keyLayouts ? [...everyStyle] : [style];
}

test.for([...galleryTemplates, ...libraryDecks, keyLayouts])(
  "the headlines, columns and dates of $key break no long word",
  (template) => {
    const broken = template.pages.flatMap(({ draft, texts }, page) =>
      texts.flatMap(({ repeats, ...text }) => {
        if (!text.textStyle.startsWith("headline")) return [];
        const words = text.body?.replace(/<[^>]*>/g, "") ?? "";
        // True for a repeated text after the first page that begins like a word: "Design" matches,
        // "10" does not.
        const headsColumn = repeats && page > 0 && /^[A-Z]?[a-z]{2}/.test(words);
        // The cases add up. "12 March 2025" is tried with "28 September", for its number and
        // capital, and with "September", for the three small letters before a space; "12 March"
        // gets only the first.
        const longer = [
          /^\d+ [A-Z]/.test(words) ? "28 September" : [],
          /[a-z]{3} /.test(words) ? "September" : [],
          headsColumn ? ["Communication", "Congratulations", "Responsibilities"] : [],
        ].flat();
        return stylesOf(template, draft).flatMap((style) =>
          longer.filter((word) => breaks(word, text, style)).map((word) => `${words}: ${word} in ${style.name}`),
        );
      }),
    );
    expect(broken).toEqual([]);
  },
);

/** Theirs is a programme, so people put times in place of the numbers. */
const agendas = ["seed-round", "minutes"];

test.for(galleryTemplates)("the numbers in the lists of $key can be replaced by longer ones", ({ key, pages }) => {
  // The longest thing that is likely to replace a number: a time in the two agendas, elsewhere the
  // first number with two digits.
  const longer = agendas.includes(key) ? "10:30" : "10";
  // Only a body that is a single digit from 1 to 9 counts as a list number, with or without a zero
  // before it: "3" and "03" do, "12" does not. Pages are reported from 1.
  const broken = pages.flatMap(({ draft, texts }, page) =>
    texts
      .filter((text) => /^<p>0?[1-9]<\/p>$/.test(text.body ?? "") && breaks(longer, text, draft.style))
      .map(({ body }) => `${page + 1}: ${body}`),
  );
  expect(broken).toEqual([]);
});

test.for([...galleryTemplates, ...libraryDecks, keyLayouts])("the tables of $key break no name", ({ pages }) => {
  const broken = pages.flatMap(({ draft: { parts, style } }) =>
    parts.flatMap((part) => {
      if (!("type" in part) || part.type !== "table") return [];
      const { cells, sizes, padding = 0, fontSize = expandTheme(style).styles.table.fontSize } = part;
      // A table without column sizes gives nothing to check here.
      return (sizes?.columns ?? []).flatMap((width, column) => {
        // Column widths are fractions of the slide, padding is in multiples of the font size. The
        // padding of both sides is turned into px and then into a fraction: with padding 0.5 and
        // font size 1, the text loses BASE_FONT_SIZE px in all.
        const xEnd = width - (2 * padding * fontSize * BASE_FONT_SIZE) / REFERENCE_WIDTH;
        const frame = { xStart: 0, xEnd, yStart: 0, yEnd: 1 };
        // The name is measured in bold for every column, whichever row it may end up in.
        const cell = { type: "text", textStyle: "paragraph", frame, fontSize, fontWeight: 700 } as const;
        // The cell in the first row stands for the column in the report.
        return breaks("Christopher", cell, style) ? [cells[0]?.[column]] : [];
      });
    }),
  );
  expect(broken).toEqual([]);
});

/**
 * The text has to lie wholly on one rectangle; the fill of that rectangle and its place among the
 * parts do not matter.
 */
function isOnCard({ frame }: Draft<"text">, { parts }: SlideDraft): boolean {
  return parts.some(
    (part) => "type" in part && part.type === "shape" && part.shapeType === "rectangle" && liesOn(frame, part.frame),
  );
}

/** There a long figure gets a second line, and the other rows make way. Elsewhere the editor sets it smaller. */
function isInRows({ repeats, frame }: Page["texts"][number], texts: Page["texts"]): boolean {
  // Rows are texts of one series with different indexes and exactly the same left edge; side by
  // side, they would differ in xStart. A text that does not repeat finds no partner, because both
  // indexes are then undefined.
  return texts.some(
    (other) =>
      repeats?.series === other.repeats?.series &&
      repeats?.index !== other.repeats?.index &&
      frame.xStart === other.frame.xStart,
  );
}

/** With one more point in a list, or one more line in another text. */
function grown(text: Draft<"text">, style: Theme): number {
  // The longest point is found by the length of its markup. A text without points gets the height
  // of a lone "a" instead, which is one line.
  const [longest] = (text.body?.match(/<li>.*?<\/li>/g) ?? []).toSorted((a, b) => b.length - a.length);
  if (longest) return textHeight({ ...text, body: `${text.body}${longest}` as RichTextHtml }, style);
  return textHeight(text, style) + textHeight({ ...text, body: richText("a") }, style);
}

test.for([...galleryTemplates, ...everydayDecks, ...libraryDecks, keyLayouts])(
  "$key takes a sum for each figure, and more words in its cards",
  (template) => {
    const cramped = template.pages.flatMap(({ draft, texts }) =>
      stylesOf(template, draft).flatMap((style) =>
        texts.flatMap((text) => {
          const words = text.body?.replace(/<[^>]*>/g, "") ?? "";
          // Needs at least two characters of number: "85%", "€12,500" and "40 km" are figures, "7"
          // is not.
          const isFigure = /^€?[1-9][\d.,]+ ?(%|[a-z]*)$/.test(words);
          // A figure has to keep every sample sum on one line, and the longest sum is tried only
          // in rows. Of the other texts, only paragraphs on cards are tested, with the extra that
          // `grown` adds.
          const isCramped = isFigure
            ? [...(isInRows(text, texts) ? ["£3,100,000"] : []), "18,400 €", "1,200,000"].some((figure) =>
                breaks(figure, text, style),
              )
            : text.textStyle === "paragraph" && isOnCard(text, draft) && grown(text, style) > roomOf(text);
          return isCramped ? `${words} in ${style.name}` : [];
        }),
      ),
    );
    expect(cramped).toEqual([]);
  },
);

// The library decks are not among these, so the checks below do not cover them.
describe.for([...galleryTemplates, ...everydayDecks, keyLayouts])("$key", (template) => {
  test("holds only what a document may hold", () => {
    for (const entity of Object.values(entitiesOf(template))) entitySchema.parse(entity);
  });

  test("has room for its texts, and for headlines that are a third longer", () => {
    const cramped = template.pages.flatMap(({ draft, texts }) =>
      texts.flatMap((text) => {
        const words = text.body?.replace(/<[^>]*>/g, "") ?? "";
        // Small headlines and those of up to 12 characters are measured as they are. One of 27
        // characters gets the first 9 of the filler, " and then". The filler has 30, so the
        // addition stops growing at 90.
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
    // Looks for the keys themselves, so a limit that is present but undefined fails as well.
    expect(charts.filter((chart) => "scaleMin" in chart || "scaleMax" in chart)).toEqual([]);
  });

  test("keeps the colour of words on coloured cards, which stay when the slide gets another style", () => {
    const changing = template.pages.flatMap(({ draft }) => {
      // Groups are opened, so that a card and its text stand next to each other in one list.
      const parts = draft.parts.flatMap((part) => ("members" in part ? part.members : part));
      return parts.flatMap((part, index) => {
        // Only the part directly before a text can be its card, so the order of the parts matters
        // here.
        const below = parts[index - 1];
        // A gradient counts whatever its colours; a plain fill counts only if it is fully opaque.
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
          // A shape without a text colour of its own takes that of the theme, which is what new
          // words in it would get.
          const { textColor = theme.styles.shape.textColor, fillColor } = block;
          // Fills that let the background through are left out, since their own colour alone does
          // not settle the contrast.
          return fillColor.a === 1 && contrast(textColor, fillColor) < 3 ? [block] : [];
        }),
    );
    expect(lost).toEqual([]);
  });

  // Its fill has alpha 0, so words in it are seen against the slide. That is why its text colour
  // is paired with the background below.
  const outlined = makeBlock("outlined", { type: "shape", fillColor: { r: 0, g: 0, b: 0, a: 0 } });

  test("has styles in which new texts, shapes and tables can be read", () => {
    const faint = [...new Set(template.pages.map(({ draft }) => expandTheme(draft.style)))].flatMap((theme) => {
      const { name, backgroundColor, styles } = theme;
      const pairs = [
        ["outlined shape", blockStyle(theme, outlined).textColor, backgroundColor] as const,
        ...textStyles.map((text) => [text, styles[text].color, backgroundColor] as const),
        ["shape", styles.shape.textColor, styles.shape.color] as const,
        ["table header", styles.table.headerTextColor, styles.table.headerBackgroundColor] as const,
      ];
      return pairs.flatMap(([what, color, ground]) => (isReadable(color, ground) ? [] : `${name}: ${what}`));
    });
    expect(faint).toEqual([]);
  });
});
