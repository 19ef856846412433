/*
 * Makes the blocks that show pictures, videos, recordings and stickers, and the clip that a
 * recording is stored as. Boxes come in px and become frames through `pixelFrame`. A `drawing` is
 * a `Picture` with its data in the URL, so `image` places it like any other. `recording` gives the
 * clip and `speaker` only the place where a slide shows it; the block holds no id of the clip.
 */
import { demoEditorId, seedId } from "backend/seed/cast";
import type { Box, Draft, Extras } from "backend/seed/compose/draft";
import { rounding } from "backend/seed/compose/shapes";
import { demoClip, type demoVideos } from "backend/seed/videos";
import type { Point } from "lib/geometry";
import { pixelFrame } from "model/slide-size";
import type { ClipEntity, ImageBlock, SlideId } from "model/types";

export interface Picture {
  readonly url: string;
  readonly width: number;
  readonly height: number;
  readonly sourceMeta?: ImageBlock["sourceMeta"];
}

export interface Drawing extends Picture {
  readonly svg: string;
}

/** A vector picture. It travels inside the documents that show it, as a pasted one does. */
export function drawing([left, top, width, height]: Box, markup: string): Drawing {
  // The view box starts at the box's own corner, so the markup can use the coordinates of a larger
  // scene.
  const size = `width="${width}" height="${height}" viewBox="${left} ${top} ${width} ${height}"`;
  // A line break goes together with the indentation after it and leaves no space behind, so markup
  // may break only where none is needed, such as between two tags.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${markup.replace(/\n\s*/g, "")}</svg>`;
  return { svg, width, height, url: `data:image/svg+xml;base64,${Buffer.from(svg).toString("base64")}` };
}

export function image(
  { url, width, height, sourceMeta }: Picture,
  box: Box,
  { radius, ...extras }: Extras<"image"> & { readonly radius?: number } = {},
): Draft<"image"> {
  // The radius in px is taken out of `extras` so that only the share reaches the block: 24 px on a
  // box of 812 × 860 gives 48 / 812, about 0.059.
  const borderRadius = radius && rounding(box, radius);
  return {
    type: "image",
    url,
    sourceMeta,
    imageRatio: width / height,
    frame: pixelFrame(...box),
    borderRadius,
    ...extras,
  };
}

/** Plays by itself, over and over, without sound. */
export function video(
  { playbackId, assetId, aspectRatio, duration }: (typeof demoVideos)[keyof typeof demoVideos],
  box: Box,
  radius: number,
): Draft<"video"> {
  const playing = { autoplay: true, loop: true, muted: true, chromeless: true };
  const placed = { frame: pixelFrame(...box), borderRadius: rounding(box, radius) };
  return {
    type: "video",
    sources: [{ type: "mux", playbackId, assetId }],
    aspectRatio,
    duration,
    ...placed,
    ...playing,
  };
}

/** Mara's recording, in equal parts over one slide or three. */
export function recording(slideIds: readonly SlideId[], createdAt: number): ClipEntity {
  const starts = slideIds.map((slideId, index) => ({ slideId, time: demoClip.times[index] ?? 0 }));
  // The last slide is repeated at the full duration to close the list, so three slides give four
  // segments.
  const end = { slideId: slideIds.at(-1) ?? "", time: demoClip.camera.duration };
  const id = seedId("clip", ...slideIds);
  return {
    id,
    kind: "clip",
    segments: [...starts, end],
    camera: demoClip.camera,
    createdAt,
    editorId: demoEditorId("mara"),
  };
}

/** Where a slide shows its recording. */
export function speaker([x, y]: Point, radius: number): Draft<"clip"> {
  // A square with full rounding is a circle around the point: [200, 300] with radius 50 has its
  // corner at 150, 250 and sides of 100.
  return { type: "clip", frame: pixelFrame(x - radius, y - radius, 2 * radius, 2 * radius), borderRadius: 1 };
}

export function sticker(
  path: `${string}/${string}`,
  [left, top, side]: readonly [left: number, top: number, side: number],
  rotation?: number,
): Draft<"sticker"> {
  const [stickerCategory = "", stickerName = ""] = path.split("/");
  return { type: "sticker", stickerCategory, stickerName, frame: pixelFrame(left, top, side, side), rotation };
}
