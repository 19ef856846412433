import type { Line } from "app/import-export/importer/pptx/paint";
import type { Segment } from "app/import-export/importer/pptx/presets";
import type { Point } from "lib/geometry";

/** In widths of their line, of which a thin one counts as this many px. */
const LENGTH = 3;
const LEAST_WIDTH = 3;

/** At the first of the points: its tip and corners, and where the line meets it. */
function arrowhead([tip, ...line]: readonly Point[], lineWidth: number) {
  const next = tip && line.find(([x, y]) => Math.hypot(x - tip[0], y - tip[1]) > 1);
  if (!next) return undefined;
  const distance = Math.hypot(next[0] - tip[0], next[1] - tip[1]);
  const length = LENGTH * Math.max(lineWidth, LEAST_WIDTH);
  const [x, y] = [((next[0] - tip[0]) / distance) * length, ((next[1] - tip[1]) / distance) * length];
  const foot: Point = [tip[0] + x, tip[1] + y];
  const corners: readonly Point[] = [tip, [foot[0] - y / 2, foot[1] + x / 2], [foot[0] + y / 2, foot[1] - x / 2]];
  return { corners, foot };
}

const endingAt = ({ letter, points }: Segment, end: Point): Segment => ({ letter, points: points.with(-1, end) });

/** An open line, as far as its arrowheads leave it, and these. */
export function withArrowheads(
  segments: readonly Segment[],
  line: Line,
  lineWidth: number,
): { readonly segments: readonly Segment[]; readonly heads: readonly (readonly Point[])[] } {
  const [first, last] = [segments[0], segments.at(-1)];
  if (!first || !last || last === first || last.letter === "Z") return { segments, heads: [] };
  const points = segments.flatMap((segment) => segment.points);
  const start = line.headEnd === "triangle" ? arrowhead(points, lineWidth) : undefined;
  const end = line.tailEnd === "triangle" ? arrowhead(points.toReversed(), lineWidth) : undefined;
  return {
    segments: [
      start ? endingAt(first, start.foot) : first,
      ...segments.slice(1, -1),
      end ? endingAt(last, end.foot) : last,
    ],
    heads: [start, end].flatMap((head) => (head ? [head.corners] : [])),
  };
}
