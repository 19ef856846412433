/*
 * Turns one shape element into the blocks that stand for it. `shapeToBlocks` reads place, text and
 * paint, and then sends the shape down one of three paths: lines, shapes that the editor has
 * itself, and shapes drawn as an SVG picture. What can't be drawn becomes a note. Blocks are
 * returned from bottom to top, so text that doesn't fit into its shape's own block always comes
 * after it.
 */
import { evaluate } from "app/import-export/importer/pptx/formulas";
import {
  type Area,
  type Box,
  boxOf,
  centeredBox,
  frameBetween,
  partOf,
  pixelSize,
  pointOf,
  shapeGeometry,
} from "app/import-export/importer/pptx/geometry";
import { elementLink } from "app/import-export/importer/pptx/links";
import { parseOutline } from "app/import-export/importer/pptx/outlines";
import {
  isInvisible,
  lineWidth,
  parseShapeProperties,
  type ShapeProperties,
  shapeAttributes,
} from "app/import-export/importer/pptx/paint";
import { pictureToBlocks } from "app/import-export/importer/pptx/pictures";
import { drawPreset, svgUrl } from "app/import-export/importer/pptx/presets";
import { textAttributes, textToBlocks, typefacesOf } from "app/import-export/importer/pptx/text";
import { parseTextBody, type TextBody } from "app/import-export/importer/pptx/text-body";
import type { ImportContext, ImportedBlock } from "app/import-export/importer/pptx/types";
import { unsupportedElement } from "app/import-export/importer/pptx/unsupported";
import { child, flag } from "app/import-export/importer/pptx/xml";
import type { Point } from "lib/geometry";
import { clamp } from "lib/number";
import { normalizeLine } from "model/block/line";
import { makeBlock } from "model/block/make";
import type { ShapeKind } from "model/types";

interface Shape extends ShapeProperties {
  readonly element: Element;
  readonly box: Box;
  readonly text?: TextBody;
}

/** The presets that the editor has shapes of its own for. */
const SHAPE_KINDS = new Map<string, ShapeKind>([
  ["rect", "rectangle"],
  ["roundRect", "rectangle"],
  ["flowChartProcess", "rectangle"],
  ["ellipse", "ellipse"],
  ["flowChartConnector", "ellipse"],
  ["triangle", "triangle"],
  ["diamond", "basic-polygon"],
  ["flowChartDecision", "basic-polygon"],
]);
/**
 * Kept out of `SHAPE_KINDS` because a line is placed by its two ends and not by a box.
 */
const LINES = ["line", "straightConnector1"];

/** Its one handle, in 100000ths. */
function adjustment({ adjustments }: Shape, usual: number): number {
  // Without a handle in the file the caller's usual value holds. The formula is evaluated with no
  // named values at hand.
  const formula = new Map(adjustments).get("adj");
  return formula === undefined ? usual : evaluate(formula, new Map());
}

function lineToBlocks({ box, line, shadow }: Shape, context: ImportContext): readonly ImportedBlock[] {
  if (!line) return [];
  // The ends of the box's diagonal, -1 for the top left and 1 for the bottom right, measured from
  // its centre. `pointOf` takes them to their place on the slide, and the division makes them
  // fractions of it.
  const end = (side: 1 | -1): Point => {
    const [x, y] = pointOf(box, [(side * box.size[0]) / 2, (side * box.size[1]) / 2]);
    return [x / context.slideSize.cx, y / context.slideSize.cy];
  };
  const [atStart, atEnd] = [line.headEnd === "triangle", line.tailEnd === "triangle"];
  // A single arrow points to the end of its line, so with an arrow at the start only the ends
  // change places.
  const [tail, head] = atStart && !atEnd ? [end(1), end(-1)] : [end(-1), end(1)];
  // The frame takes its corners crosswise: a tail at (0.1, 0.2) and a head at (0.5, 0.6) give a
  // frame from (0.1, 0.6) to (0.5, 0.2).
  const block = makeBlock(context.newId(), {
    type: "shape",
    shapeType: atStart && atEnd ? "double-arrow-line" : atStart || atEnd ? "arrow-line" : "plain-line",
    // Ours run from the bottom left to the top right.
    frame: frameBetween([tail[0], head[1]], [head[0], tail[1]]),
    borderColor: line.color,
    borderWidth: lineWidth(line, context),
    shadow,
  });
  return [{ block: normalizeLine(block) }];
}

