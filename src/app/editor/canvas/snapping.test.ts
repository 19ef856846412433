/*
 * Checks which guides a frame or point snaps to, and how guides on one line are joined for
 * drawing.
 */
import { extendGuides, snapPoint, snapRect } from "app/editor/canvas/snapping";
import { expect, it } from "vitest";

const column = (xStart: number, xEnd: number, yStart = 0.6) => ({ xStart, xEnd, yStart, yEnd: yStart + 0.05 });
const moving = column(0.2, 0.3, 0.2);
const distance = [0.004, 0.004] as const;

// The left edge is at 0.2. Offsets -0.0008 and 0.0005 lie more than 0.001 apart, so only the
// nearer stays; 0.0005 and 0.0012 stay together.
it.each([
  ["the nearer of two that different moves reach", [column(0.1992, 0.4), column(0.2005, 0.4)], [0.2005]],
  ["both that one move reaches", [column(0.2005, 0.4), column(0.2012, 0.4)], [0.2005, 0.2012]],
  ["edges before the centre, of a mirrored frame too", [column(0.3, 0.2)], [0.2, 0.3, 0.25]],
  ["one at the tolerance, and none beyond", [column(0.204, 0.4), column(0.1959, 0.4)], [0.204]],
])("snaps to %s", (_, targets, positions) => {
  expect(snapRect(moving, targets, { distance })[0].map(({ position }) => position)).toEqual(positions);
});

it("gives a point one guide on each axis", () => {
  // The first column's centre and the second's left edge are both at 0.2; the edge wins because
  // edges are listed first.
  const [xs, ys] = snapPoint([0.201, 0.001], [column(0.1, 0.3), column(0.2, 0.4)], distance);
  expect([...xs, ...ys].map(({ line, type }) => `${type} ${line}`)).toEqual(["block left", "slide top"]);
});

it("draws one line from the moved frame to the farthest that shares it", () => {
  const [xs] = snapRect(moving, [column(0.2, 0.4, 0.8), column(0.2, 0.45, 0.05)], { distance });
  // The two targets span 0.8 to 0.85 and 0.05 to 0.1.
  expect(extendGuides(moving, xs).map(({ extent }) => extent)).toEqual([[0.05, expect.closeTo(0.85)]]);
});
