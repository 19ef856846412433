// Small documents for tests and benches.
import type { Entity, EntityMap, RichTextHtml, TextBlock, Transaction } from "model/types";

/** A UUID that can be read: `id(7)` ends in 7. */
export const id = (number: number) => `00000000-0000-4000-8000-${String(number).padStart(12, "0")}`;

export const html = (text: string) => text as RichTextHtml;

export const documentId = id(1);

/**
 * `attributes` come last and replace whole values: a `frame` passed here takes the place of the
 * default one and isn't merged with it.
 */
export function textBlock(blockId: string, attributes: Partial<TextBlock> = {}): TextBlock {
  const frame = { xStart: 0.1, xEnd: 0.5, yStart: 0.1, yEnd: 0.3 };
  return { id: blockId, kind: "block", type: "text", textStyle: "paragraph", frame, ...attributes };
}

/**
 * Of two entities with the same id, only the later stays in the map.
 */
export function entityMap(...entities: readonly Entity[]): EntityMap {
  return Object.fromEntries(entities.map((entity) => [entity.id, entity]));
}

/** Slides 1000, 2000 and so on; the blocks of slide 1000 are 1001, 1002 and so on. */
export function deck(slideCount: number, blocksPerSlide: number, deckId = documentId): EntityMap {
  const numbers = (count: number) => Array.from({ length: count }, (_, index) => index + 1);
  // Fewer than 1000 blocks fit on a slide: the 1000th block of slide 1000 would get `id(2000)`,
  // which is the second slide's own, and one would displace the other in the map.
  const slides = numbers(slideCount).map((slide) => ({
    id: id(slide * 1000),
    kind: "slide" as const,
    children: numbers(blocksPerSlide).map((block) => id(slide * 1000 + block)),
  }));
  const blocks = slides.flatMap((slide) => slide.children.map((blockId) => textBlock(blockId)));
  return entityMap({ id: deckId, kind: "document", slides: slides.map((slide) => slide.id) }, ...slides, ...blocks);
}

export function transactionOf(ops: Transaction["ops"], rest: Partial<Transaction> = {}): Transaction {
  return { documentId, ops, meta: {}, schemaVersion: 2, createdAt: 100, ...rest };
}

/**
 * Each generator counts for itself: `idsFrom(5)` gives `id(5)`, then `id(6)`, and a second one
 * from 5 would repeat them.
 */
export function idsFrom(first: number): () => string {
  let next = first;
  return () => id(next++);
}
