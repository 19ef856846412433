/*
 * Builds a document of a given length as a flat entity map: the document lists its slides by id,
 * each slide lists its blocks by id, and all of them lie side by side in the map.
 */
import { indexBy } from "lib/collections";
import type { Entity, EntityMap } from "model/types";
import { image, shape, text } from "playground/stories/slides/samples";

/** A document of so many slides, each with a title, a text, a picture and five shapes. */
export function deckOf(count: number): { readonly documentId: string; readonly entities: EntityMap } {
  const documentId = crypto.randomUUID();
  const slides = Array.from({ length: count }, (_, index) => {
    const blocks = [
      text("headline-big", [110, 100, 1700, 130], `Stop number ${index + 1}`),
      text(
        "paragraph",
        [110, 300, 700, 300],
        "The train waits an hour in the hills, so that nobody arrives before breakfast.",
      ),
      image([960, 300, 850, 480]),
      ...[0, 1, 2, 3, 4].map((column) => shape("wide-shape-2", [110 + column * 340, 860, 320, 120])),
    ];
    const slide: Entity = {
      id: crypto.randomUUID(),
      kind: "slide",
      theme: "ocean",
      children: blocks.map(({ id }) => id),
    };
    return { slide, blocks };
  });
  const root: Entity = { id: documentId, kind: "document", slides: slides.map(({ slide }) => slide.id) };
  // Each slide adds nine entities, itself and eight blocks, so deckOf(40) holds 361 with the
  // document.
  return {
    documentId,
    entities: indexBy([root, ...slides.flatMap(({ slide, blocks }) => [slide, ...blocks])], ({ id }) => id),
  };
}
