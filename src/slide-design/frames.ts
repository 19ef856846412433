/*
 * Compares and moves frames given by their edges, on a slide that runs from 0 to 1 in both
 * directions. The functions return new frames and leave their input as it was.
 */
import { center, type EdgeRect, maxX, maxY, minX, minY, move, rectHeight, rectWidth } from "lib/geometry";

/** About four pixels. */
const SLACK = 0.004;

export function holds(outer: EdgeRect, inner: EdgeRect): boolean {
  return (
    minX(outer) - SLACK <= minX(inner) &&
    minY(outer) - SLACK <= minY(inner) &&
    maxX(inner) <= maxX(outer) + SLACK &&
    maxY(inner) <= maxY(outer) + SLACK
  );
}

/**
 * The margin must be less than half of either side, or the start would pass the end.
 */
export function inset(frame: EdgeRect, margin: number): EdgeRect {
  const [xStart, yStart] = [minX(frame) + margin, minY(frame) + margin];
  return { ...frame, xStart, yStart, xEnd: maxX(frame) - margin, yEnd: maxY(frame) - margin };
}

/** As large as the container allows inside the margin, in its own proportions. */
export function fitFrameCentered(frame: EdgeRect, container: EdgeRect, margin = 0.04): EdgeRect {
  const room = inset(container, margin);
  // The tighter direction decides. A frame of 0.5 by 0.2 in a full slide has room for 0.92 by
  // 0.92, so the factor is 1.84 and not 4.6.
  const factor = Math.min(rectWidth(room) / rectWidth(frame), rectHeight(room) / rectHeight(frame));
  const [x, y] = center(container);
  // Half sizes around the origin keep their sign, so a frame whose start lies after its end stays
  // that way.
  const [xEnd, yEnd] = [((frame.xEnd - frame.xStart) * factor) / 2, ((frame.yEnd - frame.yStart) * factor) / 2];
  return move({ ...frame, xStart: -xEnd, xEnd, yStart: -yEnd, yEnd }, [x, y]);
}

/** Moved to where its mirror image would lie, itself not mirrored. */
export function mirrorPlace<Some extends { readonly frame: EdgeRect }>(entity: Some, axis: "x" | "y"): Some {
  const { frame } = entity;
  const [start, end] = [`${axis}Start`, `${axis}End`] as const;
  // Each edge comes from the opposite one, which keeps their order: 0.1 to 0.3 becomes 0.7 to 0.9.
  return { ...entity, frame: { ...frame, [start]: 1 - frame[end], [end]: 1 - frame[start] } };
}
