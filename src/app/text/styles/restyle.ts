import { makeTransaction, showTransaction, withTransaction } from "app/documents/entities/core";
import { isYielding, reckonRoomBelow } from "app/editor/operations/below-texts";
import { fitToContent, refitToContent } from "app/editor/operations/dom";
import { blocksIn, changedSlide, isText, storedSlide, toStored } from "app/editor/operations/edit";
import { missingFonts } from "app/editor/operations/fonts";
import { inTheirPlaces } from "app/editor/operations/in-its-place";
import { knownRoom } from "app/editor/operations/known-rooms";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { raisedOffFoot } from "app/editor/operations/off-foot";
import { raisedOnCards } from "app/editor/operations/on-cards";
import { inOwnRoom } from "app/editor/operations/own-room";
import { type Room, withArrangement, withRoom } from "app/editor/operations/text";
import { endWritten, rememberEnds } from "app/editor/operations/text-ends";
import { textSize } from "app/slides/block/dom";
import type { AppState } from "app/state";
import { aboveFooter } from "app/text/styles/above-footer";
import { withAccent } from "app/text/styles/accent-change";
import { withAllRows } from "app/text/styles/all-rows";
import { inFormerStyle } from "app/text/styles/former-style";
import { slidesWith, themeById, themeIdOf } from "app/text/styles/library";
import { withRules } from "app/text/styles/lines";
import { returningTo } from "app/text/styles/own-colors";
import { isEqual } from "lib/equal";
import { REFERENCE_HEIGHT, rectHeight } from "lib/geometry";
import { blockStyle, expandTheme } from "model/theme/core";
import type {
  Block,
  DocumentId,
  Entity,
  ResolvedBlock,
  ResolvedSlide,
  ResolvedTheme,
  SlideId,
  StyleEntity,
  StyleId,
  TextBlock,
  ThemeId,
  TransactionMeta,
} from "model/types";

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

export interface Refitted {
  readonly slide: ResolvedSlide;
  readonly changed: readonly Block[];
  readonly entities: readonly Entity[];
  readonly resting: Room["resting"];
}

/** With the room that the changed blocks need. */
function arranged(slide: ResolvedSlide, changed: readonly Block[], room: Room): Room {
  const raised = raisedOnCards(slide, raisedOffFoot(slide, room));
  const below = reckonRoomBelow(slide, changed, { ...room, placed: raised });
  return { placed: withRules(slide, below.placed), resting: below.resting };
}

/** The old style's sizes tell which texts stood together. */
function arrangedInStyle(after: AppState, slide: ResolvedSlide, changed: readonly Block[], oldTheme: ResolvedTheme) {
  const room = withRoom(after, { ...slide, theme: oldTheme }, changed);
  const former = room.resting && (knownRoom(slide, changed) ?? inFormerStyle(after, slide, changed));
  return former ?? arranged(slide, changed, room);
}

/** Nobody comes back to a style that has been deleted, or that slides from another deck have left there. */
const withKnownOrigins = (state: AppState) => (block: ResolvedBlock) => {
  const known = block.formerColors?.filter(({ theme }) => themeById(state, theme).id === theme);
  return known?.length === block.formerColors?.length ? block : { ...block, formerColors: known };
};

/** Measuring takes time, so only what is set in another way than before is fitted anew. The texts around it make way. */
export function refitted(before: AppState, after: AppState, slideId: SlideId): Refitted | undefined {
  const [old, slide] = [storedSlide(before, slideId), storedSlide(after, slideId)];
  if (!old || !slide) return undefined;
  const { theme } = slide;
  const blocks = blocksIn(slide.children).map(withKnownOrigins(before));
  const fit = (block: ResolvedBlock): readonly ResolvedBlock[] => {
    if (isEqual(typeOf(block, old.theme), typeOf(block, theme))) return [block];
    const sized = block.type === "table" ? withAllRows(block, old, theme) : block;
    return endWritten(before, old, [refitToContent(block, sized, theme, old.theme)], theme);
  };
  const restyled = blocks
    .map(returningTo(old, slide, blocks, (id) => expandTheme(themeById(before, id))))
    .map(withAccent(old.theme, theme))
    .map((block) => (isYielding(block) ? inOwnRoom(block) : block))
    .flatMap(fit)
    .filter((block, index) => block !== blocks[index]);
  return withRoomFor(restyled, old, slide, (changed) => arrangedInStyle(after, slide, changed, old.theme));
}

function withRoomFor(
  restyled: readonly Block[],
  old: ResolvedSlide,
  slide: ResolvedSlide,
  arrange: (changed: readonly Block[]) => Room,
): Refitted {
  const { changed, placed, resting } = aboveFooter(old, slide, inTheirPlaces(slide, restyled, old.theme), arrange);
  return { slide, changed, entities: toStored(slide, placed), resting };
}

function withRefitted(state: AppState, all: readonly Refitted[]): AppState {
  const fitted = withTransaction(state, { putEntities: all.flatMap(({ entities }) => entities) });
  for (const { slide, changed } of all) rememberSizes(slide, changed);
  return all.reduce(
    (db, { slide, changed, resting }) => rememberEnds(withArrangement(db, slide.id, resting), slide, changed),
    fitted,
  );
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
  return withRefitted(
    changed,
    [...touched].flatMap((id) => refitted(state, changed, id) ?? []),
  );
}

/** The texts that need more lines or higher ones than they have room for. */
const outgrown = ({ children, theme }: ResolvedSlide): readonly TextBlock[] =>
  blocksIn(children)
    .filter(isText)
    .filter((text) => textSize(text, theme)[1] > rectHeight(text.frame) * REFERENCE_HEIGHT + 1);

/**
 * Slides come with the room that they had elsewhere, or before they were deleted. `former`: styles of the document as they
 * were there, as far as that is known.
 */
export function withArrivalsFitted(
  state: AppState,
  slideIds: readonly SlideId[],
  former: readonly StyleEntity[],
): AppState {
  const change = makeTransaction(state, { putEntities: former });
  const before = change ? showTransaction(state, change) : state;
  const all = slideIds.flatMap((id) => {
    const [old, slide] = [storedSlide(before, id), storedSlide(state, id)];
    if (!old || !slide) return [];
    if (!isEqual(old.theme, slide.theme)) return refitted(before, state, id) ?? [];
    const texts = outgrown(slide).map((text) => fitToContent(text, slide.theme));
    const arrange = (changed: readonly Block[]) => arranged(slide, changed, withRoom(state, slide, changed));
    // They make way for each other as in another style.
    return texts.length > 0 ? withRoomFor(texts, { ...slide, theme: { ...slide.theme } }, slide, arrange) : [];
  });
  return withRefitted(state, all);
}
