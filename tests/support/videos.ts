/*
 * Makes small test videos inside a browser page and sends them through the backend's upload calls.
 * The encoding runs in the page, so its bytes come back as a Uint8Array and are wrapped in a
 * Buffer on this side. An upload takes three steps: askForUpload gets a url and a job id, put
 * sends the bytes to that url, and outcomeOf polls the job until it is no longer pending. colorOf
 * reads a picture back as one of the three colours that film paints, so a test can tell which two
 * seconds a still was taken from.
 */
import { randomUUID } from "node:crypto";
import type { JobId } from "api/ids";
import type { VideoUploadStatus } from "api/uploads";
import type { loadMediaLibrary } from "backend/videos/decoder";
import { delay } from "lib/async/promise";
import type { DocumentId } from "model/types";
import sharp from "sharp";
import type { Writer } from "tests/support/documents";

export interface FilmOptions {
  readonly container: "mp4" | "mov" | "webm";
  /**
   * Left out, the file gets no video track: the canvas is still painted, but no frame is added.
   */
  readonly picture?: "avc" | "vp8" | "vp9";
  /** Seconds; true: as long as the picture. */
  readonly sound?: number | true;
  readonly rotation?: 90;
  /** Seconds that the file holds but tells players to skip. */
  readonly trimmed?: number;
}

type Studio = Awaited<ReturnType<typeof loadMediaLibrary>>;

/** 160 × 90 at 10 frames a second: two seconds each of red, lime and blue. */
export async function film(studio: Studio, options: FilmOptions): Promise<Buffer<ArrayBuffer>> {
  const bytes = await studio.evaluate(async (media, { container, picture, sound, rotation, trimmed = 0 }) => {
    const formats = { mp4: media.Mp4OutputFormat, mov: media.MovOutputFormat, webm: media.WebMOutputFormat };
    const output = new media.Output({ format: new formats[container](), target: new media.BufferTarget() });
    const [canvas, quality] = [new OffscreenCanvas(160, 90), new media.Quality("medium")];
    const frames = picture && new media.CanvasSource(canvas, { codec: picture, quality, keyFrameInterval: 3 });
    const silence = sound ? new media.AudioBufferSource({ codec: "opus", quality }) : undefined;
    if (frames) output.addVideoTrack(frames, { rotation });
    if (silence) output.addAudioTrack(silence);
    await output.start();
    // 60 frames of 0.1 seconds make 6 seconds, hence the 6 for true. A sound of 2 gives 2 × 48,000
    // = 96,000 samples, all zero and so silent.
    const seconds = sound === true ? 6 : (sound ?? 0);
    // Without a sound the optional call skips its argument too, which matters because an
    // AudioBuffer of length 0 throws.
    await silence?.add(new AudioBuffer({ length: seconds * 48_000, sampleRate: 48_000 }));
    for (let index = 0; index < 60; index += 1) {
      // Index 45 gives floor(2.25) = 2, so blue.
      const fillStyle = ["red", "lime", "blue"][Math.floor(index / 20)];
      Object.assign(canvas.getContext("2d") as OffscreenCanvasRenderingContext2D, { fillStyle }).fillRect(
        0,
        0,
        160,
        90,
      );
      // With trimmed at 1, frame 0 is stamped −1 and frame 10 is stamped 0, so ten frames lie
      // before the start.
      await frames?.add(index / 10 - trimmed, 0.1);
    }
    await output.finalize();
    return new Uint8Array(output.target.buffer ?? []);
  }, options);
  return Buffer.from(bytes);
}

/** As a browser's recorder writes it: VP8 and Opus at uneven times, without length or index. */
export async function record(studio: Studio): Promise<Buffer<ArrayBuffer>> {
  const bytes = await studio.evaluate(async () => {
    const canvas = Object.assign(document.createElement("canvas"), { width: 160, height: 90 });
    const audio = new AudioContext();
    const [tone, speaker] = [audio.createOscillator(), audio.createMediaStreamDestination()];
    tone.connect(speaker);
    tone.start();
    const stream = new MediaStream([...canvas.captureStream().getTracks(), ...speaker.stream.getTracks()]);
    const recorder = new MediaRecorder(stream, { mimeType: "video/webm;codecs=vp8,opus" });
    const pieces: Blob[] = [];
    recorder.addEventListener("dataavailable", ({ data }) => data.size > 0 && pieces.push(data));
    recorder.start(200);
    // Six pieces at 200 ms each take a little over a second. Each round paints another column,
    // because captureStream delivers a frame when the canvas has changed.
    for (let x = 0; pieces.length < 6; x += 1) {
      canvas.getContext("2d")?.fillRect(x, 0, 1, 90);
      await new Promise((done) => setTimeout(done, 40));
    }
    recorder.stop();
    // The stop event comes in a later task, so a listener added after the call still catches it,
    // and the last piece is delivered before it.
    await new Promise((done) => recorder.addEventListener("stop", done));
    return new Uint8Array(await new Blob(pieces).arrayBuffer());
  });
  return Buffer.from(bytes);
}

export async function colorOf(picture: Uint8Array | ArrayBuffer): Promise<string | undefined> {
  // One pixel holds the mean colour as red, green and blue. About (0, 255, 0) gives index 1, so
  // lime; with no channel above 200 the index is −1 and the result undefined.
  const mean = await sharp(picture).removeAlpha().resize(1, 1).raw().toBuffer();
  return ["red", "lime", "blue"][mean.findIndex((channel) => channel > 200)];
}

export const videoType = "video/mp4";

/**
 * A refusal by the server doesn't throw, it comes back as the status.
 */
export async function put(url: string, body: Buffer<ArrayBuffer>, type = videoType): Promise<number> {
  return (await fetch(url, { method: "PUT", body, headers: { "content-type": type } })).status;
}

export function askForUpload(
  { client, editorId }: Writer,
  documentId: DocumentId,
  size: number,
  assetId: string = randomUUID(),
) {
  return client.call("/mux/upload-url", { editorId, documentId, assetId, size, type: videoType, filename: "film" });
}

export async function outcomeOf({ client, editorId }: Writer, jobId: JobId): Promise<VideoUploadStatus> {
  for (;;) {
    const outcome = await client.call("/mux/status", { editorId, jobId });
    if (outcome.status !== "pending") return outcome;
    await delay(100);
  }
}

export async function uploadVideo(writer: Writer, documentId: DocumentId, bytes: Buffer<ArrayBuffer>) {
  const { url, jobId } = await askForUpload(writer, documentId, bytes.length);
  await put(url, bytes);
  return outcomeOf(writer, jobId);
}

export function recordOf(outcome: VideoUploadStatus) {
  if (outcome.status !== "success") throw new Error(`The upload ended as ${JSON.stringify(outcome)}`);
  return outcome.result;
}
