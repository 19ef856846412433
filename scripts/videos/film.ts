/*
 * Turns a scene into an encoded video. All frames are first drawn as SVG text in Node, because a
 * scene's `draw` function can't be sent into a page; the texts then go to a browser page, which
 * paints them on a canvas one by one and encodes them as VP9. The finished file is held in memory
 * and comes back as a buffer.
 */
import { loadMediaLibrary } from "backend/videos/decoder";
import type { Measures } from "backend/videos/packaging";
import type { Browser } from "playwright-core";
import type { Scene } from "./scenes";

/**
 * The bitrate follows from this, so a longer film gets fewer bits per second: 10 seconds gives 8 ×
 * 300,000 / 10 = 240,000. It is an aim, not a limit.
 */
const targetBytes = 300_000;

/** The scene as a file without sound. */
export async function film(
  browser: Browser,
  scene: Scene,
  measures: Measures,
  container: "webm" | "mp4" = "webm",
): Promise<Buffer> {
  const { width, height, duration, frameRate } = measures;
  // The moment at `duration` itself isn't drawn. At 25 frames a second the last frame of 7 seconds
  // shows 6.96, so a looping scene doesn't show its first picture twice.
  const frames = Array.from(
    { length: duration * frameRate },
    (_, index) =>
      `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${scene.viewBox}">${scene.draw(index / frameRate)}</svg>`,
  );
  const page = await browser.newPage();
  const library = await loadMediaLibrary(page);
  const bytes = await library.evaluate(
    async (
      { Output, WebMOutputFormat, Mp4OutputFormat, BufferTarget, CanvasSource, Quality },
      { frames, width, height, frameRate, bitrate, container },
    ) => {
      const canvas = new OffscreenCanvas(width, height);
      const source = new CanvasSource(canvas, {
        codec: "vp9",
        quality: new Quality({ bitrate }),
        keyFrameInterval: 3,
      });
      const output = new Output({
        format: container === "mp4" ? new Mp4OutputFormat() : new WebMOutputFormat(),
        target: new BufferTarget(),
      });
      output.addVideoTrack(source, { frameRate });
      await output.start();
      for (const [index, svg] of frames.entries()) {
        // Encoding is needed because a `#`, as in every hex colour, would otherwise end the data
        // address.
        const image = Object.assign(new Image(), { src: `data:image/svg+xml,${encodeURIComponent(svg)}` });
        await image.decode();
        canvas.getContext("2d")?.drawImage(image, 0, 0);
        await source.add(index / frameRate, 1 / frameRate);
      }
      // The buffer is complete only after this, so it must come before reading `target.buffer`.
      await output.finalize();
      return new Uint8Array(output.target.buffer ?? []);
    },
    { frames, width, height, frameRate, container, bitrate: Math.round((8 * targetBytes) / duration) },
  );
  await page.close();
  return Buffer.from(bytes);
}
