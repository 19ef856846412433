// What colleagues change is remembered, so that all makes way and comes back as if it had been changed in this window.
import { makeRoom } from "app/editor/operations/below-texts";
import { blocksIn, isText, slideIn } from "app/editor/operations/edit";
import { endWithOthers } from "app/editor/operations/known-rooms";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { rememberAdded, rememberLowered } from "app/editor/operations/own-room";
import { rewrittenTexts, whereTheyWere } from "app/editor/operations/refit";
import { isInPlace } from "app/editor/operations/resting";
import { leaving, type Room, withOthersPlaces } from "app/editor/operations/text";
import type { AppState } from "app/state";
import { indexBy } from "lib/collections";
import { isEqual } from "lib/equal";
import type { Block, EntityMap, ResolvedSlide, SlideId, TextBlock } from "model/types";

/** Of the slide. Letters may be measured a little differently elsewhere. */
const TOLERANCE = 0.003;

/** Where texts rest when a colleague's words have made the room that they would have made here. */
function restingAsHere(db: AppState, before: ResolvedSlide, after: ResolvedSlide): Room["resting"] {
  if (!isEqual(before.theme, after.theme)) return undefined;
  const room = makeRoom(db, before, whereTheyWere(before, rewrittenTexts(before, after)));
  const placed = indexBy(blocksIn([...before.children, ...room.placed]), ({ id }) => id);
  const isAsHere = ({ id, frame }: Block) =>
    Math.abs((placed[id]?.frame.yStart ?? frame.yStart) - frame.yStart) < TOLERANCE;
  if (!room.resting || !blocksIn(after.children).every(isAsHere)) return undefined;
  endWithOthers(after, room.resting, Object.values(placed));
  return room.resting;
}

const lettersOf = ({ body, frame, ...letters }: TextBlock) => letters;

/** In a new layout nothing has made way for anything. Other letters alone leave the first text where it is. */
function isLaidOutAnew(before: ResolvedSlide, after: ResolvedSlide): boolean {
  if (!isEqual(before.theme, after.theme)) return false;
  const olds = indexBy(blocksIn(before.children).filter(isText), ({ id }) => id);
  const [first] = blocksIn(after.children)
    .filter(isText)
    .flatMap((text) => ({ text, old: olds[text.id] ?? text }))
    .filter(({ text, old }) => !isEqual(lettersOf(text), lettersOf(old)))
    .toSorted((a, b) => a.old.frame.yStart - b.old.frame.yStart);
  return first !== undefined && !isInPlace(first.old, first.text);
}

/** What a colleague has written or restyled may be set smaller for its room. A size that is chosen comes alone. */
function rememberOthersSizes(before: ResolvedSlide, after: ResolvedSlide): void {
  const olds = indexBy(blocksIn(before.children).filter(isText), ({ id }) => id);
  const rewritten = rewrittenTexts(before, after);
  const isRestyled = !isEqual(before.theme, after.theme);
  if (isRestyled || rewritten.some(({ id, body }) => body !== olds[id]?.body)) rememberSizes(before, rewritten);
}

export function withOthersRoom(db: AppState, was: EntityMap, now: EntityMap, id: SlideId): AppState {
  const slideOf = (entities: EntityMap) => db.document && slideIn({ ...db.document, entities }, id);
  const [before, after] = [slideOf(was), slideOf(now)];
  if (!before || !after || isLaidOutAnew(before, after)) return db;
  rememberAdded(before, after);
  rememberOthersSizes(before, after);
  const resting = restingAsHere(db, before, after);
  if (resting) return leaving(db, after, resting);
  const pushed = rememberLowered(before, after);
  return pushed ? withOthersPlaces(db, before, after, pushed) : db;
}
