// Copying, cutting, duplicating, deleting and pasting: of blocks, and of slides when no block is selected.
import { withTransaction } from "app/documents/entities/core";
import { asChildren, chosenIds, copiesFor, selectionContent, slidesContent } from "app/editor/clipboard/copies";
import { printOwnContent } from "app/editor/clipboard/own-content";
import { cellPasteEvent, pasteEvent } from "app/editor/clipboard/rules";
import { readClipboard } from "app/editor/clipboard/source";
import { editorState, restingEditor, selectedIds, tableInUse, targetSlideIds } from "app/editor/db";
import { deleteEntities, insertEntities, textBlock } from "app/editor/operations/blocks";
import { fitToContent } from "app/editor/operations/dom";
import { blocksIn, idsOf, isBlock, type SlideChild, slideHolding } from "app/editor/operations/edit";
import { regSelectionEvent, type Selected } from "app/editor/operations/fx/selected";
import { insertBlocks } from "app/editor/operations/media";
import { ownPlace, wayBeside } from "app/editor/operations/own-room";
import { atFreePlace, centeredAt, moved } from "app/editor/operations/placing";
import { fitArrivals, insertSlidesOps } from "app/editor/operations/slides";
import { isTyping } from "app/frame/shortcuts/dom";
import { blockProperties } from "app/services/analytics/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import { t } from "app/services/l10n";
import type { AppState } from "app/state";
import { pastedOn } from "app/text/styles/lost-colors";
import { rectHeight } from "lib/geometry";
import { logger } from "lib/logging";
import { isBlankHtml } from "model/rich-html";
import type { Entity, EntityId, ResolvedSlide, SlideId } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

const log = logger("app/editor/clipboard");

/**
 * The event, if there is one, travels with the clipboard effect instead of being dispatched here,
 * which is what lets a cut wait for the write.
 */
function copySlides(
  db: AppState,
  ids: readonly SlideId[],
  tracking?: TrackingDetails,
  event?: AppEvent,
): EffectMap | undefined {
  const content = slidesContent(db, ids);
  // Without a document, or with ids that match no slide, there is no effect, and the clipboard
  // keeps what it had.
  if (!content[0]) return undefined;
  return {
    db: { ...db, lastCopy: { firstId: content[0].id, workspaceId: db.workspaces.currentId } },
    "clipboard/write": { text: printOwnContent(content), event },
    "analytics/track": ["slides/copied", { count: ids.length, ...tracking }],
  };
}

/**
 * Leaves lastCopy alone, unlike copySlides. Each selected child is tracked as its own event, a
 * group by its kind alone.
 */
function copyBlocks({ db, slide, selected }: Selected, tracking?: TrackingDetails, event?: AppEvent): EffectMap {
  const properties = selected.map((child) => (isBlock(child) ? blockProperties(child) : { entityKind: "group" }));
  return {
    "clipboard/write": { text: printOwnContent(selectionContent(db, slide, selected)), event },
    fx: properties.map((one) => ["analytics/track", ["entity/copied", { ...one, ...tracking }]]),
  };
}

// Nothing is taken away before the clipboard has it.
const cutSlides = (db: AppState, ids: readonly SlideId[], tracking?: TrackingDetails) =>
  copySlides(db, ids, tracking, ["slides/delete", ids, tracking]);

regEventFx("slides/copy", ({ db }, ids, tracking) => copySlides(db, ids, tracking));
regEventFx("slides/cut", ({ db }, ids, tracking) => cutSlides(db, ids, tracking));

/** Not when something was chosen that has vanished, or isn't stored yet. */
function meansSlides(db: AppState): boolean {
  // Without an editor state the resting one stands in, so the question can still be answered.
  const { selection, selectionLost } = editorState(db) ?? restingEditor;
  return !selectionLost && selectedIds(selection).length === 0;
}

/** Selected cells come before their table. */
const forCells = (db: AppState, event: AppEvent): EffectMap | undefined =>
  tableInUse(db) ? { "dispatch-after": [event] } : undefined;

// Tries cells, then blocks, then slides. The "??" matters: copyBlocks isn't even called while a
// table is in use, so the two never both write.
regSelectionEvent("editor/copy-selection", (context, tracking) => {
  const { db, selected } = context;
  if (selected.length > 0) return forCells(db, ["table/copy-cells"]) ?? copyBlocks(context, tracking);
  return meansSlides(db) ? copySlides(db, targetSlideIds(db), tracking) : undefined;
});

