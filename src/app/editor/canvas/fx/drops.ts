/*
 * Turns a drop on the slide into the event that handles it, and keeps track of the image a drag is
 * over. A drop on an image first tries to replace it; if that isn't possible, it goes on as a drop
 * at its point. The drop target is marked at once, and as held after the drag has stayed on it for
 * a while.
 */
import { type CanvasDrop, droppedImageAddress } from "app/editor/canvas/drops";
import { editorState, updateEditor } from "app/editor/db";
import { dropMediaItem, pointFrame } from "app/editor/operations/media";
import { mediaKind } from "lib/media";
import type { BlockId } from "model/types";
import { regEventDb, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";

const HOLD_MS = 820;
const tracking = { via: "drag-and-drop", source: "canvas" } as const;

/** Nothing unless the drop is one picture. */
function replacement({ files, html, media }: CanvasDrop, id: BlockId): AppEvent | undefined {
  if (media) {
    // Videos of the library have the kind "media" too, so the source has to be checked as well.
    const isPicture = media.kind === "media" && media.item.mediaSource !== "library-videos";
    return isPicture ? ["media/pick", media.item, { blockIds: [id] }] : undefined;
  }
  // Once there are files, the HTML isn't looked at, even if they can't replace the image.
  const [file, ...others] = files;
  if (file)
    return others.length === 0 && mediaKind(file.type) === "image"
      ? ["media/upload-files", files, { blockIds: [id] }]
      : undefined;
  const address = droppedImageAddress(html);
  return address === undefined ? undefined : ["editor/replace-image", [id], address, tracking];
}

regEventFx("canvas/drop", ({ db }, drop, imageId) => {
  const { files, html, media, point } = drop;
  const replacing = imageId && replacement(drop, imageId);
  if (replacing) return { dispatch: replacing };
  // Picker items go before files and HTML, here as in `replacement`.
  if (media) return dropMediaItem(db, media, point);
  const frame = pointFrame(point);
  if (files.length > 0) return { dispatch: ["media/upload-files", files, { frame }] };
  const address = droppedImageAddress(html);
  return { dispatch: address ? ["paste/image-at", address, frame] : ["dialog/show", "error", "unsupported-files"] };
});

regEventFx("editor/set-media-drop-target", ({ db }, id, held = false) => ({
  db: updateEditor(db, { mediaDropTarget: id ? { id, held } : undefined }),
  "dispatch-debounce": id
    ? { key: "editor/media-drop-target", ms: HOLD_MS, dispatch: ["editor/media-drop-target-held", id] }
    : undefined,
}));

// The drag may have moved on or ended before the delay was over, so only the image that is still
// the target becomes held.
regEventDb("editor/media-drop-target-held", (db, id) =>
  editorState(db)?.mediaDropTarget?.id === id ? updateEditor(db, { mediaDropTarget: { id, held: true } }) : db,
);

regEventDb("editor/drag-ended", (db) => updateEditor(db, { mediaDropTarget: undefined }));
