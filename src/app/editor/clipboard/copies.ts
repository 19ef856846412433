// From a selection to entities that stand on their own, and from those to new ones for the open document.
import { entitiesOf, idsOf, type SlideChild } from "app/editor/operations/edit";
import { missingFonts } from "app/editor/operations/fonts";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { copyForInsert, fontsUsedBy, withoutAttributes } from "model/entities/copy";
import { linkedSlides, withoutSlideLinks } from "model/entities/links";
import { reachableEntities, slideIdsOf } from "model/entities/read";
import { resolveSlide } from "model/presentation/core";
import type { Entity, EntityId, ResolvedSlide, SlideId } from "model/types";

const withFonts = (state: AppState, entities: readonly Entity[]) => [
  ...entities,
  ...fontsUsedBy(state.document?.entities ?? {}, entities),
];

/** Lowest first, whatever the order of selection; a member that was chosen on its own comes as a loose block. */
export function selectionContent(
  state: AppState,
  slide: ResolvedSlide,
  selected: readonly SlideChild[],
): readonly Entity[] {
  const stack = slide.children.flatMap((child) => [child.id, ...(child.kind === "group" ? idsOf(child.children) : [])]);
  const sorted = selected.toSorted((a, b) => stack.indexOf(a.id) - stack.indexOf(b.id));
  // Without its slide it makes way for nothing.
  const alone = sorted.flatMap(entitiesOf).map((entity) => withoutAttributes(entity, ["ownRoom"]));
  return withFonts(state, alone);
}

/** In the order of the document. Their lists hold what is drawn, so that nothing left over from a race comes along. */
export function slidesContent(state: AppState, slideIds: readonly SlideId[]): readonly Entity[] {
  if (!state.document) return [];
  const { id, entities } = state.document;
  const order = slideIdsOf(entities, id);
  const slides = order
    .filter((one) => slideIds.includes(one))
    .flatMap((one) => resolveSlide(entities, one, order) ?? []);
  const tidy = slides.flatMap((slide) => [
    { ...entities[slide.id], children: idsOf(slide.children) } as Entity,
    ...slide.children.flatMap(entitiesOf),
  ]);
  const shared = reachableEntities(entities, idsOf(slides)).filter(({ kind }) => kind === "style" || kind === "clip");
  return withFonts(state, [...tidy, ...shared]);
}

/** Those that no other holds. */
export function chosenIds(content: readonly Entity[]): readonly EntityId[] {
  const held = new Set(content.flatMap((entity) => ("children" in entity ? entity.children : [])));
  return idsOf(content.filter(({ id, kind }) => ["slide", "group", "block"].includes(kind) && !held.has(id)));
}

/** With new ids. Links to slides that this document lacks become plain text. */
export function copiesFor(
  state: AppState,
  content: readonly Entity[],
): { readonly entities: readonly Entity[]; readonly chosen: readonly EntityId[] } {
  const { id = "", entities = {} } = state.document ?? {};
  const ids = chosenIds(content);
  const { firstId, workspaceId } = state.lastCopy ?? {};
  const isFromHere =
    ids.some((one) => entities[one]) || (firstId === ids[0] && workspaceId === state.workspaces.currentId);
  const target = { entities, sameDocument: true, sameWorkspace: isFromHere, newId: state.sources.newId };
  const originals = indexBy(content, (entity) => entity.id);
  const copies = copyForInsert(originals, ids, target);
  const known = new Set([...slideIdsOf(entities, id), ...copies.ids.values()]);
  const unknown = new Set(copies.entities.flatMap(linkedSlides).filter((slideId) => !known.has(slideId)));
  const linked = copies.entities.map((entity) => withoutSlideLinks(entity, unknown));
  const fonts = missingFonts(state, linked).filter((font) => !copies.ids.has(font.id));
  return { entities: [...linked, ...fonts], chosen: ids.flatMap((one) => copies.ids.get(one) ?? []) };
}

/** The chosen blocks and groups among the entities, as a slide would hold them. */
export function asChildren(entities: readonly Entity[], chosen: readonly EntityId[]): readonly SlideChild[] {
  const byId = indexBy(entities, ({ id }) => id);
  const children = resolveSlide(byId, { id: "", kind: "slide", children: chosen }, [])?.children ?? [];
  return children.filter((child) => child.kind === "block" || child.children.length > 0);
}
