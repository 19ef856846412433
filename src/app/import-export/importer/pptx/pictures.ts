import {
  type Area,
  type Box,
  boxOf,
  emuToPixels,
  partOf,
  pixelSize,
  shapeGeometry,
} from "app/import-export/importer/pptx/geometry";
import { elementLink } from "app/import-export/importer/pptx/links";
import { relationshipById } from "app/import-export/importer/pptx/package";
import { parseShapeProperties } from "app/import-export/importer/pptx/paint";
import type { ImportContext, ImportedBlock, Size } from "app/import-export/importer/pptx/types";
import { unsupportedElement } from "app/import-export/importer/pptx/unsupported";
import { attribute, child, find, fraction, type MaybeElement } from "app/import-export/importer/pptx/xml";
import { normalize } from "lib/geometry";
import { extensionToMimeType, mediaKind } from "lib/media";
import { clamp } from "lib/number";
import { makeBlock } from "model/block/make";
import { readLink } from "model/links";
import type { ImageBlock } from "model/types";

const ROUNDINGS = new Map<string | undefined, number>([
  ["ellipse", 1],
  ["roundRect", 0.3],
]);

const edgesOf = (rectangle: MaybeElement) => ["l", "t", "r", "b"].map((name) => fraction(rectangle, name) ?? 0);

/** Shares of the picture that are cut off; a negative one is a blank margin. */
function cropOf(fill: MaybeElement): Area {
  const [left = 0, top = 0, right = 0, bottom = 0] = edgesOf(child(fill, "srcRect"));
  // What reaches beyond the frame is cut off, too: that is how a picture covers a frame of other proportions.
  const [before = 0, above = 0, after = 0, below = 0] = edgesOf(child(fill, "stretch", "fillRect"));
  const [across, down] = [(1 - left - right) / (1 - before - after), (1 - top - bottom) / (1 - above - below)];
  const isVisible = [across, down].every((share) => share > 0 && Number.isFinite(share));
  return isVisible
    ? [left - before * across, top - above * down, right - after * across, bottom - below * down]
    : [0, 0, 0, 0];
}

/** The part of the box that the picture covers. */
function withoutMargins(box: Box, [left, top, right, bottom]: Area): Box {
  const [width, height] = box.size;
  const across = (edge: number) => (Math.max(-edge, 0) * width) / (1 - left - right);
  const down = (edge: number) => (Math.max(-edge, 0) * height) / (1 - top - bottom);
  return partOf(box, [across(left), down(top), width - across(right), height - down(bottom)]);
}

function cropAttributes(
  { size: [width, height] }: Box,
  crop: Area,
): Pick<ImageBlock, "imageRatio" | "focalPoint" | "scale"> {
  const [left = 0, top = 0, right = 0, bottom = 0] = crop.map((edge) => clamp(edge, 0, 0.999));
  const [across, down] = [1 - left - right, 1 - top - bottom];
  const share = (before: number, after: number) => (before + after > 0 ? (100 * before) / (before + after) : 50);
  return {
    imageRatio: width > 0 && height > 0 ? width / across / (height / down) : undefined,
    focalPoint: { x: share(left, right), y: share(top, bottom) },
    scale: 1 / Math.max(across, down),
  };
}

/**
 * A picture isn't stretched with its slide: it keeps the proportions it is drawn in, and so does its frame, unless that
 * reaches from side to side.
 */
function unstretched(box: Box, slideSize: Size): Box {
  if (box.size[0] >= 0.95 * slideSize.cx) return box;
  const scales = pixelSize({ ...box, size: [1, 1] }, slideSize);
  const along = (axis: 0 | 1) => emuToPixels(box.size[axis], slideSize) / scales[axis];
  return { ...box, size: [along(0), along(1)] };
}

/** Of a picture, or of a shape or background that is filled with one. Videos on the web are shown by their pictures too. */
export function pictureToBlocks(
  element: Element,
  context: ImportContext,
  whole = boxOf(element, context),
): readonly ImportedBlock[] {
  const fill = find(element, "blipFill");
  const blip = child(fill, "blip");
  const related = relationshipById(context, attribute(blip, "r:embed") ?? attribute(find(blip, "svgBlip"), "r:embed"));
  const picture = related?.external === false && context.pptx.entries.has(related.target) ? related.target : undefined;
  if (!whole || !picture || mediaKind(extensionToMimeType(picture)) !== "image") {
    return unsupportedElement(element, context, "image");
  }
  const crop = cropOf(fill);
  const box = withoutMargins(whole, crop);
  const place = shapeGeometry(unstretched(box, context.slideSize), context.slideSize);
  const media = find(element, "videoFile") ?? find(element, "audioFile");
  if (media) {
    const address = relationshipById(context, attribute(media, "r:link"))?.target ?? "";
    const url = /^https?:/i.test(address) ? readLink(address)?.href : undefined;
    if (!url) return unsupportedElement(element, context, "other");
    return [
      { block: makeBlock(context.newId(), { type: "embed", url, ...place, frame: normalize(place.frame) }), picture },
    ];
  }
  const { preset, shadow } = parseShapeProperties(element, context);
  const alpha = fraction(child(blip, "alphaModFix"), "amt");
  const block = makeBlock(context.newId(), {
    type: "image",
    ...place,
    ...cropAttributes(box, crop),
    // Tiles have the proportions of the file.
    ...(child(fill, "tile") && { imageRatio: undefined }),
    opacity: alpha && clamp(alpha, 0, 1),
    borderRadius: ROUNDINGS.get(preset),
    shadow,
    link: elementLink(element, context),
  });
  return [{ block, picture }];
}
