// What uploads do to the outside: asking for files, reading and sending them, and storing the asset.
import type { ObjectId } from "api/ids";
import { typeCodes } from "api/objects";
import { type LibraryUpload, withoutExtension } from "app/dashboard/library/core";
import { entriesToObjects } from "app/documents/objects/core";
import { writeObjects } from "app/documents/objects/fx";
import { holdOrLetGo } from "app/documents/resources/owners";
import { withProbeOwner } from "app/frame/page/lifecycle/spaces";
import { checkSize, reportFailure } from "app/media/asset/failures";
import { uploadLibraryImage } from "app/media/asset/fx";
import { readFiles, readImage } from "app/media/asset/read";
import { uploadVideo } from "app/media/video/fx";
import { typedUuid } from "lib/id";
import { logger } from "lib/logging";
import { acceptedMimeTypes, mediaKind } from "lib/media";
import { regFx } from "store/effects";
import { dispatch } from "store/events";

const log = logger("app/dashboard/library");
/**
 * Holds a controller for as long as its upload runs; "library/release-upload" finds it here by id.
 */
const running = new Map<ObjectId, AbortController>();

regFx("library/ask-for-files", ({ mediaKind, source }) => {
  // Browsers open a file picker only shortly after a click or key press. Without one, a dialog
  // offers a button to click. The comparison with false lets browsers that lack `userActivation`
  // go on to the picker.
  if (navigator.userActivation?.isActive === false) return dispatch(["modal/open", "library/upload", { mediaKind }]);
  const accept = acceptedMimeTypes[mediaKind].join();
  const input = Object.assign(document.createElement("input"), { type: "file", multiple: true, accept });
  input.onchange = () => dispatch(["library/upload-files", { files: [...(input.files ?? [])], mediaKind, source }]);
  input.click();
});

/**
 * Turns an unreadable file into a status instead of a rejection. Otherwise one bad file would fail
 * the Promise.all in "library/read-files", and the whole batch would be lost.
 */
async function examine(file: File, kind: LibraryUpload["mediaKind"]): Promise<Pick<LibraryUpload, "status" | "image">> {
  if (mediaKind(file.type) !== kind) return { status: "unusable" };
  try {
    // The await has to stand inside the try, or a rejection of readImage would pass the catch by.
    // Videos are not read here and have no preview.
    return { status: "not-started", image: kind === "image" ? await readImage(file) : undefined };
  } catch (error) {
    log.error(`Error trying to extract data from file ${file.name}`, error);
    return { status: "unusable" };
  }
}

// `source` is split off because it is only for tracking; the rest of the target becomes part of
// each upload. Orders start at 1 in each batch, and "library/add-uploads" shifts them behind the
// uploads already listed.
regFx("library/read-files", async ({ files, source, ...target }) => {
  const describe = async (file: File, index: number): Promise<LibraryUpload> => ({
    ...target,
    ...(await examine(file, target.mediaKind)),
    id: typedUuid(typeCodes["library-asset"]),
    file,
    name: withoutExtension(file.name),
    contentType: file.type || "unknown",
    progress: 0,
    order: index + 1,
  });
  const uploads = await Promise.all((await readFiles(files)).map(describe));
  const added = { assetType: target.mediaKind, fileCount: uploads.length, source };
  dispatch(["library/add-uploads", uploads]);
  dispatch(["analytics/track-event", "library/uploads-added", added]);
});

/**
 * Reports under way carry only a change. The last one also carries the video record, and that
 * result is what makes "library/upload-changed" store the asset.
 */
async function uploadLibraryVideo({ id, file, editorId }: LibraryUpload, signal: AbortSignal): Promise<void> {
  const video = await uploadVideo({
    assetId: id,
    editorId,
    file,
    signal,
    onProgress: (progress) => dispatch(["library/upload-changed", id, { progress }]),
    onUploaded: () => dispatch(["library/upload-changed", id, { status: "processing" }]),
  });
  dispatch(["library/upload-changed", id, { status: "success" }, { video }]);
}

/** By an alert too, since the person may be on another page by now. */
function fail({ id, file }: LibraryUpload, error: unknown): void {
  reportFailure(file, error);
  dispatch(["library/upload-changed", id, { status: "failed" }]);
}

regFx("library/start-upload", async (upload) => {
  const { id, file } = upload;
  const controller = new AbortController();
  const { signal } = controller;
  running.set(id, controller);
  try {
    // Inside the try, so that a file it refuses by throwing is reported and marked as failed, just
    // like a broken transfer.
    checkSize(file);
    await (upload.mediaKind === "image" ? uploadLibraryImage(id, file, signal) : uploadLibraryVideo(upload, signal));
  } catch (error) {
    // A wanted end raises no alert. If the upload was already dropped from the list, this report
    // finds nothing and is ignored.
    if (signal.aborted) dispatch(["library/upload-changed", id, { status: "aborted" }]);
    else fail(upload, error);
  } finally {
    running.delete(id);
  }
});

// After the transfer has ended there is no controller left, and only the preview is freed. Object
// URLs keep their file in memory until they are revoked.
regFx("library/release-upload", ({ id, image }) => {
  running.get(id)?.abort();
  if (image) URL.revokeObjectURL(image.previewUrl);
});

// The page may show another workspace by now, and has then let go of this one.
regFx("library/store-asset", ({ upload, asset }) => {
  const { id, workspaceId, editorId } = upload;
  const keyspace = ["workspace", workspaceId] as const;
  return withProbeOwner(async (owner) => {
    // The write needs the workspace's object manager, so it is held first. If that fails, the
    // outer catch marks the upload as failed; this still works after "success", which isRunning
    // counts as running.
    await holdOrLetGo(owner, [{ id: ["object-manager", ...keyspace], opts: { editorId } }]);
    const sent = writeObjects(keyspace, entriesToObjects([["library-asset", id, asset, { workspaceId }]]));
    dispatch(["library/drop-upload", id]);
    // The card is dropped once the write has begun, without waiting for the sending. Awaiting it
    // here keeps the owner until the sending is settled, and a failure is only logged.
    await sent.catch((error) => log.warn("A library asset waits on this device to be sent", error));
  }).catch((error) => fail(upload, error));
});
