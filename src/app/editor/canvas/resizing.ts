// The steps of a resize: snapping the dragged edges, and what each type of block makes of its new frame.
import { measureRows } from "app/data/table/dom";
import { fitColumnsToMinimums, resizeTable } from "app/data/table/resize";
import { resizeWidth } from "app/data/table/widths";
import { type Handle, screenHandle } from "app/editor/canvas/interaction";
import { endPoint, lineBetween } from "app/editor/canvas/line-ends";
import { movedBy } from "app/editor/canvas/moving";
import { boundsOf, boundsOfAll, type Scene, type StepResult, snapDistance, snapTargets } from "app/editor/canvas/scene";
import { extendGuides, type Guide, guidesNear, linePosition, nearest } from "app/editor/canvas/snapping";
import {
  handlePoint,
  originOf,
  type ResizeOptions,
  resizeFrame,
  scaledPoint,
  scalingFor,
  scalingOf,
} from "app/editor/canvas/transform";
import { fitToContent } from "app/editor/operations/dom";
import { isGroup, type SlideChild } from "app/editor/operations/edit";
import { without } from "lib/collections";
import { normalize, type Point, scalePoint, scaleRect } from "lib/geometry";
import { canFlip, isEndpointLine } from "model/block/core";
import { relayout } from "model/chart/core";
import type { EdgeRect, ResolvedBlock, ResolvedGroup, ResolvedTheme } from "model/types";

/** Px of the reference slide, for what can't be mirrored. */
const MIN_SIZE = 20;
const SIDES = { xStart: "left", xEnd: "right", yStart: "top", yEnd: "bottom" } as const;

/** As its type wants it: texts take the height of their lines, tables keep their minimums, charts are laid out anew. */
export function resizeBlock(block: ResolvedBlock, options: ResizeOptions, theme: ResolvedTheme): ResolvedBlock {
  if (isEndpointLine(block) && options.scaling) {
    const scaling = scalingFor(block, options);
    return lineBetween(
      block,
      scaledPoint(endPoint(block, "xStart"), scaling),
      scaledPoint(endPoint(block, "xEnd"), scaling),
    );
  }
  const asked = resizeFrame(block, options);
  const frame = canFlip(block) ? asked : normalize(asked);
  if (block.type === "chart") return relayout({ ...block, frame });
  if (block.type === "text") return fitToContent({ ...without(block, "autoResize"), frame }, theme);
  if (block.type !== "table") return fitToContent({ ...block, frame }, theme);
  const resize = { frame, handle: options.direction, fromCenter: options.fromCenter && !options.scaling };
  if (!options.direction.y && !options.aspectLock) return resizeWidth(block, resize, theme);
  const minRowHeights = measureRows(fitColumnsToMinimums({ ...block, frame }, theme), theme);
  return resizeTable(block, { ...resize, theme, minRowHeights });
}

/** The nearest guide for each dragged edge; with the ratio locked only the nearer of the two. */
function guidesFor(resized: EdgeRect, options: ResizeOptions, scene: Scene): readonly [x?: Guide, y?: Guide] {
  const targets = snapTargets(scene.slide, scene.movable);
  const sides = screenHandle(options.direction, { frame: resized });
  const near = (edge: Handle["x" | "y"], tolerance: number) =>
    edge && nearest(guidesNear(SIDES[edge], linePosition(resized, SIDES[edge]), targets, tolerance));
  const tolerance = snapDistance(scene);
  const [x, y] = [near(sides.x, tolerance[0]), near(sides.y, tolerance[1])];
  if (!options.aspectLock || !x || !y) return [x, y];
  const [across, down] = scalePoint([x.offset ?? 0, y.offset ?? 0], scene.canvasWidth);
  return Math.abs(across) < Math.abs(down) - 1e-9 ? [x] : [undefined, y];
}

