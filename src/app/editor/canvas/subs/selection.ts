// The current slide and what is chosen on it, with what gestures and previews show.
import { holderOf, parentOf, placedIn, placedOn, shownSlide } from "app/editor/canvas/shown";
import { activityOf, earlyWords, editingBlockId, editorState, restingEditor, selectedIds } from "app/editor/db";
import { blocksIn, isBlock, isGroup, type SlideChild, storedSlide } from "app/editor/operations/edit";
import type { SelectionKind } from "app/editor/subs";
import type { AppState } from "app/state";
import { overlaps, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { canHoldText } from "model/block/core";
import { UNNAMED_BUTTON } from "model/presets";
import { isBlankHtml } from "model/rich-html";
import type { EdgeRect, ResolvedBlock } from "model/types";
import { regSub } from "store/subs";

const editor = (db: AppState) => editorState(db) ?? restingEditor;

regSub("editor/current-slide", ({ select }) => select(shownSlide));

/**
 * For what needn't follow every move: the panels, the list of slides. A gesture or a control shows on the canvas alone
 * until it is let go. Only the zoom slider shows what it previews.
 */
function settledSlide(db: AppState) {
  const { gesture, mode, previewedByControl } = editor(db);
  // During a drag there is a gesture, so the stored slide is given. In crop-zooming the shown
  // slide is given even while a control previews, and so it is when neither gesture nor control is
  // active.
  return (gesture || previewedByControl) && mode !== "crop-zooming" ? storedSlide(db) : shownSlide(db);
}

regSub("editor/settled-slide", ({ select }) => select(settledSlide));

/**
 * A child with a body is copied with the body undefined; one without comes back as the same
 * object.
 */
const withoutWords = (child: SlideChild): SlideChild => ("body" in child ? { ...child, body: undefined } : child);

regSub("editor/settled-selection", ({ read, select }) => {
  const slide = select(settledSlide);
  // An id that isn't on the settled slide is dropped rather than kept as a gap.
  const selected = selectedIds(read("editor/selection")).flatMap((id) => placedOn(slide, id) ?? []);
  return selected.map(withoutWords);
});

// Only the slide's child that holds the id is selected; placedIn then finds the id within it. For
// a member of a group that child is the group.
regSub("editor/block", ({ select }, id) =>
  placedIn(
    select((db) => holderOf(shownSlide(db), id)),
    id,
  ),
);

regSub("canvas/outlined", ({ read, select }, id) => {
  const shown = read("editor/block", id);
  if (!shown || !select((db) => editor(db).previewedByControl)) return shown;
  const settled = placedOn(select(settledSlide), id);
  // While a control previews, the frame and rotation are the shown ones, and everything else comes
  // from the settled slide.
  return settled && ({ ...settled, frame: shown.frame, rotation: shown.rotation } as SlideChild);
});

regSub("editor/selection", ({ select }) => select((db) => editor(db).selection));

regSub("editor/selected-blocks", ({ read }) =>
  read("editor/selection")
    .blocks.flatMap((id) => read("editor/block", id) ?? [])
    .filter(isBlock),
);

regSub("editor/selected-groups", ({ read }) =>
  read("editor/selection")
    .groups.flatMap((id) => read("editor/block", id) ?? [])
    .filter(isGroup),
);

regSub("editor/selected-entities", ({ read }) => [
  ...read("editor/selected-blocks"),
  ...read("editor/selected-groups"),
]);

regSub("editor/selected-alone", ({ read }, type) => {
  const [only, ...others] = read("editor/selected-entities");
  // A group chosen beside the block counts among the others, so the block is then not alone.
  return others.length === 0 && only?.kind === "block" && only.type === type ? only : undefined;
});

function sizeOf(frame: EdgeRect): readonly [width: number, height: number] {
  const rect = rectToUnits(frame);
  // Rounded before the limits below are compared: a width of 119.6 becomes 120 and passes a test
  // for more than 119.
  return [Math.round(rectWidth(rect)), Math.round(rectHeight(rect))];
}

/** Not so small that it is rather a dot or a line, and not so large that it is rather a background. */
function holdsWords(frame: EdgeRect): boolean {
  const [width, height] = sizeOf(frame);
  // So 120 by 60 is enough, and 400 by 900 still passes, since only a frame above 400 both ways is
  // too large.
  return width > 119 && height > 59 && !(width > 400 && height > 400);
}

function hasRoomForHint(frame: EdgeRect): boolean {
  const [width, height] = sizeOf(frame);
  // A wide, low frame of 280 by 96 has room; 250 by 150 has not, failing on height in the first
  // test and on width in the second.
  return (width > 200 && height > 200) || (width > 279 && height > 95);
}

regSub("editor/invites-text", ({ read }) => {
  const shape = read("editor/selected-alone", "shape");
  if (!shape || !canHoldText(shape.shapeType)) return false;
  // An unnamed button invites words at any size; another shape must be blank and of a fitting
  // size.
  if (shape.body !== UNNAMED_BUTTON && !(isBlankHtml(shape.body) && holdsWords(shape.frame))) return false;
  return read("editor/block-state", shape.id) !== "editing" && read("canvas/mode") !== "resizing";
});

// Across the words of a template's card, or behind its icon, the hint couldn't be read, nor could they.
regSub("editor/shows-text-hint", ({ read }) => {
  const shape = read("editor/invites-text") && read("editor/selected-alone", "shape");
  if (!shape || !hasRoomForHint(shape.frame)) return false;
  const blocks = blocksIn(read("editor/current-slide")?.children ?? []);
  // Blocks further on in the list lie above the shape. A picture behind it has a smaller index and
  // doesn't count, while words count on either side.
  const place = blocks.findIndex(({ id }) => id === shape.id);
  // Of other shapes, many are lines that only end there.
  const isInTheWay = (one: ResolvedBlock, index: number) =>
    one.type === "text" ? !isBlankHtml(one.body) : one.type !== "shape" && index > place;
  return !blocks.some((one, index) => isInTheWay(one, index) && overlaps(one.frame, shape.frame));
});

regSub("editor/selected-blocks-flat", ({ read }) => blocksIn(read("editor/selected-entities")));

// Undefined when no chosen block lies in a group; otherwise the first group found.
regSub("editor/entered-group", ({ read, select }) =>
  read("editor/selection")
    .blocks.map((id) => select((db) => parentOf(shownSlide(db), id)))
    .find(Boolean),
);

function kindOfBlocks(blocks: readonly ResolvedBlock[], backgroundImage: string | undefined): SelectionKind {
  const [first] = blocks;
  if (!first) return "slide";
  if (blocks.some(({ type }) => type !== first.type)) return "mixed";
  return first.type === "image" && first.id === backgroundImage ? "background-image" : first.type;
}

regSub("editor/selection-kind", ({ read, select }) => {
  const blocks = read("editor/selected-blocks");
  if (read("editor/selected-groups").length > 0) return blocks.length > 0 ? "block-and-group" : "group";
  return kindOfBlocks(
    blocks,
    select((db) => shownSlide(db)?.backgroundImage),
  );
});

regSub("editor/block-state", ({ read, select }, id) => {
  const { blocks, groups } = read("editor/selection");
  // Undefined means not selected; other subscriptions use this as their test for that.
  return blocks.includes(id) || groups.includes(id) ? select((db) => activityOf(db, id)) : undefined;
});

regSub("editor/has-early-words", ({ select }, id) => select((db) => earlyWords(db, id).text !== ""));

regSub("editor/editing-block", ({ select }) => select(editingBlockId));

regSub("editor/typing", ({ read }) => {
  const id = read("editor/editing-block");
  const block = id && read("editor/block", id);
  return Boolean(block && isBlock(block) && ["text", "shape", "table"].includes(block.type));
});

// True also while an image is edited, since only text, shape and table count as typing.
regSub("editor/styling-whole-blocks", ({ read }) => !read("editor/typing"));

regSub("layers/highlighted", ({ select }, id) => select((db) => editor(db).highlightedId === id));
