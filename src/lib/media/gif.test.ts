/*
 * Checks inspectGif against GIFs that sharp encodes from raw pixels, so the test decides where the
 * clear pixel lies.
 */
import { inspectGif } from "lib/media/gif";
import sharp from "sharp";
import { expect, it } from "vitest";

const SIDE = 200;

/** Frames of flat colours, so the data is far shorter than the picture; `hole` is the one clear pixel of the first. */
function gif(frames: number, hole?: number): Promise<Buffer> {
  const pixels = Buffer.alloc(4 * SIDE * SIDE * frames, 255);
  // Two pixels' bytes times SIDE squared are half a frame, so red is 0 and 50 in the first frame,
  // 100 and 150 in the second: the frames differ.
  for (let at = 0; at < pixels.length; at += 4) pixels[at] = 50 * Math.floor(at / (2 * SIDE * SIDE));
  if (hole !== undefined) pixels[4 * hole + 3] = 0;
  const raw = { width: SIDE, height: SIDE * frames, channels: 4, pageHeight: SIDE } as const;
  return sharp(pixels, { raw }).gif().toBuffer();
}

// A frame has 40,000 pixels, so 39,999 is the last of the first frame and 40,005 lies in the
// second.
it.each([
  ["a still one", 1, undefined, { animated: false, transparent: false }],
  ["an animation", 2, undefined, { animated: true, transparent: false }],
  ["a clear pixel at the very end", 1, SIDE * SIDE - 1, { animated: false, transparent: true }],
  ["a clear pixel in the second frame only", 2, SIDE * SIDE + 5, { animated: true, transparent: false }],
])("reads %s", async (_, frames, hole, facts) => {
  expect(inspectGif(await gif(frames, hole))).toEqual(facts);
});

it("gives nothing for what is no GIF, or is cut off", async () => {
  const whole = await gif(1);
  for (const bytes of [Buffer.from("GIF89a"), Buffer.from("GIF88a......"), whole.subarray(0, whole.length - 20)]) {
    expect(inspectGif(bytes)).toBeUndefined();
  }
});
