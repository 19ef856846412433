// Attributes and layout of blocks: previewed while a person chooses, then stored as one edit.
import { makeTransaction, withTransaction } from "app/documents/entities/core";
import type { BlockAttributes, Layout } from "app/editor/operations/attributes";
import { makeRoom, withRoomBelow } from "app/editor/operations/below-texts";
import { refitShapeText, refitToContent, withAttributes, withLayout } from "app/editor/operations/dom";
import {
  blocksIn,
  endPreview,
  findPlaced,
  isBlock,
  isMovable,
  previewChanges,
  type SlideChild,
  selectedIn,
  slideHolding,
  storeChanges,
  storedSlide,
} from "app/editor/operations/edit";
import { inEvenLetters } from "app/editor/operations/even-letters";
import { missingFonts } from "app/editor/operations/fonts";
import { fontSizeOf, formatToggle, holdsText } from "app/editor/operations/formats";
import { rememberSizes } from "app/editor/operations/letter-sizes";
import { commonSize } from "app/editor/operations/marks";
import { withPieRoom } from "app/editor/operations/pie-room";
import { refitted } from "app/editor/operations/refit";
import { addTitleRename, type Room, storePlaces, withArrangement, withRoom } from "app/editor/operations/text";
import { endWritten, rememberEnds } from "app/editor/operations/text-ends";
import { selectionProperties } from "app/services/analytics/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import { installFontFaces } from "app/slides/fonts/dom";
import type { AppState } from "app/state";
import { delay } from "lib/async/promise";
import { without } from "lib/collections";
import { SECOND } from "lib/time";
import { canFlip, canHoldText } from "model/block/core";
import { nextFontSize } from "model/presets";
import { fontCssName } from "model/text-style";
import type { EntityId, FontFamilyName, ResolvedBlock, ResolvedSlide } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";

/** What is changed, as it lies on the slide. */
type Change = (slide: ResolvedSlide) => readonly SlideChild[];

/**
 * Each step works on what the one before it placed: first room for the change itself, then below
 * it, then for pies. Preview and `store` both go through here, so a preview makes way just as the
 * stored edit will. `resting` is of use only to `store`, which hands it to `withArrangement`.
 */
function roomFor(db: AppState, slide: ResolvedSlide, changed: readonly SlideChild[]): Room {
  const { placed, resting } = withRoomBelow(slide, changed, withRoom(db, slide, changed));
  return { placed: withPieRoom(slide, placed), resting };
}

function preview(db: AppState, change: Change, byControl = false): AppState {
  const slide = storedSlide(db);
  if (!slide) return db;
  return previewChanges(db, slide, roomFor(db, slide, change(slide)).placed, byControl);
}

/**
 * Turns a change into one transaction: the change, what makes way for it, where things rest and
 * the fonts it needs. The slide is found by the ids and needn't be the current one. If none holds
 * them, only the preview ends.
 */
export function store(
  db: AppState,
  ids: readonly EntityId[],
  change: Change,
  action: { readonly name: string; readonly attributes: readonly string[] } & TrackingDetails,
): EffectMap {
  const slide = slideHolding(db, ids);
  if (!slide) return { db: endPreview(db) };
  const { name, ...details } = action;
  const changed = change(slide);
  const { placed, resting } = roomFor(db, slide, changed);
  // The name does two jobs: it marks the transaction, and "layoutSet" also chooses `storePlaces`
  // and leaves out `rememberEnds`. A new action that sets frames by hand has to use this name to
  // be treated alike.
  const isPut = name === "layoutSet";
  const stored = (isPut ? storePlaces : storeChanges)(endPreview(db), slide, placed, { [name]: true });
  // Nothing has changed, so there is nothing to arrange, track or rename.
  if (!stored.transaction) return { db: stored };
  const after = storedSlide(stored, slide.id) ?? slide;
  const blocks = blocksIn(changed);
  // Written words aren't tracked here, but they may change the title, so the slide before and
  // after goes to `addTitleRename`.
  const isWritten = action.attributes.includes("body");
  const arranged = withArrangement(stored, slide.id, resting);
  const effects: EffectMap = {
    // Whoever asks for a width gets it.
    db: withTransaction(isPut ? arranged : rememberEnds(arranged, slide, changed), {
      putEntities: missingFonts(db, blocks),
    }),
    "analytics/track": isWritten ? undefined : ["block/changed", selectionProperties(blocks, details)],
  };
  return isWritten ? addTitleRename(effects, db, slide, after) : effects;
}

