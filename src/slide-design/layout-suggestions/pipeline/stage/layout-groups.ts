/*
 * Splits slides into groups of like layout in three passes, each dividing only what the one before
 * left together. The first compares how many blocks of each type there are, the second a signature
 * of each block's kind and the cell of a three-by-three grid that holds its centre, the last
 * clusters the summed frame edges by density. A group of one skips the later passes.
 */
import { groupBy } from "lib/collections";
import { center, distance } from "lib/geometry";
import type { Block } from "model/types";
import { blockKind, typeCounts } from "slide-design/blocks";
import { dbscan } from "slide-design/group-detection/dbscan";
import type { FlatSlide } from "slide-design/slides";

/** A border belongs to the third before it. */
const thirdOf = (position: number) => (position < 0 ? -1 : [1 / 3, 2 / 3, 1].findIndex((end) => position <= end));

function gridSignature({ children }: FlatSlide): string {
  const fromCorner = ({ frame }: Block) => distance(center(frame), [0, 0]);
  const cellOf = ({ frame }: Block) => {
    const thirds = center(frame).map(thirdOf);
    // A centre at 1.2 gets -1 as well, since findIndex finds no third for it.
    return thirds.includes(-1) ? "outside" : thirds.join("/");
  };
  return children
    .toSorted((a, b) => fromCorner(a) - fromCorner(b))
    .map((block) => `${cellOf(block)} ${blockKind(block)}`)
    .join();
}

function clusters(slides: readonly FlatSlide[]): readonly (readonly FlatSlide[])[] {
  const edges = ["xStart", "xEnd", "yStart", "yEnd"] as const;
  const points = slides.map(({ children }) =>
    edges.map((edge) => children.reduce((sum, { frame }) => sum + frame[edge], 0)),
  );
  const found = dbscan(points, { radius: 0.5, minPoints: 2 });
  // A slide that the clustering leaves as noise becomes a group of its own.
  return [...found.clusters, ...found.noise.map((index) => [index])].map((indices) =>
    slides.filter((_, index) => indices.includes(index)),
  );
}

/** Slides that are laid out alike, each group in the order given. */
export function layoutGroups(slides: readonly FlatSlide[]): readonly (readonly FlatSlide[])[] {
  return [...groupBy(slides, ({ children }) => Object.entries(typeCounts(children)).sort().join()).values()]
    .flatMap((group) => (group.length > 1 ? [...groupBy(group, gridSignature).values()] : [group]))
    .flatMap((group) => (group.length > 1 ? clusters(group) : [group]));
}
