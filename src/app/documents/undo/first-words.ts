import { textEntries } from "app/editor/commands/insertions";
import { isSameValue } from "model/entities/apply";
import type { EntityMap, Op } from "model/types";

/**
 * A new text begins with words such as "Headline", which are only there to be replaced. Where a colleague has written
 * beside the new ones, a step back takes these away, and doesn't bring the first ones.
 */
export function withoutFirstWords(entities: EntityMap, step: readonly Op[]): readonly Op[] {
  return step.map((op) => {
    const first = op.op === "set" && op.attribute === "body" && textEntries.find(({ body }) => body === op.value);
    const block = entities[op.entity];
    if (!first || block?.kind !== "block" || block.type !== "text" || isSameValue(op, block.body, op.oldValue))
      return op;
    return { ...op, value: first.body.replace(first.label, "") };
  });
}