export const eachBlock =
  (ids: readonly EntityId[], change: (block: ResolvedBlock, slide: ResolvedSlide) => ResolvedBlock): Change =>
  (slide) =>
    findPlaced(slide, ids)
      .filter(isBlock)
      .map((block) => change(block, slide));

/** Texts whose words take other room than before end before what is beside them. */
const whereWordsEnd =
  (db: AppState, change: Change): Change =>
  (slide) =>
    endWritten(db, slide, change(slide));

/**
 * Only a new body goes on to the even letters; a colour or a font stops after the ends of the
 * words are settled. The callback lets `inEvenLetters` try out sizes against the room they would
 * really get.
 */
function attributesChange(db: AppState, ids: readonly EntityId[], attributes: BlockAttributes): Change {
  const change = whereWordsEnd(
    db,
    eachBlock(ids, (block, { theme }) => withAttributes(db, block, attributes, theme)),
  );
  if (!("body" in attributes)) return change;
  return (slide) => {
    const placed = inEvenLetters(slide, change(slide), (changed) => makeRoom(db, slide, changed).placed);
    // A side effect outside the returned value. It happens whenever the change is worked out,
    // hence for previews as well.
    rememberSizes(slide, blocksIn(placed));
    return placed;
  };
}

const layoutChange =
  (db: AppState, ids: readonly EntityId[], layout: Layout): Change =>
  (slide) =>
    findPlaced(slide, ids)
      .filter((child) => isMovable(slide, child))
      .map((child) => withLayout(db, child, layout));

/** Those that have arrived, or have been waited for long enough. */
const awaitedFonts = new Set<FontFamilyName>();
/**
 * The tail of a queue: each wait is chained to the one before it, so events come back in the order
 * in which the fonts were chosen, even if a later font loads sooner.
 */
let fontWait = Promise.resolve();

// One after the other, so that the last family chosen is the last one set.
regFx("editor/await-font", ({ family, event }) => {
  fontWait = fontWait.then(async () => {
    // Goes on after three seconds even if the font hasn't arrived. The family is then marked as
    // awaited all the same; otherwise the event sent again below would find it missing and wait
    // once more, without end.
    await Promise.race([installFontFaces(document, [family]), delay(3 * SECOND)]);
    awaitedFonts.add(fontCssName(family));
    dispatch(event);
  });
});

regEventDb("editor/preview-attributes", (db, ids, attributes) =>
  preview(db, attributesChange(db, ids, attributes), true),
);

// Runs twice for a font not awaited yet. The first time it shows a preview and passes its own
// event to "editor/await-font"; when that event returns, the family is in `awaitedFonts` and the
// edit is stored. A family that `read` doesn't find isn't waited for.
regEventFx("editor/set-attributes", ({ db, event, read }, ids, attributes, tracking) => {
  const change = attributesChange(db, ids, attributes);
  const family = attributes.fontFamily === undefined ? undefined : read("fonts/family", attributes.fontFamily);
  // Measured in the font that stands in for it, the text would get the wrong frame.
  if (family && !awaitedFonts.has(fontCssName(family)))
    return { db: preview(db, change), "editor/await-font": { family, event } };
  return store(db, ids, change, { name: "attributeSet", attributes: Object.keys(attributes), ...tracking });
});

