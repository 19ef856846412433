/*
 * Makes the pictures that go with a video, stills as JPEG and a short GIF, from frames that the
 * decoder's browser takes out of the stored media file. Processing writes the poster into a folder
 * that is yet to become the video's; later requests get a path, and the picture is made if it
 * isn't there. A still is named after its frame time, so both ways lead to the same file.
 */
import { existsSync } from "node:fs";
import { rename, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { type Backend, perBackend } from "backend/context";
import { temporaryPath } from "backend/files/storage";
import { type Decoder, decoderOf } from "backend/videos/decoder";
import type { Measures } from "backend/videos/packaging";
import { frameTime, type Video, videoFiles, videoFolder } from "backend/videos/videos";
import { createQueue } from "lib/async/task-queue";

const maxStillSide = 1920;
const animation = { maxSide: 320, seconds: 5, framesPerSecond: 10 };

/** A timeline asks for dozens at once, and each takes a page of the browser. */
const queueOf = perBackend(() => createQueue({ concurrency: 2 }));

/** Adds the pictures at rising times to a video's folder; a time not given stands for the poster's. */
export async function writeStills(
  decoder: Decoder,
  folder: string,
  video: Measures,
  times: readonly (number | undefined)[],
): Promise<void> {
  const starts = times.map((time) => frameTime(video, time));
  // One frame comes back for each time, in the same order, or the call throws; the names below
  // rely on that.
  const frames = await decoder.frames(join(folder, videoFiles.media), starts, maxStillSide);
  await Promise.all(frames.map((frame, index) => writeFile(join(folder, videoFiles.still(starts[index] ?? 0)), frame)));
}

/** Made on the first request, and kept. */
async function keptPicture(
  backend: Backend,
  { playbackId }: Video,
  name: string,
  make: (media: string) => Promise<Buffer[]>,
): Promise<string> {
  const folder = videoFolder(backend, playbackId);
  const path = join(folder, name);
  if (existsSync(path)) return path;
  await queueOf(backend).enqueue(async () => {
    // Another request may have made the same picture while this one waited in the queue.
    if (existsSync(path)) return;
    const temporary = temporaryPath(backend);
    await writeFile(temporary, await make(join(folder, videoFiles.media)), { flush: true });
    // The name appears once the file is whole, because `existsSync` above takes whatever has that
    // name for finished.
    await rename(temporary, path);
  });
  return path;
}

export function stillFile(backend: Backend, video: Video, seconds?: number): Promise<string> {
  // Worked out before the name, so that requests for the same frame share one file.
  const time = frameTime(video, seconds);
  return keptPicture(backend, video, videoFiles.still(time), (media) =>
    decoderOf(backend).frames(media, [time], maxStillSide),
  );
}

/** The video's first seconds. */
export function animationFile(backend: Backend, video: Video): Promise<string> {
  const { maxSide, seconds, framesPerSecond } = animation;
  // A video of 3.27 seconds gets 32 frames, from 0 to 3.1; one of 8 seconds gets 50, up to 4.9.
  // The shortest still gets two, at 0 and 0.1.
  const length = Math.max(2, Math.floor(Math.min(video.duration, seconds) * framesPerSecond));
  const times = Array.from({ length }, (_, index) => index / framesPerSecond);
  return keptPicture(backend, video, videoFiles.animation, async (media) => {
    const frames = await decoderOf(backend).frames(media, times, maxSide);
    const gif = {
      delay: frames.map(() => 1000 / framesPerSecond),
      loop: 0,
      effort: 3,
      dither: 0,
      interFrameMaxError: 8,
    };
    const { default: sharp } = await import("sharp");
    return [
      await sharp(frames, { join: { animated: true } })
        .gif(gif)
        .toBuffer(),
    ];
  });
}

/** Only shrinks. */
export async function narrowed(path: string, width: number): Promise<Buffer> {
  const { default: sharp } = await import("sharp");
  // `animated` keeps all frames of a GIF, not just the first. The format stays that of the file,
  // so its content type still fits.
  return sharp(path, { animated: true }).resize({ width, withoutEnlargement: true }).toBuffer();
}
