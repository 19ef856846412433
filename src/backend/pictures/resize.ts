import { LONGEST_SIDE, type Sizing } from "backend/pictures/params";
import { runInThread } from "backend/threads";
import { clamp } from "lib/number";
import { SECOND } from "lib/time";
import type { Metadata, Region, Sharp } from "sharp";

export type PictureFormat = "webp" | "png" | "jpeg" | "gif";

/** Of all frames together. */
const MOST_PIXELS = 60_000_000;
const MOST_SECONDS = 20;
/** Of a damaged picture a browser draws what is there, and has shown that to whoever uploaded it. */
const AS_BROWSERS = { failOn: "none" } as const;

function region([x, y, across, down]: NonNullable<Sizing["rect"]>, width: number, height: number): Region {
  const left = clamp(Math.round(x * width), 0, width - 1);
  const top = clamp(Math.round(y * height), 0, height - 1);
  return {
    left,
    top,
    width: clamp(Math.round((x + across) * width) - left, 1, width - left),
    height: clamp(Math.round((y + down) * height) - top, 1, height - top),
  };
}

async function readMetadata(picture: Sharp): Promise<Metadata> {
  const metadata = await picture.metadata();
  // Whatever the upload called itself: a drawing's filters can take any time, and can't be stopped.
  if (metadata.format === "svg") throw new TypeError("A drawing has no size to change.");
  return metadata;
}

/** Cuts and sizes, in that order, and writes the result to a file. */
export async function writeSized(source: string, sizing: Sizing, format: PictureFormat, target: string): Promise<void> {
  // Loaded with the first picture: it would hold up every start.
  const { default: sharp } = await import("sharp");
  const animated = !sizing.frame && (format === "gif" || format === "webp");
  const metadata = await readMetadata(sharp(source, AS_BROWSERS));
  const { width, height } = metadata.autoOrient;
  const frames = animated ? (metadata.pages ?? 1) : 1;
  const longest = Math.max(1, Math.min(LONGEST_SIDE, Math.floor(Math.sqrt(MOST_PIXELS / frames))));
  let picture: Sharp = sharp(source, { ...AS_BROWSERS, animated, autoOrient: true }).timeout({ seconds: MOST_SECONDS });
  if (sizing.rect) picture = picture.extract(region(sizing.rect, width, height));
  const mayGrow = frames === 1 && sizing.fit !== "max" && (sizing.w ?? sizing.h) !== undefined;
  picture = picture.resize(Math.min(sizing.w ?? longest, longest), Math.min(sizing.h ?? longest, longest), {
    fit: "inside",
    withoutEnlargement: !mayGrow,
  });
  const isLossy = format === "webp" || format === "jpeg";
  await picture.toFormat(format, isLossy ? { quality: sizing.q ?? 80 } : {}).toFile(target);
}

/** Writes the picture, in its own size, without its background. */
export async function writeCleared(source: string, target: string): Promise<void> {
  const { default: sharp } = await import("sharp");
  await readMetadata(sharp(source, AS_BROWSERS));
  const input = { source, target, longest: LONGEST_SIDE, seconds: MOST_SECONDS };
  await runInThread(new URL("worker.ts", import.meta.url).href, input, AbortSignal.timeout(MOST_SECONDS * SECOND));
}
