import { type Attributes, attributesOf } from "model/entities/apply";
import { linkedSlides, remapSlideLinks, withoutSlideLinks } from "model/entities/links";
import { entitiesOfKind, findEntity, reachableEntities, referenceAttributes } from "model/entities/read";
import type { BlockId, DocumentId, Entity, EntityId, EntityMap, GroupId, SlideId, Uuid } from "model/types";

export interface CopyTarget {
  readonly entities: EntityMap;
  readonly sameDocument: boolean;
  readonly sameWorkspace: boolean;
  readonly newId: () => Uuid;
}

interface Copies {
  readonly entities: readonly Entity[];
  /** Old id to new. */
  readonly ids: ReadonlyMap<EntityId, EntityId>;
}

/** Styles and fonts are the same in every document that has them. */
const keepsId = (entity: Entity) => entity.kind === "style" || entity.kind === "font";

export function withoutAttributes(entity: Entity, attributes: readonly string[]): Entity {
  return Object.fromEntries(Object.entries(entity).filter(([name]) => !attributes.includes(name))) as Entity;
}

/** For a copy that begins anew elsewhere: nobody works on its slides yet. */
export function withoutWorkspaceAttributes(entity: Entity): Entity {
  return withoutAttributes(entity, ["assignee", "status"]);
}

/** Gives each reference, alone or in a list, to `change`; what comes back undefined is dropped. */
function mapReferences(attributes: Attributes, change: (reference: unknown) => unknown): Attributes {
  const changed = { ...attributes };
  for (const name of referenceAttributes) {
    const value = attributes[name];
    if (value === undefined) continue;
    changed[name] = Array.isArray(value) ? value.flatMap((item) => change(item) ?? []) : change(value);
    if (changed[name] === undefined) delete changed[name];
  }
  return changed;
}

function copyEntities(originals: readonly Entity[], newIdFor: (entity: Entity) => EntityId): Copies {
  const ids = new Map(originals.map((entity) => [entity.id, keepsId(entity) ? entity.id : newIdFor(entity)]));
  const entities = originals.map((original) => {
    // References that lead nowhere are dropped; only a theme may name what is no entity.
    const theme = original.kind === "slide" ? original.theme : undefined;
    const renewed = mapReferences(attributesOf(original) ?? {}, (id) => (id === theme ? id : ids.get(id as EntityId)));
    const copy = withoutAttributes({ ...renewed, id: ids.get(original.id) } as Entity, ["layout", "workspaceStyleId"]);
    return remapSlideLinks((slideId) => ids.get(slideId), copy);
  });
  return { entities, ids };
}

/** The uploaded families that these entities name, in attributes or inside their texts. */
export function fontsUsedBy(entities: EntityMap, users: readonly Entity[]): readonly Entity[] {
  const named =
    JSON.stringify(users, (_, value) => (typeof value === "bigint" ? undefined : value)).match(
      /(?<=font-)[0-9a-f-]{36}/g,
    ) ?? [];
  return [...new Set(named)].flatMap((id) => (entities[id]?.kind === "font" ? entities[id] : []));
}

/** Everything the document reaches, under new ids, with all its styles and fonts. */
export function copyDocument(entities: EntityMap, from: DocumentId, to: DocumentId, newId: () => Uuid): EntityMap {
  const shared = [...entitiesOfKind(entities, "style"), ...entitiesOfKind(entities, "font")];
  const originals = reachableEntities(entities, [from, ...shared.map(({ id }) => id)]);
  const copies = copyEntities(originals, ({ id }) => (id === from ? to : newId()));
  return Object.fromEntries(copies.entities.map((entity) => [entity.id, entity]));
}

/** Slides, blocks and groups with all they need, ready for `putEntities`. */
export function copyForInsert(
  entities: EntityMap,
  ids: readonly (SlideId | BlockId | GroupId)[],
  target: CopyTarget,
): Copies {
  const reached = reachableEntities(entities, ids);
  const copies = copyEntities([...reached, ...fontsUsedBy(entities, reached)], () => target.newId());
  const inside = new Set(copies.ids.values());
  const outside = new Set(copies.entities.flatMap(linkedSlides).filter((slideId) => !inside.has(slideId)));
  const fitted = copies.entities
    .filter((entity) => !keepsId(entity) || !findEntity(target.entities, entity.id))
    .map((entity) => (target.sameDocument ? entity : withoutSlideLinks(entity, outside)))
    .map((entity) => (target.sameWorkspace ? entity : withoutWorkspaceAttributes(entity)));
  return { entities: fitted, ids: copies.ids };
}
