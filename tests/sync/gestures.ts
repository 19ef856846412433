// What the editor's gestures store, as functions of the deck that a person sees.
import { move, normalize, pointsBounds, rotatePoints } from "lib/geometry";
import { transactionOf } from "model/entities/fixtures";
import { allBlocks, fitGroup, memberToSlide, slideToMember } from "model/entities/groups";
import { asList } from "model/entities/lists";
import { slideIdsOf } from "model/entities/read";
import { parentsOn } from "model/entities/structure";
import { inputToOps, validateTransaction } from "model/entities/transactions";
import { resolveSlide } from "model/presentation/resolve";
import type {
  Block,
  DocumentId,
  Entity,
  EntityId,
  EntityMap,
  GroupEntity,
  Op,
  ResolvedBlock,
  SlideEntity,
  SlideId,
  TableBlock,
} from "model/types";

/**
 * The ids are bound when a gesture is made and the entities only when it is carried out, so the
 * same gesture can be applied to different states of a deck.
 */
export type Gesture = (entities: EntityMap) => readonly Op[];

/**
 * change returns whole entities as they should be afterwards. inputToOps turns them into ops
 * against the present ones, and the ops that validateTransaction gives back are the result; the
 * empty transaction only supplies the other fields.
 */
export function putting(change: (entities: EntityMap) => readonly Entity[]): Gesture {
  return (entities) =>
    validateTransaction(entities, {
      ...transactionOf([]),
      ops: inputToOps(entities, { putEntities: change(entities) }),
    }).ops;
}

/**
 * The parent may also be a group, despite the cast: only its children are replaced, and randomOps
 * passes a group's id through takeOut.
 */
export const relist = (parentId: EntityId, change: (ids: readonly EntityId[]) => readonly EntityId[]) =>
  putting((entities) => {
    const parent = entities[parentId] as SlideEntity;
    return [{ ...parent, children: change(asList(parent.children)) }];
  });

/**
 * From a, b, c, bringing a to the front gives b, c, a.
 */
export const toFront = (parentId: EntityId, id: EntityId) =>
  relist(parentId, (ids) => [...ids.filter((one) => one !== id), id]);

/**
 * Only the entry in the list goes; the block's own entity is not part of the change.
 */
export const takeOut = (parentId: EntityId, id: EntityId) => relist(parentId, (ids) => ids.filter((one) => one !== id));

/**
 * Block and slide go into one change, so that the block isn't stored without a list that names it.
 */
export const add = (slideId: SlideId, block: Block) =>
  putting((entities) => {
    const slide = entities[slideId] as SlideEntity;
    return [block, { ...slide, children: [...asList(slide.children), block.id] }];
  });

export const restyle = (id: EntityId) => putting((entities) => [{ ...(entities[id] as Block), opacity: 0.5 } as Block]);

export const changeTable = (id: EntityId, change: (table: TableBlock) => TableBlock) =>
  putting((entities) => [change(entities[id] as TableBlock)]);

export const nudge = (id: EntityId) =>
  putting((entities) => {
    const block = entities[id] as Block;
    // A left edge at 0.25 moves to 0.26, which drawn reports as 26 instead of 25.
    return [{ ...block, frame: move(block.frame, [0.01, 0]) }];
  });

/** As the canvas stores it: the group's frame is drawn tight around its members again. */
const changeMembers = (groupId: EntityId, change: (members: readonly ResolvedBlock[]) => readonly ResolvedBlock[]) =>
  putting((entities) => {
    const held = entities[groupId] as GroupEntity;
    const members = asList(held.children).map((member) => entities[member] as ResolvedBlock);
    // fitGroup takes the members themselves in place of their ids and returns them with the group.
    // They are all stored again, not just the changed one, and the group goes back to holding ids.
    const { children, ...fitted } = fitGroup({ ...held, children: change(members) });
    return [{ ...fitted, children: children.map(({ id }) => id) }, ...children];
  });

export const nudgeMember = (groupId: EntityId, id: EntityId, by: number) =>
  changeMembers(groupId, (members) =>
    members.map((one) => (one.id === id ? { ...one, frame: move(one.frame, [by, 0]) } : one)),
  );

/**
 * Unlike takeOut, this also fits the group's frame to the members that remain.
 */
export const deleteMember = (groupId: EntityId, id: EntityId) =>
  changeMembers(groupId, (members) => members.filter((one) => one.id !== id));

export const group = (slideId: SlideId, id: EntityId, ...children: EntityId[]) =>
  putting((entities) => {
    const slide = entities[slideId] as SlideEntity;
    const members = children.map((member) => entities[member] as Block);
    const bounds = pointsBounds(members.flatMap(({ frame }) => rotatePoints(frame, 0)));
    // Without members there are no bounds, and the frame is built from zeros.
    const frame = normalize(bounds ?? { xStart: 0, xEnd: 0, yStart: 0, yEnd: 0 });
    const made: GroupEntity = { id, kind: "group", frame, children };
    const rest = asList(slide.children).filter((one) => !children.includes(one));
    // Grouping a and c of a, b, c into g leaves the slide with b, g. The members' frames are
    // converted against the new group's frame in the same change, or they would be drawn in the
    // wrong place.
    return [made, ...members.map((member) => slideToMember(made, member)), { ...slide, children: [...rest, id] }];
  });

export const ungroup = (slideId: SlideId, id: EntityId) =>
  putting((entities) => {
    const [slide, held] = [entities[slideId] as SlideEntity, entities[id] as GroupEntity];
    // Members without an entity, and those that aren't plain blocks, are left behind.
    const members = asList(held.children).flatMap((member) =>
      entities[member]?.kind === "block" ? (entities[member] as Block) : [],
    );
    // The members take the group's place in the order: a, g, b with members m and n becomes a, m,
    // n, b.
    const children = asList(slide.children).flatMap((one) => (one === id ? members.map((member) => member.id) : one));
    // The group is emptied as well as unlisted, so that no member stands in two lists. The Set
    // drops a member that the slide already listed and keeps its first position.
    return [
      { ...held, children: [] },
      ...members.map((member) => memberToSlide(held, member)),
      { ...slide, children: [...new Set(children)] },
    ];
  });

/** Each block that is drawn, with its left edge in per cent. */
export function drawn(entities: EntityMap, slideId: SlideId): Record<EntityId, number> {
  // A slide that can't be resolved gives an empty record. Rounding to whole per cents keeps tiny
  // floating-point differences out of comparisons.
  const slide = resolveSlide(entities, slideId);
  return Object.fromEntries(
    (slide ? allBlocks(slide) : []).map(({ id, frame }) => [id, Math.round(frame.xStart * 100)]),
  );
}

/** What is wrong with the stored lists, whatever the readers make of them. */
export function faultsOf(entities: EntityMap, documentId: DocumentId): readonly string[] {
  // An id yields at most one message, the first that applies, and an empty array adds nothing to
  // the result.
  return slideIdsOf(entities, documentId).flatMap((slideId) =>
    [...parentsOn(entities, entities[slideId] as SlideEntity)].flatMap(([id, parents]) => {
      const entity = entities[id];
      if (parents.length > 1) return `${id} stands in ${parents.length} lists`;
      if (!entity?.kind) return `${id} is listed, and doesn't exist`;
      return entity.kind === "group" && asList(entity.children).length < 2 ? `${id} is a group of less than two` : [];
    }),
  );
}
