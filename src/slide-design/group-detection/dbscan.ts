/*
 * Groups points that are linked by chains of near neighbours and reports the rest as noise. It
 * compares every pair of points, so the work grows with the square of their number.
 */
import { distance } from "lib/geometry";

export interface ClusterOptions {
  readonly radius: number;
  /** Within the radius of a point that carries a cluster, itself included. */
  readonly minPoints: number;
}

/** Clusters by density; indices of the points. */
export function dbscan(
  points: readonly (readonly number[])[],
  { radius, minPoints }: ClusterOptions,
): { readonly clusters: readonly (readonly number[])[]; readonly noise: readonly number[] } {
  const indices = [...points.keys()];
  const neighbours = points.map((point) => indices.filter((index) => distance(point, points[index] ?? []) <= radius));
  // Points with too few neighbours reach nobody: they can join a cluster but not extend it.
  const reachOf = (index: number) => ((neighbours[index]?.length ?? 0) >= minPoints ? (neighbours[index] ?? []) : []);
  const placed = new Set<number>();
  const clusters: number[][] = [];
  for (const start of indices) {
    if (placed.has(start) || reachOf(start).length === 0) continue;
    const cluster = new Set([start]);
    // A Set's loop also visits members added meanwhile, so the cluster grows until nothing new is
    // in reach.
    for (const member of cluster) {
      placed.add(member);
      for (const index of reachOf(member)) if (!placed.has(index)) cluster.add(index);
    }
    clusters.push([...cluster]);
  }
  return { clusters, noise: indices.filter((index) => !placed.has(index)) };
}
