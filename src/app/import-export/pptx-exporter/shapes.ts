/*
 * Turns one shape block into a `p:sp` element. `exportShape` settles defaults first, then
 * `canHoldText` picks one of two paths: a figure gets a fill, an optional border and a text body,
 * while a line gets no fill, a stroke with two ends and no text. Both paths share `geometry`,
 * which maps the shape's type to a preset or to a path drawn in pixels. The pieces of `p:spPr`
 * come in the order the format's schema asks for, so a new one can't be put just anywhere.
 */
import type { ExportContext } from "app/import-export/pptx-exporter/context";
import {
  angle,
  clickAction,
  EMU_PER_INCH,
  EMU_PER_POINT,
  effects,
  emu,
  fill,
  identity,
  NO_FILL,
  NO_OUTLINE,
  outline,
  pixelSize,
  pixelsToPoints,
  presetGeometry,
  shadowEffect,
  solidFill,
  transform,
  WHOLE,
} from "app/import-export/pptx-exporter/drawing";
import { pathGeometry } from "app/import-export/pptx-exporter/paths";
import { anchorOf, paragraphsXml, textBody } from "app/import-export/pptx-exporter/text";
import { type Content, el, val, wrap } from "app/import-export/pptx-exporter/xml";
import { over } from "lib/collections";
import { center, isFlippedY, rectHeight, rectWidth } from "lib/geometry";
import { clamp } from "lib/number";
import { canHoldText, isEndpointLine, withDefaults } from "model/block/core";
import { linePath, normalizeLine } from "model/block/line";
import { customPath, pathViewBox } from "model/block/outline";
import { blockStyle } from "model/theme/core";
import type { LineMarker, ShapeBlock } from "model/types";

/**
 * A marker without an entry, "none" and undefined among them, looks up as undefined, which
 * `lineProperties` turns into "none".
 */
const ARROWS = new Map<LineMarker | undefined, string>([
  ["arrow", "triangle"],
  ["arrow-alt", "arrow"],
  ["circle", "oval"],
  ["dot", "oval"],
  ["bar", "diamond"],
]);
const DASHES = new Map<ShapeBlock["strokeStyle"], string>([
  ["dashed", "sysDash"],
  ["dotted", "sysDot"],
]);

function geometry(block: ShapeBlock): string {
  const { shapeType, frame, cornerRadius } = block;
  const size = pixelSize(frame);
  const { width, height } = size;
  /** Presets measure their parts against the shorter side. */
  const share = (length: number) => (length / (Math.min(width, height) || 1)) * WHOLE;
  // Length of a pointed end: half the height, but at most a third of the width. In a box of 300 by
  // 100 px it is 50 px, half the shorter side, so `tip` is half of `WHOLE`.
  const tip = share(Math.min(height / 2, width / 3));
  switch (shapeType) {
    case "rectangle": {
      if (!cornerRadius) return presetGeometry("rect");
      // Scales with the smaller of the frame's two fractions, not with the shorter side in pixels:
      // a radius of 0.5 on a frame 0.4 wide and 0.2 high gives 4.5 * 0.5 * 0.2 = 0.45 inches.
      // Dividing by `emu(1)` then brings inches to pixels for `share`, and the clamp stops at half
      // the shorter side, where two corners meet.
      const inches = 4.5 * cornerRadius * Math.min(rectWidth(frame), rectHeight(frame));
      return presetGeometry("roundRect", { adj: clamp(share((inches * EMU_PER_INCH) / emu(1)), 0, WHOLE / 2) });
    }
    case "ellipse":
    case "triangle":
      return presetGeometry(shapeType);
    case "basic-polygon":
      return presetGeometry("diamond");
    case "star":
      return presetGeometry("star5", { adj: 27_500, hf: 105_146, vf: 110_557 });
    case "button-shape":
      return presetGeometry("upArrow", { adj1: 0.4 * WHOLE, adj2: share(height / 2) });
    case "wide-shape-1":
      return presetGeometry("homePlate", { adj: tip });
    case "wide-shape-2":
      return presetGeometry("chevron", { adj: tip });
    case "wide-shape-3":
      return presetGeometry("parallelogram", { adj: tip });
    case "wide-shape-4":
      return presetGeometry("hexagon", { adj: tip, vf: 115_470 });
    case "custom-shape":
      return pathGeometry(customPath(block, size), pathViewBox(block));
    case "curved-line":
    case "angled-line":
    case "comment-line":
      // The path is made for this very size, so the view box has to be the same pixels.
      return pathGeometry(linePath(shapeType, size), [0, 0, width, height]);
    default:
      return presetGeometry("line");
  }
}

