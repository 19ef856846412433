// What a drag or a held control shows to the others before it is stored. Only places, crops, bounded numbers and
// colours travel, and only those are believed.
import type { PresentUsers } from "app/collaboration/presence/core";
import { mapValues } from "lib/collections";
import { between, color, gradient } from "model/specs/values";
import type { Entity, EntityMap } from "model/types";
import * as z from "zod/mini";

const place = z.number().check(z.gte(-100), z.lte(100));
const percent = z.number().check(z.gte(0), z.lte(100));
/** What is out of bounds is left out, and the rest still shows. */
const loose = <Schema extends z.ZodMiniType>(schema: Schema) => z.catch(z.optional(schema), undefined);
const fraction = loose(between(0, 1));
const small = loose(between(-1, 20));
const paint = loose(color);
const look = {
  opacity: fraction,
  cornerRadius: loose(between(0, 200)),
  borderRadius: fraction,
  overlayOpacity: fraction,
  textFit: fraction,
  borderWidth: loose(between(0, 200)),
  blur: loose(between(0, 40)),
  zoom: loose(between(0.1, 4)),
  fontSize: small,
  letterSpacing: small,
  lineHeight: small,
  paragraphSpacing: small,
  padding: small,
  shadow: loose(
    z.object({ enabled: z.boolean(), preset: z.enum(["small", "medium", "large"]), opacity: between(0, 1) }),
  ),
  fillColor: paint,
  fillGradient: loose(gradient),
  borderColor: paint,
  textColor: paint,
  overlayColor: paint,
  background: paint,
  headerBackground: paint,
  headerTextColor: paint,
  alternateBackground: paint,
  alternateTextColor: paint,
};
const ground = z.object({ backgroundColor: paint, backgroundGradient: loose(gradient) });
const pose = z.object({
  ...look,
  frame: z.object({ xStart: place, xEnd: place, yStart: place, yEnd: place }),
  rotation: z.optional(z.number()),
  focalPoint: z.optional(z.object({ x: percent, y: percent })),
  scale: z.optional(z.number().check(z.gte(1), z.lte(1000))),
});

function believed(kind: Entity["kind"] | undefined, sent: unknown): object | undefined {
  const schema = kind === "slide" ? ground : kind === "block" || kind === "group" ? pose : undefined;
  const data = schema?.safeParse(sent).data;
  return data && Object.fromEntries(Object.entries(data).filter(([, value]) => value !== undefined));
}

/** Absent in what was sent means absent: a colour that is tried out takes the place of a stored gradient. */
const REPLACED = { rotation: undefined, fillGradient: undefined };
const REPLACED_GROUND = { backgroundColor: undefined, backgroundGradient: undefined };

export function transientOf(preview: EntityMap): EntityMap {
  return mapValues(
    preview,
    (entity) => ({ id: entity.id, kind: entity.kind, ...believed(entity.kind, entity) }) as Entity,
  );
}

/** The stored blocks, groups and slides that others are changing, as they see them. */
export function draggedByOthers(members: PresentUsers, stored: EntityMap): EntityMap {
  const dragged = Object.values(members).flatMap(({ transient = {} }) => Object.entries(transient));
  return Object.fromEntries(
    dragged.flatMap(([id, sent]) => {
      const entity = stored[id];
      const data = believed(entity?.kind, sent);
      const replaced = entity?.kind === "slide" ? REPLACED_GROUND : REPLACED;
      return data ? [[id, { ...entity, ...replaced, ...data } as Entity]] : [];
    }),
  );
}
