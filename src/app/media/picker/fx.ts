// Opening the picker, and what a pick does.
import { editorState } from "app/editor/db";
import { storedSlide } from "app/editor/operations/edit";
import type { MediaDrag } from "app/media/drag/core";
import { isLibrary } from "app/media/search/core";
import { request } from "app/services/api-client";
import { logger } from "lib/logging";
import { regFx } from "store/effects";
import { regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { regSub } from "store/subs";

declare module "app/state" {
  interface AppState {
    readonly mediaDrag?: MediaDrag;
  }
}

const log = logger("app/media/picker");

regEventFx("media-picker/open", ({ db }, purpose, tracking) => {
  const blockIds = editorState(db)?.selection.blocks ?? [];
  // With no block selected there is nothing to replace: no picker opens and nothing is tracked.
  if (purpose === "replace-media" && blockIds.length === 0) return undefined;
  const open: AppEvent =
    purpose === "insert"
      ? ["popover/open", "title-bar/image-popover"]
      : ["modal/open", "media-picker", purpose === "replace-media" ? { blockIds } : { background: true }];
  // Closing stands before opening; the other way round it would shut the insert popover again.
  return {
    "dispatch-n": [["popover/close"], open],
    "analytics/track": ["media-picker/opened", { purpose, ...tracking }],
  };
});

// Closes the picker, places the item and notes its use. `background` outweighs `blockIds`: with
// both given, the pick counts as an insert.
regEventFx("media/pick", ({ db }, item, { blockIds = [], background = false } = {}) => {
  const { id, mediaSource, url, width, height, reportValue } = item;
  const query = db.mediaSearch?.query.trim() ?? "";
  const isVideo = mediaSource === "library-videos";
  const isReplacing = blockIds.length > 0 && !background;
  // The id of a new block is made before the block exists, so that the event that places an image,
  // the remembered search and the tracking can name the same one. When replacing, the given blocks
  // keep their ids, and the first stands for them in the tracking.
  const ids = isReplacing ? blockIds : [db.sources.newId()];
  const action = isReplacing ? "replace" : "insert";
  const image = { url, width, height, sourceMeta: item.sourceMeta ?? { mediaSource, id } };
  const slideId = storedSlide(db)?.id;
  const events: AppEvent[] = [
    ["popover/close"],
    ["modal/close", "media-picker"],
    isVideo
      ? ["editor/insert-library-video", { assetId: id, slideId }]
      : ["media/place-image", image, { blockIds, background, slideId, id: ids[0] }],
  ];
  // Each block gets the query it was found with, so "media-search/remembered" can return it later.
  // Picks made without a query leave no entry.
  if (query) events.push(["media-search/remember", { source: mediaSource, query }, ids]);
  const blockType = isVideo ? "video" : "image";
  return {
    "dispatch-n": events,
    fx: isLibrary(mediaSource) ? [["analytics/track", ["library/media-used", { blockType, action, background }]]] : [],
    "media/report-use": reportValue ? { mediaSource, reportValue } : undefined,
    "analytics/track": ["media/used", { mediaSource, query, url, background, action, blockId: ids[0] }],
  };
});

// Nobody waits for the answer: a failure goes to the log and leaves the pick as it is.
regFx("media/report-use", (params) => {
  request({ path: "/media/report-use", params }).catch((error) => log.info("A use wasn't reported", error));
});

// The tile stays in the state until "media-drag/end" removes it, which `dragSource` dispatches on
// `dragend`, after a drop as well as after a drag given up.
regEventFx("media-drag/start", ({ db }, mediaDrag) => ({ db: { ...db, mediaDrag } }));

regEventFx("media-drag/end", ({ db }) => ({ db: { ...db, mediaDrag: undefined }, dispatch: ["popover/close"] }));

regSub("media-drag/current", ({ select }) => select((db) => db.mediaDrag));
