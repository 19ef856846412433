/*
 * Puts new blocks on the open slide, opens what is selected for editing, brings back blocks that
 * have gone, and changes the slide's background picture. A draft becomes a full block, is centred
 * if it brought no frame, and goes to the shared insertion with the events that should follow.
 * Tables take the same path through a second event. The handlers work on the stored slide and
 * return undefined when there is nothing to do, which leaves the state as it is.
 */
import { entityById, withTransaction } from "app/documents/entities/core";
import { canBeBackground, deleteEntities, insertEntities } from "app/editor/operations/blocks";
import { fitToContent } from "app/editor/operations/dom";
import { changedSlide, currentTheme, findPlaced, type SlideChild, storedSlide } from "app/editor/operations/edit";
import { regSelectionEvent } from "app/editor/operations/fx/selected";
import { insertBlocks } from "app/editor/operations/media";
import { centeredAt } from "app/editor/operations/placing";
import type { AppState } from "app/state";
import { center } from "lib/geometry";
import { isEndpointLine } from "model/block/core";
import { normalizeLine } from "model/block/line";
import { type BlockDraft, makeBlock } from "model/block/make";
import { standingOut } from "model/block/standing-out";
import { newTable } from "model/table/core";
import type { Block, ResolvedSlide } from "model/types";
import { type EventArgs, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

/** In the middle of the slide. A straight line lies level, as a bar line, so that its ends can be dragged. */
function centred(block: Block, db: AppState): Block {
  const { frame } = block;
  // A trial: the line is laid flat by giving its end the height of its start, to learn whether it
  // is a straight one.
  const level = normalizeLine({ ...block, frame: { ...frame, yEnd: frame.yStart } });
  // True only for a line that becomes an endpoint line by being laid flat; one that already was
  // keeps its slope.
  const isStraight = isEndpointLine(level) && !isEndpointLine(block);
  // Fitting to the content can change the size, so the block is centred afterwards, around the
  // middle of the frame it had before.
  return centeredAt(isStraight ? { ...level, frame } : fitToContent(block, currentTheme(db)), center(frame));
}

/**
 * A group has no type and so opens through the general edit event. A table starts with its first
 * cell, and a chart opens its data; neither takes the options.
 */
function entering(child: SlideChild, options?: EventArgs<"editor/edit-block">[1]): AppEvent {
  const type = child.kind === "block" ? child.type : undefined;
  if (type === "table") return ["table/select-cells", child.id, [[0, 0]]];
  return type === "chart" ? ["data-workbench/set-open", true] : ["editor/edit-block", child.id, options];
}

regEventFx("editor/insert-block", ({ db }, draft, tracking) => {
  const plain: Block = makeBlock(db.sources.newId(), draft as BlockDraft);
  // With no slide open, the current theme alone is what the block is compared with.
  const made = standingOut(plain, storedSlide(db) ?? { theme: currentTheme(db) });
  // A draft with a frame was placed on purpose, so it is neither centred nor fitted, and below it
  // doesn't look for free room either.
  const block = draft.frame ? made : centred(made, db);
  // Whoever goes on typing means the new text or table: to the editor the letters would be commands.
  const eventsAfter = block.type === "text" || block.type === "table" ? [entering(block, tracking)] : [];
  const place = draft.frame ? undefined : "free-room";
  return insertBlocks(db, [block], { ...tracking, place, eventsAfter });
});

// Exactly one selected child can be edited; none or several do nothing. The text is passed on to
// the editing event along with the tracking.
regSelectionEvent("editor/edit-selection", ({ selected: [only, ...others] }, tracking, text) => {
  return only && others.length === 0 ? { "dispatch-after": [entering(only, { ...tracking, text })] } : undefined;
});

regEventFx("editor/insert-table", (_, size) => ({ "dispatch-after": [["editor/insert-block", newTable(size)]] }));

regEventFx("editor/bring-back", ({ db }, blocks) => {
  const slide = storedSlide(db);
  if (!slide) return undefined;
  // Blocks that are still on the slide are passed over, so asking twice doesn't insert them twice.
  const missing = blocks.filter(({ id }) => findPlaced(slide, [id]).length === 0);
  const asWritten = missing.map((child) => {
    // A block may have left the slide and still be stored. Then the stored content counts, and
    // only frame and rotation come from the copy handed in. Groups, and blocks no longer stored,
    // return as they were handed in.
    const stored = entityById(db, child.id);
    return stored?.kind === "block" ? { ...stored, frame: child.frame, rotation: child.rotation } : child;
  });
  return missing.length > 0 ? insertEntities(db, asWritten, slide) : undefined;
});

/**
 * The background id and the child order are written as one entity in one transaction, so neither
 * can change without the other.
 */
function withBackground(
  db: AppState,
  slide: ResolvedSlide,
  id: string | undefined,
  children: readonly string[],
): AppState {
  const putEntities = [changedSlide(db, slide.id, { backgroundImage: id, children })];
  return withTransaction(db, { putEntities, meta: { backgroundImageSet: true } });
}

regEventFx("editor/set-background-image", ({ db }, id, tracking) => {
  const slide = storedSlide(db);
  if (!slide || !canBeBackground(slide, id)) return undefined;
  // Setting a new background removes the old one from the slide. The new one keeps its position in
  // the list, so only the id marks it as background.
  const children = slide.children.flatMap((child) => (child.id === slide.backgroundImage ? [] : child.id));
  return {
    db: withBackground(db, slide, id, children),
    "analytics/track": ["background-image/set", { ...tracking }],
    "dispatch-after": [["editor/clear-selection"]],
  };
});

regEventFx("editor/unset-background-image", ({ db }, tracking) => {
  const slide = storedSlide(db);
  const id = slide?.backgroundImage;
  // This guards against a slide that has no background, and one whose background isn't placed on
  // it.
  if (!slide || !id || findPlaced(slide, [id]).length === 0) return undefined;
  // The picture is taken out and added again at the end, so it appears once: from pic, x, y to x,
  // y, pic.
  const others = slide.children.flatMap((child) => (child.id === id ? [] : child.id));
  return {
    db: withBackground(db, slide, undefined, [...others, id]),
    "analytics/track": ["background-image/unset", { ...tracking }],
    "dispatch-after": [["editor/select", { blocks: [id] }]],
  };
});

regEventFx("editor/delete-background-image", ({ db }, tracking) => {
  const id = storedSlide(db)?.backgroundImage;
  // Deletion takes the same path as for other blocks, so the background needs no handling of its
  // own here.
  return id ? deleteEntities(db, [id], tracking) : undefined;
});
