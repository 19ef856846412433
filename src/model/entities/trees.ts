import { isPlainObject } from "lib/equal";
import { type Attributes, attributesOf } from "model/entities/apply";
import { findEntity, referenceAttributes } from "model/entities/read";
import type { Entity, EntityId, EntityKind, EntityMap, Uuid } from "model/types";

/** An entity with what it refers to in place of the ids. */
export interface EntityTree {
  readonly id: EntityId;
  readonly kind: EntityKind;
  readonly [attribute: string]: unknown;
}

export interface Copies {
  readonly entities: readonly Entity[];
  /** Old id to new. */
  readonly ids: ReadonlyMap<EntityId, EntityId>;
}

/** Gives each reference, alone or in a list, to `change`; what comes back undefined is dropped. */
export function mapReferences(attributes: Attributes, change: (reference: unknown) => unknown): Attributes {
  const changed = { ...attributes };
  for (const name of referenceAttributes) {
    const value = attributes[name];
    if (value === undefined) continue;
    changed[name] = Array.isArray(value) ? value.flatMap((item) => change(item) ?? []) : change(value);
    if (changed[name] === undefined) delete changed[name];
  }
  return changed;
}

/** For copying: the entity with what it refers to in place of the ids. A reference back to the top ends one round later. */
export function pullEntity(entities: EntityMap, id: EntityId): EntityTree | undefined {
  function pull(entityId: EntityId, path: readonly EntityId[]): EntityTree | undefined {
    const entity = findEntity(entities, entityId);
    if (!entity) return undefined;
    const expanded = mapReferences(attributesOf(entity) ?? {}, (reference) =>
      typeof reference === "string" && !path.includes(reference)
        ? (pull(reference, [...path, reference]) ?? reference)
        : reference,
    );
    return { ...expanded, id: entityId, kind: entity.kind };
  }
  return pull(id, []);
}

function isTree(value: unknown): value is EntityTree {
  return isPlainObject(value) && typeof value.id === "string" && typeof value.kind === "string";
}

/** Children before their parents; an entity that stands in the trees twice is taken once. */
function takeApart(
  trees: readonly EntityTree[],
  idFor: (tree: EntityTree) => EntityId,
  accept: (tree: EntityTree) => boolean,
): Copies {
  const entities: Entity[] = [];
  const ids = new Map<EntityId, EntityId>();
  function visit(value: unknown): unknown {
    if (!isTree(value)) return value;
    const known = ids.get(value.id);
    if (known) return known;
    const id = idFor(value);
    ids.set(value.id, id);
    const flat = { ...mapReferences(value, visit), id };
    if (accept(value)) entities.push(flat as Entity);
    return id;
  }
  trees.forEach(visit);
  return { entities, ids };
}

/** Takes a tree apart into entities with new ids. `keep`: these keep theirs; `ids`: already chosen. Links to slides: `remapSlideLinks`. */
export function reassignIds(
  tree: EntityTree,
  newId: () => Uuid,
  options: { readonly keep?: (entity: EntityTree) => boolean; readonly ids?: Copies["ids"] } = {},
): Copies {
  const idFor = (entity: EntityTree) => (options.keep?.(entity) ? entity.id : (options.ids?.get(entity.id) ?? newId()));
  const copies = takeApart([tree], idFor, () => true);
  return { ...copies, ids: new Map([...(options.ids ?? []), ...copies.ids]) };
}

/** Takes trees apart, ids unchanged. */
export function flattenEntities(
  trees: readonly EntityTree[],
  accept: (entity: EntityTree) => boolean = () => true,
): readonly Entity[] {
  return takeApart(trees, (tree) => tree.id, accept).entities;
}
