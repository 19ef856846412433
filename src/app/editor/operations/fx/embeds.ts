// An embed shows at once, but joins the document only when its page has told its title and its shape.
import { makeTransaction } from "app/documents/entities/core";
import { historyOf } from "app/documents/undo/history";
import { editorState, restingEditor, setSelection, updateEditor } from "app/editor/db";
import { storedSlide } from "app/editor/operations/edit";
import { insertBlocks } from "app/editor/operations/media";
import { inFreeRoom } from "app/editor/operations/new-places";
import { centeredAt } from "app/editor/operations/placing";
import { request } from "app/services/api-client";
import { metadataToEmbed } from "app/slides/embed/core";
import type { AppState } from "app/state";
import { center, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { logger } from "lib/logging";
import { clamp } from "lib/number";
import { makeBlock } from "model/block/make";
import { centeredPixels } from "model/slide-size";
import type { BlockId, EmbedBlock } from "model/types";
import { regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { getState } from "store/state";

const log = logger("app/editor/operations/embeds");

/**
 * Without editor state there are no pending embeds, so the callers can search and filter the list
 * without a check.
 */
const pendingIn = (db: AppState) => editorState(db)?.pendingEmbeds ?? [];
const isPending = (db: AppState, ids: readonly BlockId[]) => pendingIn(db).some(({ block }) => ids.includes(block.id));

function withoutPending(db: AppState, ids: readonly BlockId[]): AppState {
  return updateEditor(db, { pendingEmbeds: pendingIn(db).filter(({ block }) => !ids.includes(block.id)) });
}

/** The largest frame of the page's shape inside the one it has. */
function inOwnShape(embed: EmbedBlock): EmbedBlock {
  // With no known shape, or one that is zero or below, the embed keeps its frame; dividing by such
  // a ratio would give no usable height.
  if (!embed.aspectRatio || embed.aspectRatio <= 0) return embed;
  // The ratio is held between 0.1 and 20, so that a page with an extreme shape doesn't shrink to a
  // thin strip.
  const [rect, ratio] = [rectToUnits(embed.frame), clamp(embed.aspectRatio, 0.1, 20)];
  // In a room of 800 by 600, a ratio of 2 gives min(800, 1200) = 800, so 800 by 400. A ratio of 1
  // gives min(800, 600), so 600 by 600.
  const width = Math.min(rectWidth(rect), rectHeight(rect) * ratio);
  return centeredAt({ ...embed, frame: centeredPixels(width, width / ratio) }, center(embed.frame));
}

regEventFx("editor/insert-embed", ({ db }, { url }) => {
  const slide = storedSlide(db);
  if (!slide || !url.trim()) return undefined;
  const made = makeBlock(db.sources.newId(), { type: "embed", url: url.trim() });
  const block = inFreeRoom(made, slide);
  // The length of the undo stack is noted with the pending embed, since the embed itself makes no
  // step in the document yet.
  const stepsBefore = historyOf(db, db.document?.id ?? "").undoStack.length;
  // The block lives in the editor's state alone until its page answers. Its id is already final,
  // so it can be selected now and found again by the same id later.
  return {
    db: updateEditor(db, { pendingEmbeds: [...pendingIn(db), { slideId: slide.id, block, stepsBefore }] }),
    "editor/resolve-embed": [[block.id], block.url],
    "dispatch-after": [["popover/close"], ["editor/select", { blocks: [block.id] }]],
    "editor/take-keys": "block",
  };
});

// Success and failure both end in an event with the same ids, so that a pending embed is either
// placed or taken away.
regFx("editor/resolve-embed", async ([ids, url]) => {
  try {
    dispatch(["editor/embed-resolved", ids, await request({ path: "/media/embed-metadata", params: { url } })]);
  } catch (error) {
    log.info("The page of an embed didn't answer", error);
    // Of one that stands on its slide, nobody has asked for the title, and the page itself may well show.
    if (isPending(getState(), ids)) dispatch(["alerts/show", { type: "embed/resolve-failed", url, timeout: 8000 }]);
    // This must follow the check above: it takes the embed off the pending list, and the check
    // would then find nothing to warn about.
    dispatch(["editor/embed-failed", ids]);
  }
});

regEventFx("editor/embed-resolved", ({ db }, ids, metadata) => {
  // An answer without thumbnails counts as an empty list, which replaces those that the block had.
  const { thumbnails = [], ...page } = metadataToEmbed(metadata);
  const pending = pendingIn(db).find(({ block }) => ids.includes(block.id));
  if (pending) {
    const block = inOwnShape({ ...pending.block, ...page, thumbnails });
    // The slide is the one on which the embed was begun, as another may be open by the time the
    // answer comes.
    const options = { slideIds: new Set([pending.slideId]), late: true, keepSelection: true };
    // The pending entry goes in the same state change that inserts the block, so that the embed
    // doesn't appear twice.
    return insertBlocks(withoutPending(db, ids), [block], options);
  }
  // One that is on its slide already keeps the frame that it was given, and learning of its page is no step to undo.
  const putEntities = ids.flatMap((id) => {
    // While the request ran, the block may have been deleted; ids that no longer lead to an embed
    // are passed over.
    const block = db.document?.entities[id];
    return block?.kind === "block" && block.type === "embed" ? { ...block, ...page, thumbnails } : [];
  });
  if (putEntities.length === 0) return undefined;
  return { "entities/transact": [makeTransaction(db, { putEntities, meta: { embedResolved: true } })] };
});

regEventDb("editor/embed-failed", (db, ids) => {
  if (!isPending(db, ids)) return db;
  const { blocks, groups } = (editorState(db) ?? restingEditor).selection;
  const kept = blocks.filter((id) => !ids.includes(id));
  // The dropped embed must leave the selection too, or the selection would point at a block that
  // doesn't exist. Where it wasn't selected, the selection is left untouched.
  return withoutPending(kept.length < blocks.length ? setSelection(db, { blocks: kept, groups }) : db, ids);
});
