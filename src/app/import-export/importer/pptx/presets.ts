// The shapes that the file format knows by name, drawn as SVG.
import { withArrowheads } from "app/import-export/importer/pptx/arrowheads";
import { rgba } from "app/import-export/importer/pptx/colors";
import {
  type Environment,
  environmentOf,
  type Guide,
  operand,
  toRadians,
} from "app/import-export/importer/pptx/formulas";
import type { Area } from "app/import-export/importer/pptx/geometry";
import type { Fill, ShapeProperties } from "app/import-export/importer/pptx/paint";
import { read } from "lib/codec/edn";
import { type Point, pointsBounds, roundTo } from "lib/geometry";
import { fetchText } from "lib/net/fetch";
import type { Color, Gradient } from "model/types";

export interface PresetPath {
  /**
   * A letter and its operands, numbers or names of guides: "M l t". M, L, Q, C and Z are those of SVG; A is an arc from
   * the current point, by its two radii, the angle at which it starts and the angle that it sweeps.
   */
  readonly commands: readonly string[];
  /** Of the path's own coordinates; without them these are the shape's. */
  readonly w?: number;
  readonly h?: number;
  readonly fill: "norm" | "none" | keyof typeof SHADES;
  readonly stroke: boolean;
}

export interface PresetDefinition {
  readonly guides: readonly Guide[];
  /** Left, top, right and bottom, as operands. */
  readonly textRect?: readonly string[];
  readonly paths: readonly PresetPath[];
}

export type PresetDefinitions = ReadonlyMap<string, PresetDefinition>;

/** Areas are px from the shape's top left corner. */
export interface Drawing {
  readonly svg: string;
  /** What it covers: the tail of a callout, for one, lies outside its shape. */
  readonly bounds: Area;
  readonly textArea: Area;
}

/** How far the face of a solid figure is mixed with white, or with black. */
const SHADES = { lighten: 0.4, lightenLess: 0.2, darkenLess: -0.2, darken: -0.4 };
/** Pieces so short can be told by their ends, also where they reach farthest. */
const ARC_PIECE = Math.PI / 4;

export function parsePresetDefinitions(edn: string): PresetDefinitions {
  return new Map(read(edn) as readonly (readonly [string, PresetDefinition])[]);
}

export async function loadPresetDefinitions(): Promise<PresetDefinitions> {
  return parsePresetDefinitions(await fetchText("pptx-preset-shapes.edn"));
}

export interface Segment {
  readonly letter: string;
  readonly points: readonly Point[];
}

/** As cubic curves. The file's angles are those seen from the centre, which on an ellipse are not its parameter's. */
function arc([x, y]: Point, [radiusX = 0, radiusY = 0, start = 0, swing = 0]: readonly number[]): readonly Segment[] {
  function parameter(angle: number): number {
    const turned = Math.atan2(radiusX * Math.sin(angle), radiusY * Math.cos(angle));
    return turned + 2 * Math.PI * Math.round((angle - turned) / (2 * Math.PI));
  }
  const from = parameter(toRadians(start));
  const sweep = parameter(toRadians(start + swing)) - from;
  const count = Math.min(Math.ceil(Math.abs(sweep) / ARC_PIECE - 1e-9), 16);
  const reach = (4 / 3) * Math.tan(sweep / count / 4);
  function at(piece: number, along = 0): Point {
    const angle = from + (sweep * piece) / count;
    return [
      x + radiusX * (Math.cos(angle) - Math.cos(from) - along * Math.sin(angle)),
      y + radiusY * (Math.sin(angle) - Math.sin(from) + along * Math.cos(angle)),
    ];
  }
  return Array.from({ length: count }, (_, piece) => ({
    letter: "C",
    points: [at(piece, reach), at(piece + 1, -reach), at(piece + 1)],
  }));
}

function segmentsOf(path: PresetPath, environment: Environment, [width, height]: Point): readonly Segment[] {
  const segments: Segment[] = [];
  let [first, current]: [Point, Point] = [
    [0, 0],
    [0, 0],
  ];
  for (const command of path.commands) {
    const [letter = "", ...operands] = command.split(" ");
    // A shape without width or height divides by 0.
    const values = operands
      .map((token) => operand(token, environment))
      .map((value) => (Number.isFinite(value) ? value : 0));
    const points = values.flatMap((x, index): Point[] => (index % 2 === 0 ? [[x, values[index + 1] ?? 0]] : []));
    segments.push(...(letter === "A" ? arc(current, values) : [{ letter, points }]));
    current = segments.at(-1)?.points.at(-1) ?? first;
    if (letter === "M") first = current;
  }
  const scaled = ([x, y]: Point): Point => [path.w ? (x * width) / path.w : x, path.h ? (y * height) / path.h : y];
  return segments.map(({ letter, points }) => ({ letter, points: points.map(scaled) }));
}

