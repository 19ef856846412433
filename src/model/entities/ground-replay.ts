// Undo and redo of a background or a card's colour that somebody has changed since.
import { isColor } from "lib/color";
import { attributesOf, isSameValue } from "model/entities/apply";
import { parentsOn } from "model/entities/structure";
import type { AttributeName, EntityId, EntityMap, Op } from "model/types";

const BACKGROUNDS: ReadonlySet<AttributeName> = new Set(["backgroundColor", "backgroundGradient"]);
const FILLS: ReadonlySet<AttributeName> = new Set(["fillColor", "fillGradient", "background"]);
/** Words, series and cells have colours of their own. */
const COLORED: ReadonlySet<AttributeName> = new Set(["body", "colors", "cellStyles"]);

const isColoring = (op: Op) =>
  op.op === "set" && (COLORED.has(op.attribute) || isColor(op.value) || isColor(op.oldValue));

/** An icon is coloured like words. */
const isFill = (entities: EntityMap, { entity: id, attribute }: Op) => {
  const entity = entities[id];
  return FILLS.has(attribute) && entity?.kind === "block" && entity.type !== "image";
};

function placedOn(entities: EntityMap, id: EntityId): readonly EntityId[] {
  const slide = entities[id];
  return slide?.kind === "slide" ? [...parentsOn(entities, slide).keys()] : [];
}

/** What lies on a ground has got the colours that it needs there along with it: they go back together or not at all. */
export function withReplayedGrounds(entities: EntityMap, ops: readonly Op[]): readonly Op[] {
  // What a step adds or removes has its colours whatever is below.
  if (ops.some(({ attribute }) => attribute === "kind")) return ops;
  const backgrounds = ops.filter(({ attribute }) => BACKGROUNDS.has(attribute));
  const grounds = backgrounds.length > 0 ? backgrounds : ops.filter((op) => isFill(entities, op));
  const isChanged = (op: Op) =>
    op.op === "set" && !isSameValue(op, attributesOf(entities[op.entity])?.[op.attribute], op.oldValue ?? undefined);
  const changed = new Set(grounds.filter(isChanged).map(({ entity }) => entity));
  if (changed.size === 0) return ops;

  const placed = new Set([...changed].flatMap((id) => [id, ...placedOn(entities, id)]));
  const isAll = grounds.every(({ entity }) => changed.has(entity));
  const belongs = (op: Op) => (isAll || placed.has(op.entity)) && (isColoring(op) || grounds.includes(op));
  return ops.filter((op) => !belongs(op));
}
