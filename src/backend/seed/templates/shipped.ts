// The files that page and backend get from the templates' source. scripts/templates/build.ts writes them.
import type { StoredTemplate } from "backend/gallery/stored";
import { galleryTemplates } from "backend/seed/templates/gallery";
import { keyLayouts } from "backend/seed/templates/layouts";
import { libraryTemplates } from "backend/seed/templates/library";
import { prototemplate } from "backend/seed/templates/prototemplate";
import { annotationsOf, entitiesOf, everydayDeck, slidesOf } from "backend/seed/templates/template";
import { write } from "lib/codec/transit";

const stored = galleryTemplates.map((template): StoredTemplate => {
  // Pages and everyday are named just to keep them out of told, as the stored form holds entities
  // in their place.
  const { pages: _pages, everyday: _everyday, ...told } = template;
  const everyday = everydayDeck(template);
  // A template without an everyday deck gets undefined here, and JSON.stringify then leaves the
  // field out of the file.
  return { ...told, entities: entitiesOf(template), everyday: everyday && entitiesOf(everyday) };
});

/**
 * Drops the templates that have no everyday deck, since flatMap adds nothing for an empty list.
 * The lists of activated templates and of annotations are both built from this, so they agree with
 * each other.
 */
const annotated = galleryTemplates.flatMap((template) => {
  const everyday = everydayDeck(template);
  // Joins the slides of both decks in one record. Should a key occur in both, the everyday deck's
  // annotation wins, as it is spread last.
  return everyday ? { ...template, slides: { ...annotationsOf(template), ...annotationsOf(everyday) } } : [];
});

/** By their path in the repository. */
export const shippedFiles: Readonly<Record<string, string>> = {
  "src/backend/resources/templates/gallery.json": JSON.stringify(stored),
  "src/backend/resources/templates/library.json": JSON.stringify(libraryTemplates),
  "resources/public/key-layouts.transit": write(slidesOf(keyLayouts).map((slide) => ({ ...slide, index: -1 }))),
  "src/slide-design/templates/data/activated.json": JSON.stringify(annotated.map(({ id }) => id)),
  "src/slide-design/templates/data/prototemplate.json": JSON.stringify({
    id: prototemplate.id,
    name: prototemplate.name,
    slides: slidesOf(prototemplate),
  }),
  "src/slide-design/templates/data/annotations.json": JSON.stringify(
    Object.fromEntries(
      [...annotated, { ...prototemplate, slides: annotationsOf(prototemplate) }].map(({ id, name, slides }) => [
        id,
        { name, slides },
      ]),
    ),
  ),
};
