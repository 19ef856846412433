// Each is fetched when it first opens.
import { EmptyMeanwhile, lazyView } from "components/frame/page/pieces";
import { type AreaId, loadAreas } from "store/areas";
import type { View } from "views";

/**
 * Fetches the view and its store area side by side, and draws the view only when both have
 * arrived. `Promise.all` keeps the order of its list, so `[0]` is the view; if either load fails,
 * the whole promise fails.
 */
function picker(area: AreaId, load: () => Promise<View>): View {
  return lazyView(async () => (await Promise.all([load(), loadAreas([area])]))[0], EmptyMeanwhile);
}

export const MediaPopover = picker("media", async () => (await import("components/media/picker/views")).MediaPicker);

/**
 * The area named here must be the one whose state the view reads, since no other is awaited.
 */
export const ShapePicker = picker(
  "pickers",
  async () => (await import("components/editor/insert-popovers/shapes")).ShapePicker,
);

export const StickerPicker = picker(
  "pickers",
  async () => (await import("components/editor/insert-popovers/stickers")).StickerPicker,
);

export const TableSizePicker = picker(
  "pickers",
  async () => (await import("components/editor/insert-popovers/table-size")).TableSizePicker,
);

export const EmbedPopover = picker(
  "pickers",
  async () => (await import("components/editor/embed-popover/views")).EmbedPopover,
);

export const ChartPopover = picker(
  "chart-sources",
  async () => (await import("components/data/chart-popover/views")).ChartPopover,
);
