// Operations reckon with blocks as they lie on the slide. This is the way there from the document, and back.
import { entityById, withTransaction } from "app/documents/entities/core";
import { editorState, restingEditor, type Selection, updateEditor } from "app/editor/db";
import type { AppState, OpenDocument } from "app/state";
import { indexBy, without } from "lib/collections";
import { isEqual } from "lib/equal";
import { roundTo } from "lib/geometry";
import { isLocked } from "model/block/core";
import { fitGroup, memberToSlide, slideToMember } from "model/entities/groups";
import { shownSlideIds } from "model/entities/read";
import { resolveSlide } from "model/presentation/core";
import { defaultTheme } from "model/theme/core";
import type {
  Block,
  Entity,
  EntityId,
  EntityMap,
  GroupEntity,
  ResolvedBlock,
  ResolvedGroup,
  ResolvedSlide,
  ResolvedTheme,
  SlideEntity,
  SlideId,
  TextBlock,
  TransactionMeta,
} from "model/types";

export type SlideChild = ResolvedBlock | ResolvedGroup;

export const isBlock = (child: SlideChild): child is ResolvedBlock => child.kind === "block";
export const isText = (child: SlideChild | undefined): child is TextBlock =>
  child?.kind === "block" && child.type === "text";
export const isGroup = (child: SlideChild): child is ResolvedGroup => child.kind === "group";
export const idsOf = (entities: readonly { readonly id: EntityId }[]): EntityId[] => entities.map(({ id }) => id);

/** A gesture asks for its slide at every move, while the document stays as it is. */
const resolved = new WeakMap<EntityMap, ResolvedSlide>();

/** Nothing for a slide that has been deleted. */
export function slideIn(document: OpenDocument | undefined, slideId: SlideId | undefined): ResolvedSlide | undefined {
  if (!document || !slideId) return undefined;
  const { id, entities } = document;
  const known = resolved.get(entities);
  if (known?.id === slideId) return known;
  const root = entities[id];
  if (root?.kind !== "document" || !root.slides.includes(slideId)) return undefined;
  const slide = resolveSlide(entities, slideId, shownSlideIds(entities, id));
  if (slide) resolved.set(entities, slide);
  return slide;
}

/** Without previews; the current one unless another is named. */
export function storedSlide(state: AppState, slideId = editorState(state)?.currentSlideId): ResolvedSlide | undefined {
  return slideIn(state.document, slideId);
}

/** The slide that holds one of them: a delayed save or an upload may arrive when another one is shown. */
export function slideHolding(state: AppState, ids: readonly EntityId[]): ResolvedSlide | undefined {
  const holds = (slide: ResolvedSlide | undefined) => slide !== undefined && findPlaced(slide, ids).length > 0;
  const current = storedSlide(state);
  if (holds(current)) return current;
  const root = state.document?.entities[state.document.id];
  return root?.kind === "document" ? root.slides.map((id) => storedSlide(state, id)).find(holds) : undefined;
}

/** For a transaction's meta, so that undo leads to the slide of the change. */
export function placeMeta(state: AppState, slide: ResolvedSlide | undefined): TransactionMeta {
  return slide && slide.id !== editorState(state)?.currentSlideId ? { onSlide: slide.id } : {};
}

export function currentTheme(state: AppState): ResolvedTheme {
  return storedSlide(state)?.theme ?? defaultTheme;
}

/** The slide's own entity with these changes. */
export function changedSlide(state: AppState, slideId: SlideId, changes: Partial<SlideEntity>): SlideEntity {
  return { ...(entityById(state, slideId) as SlideEntity), ...changes };
}

export function groupOf(slide: ResolvedSlide, id: EntityId): ResolvedGroup | undefined {
  return slide.children.filter(isGroup).find((group) => group.children.some((member) => member.id === id));
}

/** Those of them that are on the slide, members of groups as they lie there. */
export function findPlaced(slide: ResolvedSlide, ids: readonly EntityId[]): readonly SlideChild[] {
  const topLevel = new Map(slide.children.map((child) => [child.id, child]));
  return [...new Set(ids)].flatMap((id) => {
    const group = topLevel.has(id) ? undefined : groupOf(slide, id);
    const member = group?.children.find((block) => block.id === id);
    return (group && member ? memberToSlide(group, member) : topLevel.get(id)) ?? [];
  });
}

