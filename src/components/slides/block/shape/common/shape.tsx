/*
 * Draws a closed shape as SVG: fill or gradient, border, shadow and an optional ripple. The size
 * is worked out once, and the figure made from it serves both as the visible outline and as the
 * clip path, so the two can't drift apart. Ids made per instance join the gradient and the clip
 * path to what uses them. Custom shapes take a path with a view box of its own, stretched to the
 * frame.
 */
import { isEnabled } from "app/services/dev-flags";
import { lazyView } from "components/frame/page/pieces";
import type { Box } from "components/slides/block/line/geometry";
import { BlockSvg, drawingSize } from "components/slides/block/shape/common/svg";
import type { BlockViewProps } from "components/slides/block/types";
import { rippleColor, toCss } from "lib/color";
import { isSafariOrIos } from "lib/navigator";
import { clamp } from "lib/number";
import { customPath, pathViewBox, polygonPoints } from "model/block/outline";
import type { Gradient, ShapeBlock } from "model/types";
import { useId } from "react";
import type { View } from "views";

/** Only developers see them. */
const PathHandles = lazyView(
  () => import("components/slides/block/shape/common/path-handles").then((module) => module.PathHandles),
  () => null,
);

/**
 * Sizes are in the units of the reference slide, and the fill and stroke are inherited from the
 * root's style.
 */
const Figure: View<{ block: ShapeBlock; box: Box }> = ({ block, box }) => {
  const { width, height } = box;
  switch (block.shapeType) {
    case "ellipse":
      return <ellipse cx={width / 2} cy={height / 2} rx={width / 2} ry={height / 2} />;
    // The radius is a share of half the shorter side, held between 0 and 1: in a box of 200 by
    // 100, 0.5 gives 25, and 1 gives 50, which rounds the short sides fully.
    case "rectangle":
      return (
        <rect width={width} height={height} rx={(clamp(block.cornerRadius ?? 0, 0, 1) * Math.min(width, height)) / 2} />
      );
    case "custom-shape":
      return <path d={customPath(block, box)} />;
    // Whatever has no case above is drawn with straight edges, so a new type with curves needs a
    // case of its own.
    default:
      return <polygon points={polygonPoints(block.shapeType, box)} />;
  }
};

/** Turned by a quarter, so that the angle means what it means in CSS. */
const LinearGradient: View<Gradient & { id: string }> = ({ id, start, stop, angle }) => (
  <linearGradient id={id} gradientTransform={`rotate(${(Number(angle) || 0) - 90}, 0.5, 0.5)`}>
    <stop offset="0%" stopColor={toCss(start)} />
    <stop offset="100%" stopColor={toCss(stop ?? start)} />
  </linearGradient>
);

export const ShapeSvg: View<BlockViewProps<"shape"> & { id?: string; ripple?: boolean }> = (props) => {
  const { block, scale, theme, id, ripple } = props;
  // A border width of 3 makes a stroke of 6, of which clipping leaves the inner 3. For a custom
  // shape at scale 0.5 the stroke is 2 * 3 * 0.5 = 3 drawn px, of which 1.5 show. Without `border`
  // the stroke is 0, whatever the width.
  const { fillColor, fillGradient, border, borderWidth = 1 } = block;
  // References such as `url(#…)` search the whole document, and one block may be drawn there more
  // than once, so the block's id wouldn't do.
  const ownId = useId();
  // At scale 2, a drawing 400 px wide has a view 200 wide, so lengths stored for the reference
  // slide can be used as they are.
  const { pixels, view } = drawingSize(props);
  const custom = block.shapeType === "custom-shape";
  const figure = <Figure block={block} box={view} />;
  // Of a stroke of double width the outer half is cut away: the border lies inside the frame.
  const clipped = border || block.clipToOutline || ripple || isSafariOrIos();
  return (
    <>
      <BlockSvg
        id={id}
        {...pixels}
        viewBox={custom ? pathViewBox(block) : [0, 0, view.width, view.height]}
        preserveAspectRatio={custom ? "none" : undefined}
        paint={{
          fill: fillGradient ? `url(#${ownId}fill)` : toCss(fillColor),
          stroke: toCss(block.borderColor),
          // A custom shape's stroke doesn't scale with its view box, so it is given in drawn px.
          strokeWidth: border ? 2 * borderWidth * (custom ? scale : 1) : 0,
        }}
        shadow={block.shadow}
        scale={scale}
      >
        <defs>
          {fillGradient && <LinearGradient {...fillGradient} id={`${ownId}fill`} />}
          {clipped && <clipPath id={`${ownId}outline`}>{figure}</clipPath>}
        </defs>
        <g className={custom ? "custom-figure" : undefined} clipPath={clipped ? `url(#${ownId}outline)` : undefined}>
          {figure}
          {ripple && (
            <circle
              className="ripple"
              cx="50%"
              cy="50%"
              r="100%"
              stroke="none"
              opacity={0}
              fill={rippleColor(fillColor ?? fillGradient?.start ?? theme.styles.shape.color)}
            />
          )}
        </g>
      </BlockSvg>
      {custom && isEnabled("path-handles") && <PathHandles block={block} pixels={pixels} view={view} />}
    </>
  );
};
