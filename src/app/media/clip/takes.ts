// Takes outlive the studio: they are uploaded and put on their slides, whatever is closed meanwhile.
import type { Take } from "app/media/clip/core";
import { handOverClip } from "app/media/clip/hand-over";
import { takeDatabase } from "app/media/clip/kept";
import { type HeldTake, readTake, storeTake } from "app/media/clip/stored-takes";
import { uploadClip } from "app/media/clip/upload";
import { createCell } from "lib/async/watchable";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import { deleteDb } from "lib/storage/idb";
import { type Release, tryLock } from "lib/storage/locking";
import { SECOND } from "lib/time";
import type { ClipId, DocumentId, SlideId } from "model/types";
import { dispatch } from "store/events";

const log = logger("app/media/clip/takes");

/** Oldest first. */
export const heldTakes = createCell<readonly HeldTake[]>([]);
/**
 * Holds an entry while a step of the take runs, be it upload or hand-over. Its presence keeps
 * `advance` from starting a second one.
 */
const cancels = new Map<ClipId, () => void>();
/** One window looks after a take. */
const locks = new Map<ClipId, Promise<Release | undefined>>();

const find = (id: ClipId) => heldTakes.get().find(({ take }) => take.id === id);
const failureAlert = (id: ClipId) => `take-failed-${id}`;

function update(id: ClipId, change: (held: HeldTake) => HeldTake): void {
  heldTakes.set(heldTakes.get().map((held) => (held.take.id === id ? change(held) : held)));
}

function updateTake(id: ClipId, changes: Partial<Take>): void {
  update(id, (held) => ({ ...held, take: { ...held.take, ...changes } }));
}

/**
 * Writes the whole entry under the take's id, over what was stored before. A take that nobody has
 * kept is not written. If storing fails, the take still goes on in this window.
 */
function persist(id: ClipId): void {
  const held = find(id);
  if (!held?.slideIds) return;
  storeTake(held).catch((error) => {
    log.warn("A take could not be stored on this device", error);
    dispatch(["alerts/show", { type: "take/not-stored" }]);
  });
}

/**
 * The promise is noted before it is settled, so `resumeTake` sees at once that this window has
 * asked, and `dropTake` can wait for the lock and release it.
 */
function lock(id: ClipId): Promise<Release | undefined> {
  const asked = tryLock(takeDatabase(id));
  locks.set(id, asked);
  return asked;
}

function fail(id: ClipId, error: unknown): void {
  // Comes from `dropTake`, which has cancelled the upload: there is nothing left to tell the
  // person.
  if (errorData(error).kind === "aborted") return;
  log.warn("A take could not be saved", error);
  updateTake(id, { upload: { failed: true } });
  dispatch(["alerts/show", { type: "take/failed", id: failureAlert(id), takeId: id }]);
}

/** Its next step: the upload, or, once that is done and the person has kept it, its slides. */
function advance(id: ClipId): void {
  const held = find(id);
  // A take kept during its upload stops here, and the upload's own end calls `advance` again,
  // which then finds its `slideIds`.
  if (!held || cancels.has(id)) return;
  const { take, documentId, slideIds } = held;
  // `upload` describes the work of this window and doesn't go into the document with the clip.
  const { upload: _, camera, ...clip } = take;
  if (camera.mediaKind === "local") {
    const onRetry = (retry: number) => updateTake(id, { upload: { retry } });
    const { promise, cancel } = uploadClip(camera, { documentId, editorId: take.editorId, onRetry });
    run(id, promise, cancel, (uploaded) => {
      updateTake(id, { camera: uploaded, upload: {} });
      // Stored again with the uploaded camera, so that a window that resumes the take goes
      // straight to the hand-over instead of sending the video once more.
      persist(id);
      advance(id);
    });
  } else if (slideIds) {
    run(id, handOverClip({ ...clip, camera }, documentId, slideIds), undefined, (isShown) => {
      dropTake(id);
      dispatch(["alerts/show", { type: isShown ? "take/saved" : "take/slide-gone", timeout: 6 * SECOND }]);
    });
  }
}

function run<Result>(id: ClipId, step: Promise<Result>, cancel = () => {}, done: (result: Result) => void): void {
  cancels.set(id, cancel);
  // The entry must be gone before `done` runs. Otherwise the `advance` in it would take the
  // finished upload for a running one and stop, and the take would not reach its slides.
  step.finally(() => cancels.delete(id)).then(done, (error) => fail(id, error));
}

/** The upload begins while the person still looks at it. */
export function addTake(take: Take, documentId: DocumentId): void {
  heldTakes.set([...heldTakes.get(), { take, documentId }]);
  advance(take.id);
}

/** These slides show it, or no kept take at all, from now on. */
export function chooseTake(id: ClipId | undefined, slideIds: readonly SlideId[]): void {
  // A slide shows one kept take at most. If A has slides 1 and 2, choosing B for 2 leaves A with 1
  // and gives B 2; choosing none for 2 just takes it from A. A take that loses its last slide has
  // an empty set and still counts as kept.
  for (const { take, slideIds: before } of heldTakes.get()) {
    if (!before && take.id !== id) continue;
    const others = [...(before ?? [])].filter((slideId) => !slideIds.includes(slideId));
    update(take.id, (held) => ({ ...held, slideIds: new Set(take.id === id ? [...others, ...slideIds] : others) }));
    persist(take.id);
  }
}

/** It stays on this device until it is uploaded and stands in its presentation. */
export function keepTake(id: ClipId, slideIds: readonly SlideId[]): void {
  // Asked for before `chooseTake` writes the take, since a window that finds its database will try
  // to resume it.
  void lock(id);
  chooseTake(id, slideIds);
  // After a failure nothing goes on by itself; `retryTake` clears the mark first.
  if (!find(id)?.take.upload.failed) advance(id);
}

export function retryTake(id: ClipId): void {
  dispatch(["alerts/close", failureAlert(id)]);
  updateTake(id, { upload: {} });
  advance(id);
}

/**
 * Ends a take whether it has arrived or is given up. After a hand-over `run` has already removed
 * the cancel function, so none is called.
 */
export function dropTake(id: ClipId): void {
  cancels.get(id)?.();
  dispatch(["alerts/close", failureAlert(id)]);
  heldTakes.set(heldTakes.get().filter(({ take }) => take.id !== id));
  const held = locks.get(id);
  locks.delete(id);
  // The lock is released after the database is deleted. Earlier, another window could get it and
  // resume a take that is on its way out.
  void deleteDb(takeDatabase(id)).then(async () => (await held)?.());
}

/** One that an earlier window has kept. */
export async function resumeTake(id: ClipId): Promise<void> {
  if (locks.has(id)) return;
  const release = await lock(id);
  const held = release && (await readTake(id));
  // Another window has the lock. Without this the id would stay in `locks`, and a later call would
  // return at the first line.
  if (!release) locks.delete(id);
  else if (!held) dropTake(id);
  else {
    heldTakes.set([...heldTakes.get(), held]);
    // What was stored can carry the `upload` state of its last window, such as `failed`; this
    // clears it and takes the next step.
    retryTake(id);
  }
}