// Cells are cleared by the table's own event, told so by "cut". For blocks, the ids are fixed now,
// so a selection that changes before the write is done doesn't alter what goes.
regSelectionEvent("editor/cut-selection", (context, tracking) => {
  const { db, selected } = context;
  if (selected.length > 0)
    return (
      forCells(db, ["table/copy-cells", { cut: true }]) ??
      copyBlocks(context, tracking, ["editor/delete-entities", idsOf(selected), tracking])
    );
  return meansSlides(db) ? cutSlides(db, targetSlideIds(db), tracking) : undefined;
});

// Takes ids and not the current selection, because the second half of a cut arrives later.
regEventFx("editor/delete-entities", ({ db }, ids, tracking) => deleteEntities(db, ids, tracking));

regSelectionEvent("editor/delete-selection", ({ db, selected }, tracking) => {
  // The application menu doesn't know where the caret is.
  if (tracking?.source === "application-menu" && isTyping()) return { "shell/send": ["menu/perform-role", "delete"] };
  // Selected cells are emptied and their table stays; the table itself goes only when it isn't in
  // use.
  if (selected.length > 0) return forCells(db, ["table/clear-cells"]) ?? deleteEntities(db, idsOf(selected), tracking);
  // One press too many after a block has gone takes the slide, which few would notice.
  const afterDelete: AppEvent = ["slides/offer-undo"];
  if (meansSlides(db))
    return { "dispatch-after": [["slides/delete", targetSlideIds(db), { ...tracking, afterDelete }]] };
  // An embed whose page is still being asked.
  return { "dispatch-after": [["editor/embed-failed", editorState(db)?.selection.blocks ?? []]] };
});

/** As low as it would lie there if it had been on the slide all the time: a headline may have needed another line since. */
function besideOthers({ children }: ResolvedSlide, copy: SlideChild, copied: EntityId | undefined): SlideChild {
  // The copy has a new id, so its place is looked up under the id it was copied from. If that
  // place starts at 0.4, the others push it by 0.1 and the copy lies at 0.45, it moves down by
  // 0.05; it never moves sideways.
  const own = ownPlace({ ...copy, id: copied ?? copy.id });
  return moved(copy, [0, own.yStart + wayBeside(children, own) - copy.frame.yStart]);
}

/** A clip block shows its slide's recording: there is one at most, and none without a recording. */
function insertCopies({ db, slide }: Selected, content: readonly Entity[], tracking?: TrackingDetails): EffectMap {
  const { entities, chosen } = copiesFor(db, content);
  // Matched to the copies by position below: copiesFor walks the same list in the same order.
  const copied = chosenIds(content);
  const copies = asChildren(entities, chosen).map((copy, index) => besideOthers(slide, copy, copied[index]));
  // The content still has its original ids, which is how the slide it came from can be found; no
  // slide holds the new ones yet.
  const children = pastedOn(slide, copies, slideHolding(db, idsOf(content)));
  // Counts arrivals and residents together: one copied clip on a slide that has one makes 2 and is
  // refused.
  const clips = blocksIn([...children, ...slide.children]).filter(({ type }) => type === "clip").length;
  // Asked separately, so that a slide with a clip still takes other blocks.
  const bringsClip = blocksIn(children).some(({ type }) => type === "clip");
  if (bringsClip && (clips > 1 || !slide.clip))
    return { dispatch: ["alerts/show", { type: "duplicate/refused", timeout: 3500 }] };
  // Fonts aren't children of a slide, so asChildren leaves them out and they are handed over
  // beside the blocks.
  const fonts = entities.filter(({ kind }) => kind === "font");
  // An empty result has no "db", which tells the duplicate event that nothing was added.
  return children.length > 0 ? insertEntities(db, atFreePlace(children, slide), slide, tracking, fonts) : {};
}

regSelectionEvent("editor/duplicate-selection", (context, tracking) => {
  const { db, slide, selected } = context;
  if (selected.length === 0)
    return meansSlides(db) ? { "dispatch-after": [["slides/duplicate", targetSlideIds(db), tracking]] } : undefined;
  // The same path as copy and paste, but without the clipboard, which keeps its content. When a
  // clip is refused there is no "db", and so no duplication is tracked.
  const effects = insertCopies(context, selectionContent(db, slide, selected), tracking);
  return {
    ...effects,
    "analytics/track": effects.db && ["blocks/duplicated", { count: selected.length, ...tracking }],
    "dispatch-n": [["context-menu/close"]],
  };
});

regEventFx("editor/paste", () => ({ "editor/read-clipboard": true }));

