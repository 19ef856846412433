import { without } from "lib/collections";
import { valueFinder } from "lib/collections/persistent-record";
import { isUuid } from "lib/id";
import { builtInTheme, expandTheme, textStyles } from "model/theme/core";
import type {
  Block,
  ClipEntity,
  DocumentEntity,
  Entity,
  EntityId,
  EntityMap,
  ResolvedBlock,
  ResolvedGroup,
  ResolvedSlide,
  SlideEntity,
  SlideId,
  StyleEntity,
  Theme,
  ThemeId,
} from "model/types";

/** Finding the root takes a walk over all entities, and every slide of a list asks for it. */
const roots = new WeakMap<EntityMap, DocumentEntity | undefined>();

export function documentEntity(entities: EntityMap): DocumentEntity | undefined {
  if (!roots.has(entities)) roots.set(entities, findRoot(entities));
  return roots.get(entities);
}

function findRoot(entities: EntityMap): DocumentEntity | undefined {
  for (const id in entities) {
    const entity = entities[id];
    if (entity?.kind === "document") return entity;
  }
  return undefined;
}

/** Every slide of a list asks for the order too. */
const orders = new WeakMap<EntityMap, { readonly root: DocumentEntity; readonly order: readonly SlideId[] }>();

export function existingSlides(entities: EntityMap, root: DocumentEntity | undefined): readonly SlideId[] {
  if (!root) return [];
  const known = orders.get(entities);
  if (known?.root === root) return known.order;
  const existing = idsOf(root.slides).filter((id) => entityAt(entities, id)?.kind === "slide");
  const order = Array.isArray(root.slides) && existing.length === root.slides.length ? root.slides : existing;
  orders.set(entities, { root, order });
  return order;
}

/** The slide with its blocks, groups, clip, theme and place. Excerpts, templates and layouts hold slides in this form already. */
export function resolveSlide(
  entities: EntityMap,
  slide: SlideId | SlideEntity,
  order: readonly SlideId[] = existingSlides(entities, documentEntity(entities)),
): ResolvedSlide | undefined {
  const entity = typeof slide === "string" ? entities[slide] : slide;
  if (entity?.kind !== "slide") return undefined;
  const clip = resolveClip(entities, entity);
  const placed = new Set<EntityId>();
  return {
    ...entity,
    ...(clip && { clip }),
    children: idsOf(entity.children).flatMap((id) => resolveChild(entities, id, placed, clip) ?? []),
    theme: expandTheme(themeOf(entities, entity.theme)),
    index: order.indexOf(entity.id),
  };
}

/** A list that was never filled is missing, and two people's moves can leave an id in it twice. */
function idsOf(list: readonly EntityId[] | undefined): readonly EntityId[] {
  return Array.isArray(list) ? [...new Set(list)] : [];
}

/** Marks that the player and the studio hang on what is drawn. Stored, they could hide a block or play any address. */
const NEVER_STORED = [
  "interactive",
  "highlightable",
  "highlight",
  "onClick",
  "preRender",
  "live",
  "player",
  "playback",
  "clip",
];

function unmarked<Child extends object>(child: Child): Child {
  return NEVER_STORED.reduce((rest, key) => without(rest, key as keyof Child), child);
}

/** A document can hold anything in the place of an id, and a failure here would take the whole page along. */
function entityAt(entities: EntityMap, id: EntityId | undefined): Entity | undefined {
  const entity = typeof id === "string" ? entities[id] : undefined;
  return typeof entity?.id === "string" ? entity : undefined;
}

function resolveClip(entities: EntityMap, slide: SlideEntity): ClipEntity | undefined {
  const clip = entityAt(entities, slide.clips?.[0]);
  return clip?.kind === "clip" ? clip : undefined;
}

const findStyles = valueFinder((entity: Entity) => entity.kind === "style");

/** Oldest first. */
export function documentStyles(entities: EntityMap = {}): readonly StyleEntity[] {
  return (findStyles(entities) as readonly StyleEntity[]).toSorted(
    (a, b) => (a.createdAt ?? 0) - (b.createdAt ?? 0) || a.id.localeCompare(b.id),
  );
}

/** For a slide that comes back after its style was deleted, the one that the others got then. */
export function themeOf(entities: EntityMap, id: ThemeId | undefined): Theme {
  const style = entityAt(entities, id);
  if (style?.kind === "style") return style;
  return (isUuid(id) ? documentStyles(entities)[0] : undefined) ?? builtInTheme(id);
}

function resolveBlock(stored: Block, clip?: ClipEntity): ResolvedBlock {
  const block = unmarked(stored);
  // An imported or older file can name a style that doesn't exist, which panels and layouts would look up in vain.
  if (block.type === "text" && !textStyles.includes(block.textStyle)) return { ...block, textStyle: "paragraph" };
  return block.type === "clip" && clip ? { ...block, clip } : block;
}

/** Of one slide; more would keep every page that shows it from answering. */
const MOST_BLOCKS = 5000;

/** `placed`: the blocks so far. A block that stands in two lists until that is mended is drawn once. */
export function resolveChild(
  entities: EntityMap,
  id: EntityId,
  placed: Set<EntityId>,
  clip?: ClipEntity,
): ResolvedBlock | ResolvedGroup | undefined {
  const blockAt = (blockId: EntityId) => {
    const block = placed.has(blockId) || placed.size >= MOST_BLOCKS ? undefined : entityAt(entities, blockId);
    if (block?.kind !== "block") return undefined;
    placed.add(blockId);
    return resolveBlock(block, clip);
  };
  const child = entityAt(entities, id);
  if (child?.kind !== "group") return blockAt(id);
  const children = idsOf(child.children).flatMap((memberId) => blockAt(memberId) ?? []);
  return children.length > 0 ? { ...unmarked(child), children } : undefined;
}
