// What a drag shows to the others before it is stored. Only places and crops travel, and only those are believed.
import type { PresentUsers } from "app/collaboration/presence/core";
import { mapValues } from "lib/collections";
import type { Entity, EntityMap } from "model/types";
import * as z from "zod/mini";

const place = z.number().check(z.gte(-100), z.lte(100));
const percent = z.number().check(z.gte(0), z.lte(100));
const pose = z.object({
  frame: z.object({ xStart: place, xEnd: place, yStart: place, yEnd: place }),
  rotation: z.optional(z.number()),
  focalPoint: z.optional(z.object({ x: percent, y: percent })),
  scale: z.optional(z.number().check(z.gte(1), z.lte(1000))),
});

export function transientOf(preview: EntityMap): EntityMap {
  return mapValues(
    preview,
    (entity) => ({ id: entity.id, kind: entity.kind, ...pose.safeParse(entity).data }) as Entity,
  );
}

/** The stored blocks and groups that others are dragging, as they see them. */
export function draggedByOthers(members: PresentUsers, stored: EntityMap): EntityMap {
  const dragged = Object.values(members).flatMap(({ transient = {} }) => Object.entries(transient));
  return Object.fromEntries(
    dragged.flatMap(([id, sent]) => {
      const [entity, { data }] = [stored[id], pose.safeParse(sent)];
      const isPlaced = entity?.kind === "block" || entity?.kind === "group";
      return isPlaced && data ? [[id, { ...entity, rotation: undefined, ...data }]] : [];
    }),
  );
}
