// One plain slide for each kind of key slide.
import { columns, icon, type Page, page, topic } from "backend/seed/templates/kit";
import { keyLayouts } from "backend/seed/templates/layouts";
import type { SlideType } from "model/slide-types";

/** The name of the slide layout that stands for a type. */
const MODELS: readonly (readonly [SlideType, string])[] = [
  ["title", "Title"],
  ["agenda", "Agenda"],
  ["divider", "Section"],
  ["text", "Heading and text"],
  ["goals", "Three columns"],
  ["process", "Four cards"],
  ["timeline", "Timeline"],
  ["roadmap", "Next steps"],
  ["comparison", "Two sides"],
  ["table", "Table"],
  ["pricing", "Three offers"],
  ["chart", "Chart"],
  ["big-number", "Big number"],
  ["statistics", "Three numbers"],
  ["quote", "Quote"],
  ["gallery", "Mosaic"],
  ["team", "Team"],
  ["contact", "Questions"],
  ["closing", "Thank you"],
];

/**
 * Runs while the module loads, so a layout that was renamed stops the load instead of leaving a
 * slide out.
 */
function layoutNamed(name: string): Page {
  // Takes the first match, so layout names have to be unique across all groups.
  const found = keyLayouts.pages.find(({ draft }) => draft.layout?.name === name);
  if (!found) throw new Error(`There is no slide layout "${name}".`);
  return found;
}

function standingFor(type: SlideType, model: Page): Page {
  // Works on a copy, which leaves the picker's own page without this annotation.
  return { ...model, annotation: () => ({ slideType: [type], decorative: [], headers: [], footer: [], groups: [] }) };
}

/**
 * The picker has no layout for logos, so this one is built here in the style borrowed from
 * "Title". Each icon is as wide as its cell is high and centred: a cell of 420 by 200 puts it at x
 * + 110.
 */
const logos = page(layoutNamed("Title").draft.style, [
  topic("Whom we work with"),
  columns([120, 480, 1680, 200], 0, ["anchor", "leaf", "mountain", "compass"], (name, [x, y, w, h]) =>
    icon(name, [x + (w - h) / 2, y, h], "#566078"),
  ),
]);

/**
 * Slides follow the order of MODELS, with the logos last.
 */
export const prototemplate = {
  key: "prototemplate",
  id: "8ac2a637-c92d-4b41-9e51-0bba4aead1c9",
  name: "Zirerevazuror",
  pages: [...MODELS.map(([type, name]) => standingFor(type, layoutNamed(name))), standingFor("logos", logos)],
};