// Steps from the size that is seen, not from the block's attribute: a block of 2 with all words at
// 1.5 steps from 3. Where there is no next size, or no text, the block comes back as it was.
regEventFx("editor/step-font-size", ({ db }, ids, direction, tracking) => {
  const change = eachBlock(ids, (block, { theme }) => {
    if (!holdsText(block)) return block;
    const size = fontSizeOf(block, theme);
    const fontSize = nextFontSize(size, direction);
    if (fontSize === size) return block;
    // Tables are left out, as their size is never multiplied by that of words. With mixed words
    // only the block's size is set, and their factors keep them in proportion.
    const hasSeveralSizes = block.type !== "table" && commonSize(block.body) === undefined;
    // Larger and smaller words grow with their block.
    return hasSeveralSizes
      ? refitToContent(block, { ...block, fontSize }, theme)
      : withAttributes(db, block, { fontSize }, theme);
  });
  return store(db, ids, whereWordsEnd(db, change), { name: "attributeSet", attributes: ["fontSize"], ...tracking });
});

// Takes the body as given, without fitting the frame or evening letters as "editor/set-attributes"
// does. Since "body" is named, it isn't tracked, but the title may be renamed.
regEventFx("editor/set-words", ({ db }, id, body) => {
  const change = eachBlock([id], (block) => ({ ...block, body }) as ResolvedBlock);
  return store(db, [id], change, { name: "attributeSet", attributes: ["body"] });
});

regEventFx("editor/refit-texts", ({ db }, ids) => {
  // It belongs to what was written, and is no step to undo.
  const effects = {
    "entities/transact": [makeTransaction(db, { putEntities: refitted(db, ids), meta: { textsRefitted: true } })],
  } as const;
  const slide = slideHolding(db, ids);
  // The same slide stands for before and after, as refitting changes no words.
  return slide ? addTitleRename(effects, db, slide, slide) : effects;
});

regEventDb("editor/preview-layout", (db, ids, layout) => preview(db, layoutChange(db, ids, layout), true));

regEventFx("editor/set-layout", ({ db }, ids, layout, tracking) =>
  store(db, ids, layoutChange(db, ids, layout), { name: "layoutSet", attributes: Object.keys(layout), ...tracking }),
);

regEventDb("editor/end-preview", endPreview);

// Sends the result on as "editor/set-attributes" and stores nothing itself. Without a slide or any
// text in the selection it has no effects.
regEventFx("editor/toggle-text-format", ({ db }, format, tracking) => {
  const slide = storedSlide(db);
  const toggle = slide && formatToggle(blocksIn(selectedIn(db, slide)), format, slide.theme);
  return toggle && { "dispatch-after": [["editor/set-attributes", toggle.ids, toggle.attributes, tracking]] };
});

regEventFx("editor/set-text-fit", ({ db }, ids, on) => {
  const change = eachBlock(ids, (block, { theme }) => {
    if (block.type !== "shape" || !canHoldText(block.shapeType)) return block;
    // Starts from 1 each time, so that a smaller fit from before doesn't carry over into the new
    // one. Turning it off removes the attribute.
    return on ? refitShapeText({ ...block, textFit: 1 }, theme) : without(block, "textFit");
  });
  return store(db, ids, change, { name: "attributeSet", attributes: ["textFit"] });
});

/** As seen on the screen: what is turned then leans the other way. */
function flipped(child: SlideChild, axis: "horizontal" | "vertical"): SlideChild {
  // Flipping is kept in the frame itself: start and end change places, so a flipped frame may
  // start after it ends, and a second flip restores it.
  const { frame, rotation } = child;
  const edges =
    axis === "horizontal" ? { xStart: frame.xEnd, xEnd: frame.xStart } : { yStart: frame.yEnd, yEnd: frame.yStart };
  // A turn of 30 becomes 330, and -30 becomes 30. The outer remainder turns 360 into 0, and a
  // rotation of 0 or none is left as it is.
  return { ...child, frame: { ...frame, ...edges }, ...(rotation && { rotation: (360 - (rotation % 360)) % 360 }) };
}

// Only single blocks are asked whether they can flip; a group that is movable is flipped as a
// whole, by its own frame.
regEventFx("editor/flip", ({ db }, axis, ids) => {
  const change: Change = (slide) =>
    findPlaced(slide, ids)
      .filter((child) => isMovable(slide, child) && (!isBlock(child) || canFlip(child)))
      .map((child) => flipped(child, axis));
  return store(db, ids, change, { name: "layoutSet", attributes: [`flip-${axis}`] });
});
