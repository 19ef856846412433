// Takes the background from one picture, in a thread of its own.
import { parentPort, workerData } from "node:worker_threads";
import { clearBackground } from "backend/pictures/background";
import sharp from "sharp";

const { source, target, longest, seconds } = workerData.input;
/**
 * ensureAlpha matters: clearBackground steps through four bytes per pixel, and the raw input below
 * is declared with four channels.
 */
const { data, info } = await sharp(source, { autoOrient: true, failOn: "none" })
  .timeout({ seconds })
  .resize(longest, longest, { fit: "inside", withoutEnlargement: true })
  .toColorspace("srgb")
  .ensureAlpha()
  .raw()
  .toBuffer({ resolveWithObject: true });
// Changes the bytes in place, so the same buffer is then written out.
clearBackground(data, info.width, info.height);
await sharp(data, { raw: { width: info.width, height: info.height, channels: 4 } })
  .png({ compressionLevel: 2 })
  .toFile(target);
// Sent only after the file has been written.
parentPort?.postMessage("done");