function nativeToBlocks(shape: Shape, shapeType: ShapeKind, context: ImportContext): readonly ImportedBlock[] {
  const { element, box, text, preset } = shape;
  // Our shapes keep their text far from the edge, which doesn't suit what was made for the text's sake.
  const isTextBox = context.placeholder !== undefined || flag(child(element, "nvSpPr", "cNvSpPr"), "txBox") === true;
  // For a text box or a placeholder the words become a block of their own above the shape.
  const inside = isTextBox ? undefined : text;
  // One id for both forms of the shape, with and without words, since they are alternatives for
  // the same block.
  const id = context.newId();
  // Geometry and paint are spread after the text's attributes and so win over them. The usual
  // handle of a rounded rectangle gives a corner radius of 16667 / 50000, about a third; 50000 or
  // more gives the full 1.
  const blockWith = (words?: TextBody) =>
    makeBlock(id, {
      type: "shape",
      shapeType,
      cornerRadius: preset === "roundRect" ? clamp(adjustment(shape, 16_667) / 50_000, 0, 1) : undefined,
      link: elementLink(element, context),
      ...(words && textAttributes(words, context)),
      ...shapeGeometry(box, context.slideSize),
      ...shapeAttributes(shape, context),
    });
  const textOnTop = () => [{ block: blockWith() }, ...textToBlocks(text, box, context)];
  // The form with the words inside also carries `textOnTop`, a function that makes the other form
  // only when it is called.
  return inside ? [{ block: blockWith(inside), typefaces: typefacesOf(inside), textOnTop }] : textOnTop();
}

function drawnToBlocks(shape: Shape, context: ImportContext): readonly ImportedBlock[] {
  const { element, box, text, preset = "", line, shadow, freeForm } = shape;
  // Free forms are drawn only behind a slide. On the slide itself `isBehind` is false, so they
  // become a note below, with their text kept.
  const definition = freeForm ? context.isBehind && parseOutline(freeForm) : context.presets.get(preset);
  if (!definition) {
    const note = unsupportedElement(element, context, freeForm ? "custom-geometry" : "other", shape.fill.color);
    return [...note, ...textToBlocks(text, box, context)];
  }
  const drawing = drawPreset(definition, shape, pixelSize(box, context.slideSize), line ? lineWidth(line, context) : 0);
  // The pixels that one unit of the box takes up in each direction. The drawing's areas are in
  // pixels, and dividing by these brings them back into the box's units.
  const [perX, perY] = pixelSize({ ...box, size: [1, 1] }, context.slideSize);
  const part = ([left, top, right, bottom]: Area) =>
    partOf(box, [left / perX, top / perY, right / perX, bottom / perY]);
  // Placed by the bounds of the drawing, not by the box, as the two may differ.
  const block = makeBlock(context.newId(), {
    type: "image",
    url: svgUrl(drawing.svg),
    link: elementLink(element, context),
    shadow,
    ...shapeGeometry(part(drawing.bounds), context.slideSize),
  });
  return [{ block, drawing: drawing.svg }, ...textToBlocks(text, part(drawing.textArea), context)];
}

/** Of a shape, a connector, a text box or a placeholder with text. */
export function shapeToBlocks(element: Element, context: ImportContext): readonly ImportedBlock[] {
  const [box, text] = [boxOf(element, context), parseTextBody(element, context)];
  // Words without a place are still words.
  if (!box) return textToBlocks(text, centeredBox(context.slideSize, 0.8), context);
  // An empty placeholder shows only while a slide is being edited.
  if (context.placeholder && !text) return [];
  // A shape filled with a picture is handled as a picture, before its paint is looked at, with any
  // text above it.
  if (child(element, "spPr", "blipFill"))
    return [...pictureToBlocks(element, context), ...textToBlocks(text, box, context)];
  const shape: Shape = { ...parseShapeProperties(element, context), element, box, text };
  const { preset = "", freeForm } = shape;
  // With nothing to see, or no outline to draw, only the text is left.
  if (isInvisible(shape) || (!preset && !freeForm)) return textToBlocks(text, box, context);
  if (LINES.includes(preset)) return [...lineToBlocks(shape, context), ...textToBlocks(text, box, context)];
  // A triangle's handle places its tip, and 50000 is the middle. The editor's own triangle is used
  // only for that; any other is drawn as a picture.
  const isLopsided = preset === "triangle" && adjustment(shape, 50_000) !== 50_000;
  const kind = isLopsided ? undefined : SHAPE_KINDS.get(preset);
  return kind ? nativeToBlocks(shape, kind, context) : drawnToBlocks(shape, context);
}