function shaded({ r, g, b, a }: Color, by: number): Color {
  const mixed = (channel: number) => Math.round(channel + by * (by > 0 ? 255 - channel : channel));
  return { r: mixed(r), g: mixed(g), b: mixed(b), a };
}

/** Equal ones may share a name when drawings are joined. */
const gradientId = ({ start, stop, angle }: Gradient) =>
  [rgba(start), rgba(stop ?? start), angle].join().replace(/\W+/g, "-");

function fillOf(mode: PresetPath["fill"], { color, gradient }: Fill): string {
  if (mode === "none") return "transparent";
  if (mode !== "norm") return rgba(shaded(color, SHADES[mode]));
  return gradient ? `url(#${gradientId(gradient)})` : rgba(color);
}

function gradientElement({ gradient }: Fill): string {
  if (!gradient) return "";
  const stops = [gradient.start, gradient.stop].map(
    (color, offset) => `<stop offset="${offset}" stop-color="${rgba(color)}"/>`,
  );
  return `<linearGradient id="${gradientId(gradient)}" gradientTransform="rotate(${gradient.angle - 90} .5 .5)">${stops.join("")}</linearGradient>`;
}

const numbers = (values: readonly number[]) => values.map((value) => roundTo(value, 2)).join(" ");

export const svgUrl = (svg: string): string => `data:image/svg+xml;base64,${btoa(svg)}`;

/** With the arrowheads of an open line. `points`: all that it reaches. */
function drawPath(
  path: PresetPath,
  plain: readonly Segment[],
  { fill, line }: Pick<ShapeProperties, "fill" | "line">,
  strokeWidth: number,
): { readonly svg: string; readonly points: readonly Point[] } {
  const stroked = path.stroke ? line : undefined;
  const { segments, heads } = stroked ? withArrowheads(plain, stroked, strokeWidth) : { segments: plain, heads: [] };
  const color = stroked && rgba(stroked.color);
  const stroke = color ? `stroke-width="${strokeWidth}" stroke="${color}"` : 'stroke-width="0"';
  const data = segments.map(({ letter, points }) => letter + numbers(points.flat())).join(" ");
  const triangles = heads.map((corners) => `<polygon fill="${color}" points="${numbers(corners.flat())}"/>`);
  return {
    svg: `<path fill="${fillOf(path.fill, fill)}" ${stroke} d="${data}"/>${triangles.join("")}`,
    points: [...segments.flatMap(({ points }) => points), ...heads.flat()],
  };
}

/** `size` and `strokeWidth` are px. */
export function drawPreset(
  { guides, paths, textRect = ["l", "t", "r", "b"] }: PresetDefinition,
  { adjustments, fill, line }: ShapeProperties,
  size: Point,
  strokeWidth: number,
): Drawing {
  const environment = environmentOf(guides, adjustments, size);
  // Some shapes name their lines before the face that would cover them.
  const ordered = paths.toSorted((a, b) => Number(a.fill === "none") - Number(b.fill === "none"));
  const drawn = ordered.map((path) => drawPath(path, segmentsOf(path, environment, size), { fill, line }, strokeWidth));
  const reached = drawn.flatMap(({ points }) => points);
  const { xStart = 0, yStart = 0, xEnd = 0, yEnd = 0 } = pointsBounds([[0, 0], size, ...reached]) ?? {};
  const [left, top] = [xStart - strokeWidth, yStart - strokeWidth];
  const [width, height] = [xEnd + strokeWidth - left, yEnd + strokeWidth - top];
  const root = `xmlns="http://www.w3.org/2000/svg" width="${width.toFixed(2)}" height="${height.toFixed(2)}" viewBox="${numbers([left, top, width, height])}"`;
  const [l = 0, t = 0, r = 0, b = 0] = textRect.map((token) => operand(token, environment));
  return {
    svg: `<svg ${root} fill-rule="evenodd" stroke-linejoin="round">${gradientElement(fill)}${drawn.map(({ svg }) => svg).join("")}</svg>`,
    bounds: [left, top, left + width, top + height],
    textArea: [l, t, r, b],
  };
}
