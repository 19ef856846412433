import { type Box, flatten, type Nested } from "backend/seed/compose/draft";
import { line, type Paint, themed } from "backend/seed/compose/shapes";
import type { Part } from "backend/seed/templates/kit/page";

/** What is left of a slide under its `topic`. */
export const stage: Box = [120, 340, 1680, 620];

type Draw<Item> = (item: Item, cell: Box, index: number) => Nested<Part>;

/** Equal cells, row by row. What is drawn into one belongs together, and the annotations say so. */
export function grid<const Item>(box: Box, across: number, gap: number, items: readonly Item[], draw: Draw<Item>) {
  const [left, top, width, height] = box;
  const [stepX, stepY] = [(width + gap) / across, (height + gap) / Math.ceil(items.length / across)];
  return items.flatMap((item, index) => {
    const [x, y] = [left + (index % across) * stepX, top + Math.floor(index / across) * stepY];
    const parts = flatten<Part>(draw(item, [x, y, stepX - gap, stepY - gap], index));
    return parts.map((part): Part => ({ ...part, repeats: { series: items, index } }));
  });
}

export function columns<const Item>(box: Box, gap: number, items: readonly Item[], draw: Draw<Item>) {
  return grid(box, items.length, gap, items, draw);
}

export function rows<const Item>(box: Box, gap: number, items: readonly Item[], draw: Draw<Item>) {
  return grid(box, 1, gap, items, draw);
}

export function inset([left, top, width, height]: Box, by: number): Box {
  return [left + by, top + by, width - 2 * by, height - 2 * by];
}

/** A line along the top of the box: faint in the style's colour, or solid in its own. */
export function rule([left, top, width]: Box, color: Paint = themed, thickness = 2): Part {
  return line([left, top], [left + width, top], color, thickness, color ? {} : { opacity: 0.3 });
}