// Reading is asynchronous, so the result comes back as an event of its own. The second handler
// catches a failed read, not an error thrown while the paste is dispatched.
regFx("editor/read-clipboard", () =>
  readClipboard().then(
    (paste) => dispatch(["clipboard/paste", paste]),
    () => dispatch(["alerts/show", { type: "paste/refused", timeout: 8000 }]),
  ),
);

const nothingToPaste: AppEvent = ["alerts/show", { type: "paste/nothing", timeout: 4000 }];

regEventFx("clipboard/paste", ({ db }, paste) => {
  // Both rules return the event to send, or undefined when nothing fits. Its name is tracked as
  // pastedAs, along with the names of the offered formats but not their content.
  const event = (tableInUse(db) ? cellPasteEvent : pasteEvent)(paste);
  return {
    "dispatch-after": event ? [event] : [nothingToPaste],
    dispatch: ["context-menu/close"],
    "analytics/track": [
      "clipboard/pasted",
      { pasteSource: paste.source, types: Object.keys(paste.texts), pastedAs: event?.[0] },
    ],
  };
});

regEventFx("paste/image-files", (_, files) => ({ "dispatch-after": [["media/upload-files", files]] }));

regEventFx("paste/text", (_, text, format) => ({ "editor/read-foreign-text": { text, format } }));

regFx("editor/read-foreign-text", async ({ text, format }) => {
  // The converter is loaded on first use. A failed load and a failed conversion end in the same
  // message.
  try {
    const { htmlToRichText, pastedToRichText } = await import("app/editor/clipboard/foreign-text");
    dispatch(["paste/rich-text", format === "html" ? htmlToRichText(text) : pastedToRichText(text)]);
  } catch (error) {
    log.warn("Text from another program couldn't be read", error);
    dispatch(["alerts/show", { type: "error", message: t("error-page/not-loaded-text") }]);
  }
});

regSelectionEvent("paste/rich-text", ({ db, slide }, body) => {
  // Markup can be there and still show nothing, such as a lone blank paragraph; this would
  // otherwise add an empty block.
  if (isBlankHtml(body)) return { dispatch: nothingToPaste };
  const block = fitToContent({ ...textBlock(body, "paragraph"), id: db.sources.newId() }, slide.theme);
  // A long text begins on the slide, and runs over its lower edge only.
  const middle = Math.max(0.5, 0.05 + rectHeight(block.frame) / 2);
  // The block is placed by its centre, so its height must have been fitted before. A height of 0.4
  // stays centred at 0.5; a height of 1.2 gets 0.65, which puts its upper edge at 0.05.
  return insertBlocks(db, [centeredAt(block, [0.5, middle])], { place: "free-room", source: "clipboard" });
});

regSelectionEvent("paste/entities", (context, content) => {
  // Content and selection are split alike, to tell whether exactly one thing was copied and
  // exactly one is selected.
  const [[copied, ...others], [target, ...alsoSelected]] = [content, context.selected];
  const areSingle =
    others.length === 0 && alsoSelected.length === 0 && copied?.kind === "block" && target?.kind === "block";
  // A single picture pasted onto another takes its place. With the same url there is nothing to
  // replace, so a picture pasted onto itself becomes a second one.
  if (areSingle && copied.type === "image" && target.type === "image" && copied.url !== target.url)
    return { "dispatch-after": [["paste/replace-image", copied, target.id]] };
  return insertCopies(context, content, { source: "clipboard" });
});

// Hands over the picture's own fields alone; the copied block's id and frame aren't passed on.
regEventFx("paste/replace-image", (_, { url, imageRatio, sourceAssetId, sourceMeta }, id) => ({
  "dispatch-after": [["editor/set-image", [id], { url, imageRatio, sourceAssetId, sourceMeta }]],
}));

regEventFx("paste/slides", ({ db }, content) => {
  const { entities, chosen } = copiesFor(db, content);
  // Chosen ids may also name loose blocks or groups, which can't be inserted among the slides.
  const added = chosen.filter((id) => entities.some((entity) => entity.id === id && entity.kind === "slide"));
  const shown = added.at(-1);
  // Without a new slide nothing is stored, not even the copied fonts or styles.
  if (!shown) return undefined;
  // Entities and their places in the order go into one transaction. The later events name slides
  // that exist only once this state is in place, and the last of them is shown.
  return {
    db: withTransaction(db, { putEntities: entities, ops: insertSlidesOps(db, added), meta: { slidesAdded: true } }),
    "analytics/track": ["slides/pasted", { count: added.length }],
    "dispatch-after": [fitArrivals(entities), ["editor/go-to-slide", shown], ["slides/scroll-to", shown]],
  };
});