/** With the way that brings the dragged edges of an unturned frame onto their guides. */
function snapped(frame: EdgeRect, options: ResizeOptions, scene: Scene): { options: ResizeOptions; guides: Guide[] } {
  const [x, y] = scene.snaps ? guidesFor(resizeFrame({ frame }, options), options, scene) : [];
  const guides = [x, y].filter((guide) => guide !== undefined);
  if (guides.length === 0) return { options, guides };
  const { direction, canvasWidth, delta } = options;
  const [handle, origin] = [handlePoint(frame, direction), originOf(frame, direction, options.fromCenter)];
  const way = scalePoint([(x?.position ?? 0) - handle[0], (y?.position ?? 0) - handle[1]], canvasWidth);
  if (!options.aspectLock)
    return { options: { ...options, delta: [x ? way[0] : delta[0], y ? way[1] : delta[1]] }, guides };
  const arm = scalePoint([handle[0] - origin[0], handle[1] - origin[1]], canvasWidth);
  const growth = x ? way[0] / arm[0] : way[1] / arm[1];
  const along: Point = [arm[0] * growth, arm[1] * growth];
  return Number.isFinite(growth) ? { options: { ...options, delta: along }, guides } : { options, guides: [] };
}

/** A least size may have kept the edge from its guide. */
function guidesReached(frame: EdgeRect, guides: readonly Guide[]): readonly Guide[] {
  const isReached = ({ line, position }: Guide) => Math.abs(linePosition(frame, line) - position) < 1e-6;
  return extendGuides(frame, guides.filter(isReached));
}

function optionsOf({ pointer, delta, canvasWidth }: Scene, direction: Handle, keepsRatio: boolean): ResizeOptions {
  return { direction, delta, canvasWidth, aspectLock: keepsRatio, fromCenter: pointer.alt };
}

/** Of what is turned no edge runs along a guide, so it follows the pointer, and is only shown what it comes near to. */
function guidesBeside(before: ResolvedBlock, after: ResolvedBlock, scene: Scene): readonly Guide[] {
  if (!scene.snaps) return [];
  const [from, to, targets] = [boundsOf(before), boundsOf(after), snapTargets(scene.slide, scene.movable)];
  const [across, down] = snapDistance(scene);
  const near = Object.values(SIDES).flatMap((side) => {
    const [was, is] = [linePosition(from, side), linePosition(to, side)];
    const tolerance = side === "left" || side === "right" ? across : down;
    return Math.abs(is - was) < 1e-6 ? [] : (nearest(guidesNear(side, is, targets, tolerance)) ?? []);
  });
  return extendGuides(to, near);
}

/** By a block's own handle. */
export function resizeSingle(scene: Scene, block: ResolvedBlock, handle: Handle): StepResult {
  const keepsRatio = block.type !== "text" && (scene.pointer.shift || Boolean(block.lockProportions));
  const asked = { ...optionsOf(scene, handle, keepsRatio), minSize: canFlip(block) ? undefined : MIN_SIZE };
  const { options, guides } = block.rotation ? { options: asked } : snapped(block.frame, asked, scene);
  const resized = resizeBlock(block, options, scene.slide.theme);
  const { placed, resting } = scene.makeRoom([resized]);
  return {
    entities: placed,
    resting,
    guides: guides ? guidesReached(resized.frame, guides) : guidesBeside(block, resized, scene),
  };
}

/** It keeps its size, and goes with the side that the handle doesn't move. */
function carriedAlong(group: ResolvedGroup, options: ResizeOptions): ResolvedGroup {
  const before = boundsOf(group);
  const after = normalize(resizeFrame({ frame: before }, options));
  const [from, to] = [before, after].map((frame) => originOf(frame, options.direction, options.fromCenter)) as [
    Point,
    Point,
  ];
  return movedBy(group, [to[0] - from[0], to[1] - from[1]]);
}

/** By the frame around several. Corners always keep the ratio. */
export function resizeSelection(scene: Scene, handle: Handle): StepResult {
  const { slide, selected, movable, pointer, canvasWidth } = scene;
  const bounds = boundsOfAll(selected);
  const asked = optionsOf(scene, handle, pointer.shift || Boolean(handle.x && handle.y));
  const { options, guides } = snapped(bounds, asked, scene);
  const shared = { ...options, scaling: scalingOf({ frame: bounds }, options) };
  const resize = (child: SlideChild) =>
    isGroup(child) ? carriedAlong(child, shared) : resizeBlock(child, shared, slide.theme);
  const entities = movable.map(resize);
  const box = boundsOfAll([...entities, ...selected.filter((child) => !movable.includes(child))]);
  // What becomes narrower takes more lines, and so do those around it.
  const { placed, resting } = handle.y ? { placed: entities } : scene.makeRoom(entities);
  return { entities: placed, resting, guides: guidesReached(box, guides), selectionBox: scaleRect(box, canvasWidth) };
}