function lineEnds({ shapeType, markerStart, markerEnd }: ShapeBlock): readonly (LineMarker | undefined)[] {
  if (shapeType === "marker-line") return [markerStart, markerEnd];
  if (shapeType === "double-arrow-line2") return ["arrow", "arrow"];
  return shapeType === "arrow-line2" ? ["none", "arrow"] : [];
}

function lineProperties(block: ShapeBlock, paint: string): Content {
  const isBar = isEndpointLine(block);
  const [, middle] = center(block.frame);
  // A bar's height is its thickness: a frame 200 px wide and 6 px high becomes a flat line through
  // its middle, stroked 6 px thick.
  const frame = isBar ? { ...block.frame, yStart: middle, yEnd: middle } : block.frame;
  const thickness = isBar ? pixelSize(block.frame).height : (block.borderWidth ?? 1);
  const dash = block.shapeType === "marker-line" && DASHES.get(block.strokeStyle);
  // A shape without ends gives an empty list, so these defaults cover both a missing end and a
  // marker without an arrow.
  const [head = "none", tail = "none"] = lineEnds(block).map((marker) => ARROWS.get(marker));
  const ends = [el("a:headEnd", { type: head }), el("a:tailEnd", { type: tail })];
  return [
    transform({ ...block, frame }),
    geometry(block),
    NO_FILL,
    outline(pixelsToPoints(thickness), [paint, dash && val("a:prstDash", dash), ends]),
  ];
}

function figureProperties(block: ShapeBlock, paint: string, { theme }: ExportContext): Content {
  // An absent width counts as 1, but a width of 0 drops the outline even where `border` is set.
  const { border, borderWidth = 1 } = block;
  return [
    transform(block),
    geometry(block),
    fill(block.fillColor ?? theme.styles.shape.color, block.fillGradient, block.opacity),
    border && borderWidth ? outline(pixelsToPoints(borderWidth), paint) : NO_OUTLINE,
  ];
}

function shapeText(block: ShapeBlock, context: ExportContext): string {
  const { theme } = context;
  const { width, height } = pixelSize(block.frame);
  // Insets grow with the box, here 4 points per inch of width and 8.5 per inch of height: a box 2
  // inches square gets 8 points at the sides and 17 above and below.
  const margin = (pointsPerInch: number, side: number) => ((pointsPerInch * emu(side)) / EMU_PER_INCH) * EMU_PER_POINT;
  const [across, down] = [margin(4, width), margin(8.5, height)];
  // The block's own values lie over the theme's. Size 2 with a fit of 0.5 gives 1; `||` makes a
  // fit of 0 count as 1, like an absent one.
  const look = {
    ...over({ textColor: blockStyle(theme, block).textColor, paragraphSpacing: theme.paragraphSpacing }, block),
    fontSize: (block.fontSize ?? 1) * (block.textFit || 1),
  };
  const body = el("a:bodyPr", {
    // Other programs stand the text of such a shape on its head.
    rot: isFlippedY(block.frame) ? angle(180) : undefined,
    wrap: "square",
    lIns: across,
    tIns: down,
    rIns: across,
    bIns: down,
    anchor: anchorOf(block.verticalAlign),
  });
  return textBody(body, paragraphsXml(block.body, look, context));
}

export function exportShape(stored: ShapeBlock, context: ExportContext): string {
  const block = normalizeLine(withDefaults(stored));
  const isFigure = canHoldText(block.shapeType);
  const paint = solidFill(block.borderColor ?? context.theme.styles.shape.strokeColor, block.opacity);
  const name = identity(isFigure ? "Shape" : "Line", context, clickAction(block.link, context));
  return wrap(
    "p:sp",
    wrap("p:nvSpPr", name, el("p:cNvSpPr"), el("p:nvPr")),
    wrap(
      "p:spPr",
      isFigure ? figureProperties(block, paint, context) : lineProperties(block, paint),
      effects(shadowEffect(block.shadow)),
    ),
    isFigure && shapeText(block, context),
  );
}
