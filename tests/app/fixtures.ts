import type { Keyspace } from "api/objects";
import { deck, id } from "app/entities/fixtures";
import { setOp, type Writer } from "tests/support/documents";

/** Of three slides, the last one skipped. */
export async function makeDeck(writer: Writer, keyspace?: Keyspace) {
  const { documentId } = await writer.createDeck(keyspace, { entities: (deckId) => deck(3, 1, deckId) });
  await writer.push(documentId, [setOp(id(3000), "visibility", "hidden")]);
  return { documentId, firstSlide: id(1000), secondSlide: id(2000), skippedSlide: id(3000) };
}

export type Deck = Awaited<ReturnType<typeof makeDeck>>;
