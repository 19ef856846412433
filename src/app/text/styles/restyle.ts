import { withTransaction } from "app/documents/entities/core";
import { isYielding, reckonRoomBelow } from "app/editor/operations/below-texts";
import { refitToContent } from "app/editor/operations/dom";
import { blocksIn, changedSlide, storedSlide, toStored } from "app/editor/operations/edit";
import { missingFonts } from "app/editor/operations/fonts";
import { inTheirPlaces } from "app/editor/operations/in-its-place";
import { knownRoom } from "app/editor/operations/known-rooms";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { raisedOffFoot } from "app/editor/operations/off-foot";
import { inOwnRoom } from "app/editor/operations/own-room";
import { type Room, withArrangement, withRoom } from "app/editor/operations/text";
import { endWritten, rememberEnds } from "app/editor/operations/text-ends";
import type { AppState } from "app/state";
import { aboveFooter } from "app/text/styles/above-footer";
import { withAccent } from "app/text/styles/accent-change";
import { withAllRows } from "app/text/styles/all-rows";
import { inFormerStyle } from "app/text/styles/former-style";
import { slidesWith, themeById, themeIdOf } from "app/text/styles/library";
import { withRules } from "app/text/styles/lines";
import { raisedOnCards } from "app/text/styles/on-cards";
import { returningTo } from "app/text/styles/own-colors";
import { isEqual } from "lib/equal";
import { blockStyle, expandTheme } from "model/theme/core";
import type {
  Block,
  DocumentId,
  Entity,
  ResolvedBlock,
  ResolvedSlide,
  ResolvedTheme,
  SlideId,
  StyleId,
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

/** With the room that the changed blocks need. The old style's sizes tell which texts stood together. */
function arranged(after: AppState, slide: ResolvedSlide, changed: readonly Block[], oldTheme: ResolvedTheme): Room {
  const room = withRoom(after, { ...slide, theme: oldTheme }, changed);
  const former = room.resting && (knownRoom(slide, changed) ?? inFormerStyle(after, slide, changed));
  if (former) return former;
  const raised = raisedOnCards(slide, raisedOffFoot(slide, room));
  const below = reckonRoomBelow(slide, changed, { ...room, placed: raised });
  return { placed: withRules(slide, below.placed), resting: below.resting };
}

/** Measuring takes time, so only what is set in another way than before is fitted anew. The texts around it make way. */
export function refitted(before: AppState, after: AppState, slideId: SlideId): Refitted | undefined {
  const [old, slide] = [storedSlide(before, slideId), storedSlide(after, slideId)];
  if (!old || !slide) return undefined;
  const { theme } = slide;
  const blocks = blocksIn(slide.children);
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
  const { changed, placed, resting } = aboveFooter(old, slide, inTheirPlaces(slide, restyled, old.theme), (blocks) =>
    arranged(after, slide, blocks, old.theme),
  );
  return { slide, changed, entities: toStored(slide, placed), resting };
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
  const all = [...touched].flatMap((id) => refitted(state, changed, id) ?? []);
  const fitted = withTransaction(changed, { putEntities: all.flatMap(({ entities: own }) => own) });
  for (const { slide, changed } of all) rememberSizes(slide, changed);
  return all.reduce(
    (db, { slide, changed, resting }) => rememberEnds(withArrangement(db, slide.id, resting), slide, changed),
    fitted,
  );
}
