/*
 * Draws line shapes as SVG. LineSvg works out size, stroke width and colour, and LineOfKind passes
 * them to the view for the shape's type. Endpoint lines run level through a box whose height is
 * their thickness, while other straight lines run along the box's diagonal. Each kind also gets an
 * invisible line or path for the pointer, and arrows and markers shorten the visible stroke to
 * make room for their heads.
 */
import { arrowLine, type Box, dashPattern, headInsets } from "components/slides/block/line/geometry";
import { ArrowMarker, EndMarker, markerLength } from "components/slides/block/line/markers";
import { BlockSvg, drawingSize } from "components/slides/block/shape/common/svg";
import type { BlockViewProps } from "components/slides/block/types";
import { setAlpha, toCss } from "lib/color";
import { isEndpointLine } from "model/block/core";
import { linePath } from "model/block/line";
import type { ShapeBlock } from "model/types";
import { useId } from "react";
import type { View } from "views";

interface LineProps {
  readonly block: ShapeBlock;
  readonly box: Box;
  readonly strokeWidth: number;
  readonly color?: string;
}

/**
 * Level at half height for an endpoint line, otherwise from bottom left to top right.
 */
function ends({ block, box: { width, height } }: LineProps) {
  return isEndpointLine(block)
    ? { x1: 0, y1: height / 2, x2: width, y2: height / 2 }
    : { x1: 0, y1: height, x2: width, y2: 0 };
}

/** Wide and invisible, so that a thin line is easy to hit. */
const HitLine: View<LineProps> = (props) => <line className="clickable-line" {...ends(props)} />;

const PlainLine: View<LineProps> = (props) => (
  <g>
    <HitLine {...props} />
    <line {...ends(props)} style={{ strokeWidth: props.strokeWidth }} />
  </g>
);

/**
 * The line starts at the head's end, so a single head is the start marker and a second one the end
 * marker. When the heads leave no room, the stroke is dropped but the line stays, because the
 * markers take their place and direction from it.
 */
const Arrow: View<LineProps & { heads: 1 | 2 }> = ({ heads, ...props }) => {
  const { block, box, strokeWidth, color } = props;
  const id = useId();
  const bar = isEndpointLine(block);
  const head = bar ? "triangle" : block.arrowHead;
  // Only a triangle takes length from the line. An open head lies on the line, and a stroke width
  // of 0 makes both insets 0.
  const [insetX, insetY] = headInsets(box, head === "triangle" ? strokeWidth : 0);
  // An endpoint line is level, so it needs no inset downwards, and its y values are replaced by
  // half the height below. The x values still differ, which keeps the heads' direction.
  const { headsOnly, ...line } = arrowLine(box, [insetX, bar ? 0 : insetY], heads);
  return (
    <g>
      <HitLine {...props} />
      <defs>
        <ArrowMarker id={id} head={head} color={color} />
      </defs>
      <line
        {...line}
        {...(bar && { y1: box.height / 2, y2: box.height / 2, className: "fill-with-stroke-color" })}
        markerStart={`url(#${id})`}
        markerEnd={heads === 2 ? `url(#${id})` : undefined}
        style={{ strokeWidth, fill: "none", stroke: headsOnly ? "none" : undefined }}
      />
    </g>
  );
};

/**
 * The path is drawn twice, once to be hit and once to be seen. Without "none" as its fill, the
 * area inside a bend would be painted.
 */
const PathLine: View<{ path: string; strokeWidth: number }> = ({ path, strokeWidth }) => (
  <g>
    <path className="clickable-line" d={path} />
    <path d={path} style={{ fill: "none", strokeWidth }} />
  </g>
);

/**
 * Uses two lines with the same ends: one is dashed and clipped, the other transparent and carrying
 * the markers. A single line wouldn't do, since the clip would cut off its markers as well.
 */
