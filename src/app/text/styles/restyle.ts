import { withTransaction } from "app/documents/entities/core";
import { inTheme } from "app/editor/operations/blocks";
import { fontHeight } from "app/editor/operations/columns";
import { blocksIn, changedSlide, entitiesOf, type SlideChild, storedSlide } from "app/editor/operations/edit";
import { missingFonts } from "app/editor/operations/fonts";
import { withReflow } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { slidesWith, themeIdOf } from "app/text/styles/library";
import { isEqual } from "lib/equal";
import { rectHeight } from "lib/geometry";
import { blockStyle } from "model/theme/core";
import type { Block, DocumentId, Entity, ResolvedTheme, SlideId, StyleId, ThemeId, TransactionMeta } from "model/types";

/** A change of styles, or of the slides that have them. */
export interface Restyling {
  readonly documentId?: DocumentId;
  /** Styles, and what changes along with them. */
  readonly put?: readonly Entity[];
  readonly remove?: StyleId;
  readonly assign?: Readonly<Record<SlideId, ThemeId>>;
  readonly meta: TransactionMeta;
}

export function assigning(slideIds: readonly SlideId[], id: ThemeId): Readonly<Record<SlideId, ThemeId>> {
  return Object.fromEntries(slideIds.map((slideId) => [slideId, id]));
}

/** What of a theme decides the room that the block's text takes. */
function typeOf(block: Block, theme: ResolvedTheme): unknown {
  const style = Object.entries(blockStyle(theme, block)).filter(([key]) => !/color$/i.test(key));
  return [style, block.type === "shape" && [theme.fontFamily, theme.paragraphSpacing]];
}

/** Other fonts take a little more or less room, which moves nothing around them. A line more or less does. */
function changesLines(before: SlideChild | undefined, after: SlideChild, theme: ResolvedTheme): boolean {
  if (before?.kind !== "block" || after.kind !== "block" || after.type !== "text") return false;
  return Math.abs(rectHeight(after.frame) - rectHeight(before.frame)) > fontHeight(after, theme) / 2;
}

/** Measuring takes time, so only what is set in another way than before is fitted anew. */
function refitted(before: AppState, after: AppState, slideId: SlideId): readonly Entity[] {
  const [old, slide] = [storedSlide(before, slideId)?.theme, storedSlide(after, slideId)];
  if (!old || !slide) return [];
  const isSetAnew = (child: SlideChild) =>
    blocksIn([child]).some((block) => !isEqual(typeOf(block, old), typeOf(block, slide.theme)));
  const fitted = slide.children.map((child) => (isSetAnew(child) ? inTheme(child, slide.theme) : child));
  const pushing = fitted.filter((child, index) => changesLines(slide.children[index], child, slide.theme));
  const others = fitted.map((child, index) => (pushing.includes(child) ? (slide.children[index] ?? child) : child));
  const placed = withReflow({ ...slide, children: others }, pushing);
  const placedIds = new Set(placed.map(({ id }) => id));
  const inPlace = others.filter((child) => !slide.children.includes(child) && !placedIds.has(child.id));
  return [...inPlace, ...placed].flatMap(entitiesOf);
}

/** One edit, with the frames that the texts need afterwards. */
export function restyle(state: AppState, { put = [], remove, assign = {}, meta }: Restyling): AppState {
  const entities = state.document?.entities ?? {};
  const assigned = Object.entries(assign).filter(
    ([slideId, id]) => entities[slideId]?.kind === "slide" && themeIdOf(entities, slideId) !== id,
  );
  const slides = assigned.map(([slideId, theme]) => changedSlide(state, slideId, { theme }));
  const putEntities = [...put, ...missingFonts(state, put), ...slides];
  const changed = withTransaction(state, { putEntities, delete: remove ? [remove] : [], meta });
  const touched = new Set([
    ...slides.map(({ id }) => id),
    ...put.flatMap(({ kind, id }) => (kind === "style" ? slidesWith(changed, id) : [])),
  ]);
  return withTransaction(changed, { putEntities: [...touched].flatMap((id) => refitted(state, changed, id)) });
}
