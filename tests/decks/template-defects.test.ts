/*
 * Resolves each template's entities into slides, as the application would read them, and expects
 * two checks to report nothing: the builders' diagnostics, and a trial with a longer headline.
 * Both tests run once per entry of one shared list, and faults carry the slide's number counted
 * from 1.
 */
import { diagnoseSlide } from "app/templates/diagnostics/core";
import { rules } from "app/templates/diagnostics/rules";
import { galleryTemplates } from "backend/seed/templates/gallery";
import { keyLayouts } from "backend/seed/templates/layouts";
import { libraryTemplates } from "backend/seed/templates/library";
import { entitiesOf, everydayDeck } from "backend/seed/templates/template";
import { resolveDocument } from "model/entities/read";
import { annotationsByTemplate } from "slide-design/templates/data/annotations";
import { faultsOfLongerHeadline } from "tests/decks/longer-headline";
import { expect, test } from "vitest";

/**
 * A gallery template without an everyday deck adds nothing, as `?? []` flattens away.
 */
const templates = [
  ...[...galleryTemplates, ...galleryTemplates.flatMap((one) => everydayDeck(one) ?? []), keyLayouts].map((one) => ({
    name: one.key,
    documentId: one.id,
    entities: entitiesOf(one),
  })),
  ...libraryTemplates,
];

test.for(templates)("the checks for template builders find nothing in $name", ({ documentId, entities }) => {
  const slides = resolveDocument(entities, documentId)?.slides ?? [];
  const found = slides.flatMap((slide) => {
    const annotations = annotationsByTemplate.get(documentId)?.slides?.[slide.id];
    return diagnoseSlide(slide, rules(slides), annotations).defects.map(({ rule }) => `${slide.index + 1}: ${rule}`);
  });
  // Without this, a document that doesn't resolve would give no slides, hence no defects, and
  // pass.
  expect(slides).not.toEqual([]);
  expect(found).toEqual([]);
});

test.for(templates)("a headline twice as long finds room on every slide of $name", ({ documentId, entities }) => {
  const slides = resolveDocument(entities, documentId)?.slides ?? [];
  expect(
    slides.flatMap((slide) => faultsOfLongerHeadline(slide).map((fault) => `${slide.index + 1}: ${fault}`)),
  ).toEqual([]);
});
