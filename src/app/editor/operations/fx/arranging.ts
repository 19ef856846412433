// Aligning, distributing, ordering, tidying and locking what is selected.
import { withTransaction } from "app/documents/entities/core";
import { type Guide, linePosition } from "app/editor/canvas/snapping";
import { editorState, updateEditor } from "app/editor/db";
import { alignedTo, alignToSlide, arrangeTargets, distribute, reordered } from "app/editor/operations/arrange";
import { fitToContent } from "app/editor/operations/dom";
import {
  endPreview,
  entitiesOf,
  findPlaced,
  groupOf,
  idsOf,
  previewChanges,
  type SlideChild,
  storeChanges,
} from "app/editor/operations/edit";
import { regSelectionEvent, type Selected } from "app/editor/operations/fx/selected";
import { boundsOf } from "app/editor/operations/placing";
import { storePlaces } from "app/editor/operations/text";
import { withinMargin } from "app/editor/operations/text-ends";
import { canTidy, cellsToEven, evenTable, tableToTidy, tidy, tidyTracking } from "app/editor/operations/tidy";
import { type Properties, selectionProperties } from "app/services/analytics/core";
import type { AppState } from "app/state";
import { without } from "lib/collections";
import { diffList } from "model/entities/lists";
import type { EffectMap } from "store/effects";
import { readSub } from "store/subs";

/** Tracked only when something came of it. */
function done(db: AppState, name: string, children: readonly SlideChild[], details: Properties): EffectMap {
  // One entity stands for each child, so a child made up of several isn't counted several times.
  const entities = children.flatMap((child) => entitiesOf(child).slice(0, 1));
  return { db, "analytics/track": db.transaction && [name, selectionProperties(entities, details)] };
}

// A selected member stands for its whole group when the common line is found. Locked things count
// here too: one movable block selected with a locked one is aligned with that one, and only
// something selected alone is aligned with the slide.
regSelectionEvent("arrange/align", ({ db, slide, selected }, side, tracking) => {
  // What is locked doesn't move, but the others may be aligned with it.
  const all = findPlaced(
    slide,
    selected.map(({ id }) => groupOf(slide, id)?.id ?? id),
  );
  // Taken from the bounds of all before anything moves, so each target gets the same line whatever
  // the order.
  const position = linePosition(boundsOf(all), side);
  const aligned = arrangeTargets(slide, selected).map((child) =>
    all.length === 1 ? alignToSlide(child, side) : alignedTo(child, side, position),
  );
  return done(storePlaces(db, slide, aligned, { blocksAligned: true }), "blocks/aligned", aligned, {
    side,
    ...tracking,
  });
});

regSelectionEvent("arrange/distribute", ({ db, slide, selected }, axis, tracking) => {
  const targets = arrangeTargets(slide, selected);
  // Two have only one gap between them, so there is nothing to even out.
  if (targets.length < 3) return undefined;
  const stored = storePlaces(db, slide, distribute(axis, targets), { blocksDistributed: true });
  return done(stored, "blocks/distributed", targets, { axis, ...tracking });
});

for (const change of ["bring-to-front", "bring-forward", "send-backward", "send-to-back"] as const) {
  regSelectionEvent(`arrange/${change}`, ({ db, slide, selected }, tracking?) => {
    const targets = arrangeTargets(slide, selected);
    const order = idsOf(slide.children);
    // The background lies under everything wherever it stands: passing it would change nothing that shows.
    const background = order.indexOf(slide.backgroundImage ?? "");
    // Reorders the list as if the background weren't in it, then puts the background back at its
    // old index. With [background, a, b], bringing a forward turns [a, b] into [b, a] and gives
    // [background, b, a]. Had it stayed in the list, a step backward could be spent on passing it.
    const others = reordered(
      order.filter((id) => id !== slide.backgroundImage),
      new Set(idsOf(targets)),
      change,
    );
    const children = background < 0 ? others : others.toSpliced(background, 0, order[background] ?? "");
    const ops = diffList({ entity: slide.id, attribute: "children" }, order, children, idsOf(targets));
    const stored = withTransaction(db, { ops, meta: { blocksReordered: true } });
    return done(stored, "blocks/reordered", targets, { change, ...tracking });
  });
}

/**
 * Shared by the preview and the final tidying, so that both start from the same result. A table to
 * tidy goes first: its cells are evened and its frame fitted to them, and no guide comes with it.
 * Undefined means that there is nothing to tidy, and both callers then leave the state alone.
 */
function tidied({ slide, selected }: Selected): readonly [entities: readonly SlideChild[], guide?: Guide] | undefined {
  const table = tableToTidy(slide, selected);
  if (table) return [[fitToContent(evenTable(table, cellsToEven(readSub, table)), slide.theme)]];
  if (!canTidy(slide, selected)) return undefined;
  const [entities, guide] = tidy(slide, selected);
  // Pairs each result with what was selected by index, so `tidy` has to keep the order of
  // `selected`.
  return [entities.map((child, index) => withinMargin(child, selected[index] ?? child)), guide];
}

regSelectionEvent("editor/preview-tidy", (context) => {
  const [entities, guide] = tidied(context) ?? [];
  if (!entities) return undefined;
  // The bar stays where it is, with its button under the pointer.
  const shown = previewChanges(context.db, context.slide, entities, true);
  // An empty list clears guides left from before when this tidying has none. The preview is read
  // from `shown`, as the one just made isn't in `context.db`.
  return { db: updateEditor(shown, { guides: guide ? [guide] : [], tidyPreview: editorState(shown)?.preview }) };
});

regSelectionEvent("editor/tidy", (context, tracking) => {
  const { db, slide } = context;
  const [entities, guide] = tidied(context) ?? [];
  if (!entities) return undefined;
  // Ends the preview before storing, so that it doesn't stay on top of the stored result. The
  // event is tracked only if storing led to a transaction.
  const stored = storePlaces(endPreview(db), slide, entities, { blocksTidied: true });
  const properties = { ...tidyTracking(slide, entities, guide), triggerSource: tracking?.source, via: tracking?.via };
  return { db: stored, "analytics/track": stored.transaction && ["blocks/tidied", properties] };
});

regSelectionEvent("editor/lock-position", ({ db, slide, selected }, tracking) => {
  // The background can be part of the selection but gets no lock. Locking and unlocking go through
  // `storeChanges` and not `storePlaces`, as no frame changes.
  const locked = selected
    .filter(({ id }) => id !== slide.backgroundImage)
    .map((child): SlideChild => ({ ...child, lock: { type: "position" } }));
  return done(storeChanges(db, slide, locked, { positionLocked: true }), "blocks/locked", locked, { ...tracking });
});

regSelectionEvent("editor/unlock-position", ({ db, slide, selected }, tracking) => {
  // Takes the whole attribute away, whatever type of lock it holds.
  const unlocked = selected.map((child) => without(child, "lock"));
  return done(storeChanges(db, slide, unlocked, { positionUnlocked: true }), "blocks/unlocked", unlocked, {
    ...tracking,
  });
});