/** A member whose group is selected too goes with the group. */
export function findSelected(slide: ResolvedSlide, { blocks, groups }: Selection): readonly SlideChild[] {
  const covered = new Set(findPlaced(slide, groups).flatMap((group) => (isGroup(group) ? idsOf(group.children) : [])));
  return findPlaced(slide, [...blocks.filter((id) => !covered.has(id)), ...groups]);
}

export function selectedIn(state: AppState, slide: ResolvedSlide): readonly SlideChild[] {
  return findSelected(slide, (editorState(state) ?? restingEditor).selection);
}

/** The blocks, and the members of the groups. */
export function blocksIn(children: readonly SlideChild[]): readonly ResolvedBlock[] {
  return children.flatMap((child) => (isGroup(child) ? child.children.map((one) => memberToSlide(child, one)) : child));
}

export const blocksById = (children: readonly SlideChild[]): Readonly<Record<string, ResolvedBlock>> =>
  indexBy(blocksIn(children), ({ id }) => id);

/** Neither locked, nor in a locked group, nor the slide's background. */
export function isMovable(slide: ResolvedSlide, child: SlideChild): boolean {
  const group = slide.children.includes(child) ? undefined : groupOf(slide, child.id);
  return !isLocked(child) && !(group && isLocked(group)) && child.id !== slide.backgroundImage;
}

/** Without what resolving has added; a group first, then its members. */
export function entitiesOf(child: SlideChild): readonly (Block | GroupEntity)[] {
  if (isGroup(child)) return [{ ...child, children: idsOf(child.children) }, ...child.children.flatMap(entitiesOf)];
  return [child.type === "clip" ? without(child, "clip") : child];
}

const poseOf = ({ frame, rotation = 0 }: Block) => [roundTo(frame, 9), roundTo(rotation, 6)];

/** With what has changed of its members, as they lie on the slide. */
export function withMembers(group: ResolvedGroup, changed: ReadonlyMap<EntityId, SlideChild>): ResolvedGroup {
  let isMoved = false;
  const children = group.children.map((member) => {
    const block = changed.get(member.id);
    if (!block || isGroup(block)) return member;
    // The way there and back must not write a frame that only differs in its last digit.
    if (isEqual(poseOf(block), poseOf(memberToSlide(group, member))))
      return { ...block, frame: member.frame, rotation: member.rotation };
    isMoved = true;
    return slideToMember(group, block);
  });
  return isMoved ? fitGroup({ ...group, children }) : { ...group, children };
}

/** The entities to put for things changed as they lie on the slide: members go back into their group, drawn tight again. */
export function toStored(slide: ResolvedSlide, changed: readonly SlideChild[]): readonly Entity[] {
  const byId = new Map(changed.map((child) => [child.id, child]));
  const stored: Entity[] = [];
  for (const child of slide.children) {
    const own = byId.get(child.id);
    if (own) stored.push(...entitiesOf(own));
    else if (isGroup(child) && child.children.some(({ id }) => byId.has(id)))
      stored.push(...entitiesOf(withMembers(child, byId)));
  }
  return stored;
}

export function endPreview(state: AppState): AppState {
  return updateEditor(state, { preview: {}, previewedByControl: false, guides: [] });
}

/** Whether what is previewed is what tidying would do. */
export function isTidyPreviewed(db: AppState): boolean {
  const { preview, tidyPreview } = editorState(db) ?? {};
  // The same preview may have been kept from the last time.
  return tidyPreview !== undefined && isEqual(preview, tidyPreview);
}

/** Shows the changes in place of whatever was previewed. */
export function previewChanges(
  state: AppState,
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  previewedByControl = false,
): AppState {
  return updateEditor(state, { preview: indexBy(toStored(slide, changed), ({ id }) => id), previewedByControl });
}

/** One edit; what was previewed of these things gives way to it. */
export function storeChanges(
  state: AppState,
  slide: ResolvedSlide,
  changed: readonly SlideChild[],
  meta: TransactionMeta,
): AppState {
  const putEntities = toStored(slide, changed);
  const preview = idsOf(putEntities).reduce((rest, id) => without(rest, id), editorState(state)?.preview ?? {});
  return updateEditor(withTransaction(state, { putEntities, meta: { ...meta, ...placeMeta(state, slide) } }), {
    preview,
  });
}
