// Each step does nothing in a status that doesn't allow it.
import { clipSlideIds, type Take } from "app/media/clip/core";
import { addTake, dropTake, keepTake } from "app/media/clip/takes";
import type { Properties } from "app/services/analytics/core";
import { showSlide } from "components/media/clip/navigation";
import {
  currentClip,
  heldTake,
  type Recording,
  type Resolution,
  type Studio,
  type Via,
} from "components/media/clip/studio";
import { track } from "components/presenting/page";
import { createTicker } from "lib/async/ticker";
import { SECOND } from "lib/time";
import type { SlideId } from "model/types";

const TICK_MS = 100;
const SHORTEST_TAKE_MS = SECOND;
/** The first that the browser has. H.264 is streamed as it is, and a slow machine keeps up with it. */
const FORMATS = ["video/mp4;codecs=avc1,mp4a.40.2", "video/mp4;codecs=avc1,opus", "video/webm", "video/mp4"];
/**
 * In millions of bits per second: "1080p" gives 4.5 * 1e6, so 4500000.
 */
const MEGABITS: Readonly<Record<Resolution, number>> = {
  "2160p": 16,
  "1440p": 8,
  "1080p": 4.5,
  "720p": 2.5,
  "480p": 1.2,
};

export const videoBitsPerSecond = (resolution: Resolution): number => MEGABITS[resolution] * 1e6;

/**
 * Reads the recording's id and slide from the state, so it has to run before a step that replaces
 * them. The caller's properties win over these two.
 */
function report(studio: Studio, name: string, properties?: Properties): void {
  const { recordingId, slideId } = studio.get();
  track(`studio/recording-${name}`, { recordingId, slideId, ...properties });
}

/**
 * Returns before the recorder has handed over its last data; `video` resolves later, with the stop
 * event. A recorder that ended by itself is already inactive.
 */
function halt({ ticker, mediaRecorder }: Recording): void {
  ticker.stop();
  if (mediaRecorder.state !== "inactive") mediaRecorder.stop();
}

/** Gets ready for the present stream; throws away what is running. */
export function initRecorder(studio: Studio): void {
  const { recording, media } = studio.get();
  // The recording leaves the state before it is halted. When its stop event arrives, `isOurs` is
  // false, and no take is made of what was thrown away.
  studio.change({ status: media.stream ? "init" : "setup", recording: undefined, elapsedSeconds: 0 });
  if (recording) halt(recording);
}

export function beginCountdown(studio: Studio): void {
  const { status, slideId } = studio.get();
  // Without a stream `initRecorder` leaves the status at "setup", so no countdown begins. The id
  // made here becomes the id of the take, and `startSlideId` is where a restart or a discarded
  // take returns to.
  if (status !== "init") return;
  studio.change({ status: "starting", startSlideId: slideId, recordingId: crypto.randomUUID(), notice: undefined });
}

function record(stream: MediaStream, resolution: Resolution): Pick<Recording, "mediaRecorder" | "video"> {
  const options = {
    mimeType: FORMATS.find((format) => MediaRecorder.isTypeSupported(format)),
    videoBitsPerSecond: videoBitsPerSecond(resolution),
    // A player can only jump to a key frame, and a stream is cut at them.
    videoKeyFrameIntervalDuration: 2 * SECOND,
  };
  const mediaRecorder = new MediaRecorder(stream, options);
  const pieces: Blob[] = [];
  mediaRecorder.addEventListener("dataavailable", ({ data }) => pieces.push(data));
  // The recorder sends its last piece before the stop event, so the blob is complete. Without any
  // piece it is empty, and `finish` makes no take of it.
  const video = new Promise<Blob>((resolve) => {
    mediaRecorder.addEventListener("stop", () => resolve(new Blob(pieces, { type: pieces[0]?.type })));
  });
  mediaRecorder.start(SECOND);
  return { mediaRecorder, video };
}

export function startRecording(studio: Studio): void {
  const { status, slideId, media } = studio.get();
  // Both the countdown's timer and a click on it lead here. The first call sets "started", so a
  // second one does nothing.
  if (status !== "starting" || !slideId || !media.stream) return;
  const ticker = createTicker(TICK_MS);
  const recording = { ...record(media.stream, media.resolution), ticker, segments: [{ slideId, time: 0 }] };
  const { mediaRecorder } = recording;
  // Compares the recorder and not the recording, because pausing puts a copy of the recording into
  // the state.
  const isOurs = () => studio.get().recording?.mediaRecorder === mediaRecorder;
  // It ends by itself when it fails; what it has until then is a take like any other.
  mediaRecorder.addEventListener("stop", () => isOurs() && stopRecording(studio));
  ticker.watch((ticks) => {
    // 27 ticks are 2700 ms and give 2. The state thus changes once a second and not with every
    // tick.
    const elapsedSeconds = Math.floor((ticks * TICK_MS) / SECOND);
    if (elapsedSeconds !== studio.get().elapsedSeconds) studio.change({ elapsedSeconds });
  });
  ticker.start();
  report(studio, "started", { hadClip: currentClip(slideId) !== undefined });
  studio.change({ status: "started", recording });
}

