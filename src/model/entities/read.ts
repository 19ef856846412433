import { valueFinder } from "lib/collections/persistent-record";
import { attributesOf } from "model/entities/apply";
import { listAttributes } from "model/entities/lists";
import { existingSlides, resolveSlide } from "model/presentation/resolve";
import type {
  DocumentId,
  Entity,
  EntityId,
  EntityKind,
  EntityMap,
  EntityOf,
  ResolvedDocument,
  ResolvedSlide,
  SlideEntity,
  SlideId,
} from "model/types";

/** Attributes whose values name other entities of the document. */
export const referenceAttributes: readonly string[] = [...listAttributes, "backgroundImage", "theme"];

/** An entity without a kind is what a late edit left of a deleted one. */
export function findEntity(entities: EntityMap, id: EntityId): Entity | undefined {
  const entity = entities[id];
  return entity?.kind ? entity : undefined;
}

const finders = new Map<EntityKind, (entities: EntityMap) => readonly Entity[]>();

/** Takes the time of what it finds and of what has changed, not that of the whole deck. */
export function entitiesOfKind<Kind extends EntityKind>(
  entities: EntityMap | readonly Entity[],
  kind: Kind,
): readonly EntityOf<Kind>[] {
  const find = finders.get(kind) ?? valueFinder((entity: Entity) => entity.kind === kind);
  finders.set(kind, find);
  return find(entities as EntityMap) as readonly EntityOf<Kind>[];
}

/** The slides that exist, each once: the list can name one that an undo has taken apart meanwhile. */
export function slideIdsOf(entities: EntityMap, documentId: DocumentId): readonly SlideId[] {
  const document = entities[documentId];
  return document?.kind === "document" ? existingSlides(entities, document) : [];
}

/** Without those that are skipped: only these have a number. */
export function shownSlideIds(entities: EntityMap, documentId: DocumentId): readonly SlideId[] {
  return slideIdsOf(entities, documentId).filter((id) => (entities[id] as SlideEntity).visibility !== "hidden");
}

function referencesOf(entity: Entity): readonly EntityId[] {
  const attributes = attributesOf(entity) ?? {};
  return referenceAttributes.flatMap((name) => attributes[name]).filter((id) => typeof id === "string");
}

/** The entities with these ids and all that they refer to, each once, parents first. */
export function reachableEntities(entities: EntityMap, ids: readonly EntityId[]): readonly Entity[] {
  const seen = new Set(ids);
  const found: Entity[] = [];
  for (const id of seen) {
    const entity = findEntity(entities, id);
    if (!entity) continue;
    found.push(entity);
    for (const reference of referencesOf(entity)) seen.add(reference);
  }
  return found;
}

/** All slides as `resolveSlide` gives one. */
export function resolveDocument(entities: EntityMap, id: DocumentId): ResolvedDocument | undefined {
  const document = entities[id];
  if (document?.kind !== "document") return undefined;
  const order = slideIdsOf(entities, id);
  return { ...document, slides: order.flatMap((slideId) => resolveSlide(entities, slideId, order) ?? []) };
}

export function resolveFirstSlide(entities: EntityMap, documentId: DocumentId): ResolvedSlide | undefined {
  const order = slideIdsOf(entities, documentId);
  return order[0] === undefined ? undefined : resolveSlide(entities, order[0], order);
}

/** An empty slide, but for the fields. */
export function makeSlide(fields: Pick<SlideEntity, "id"> & Partial<Omit<SlideEntity, "kind">>): SlideEntity {
  return { ...fields, kind: "slide", children: fields.children ?? [] };
}
