/*
 * Overlays a custom shape with the handles of its cubic curves. Curves come in the coordinates of
 * the path's view box and are converted to those of the drawing, so that the circles keep their
 * form where the path itself is stretched.
 */
import type { Box } from "components/slides/block/line/geometry";
import type { Point } from "lib/geometry";
import { cubicCurves } from "lib/svg-curves";
import { customPath, pathViewBox } from "model/block/outline";
import type { ShapeBlock } from "model/types";
import type { View } from "views";

/**
 * The small circle marks the end of the curve, the larger one its control point.
 */
const Handle: View<{ anchor: Point; control: Point }> = ({ anchor: [x1, y1], control: [x2, y2] }) => (
  <>
    <line x1={x1} y1={y1} x2={x2} y2={y2} />
    <circle cx={x1} cy={y1} r={3} />
    <circle cx={x2} cy={y2} r={5} />
  </>
);

/** For developers: the control points of a custom shape's curves. */
export const PathHandles: View<{ block: ShapeBlock; pixels: Box; view: Box }> = ({ block, pixels, view }) => {
  const [left, top, width, height] = pathViewBox(block);
  // With left 10, a path width of 100 and a view width of 200, x = 60 lands at (60 - 10) * 200 /
  // 100 = 100.
  const drawn = ([x, y]: Point): Point => [((x - left) * view.width) / width, ((y - top) * view.height) / height];
  return (
    <svg
      className="shape-block-svg path-handles"
      aria-hidden="true"
      {...pixels}
      viewBox={`0 0 ${view.width} ${view.height}`}
    >
      {cubicCurves(customPath(block, view)).map(([start, first, second, end]) => (
        <g key={[start, first, second, end].join()}>
          <Handle anchor={drawn(start)} control={drawn(first)} />
          <Handle anchor={drawn(end)} control={drawn(second)} />
        </g>
      ))}
    </svg>
  );
};