const MarkerLine: View<LineProps> = (props) => {
  const { block, box, strokeWidth, color } = props;
  // Ids are shared by the whole page, so each drawing needs its own, or a url(#...) could pick up
  // the clip or marker of another line.
  const id = useId();
  // The line stops under its markers, so that it neither blunts an arrow nor shows through a ring.
  const from = markerLength(block.markerStart) * strokeWidth;
  // With a width of 200, a stroke of 10, a circle at the start and an arrow at the end, the line
  // shows from 4 * 10 = 40 to 200 - 4.2 * 10 = 158. If the markers meet, the clip's width is held
  // at 0.
  const to = box.width - markerLength(block.markerEnd) * strokeWidth;
  const line = { ...ends(props), strokeWidth };
  return (
    <g>
      <HitLine {...props} />
      <defs className="fill-with-stroke-color" style={{ fill: color }}>
        <clipPath id={`${id}clip`}>
          <rect x={from} y={-strokeWidth} width={Math.max(to - from, 0)} height={3 * strokeWidth} />
        </clipPath>
        <EndMarker id={`${id}start`} kind={block.markerStart} color={color} />
        <EndMarker id={`${id}end`} kind={block.markerEnd} color={color} />
      </defs>
      <line
        {...line}
        {...dashPattern(box, block.strokeStyle)}
        className="fill-with-stroke-color"
        clipPath={`url(#${id}clip)`}
      />
      <line {...line} stroke="transparent" markerStart={`url(#${id}start)`} markerEnd={`url(#${id}end)`} />
    </g>
  );
};

/**
 * Shape types without a case of their own fall through to a plain line.
 */
const LineOfKind: View<LineProps> = (props) => {
  const kind = props.block.shapeType;
  switch (kind) {
    case "arrow-line":
    case "arrow-line2":
      return <Arrow {...props} heads={1} />;
    case "double-arrow-line":
    case "double-arrow-line2":
      return <Arrow {...props} heads={2} />;
    case "curved-line":
    case "angled-line":
    case "comment-line":
      return <PathLine path={linePath(kind, props.box)} strokeWidth={props.strokeWidth} />;
    case "marker-line":
      return <MarkerLine {...props} />;
    default:
      return <PlainLine {...props} />;
  }
};

export const LineSvg: View<BlockViewProps<"shape"> & { id?: string; clickable?: boolean }> = (props) => {
  const { block, scale, id, clickable } = props;
  // The pixels size the SVG element on the slide; the view is the coordinate system in which the
  // lines are computed.
  const { pixels, view } = drawingSize(props);
  const bar = isEndpointLine(block);
  // An endpoint line is as thick as its box is high, so its border width plays no part. For other
  // lines a missing border width counts as 1.
  const strokeWidth = bar ? view.height : (block.borderWidth ?? 1);
  // A diagonal line that lies flat still gets a drawing half as thick as its stroke.
  const least = bar ? 0 : (strokeWidth / 2) * scale;
  // Turns the pixels a side falls short of the least size into drawing units. With a border width
  // of 4 at scale 0.5 the least is 1 pixel, so a height of 0 shifts the view by 1 / 0.5 = 2 units.
  const shift = (length: number) => Math.max(least - length, 0) / scale;
  // The alpha fades the drawing as a whole, so line and head don't darken where they overlap.
  const color = toCss(setAlpha(block.borderColor, 1));
  return (
    <BlockSvg
      id={id}
      width={Math.max(pixels.width, least)}
      height={Math.max(pixels.height, least)}
      viewBox={[shift(pixels.width), shift(pixels.height), view.width, view.height]}
      paint={{ fill: toCss(block.fillColor) ?? "none", stroke: color, opacity: block.borderColor?.a }}
      shadow={block.shadow}
      scale={scale}
    >
      <g className={clickable ? "clickable" : undefined}>
        <LineOfKind block={block} box={view} strokeWidth={strokeWidth} color={color} />
      </g>
    </BlockSvg>
  );
};
