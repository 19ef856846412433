// What the pickers of the title bar keep, and how they are opened.
import { editorState } from "app/editor/db";
import { t } from "app/editor/pickers/texts";
import type { ShapeGroup } from "app/editor/shape-picker/core";
import { stickerCatalogue } from "app/slides/block/sticker/core";
import type { AppState } from "app/state";
import type { TableSize } from "model/table/core";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

interface Pickers {
  readonly shapeGroup?: ShapeGroup;
  readonly stickerGroup?: string;
  readonly embedProvider?: string;
  readonly tableSize?: TableSize;
}

declare module "app/state" {
  interface AppState {
    /** Absent: each is at its first group. */
    readonly pickers?: Pickers;
  }
}

/**
 * Merges one choice into the rest, so a new shape group leaves the sticker group as it was. It
 * works before anything was chosen, since spreading an absent `pickers` adds nothing. A key given
 * as `undefined` still overwrites, which the reset of the table size relies on.
 */
const choose = (db: AppState, choice: Pickers): AppState => ({ ...db, pickers: { ...db.pickers, ...choice } });

regEventDb("shape-picker/select-group", (db, shapeGroup) => choose(db, { shapeGroup }));
regEventDb("sticker-picker/select-group", (db, stickerGroup) => choose(db, { stickerGroup }));
regEventDb("embed-popover/select-category", (db, embedProvider) => choose(db, { embedProvider }));
regEventDb("table-size-picker/hover", (db, tableSize) => choose(db, { tableSize }));
regEventDb("table-size-picker/reset", (db) => choose(db, { tableSize: undefined }));

/**
 * Takes just the first key, once at load; it is the group shown until another is chosen.
 */
const [firstStickers = ""] = stickerCatalogue.keys();

regSub("shape-picker/group", ({ select }) => select((db) => db.pickers?.shapeGroup ?? "basic-shapes"));
regSub("sticker-picker/group", ({ select }) => select((db) => db.pickers?.stickerGroup ?? firstStickers));
regSub("embed-popover/category", ({ select }) => select((db) => db.pickers?.embedProvider ?? "any"));
// Has no fallback, unlike the three above: `undefined` means that no size is pointed at.
regSub("table-size-picker/size", ({ select }) => select((db) => db.pickers?.tableSize));

regEventFx("embed/open-popover", (_, tracking) => ({
  dispatch: ["popover/open", "title-bar/embed-popover"],
  "analytics/track": ["embed-popover/opened", { ...tracking }],
}));

regEventFx("embed-popover/request-provider", () => ({ dispatch: ["support/contact", t("embeds/request")] }));

// With no block selected nothing happens at all: no popover closes and nothing is tracked.
// Otherwise the popover closes before the modal opens, and the modal is given the blocks selected
// at this moment.
regEventFx("sticker-picker/open-replace", ({ db }, tracking) => {
  const blockIds = editorState(db)?.selection.blocks ?? [];
  if (blockIds.length === 0) return undefined;
  return {
    "dispatch-n": [["popover/close"], ["modal/open", "sticker-picker", { blockIds }]],
    "analytics/track": ["sticker-picker/opened", { purpose: "replace", ...tracking }],
  };
});
