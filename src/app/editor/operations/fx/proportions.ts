// A cropped picture gets its own proportions back.
import { isMovable } from "app/editor/operations/edit";
import { eachBlock, store } from "app/editor/operations/fx/attributes";
import { mirroredLike } from "app/editor/operations/layout";
import { centeredAt } from "app/editor/operations/placing";
import { center, rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { centeredPixels } from "model/slide-size";
import type { ImageBlock } from "model/types";
import { regEventFx } from "store/events";

/** The largest frame of the picture's own ratio inside the one it has. */
function uncropped(image: ImageBlock): ImageBlock {
  // The focal point and the scale go in either case, while a picture without a known ratio keeps
  // its frame.
  const { focalPoint: _focalPoint, scale: _scale, ...whole } = image;
  if (!image.imageRatio) return whole;
  const rect = rectToUnits(image.frame);
  // The ratio is width by height: a frame of 400 by 300 with ratio 2 gives min(400, 600) = 400 and
  // so 400 by 200, while one of 400 by 100 gives 200 by 100. This is reckoned in units, as frames
  // hold shares of the slide's two sides.
  const width = Math.min(rectWidth(rect), rectHeight(rect) * image.imageRatio);
  const frame = mirroredLike(centeredPixels(width, width / image.imageRatio), image.frame);
  return centeredAt({ ...whole, frame }, center(image.frame));
}

regEventFx("editor/reset-proportions", ({ db }, ids) => {
  const change = eachBlock(ids, (block, slide) =>
    block.type === "image" && isMovable(slide, block) ? uncropped(block) : block,
  );
  return store(db, ids, change, { name: "layoutSet", attributes: ["proportions"] });
});
