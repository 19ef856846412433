// Place, size and angle as people type them.
import type { Layout } from "app/editor/operations/attributes";
import { without } from "lib/collections";
import {
  center,
  type Edges,
  isFlippedX,
  isFlippedY,
  minX,
  minY,
  rectHeight,
  rectToUnits,
  rectWidth,
} from "lib/geometry";
import { clamp } from "lib/number";
import { canRotate, isEndpointLine, isLine } from "model/block/core";
import { strokeWidths } from "model/presets";
import { pixelFrame } from "model/slide-size";
import type { Block, EdgeRect, GroupEntity, ResolvedGroup } from "model/types";

type Target = Block | GroupEntity | ResolvedGroup;

/** Px; ten slides wide. Beyond that a slip of the finger would only make the slide slow. */
const FARTHEST = 19_200;

const within = (value: number | undefined, min: number, max = FARTHEST) =>
  value === undefined || Number.isNaN(value) ? undefined : clamp(value, min, max);

/** The upright frame, mirrored as the other one is. */
export function mirroredLike(frame: EdgeRect, other: Edges): EdgeRect {
  return {
    ...frame,
    ...(isFlippedX(other) && { xStart: frame.xEnd, xEnd: frame.xStart }),
    ...(isFlippedY(other) && { yStart: frame.yEnd, yEnd: frame.yStart }),
  };
}

function sizeOf(entity: Target, layout: Layout): readonly [width: number, height: number] {
  const rect = rectToUnits(entity.frame);
  const [ownWidth, ownHeight] = [rectWidth(rect), rectHeight(rect)];
  if (entity.kind === "group") return [ownWidth, ownHeight];
  const width = within(layout.width, 1);
  const height = entity.type === "text" ? undefined : within(layout.height, 1);
  const ratio = ownWidth / ownHeight;
  if (!entity.lockProportions || !ratio) return [width ?? ownWidth, height ?? ownHeight];
  if (width !== undefined) return [width, width / ratio];
  return height === undefined ? [ownWidth, ownHeight] : [height * ratio, height];
}

function withFrame<Some extends Target>(entity: Some, layout: Layout): Some {
  if ([layout.x, layout.y, layout.width, layout.height].every((value) => value === undefined)) return entity;
  const rect = rectToUnits(entity.frame);
  const [left, top] = [within(layout.x, -FARTHEST) ?? minX(rect), within(layout.y, -FARTHEST) ?? minY(rect)];
  const frame = mirroredLike(pixelFrame(left, top, ...sizeOf(entity, layout)), rect);
  // A text that is given a width wraps there.
  return { ...(layout.width === undefined ? entity : without(entity, "autoResize" as keyof Some)), frame };
}

function withRotation<Some extends Target>(entity: Some, degrees: number | undefined): Some {
  const turns = entity.kind === "group" || canRotate(entity) || isEndpointLine(entity);
  if (degrees === undefined || !Number.isFinite(degrees) || !turns) return entity;
  const rotation = ((degrees % 360) + 360) % 360;
  return rotation === (entity.rotation ?? 0) ? entity : { ...entity, rotation };
}

/** A bar line is as thick as its frame is high, and thickens about its middle. */
function withThickness<Some extends Target>(entity: Some, typed: number | undefined): Some {
  const thickness = within(typed, strokeWidths.min, strokeWidths.max);
  if (thickness === undefined || entity.kind === "group" || !isLine(entity)) return entity;
  if (!isEndpointLine(entity)) return { ...entity, borderWidth: thickness };
  const rect = rectToUnits(entity.frame);
  const frame = pixelFrame(minX(rect), center(rect)[1] - thickness / 2, rectWidth(rect), thickness);
  return { ...entity, frame: mirroredLike(frame, rect) };
}

/** The arithmetic alone: what the content then needs is left to `withLayout`. */
export function laidOut<Some extends Target>(entity: Some, layout: Layout): Some {
  return withThickness(withRotation(withFrame(entity, layout), layout.rotation), layout.lineThickness);
}