export function pauseRecording(studio: Studio): void {
  const { status, recording, elapsedSeconds } = studio.get();
  if (status !== "started" || !recording) return;
  // The ticker rests together with the recorder, since its elapsed time becomes the duration of
  // the take.
  recording.ticker.pause();
  recording.mediaRecorder.pause();
  report(studio, "paused", { elapsedSeconds });
  studio.change({ status: "paused", recording: { ...recording, pausedAt: Date.now() } });
}

export function resumeRecording(studio: Studio): void {
  const { status, recording } = studio.get();
  if (status !== "paused" || !recording) return;
  recording.ticker.resume();
  recording.mediaRecorder.resume();
  // Paused at 40000 and resumed at 47500, this reports 7500.
  report(studio, "resumed", { pauseDuration: Date.now() - (recording.pausedAt ?? 0) });
  studio.change({ status: "started" });
}

async function finish(studio: Studio, recording: Recording): Promise<void> {
  const duration = recording.ticker.elapsed();
  // The recording is still in the state when `halt` makes the stop event fire. This status keeps
  // the listener's `stopRecording` from finishing it a second time.
  studio.change({ status: "stopping" });
  halt(recording);
  const blob = await recording.video;
  // Read anew after the wait: the studio may have closed meanwhile, and then nothing is stored.
  const { recordingId: id, slideId, closed } = studio.get();
  if (closed || !id || !slideId) return;
  initRecorder(studio);
  // 999 ms leave a notice and no take, 1000 ms are enough. The recorder has been reset by then, so
  // another try can begin at once.
  if (duration < SHORTEST_TAKE_MS || blob.size === 0) return studio.change({ notice: "too-short" });
  // A closing entry repeats the last slide with the full duration: slide a at 0 and b at 4000,
  // stopped after 9000, also get b at 9000.
  const take: Take = {
    kind: "clip",
    id,
    editorId: studio.editorId,
    createdAt: Date.now(),
    segments: [...recording.segments, { slideId: recording.segments.at(-1)?.slideId ?? slideId, time: duration }],
    camera: { mediaKind: "local", blob, duration },
    upload: {},
  };
  addTake(take, studio.documentId);
  // Review begins on the slide where the take began, not on the one where it was stopped.
  studio.change({ underReview: id, slideId: take.segments[0]?.slideId, playing: false, highlight: undefined });
}

/** Less than a second leaves no take. */
export function stopRecording(studio: Studio): void {
  const { status, recording, notice } = studio.get();
  if (status !== "starting" && status !== "started" && status !== "paused") return;
  report(studio, "stopped", { duringCountdown: status === "starting" });
  if (notice === "silence") studio.change({ notice: undefined });
  // During the countdown there is no recording yet, and stopping just goes back to the start.
  if (recording) void finish(studio, recording);
  else initRecorder(studio);
}

/** What is said on goes to no other slide: its own recording would give way. */
export function leaveDeletedSlide(studio: Studio, neighbour: SlideId): void {
  const { slideId, recording } = studio.get();
  if (slideId === neighbour) return;
  if (recording) studio.change({ notice: "slide-deleted" });
  // `finish` runs as far as its first wait within this call, so the status is no longer "started"
  // when the other slide is shown.
  stopRecording(studio);
  showSlide(studio, neighbour);
}

export function restartRecording(studio: Studio): void {
  const { status, startSlideId } = studio.get();
  if (status !== "started" && status !== "paused") return;
  report(studio, "restarted", { startSlideId });
  // The order matters: `beginCountdown` needs the status that this sets, and takes its start slide
  // from `slideId`. A recording that went from slide 2 to 5 begins again on 2.
  initRecorder(studio);
  studio.change({ slideId: startSlideId, highlight: undefined });
  beginCountdown(studio);
}

/** The take under review. */
export function saveTake(studio: Studio): void {
  const take = heldTake(studio.get().underReview);
  if (!take) return;
  const slideIds = clipSlideIds(take);
  keepTake(take.id, slideIds);
  // The studio stays on the last slide of the take and shows the clip there.
  studio.change({ underReview: undefined, mode: "show", slideId: slideIds.at(-1), playing: false, notice: undefined });
}

/** The take under review; the next one begins where it began. */
export function discardTake(studio: Studio, via: Via, screen: "review" | "close" = "review"): void {
  const { underReview, startSlideId } = studio.get();
  if (!underReview) return;
  track("studio/take-discarded", { clipId: underReview, trigger: via, screen });
  // The state lets go of the take before it is dropped, so nobody who watches the state finds an
  // id under review without its take.
  studio.change({ underReview: undefined, slideId: startSlideId, playing: false, notice: undefined });
  dropTake(underReview);
}
