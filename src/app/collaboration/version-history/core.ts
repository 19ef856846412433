import type { SeqId } from "api/ids";
import type { AcceptedTransaction, EntityId } from "model/types";

/** The versions in which a slide's blocks came, went or changed. */
export function slideTransactionSeqs(transactions: readonly AcceptedTransaction[], slide: EntityId): readonly SeqId[] {
  const onSlide = new Set<unknown>();
  const seqIds = new Set<SeqId>();
  for (const { ops, seqId } of transactions) {
    for (const { entity, attribute, value } of ops) {
      if (!onSlide.has(entity) && !(entity === slide && attribute === "children")) continue;
      // A group brings its members.
      if (attribute === "children") for (const id of [value].flat()) onSlide.add(id);
      seqIds.add(seqId);
    }
  }
  return [...seqIds].sort((a, b) => a - b);
}
