/*
 * Draws a map with contour lines, sea, railway lines and stops. The land is built once when the
 * module loads, and a call adds the given ways on top of it.
 */
import { type Drawing, drawing, type Hex } from "backend/seed/compose";
import type { Point } from "lib/geometry";

export interface Way {
  readonly color: Hex;
  /** From the junction to the coast. */
  readonly points: readonly Point[];
}

/**
 * A closed line of 48 points. Two sine waves push the radius in and out by at most 23 per cent,
 * and turn shifts the bumps, so the rings are not plain copies of one another.
 */
function contour([x, y]: Point, radius: number, turn: number): string {
  const points = Array.from({ length: 48 }, (_, index) => {
    const angle = (index / 24) * Math.PI;
    const reach = radius * (1 + 0.16 * Math.sin(angle * 2 + turn) + 0.07 * Math.sin(angle * 5 + turn * 2));
    return `${Math.round(x + reach * 1.25 * Math.cos(angle))} ${Math.round(y + reach * Math.sin(angle))}`;
  });
  return `M${points.join("L")}z`;
}

const contours = [
  ...[90, 160, 230, 300, 370, 440, 510, 580].map((radius) => contour([560, 760], radius, 1 + radius / 900)),
  ...[70, 130, 190, 250].map((radius) => contour([1180, 190], radius, 2.4 + radius / 700)),
].join("");

const land = `<path d="M0 0h1920v1080H0z" fill="#dfe3b8"/>
  <path d="${contours}" fill="none" stroke="#bcc48c" stroke-width="5" stroke-linejoin="round"/>
  <path d="M1920 0h-300c-60 120 40 200-30 330s-150 150-120 300 130 160 90 270-60 120-40 180h400z" fill="#0e6472"/>
  <path d="M1920 0h-210c-50 130 50 220-20 350s-140 150-110 290 130 170 100 270-50 110-40 170h280z" fill="#0b5260"/>`;

/**
 * The wide pale stroke comes first and leaves an edge of 9 on both sides of the coloured one.
 */
function track({ color, points }: Way): string {
  return `<g fill="none" stroke-linejoin="round">
    <path d="M${points.join("L")}" stroke="#eff0dc" stroke-width="40"/>
    <path d="M${points.join("L")}" stroke="${color}" stroke-width="22" stroke-linecap="round"/></g>`;
}

const halt = ([x, y]: Point) => `<circle cx="${x}" cy="${y}" r="19" fill="#fff" stroke="#1d2b2a" stroke-width="11"/>`;

export function contourMap(ways: readonly Way[]): Drawing {
  // The last point, at the coast, gets no circle.
  const halts = ways.flatMap(({ points }) => points.slice(0, -1));
  return drawing([0, 0, 1920, 1080], land + ways.map(track).join("") + halts.map(halt).join(""));
}
