/*
 * Draws the portraits of the demonstration people as SVG text, from four colours and a hair cut
 * for each. `portraitSvg` looks up the two hair paths of the cut and paints them around the face.
 */
import type { DemoPerson } from "backend/seed/cast";

interface Portrait {
  readonly ground: string;
  readonly coat: string;
  readonly skin: string;
  readonly hair: string;
  /**
   * Taken from the keys of `cuts`, so a new cut is allowed here as soon as its pair of paths
   * stands there.
   */
  readonly cut: keyof typeof cuts;
}

/** What lies behind the head, and what lies over it. */
const cuts = {
  long: ["M16 28a16 16 0 0 1 32 0v24H16z", "M19 28a13 14 0 0 1 26 0q-11-1-16-8-3 6-10 8z"],
  bob: ["M16 28a16 16 0 0 1 32 0v13H16z", "M19 25a13 12 0 0 1 26 0z"],
  bun: ["M26 11a6 6 0 1 1 12 0 6 6 0 0 1-12 0z", "M19 29a13 15 0 0 1 26 0q-9-2-13-8-4 6-13 8z"],
  short: ["", "M19.500 28a12.500 14 0 0 1 25 0l-3-6h-19z"],
  swept: ["", "M19.500 29q-3-17 14-16 13 0 11 16l-3-8q-9 3-18 0z"],
};

/** Leyla has none, so that initials are seen too. */
export const portraits: Partial<Record<DemoPerson, Portrait>> = {
  mara: { ground: "#CFE8E4", coat: "#0B7A75", skin: "#F3C9A8", hair: "#B9692E", cut: "long" },
  tomas: { ground: "#FBE0CC", coat: "#C0501B", skin: "#8A5636", hair: "#1D1612", cut: "short" },
  mira: { ground: "#E9DAF3", coat: "#8A3FB5", skin: "#F0CFAE", hair: "#1F1A24", cut: "bob" },
  jonas: { ground: "#D9EBD5", coat: "#2E7D32", skin: "#F6D2B8", hair: "#D9A94E", cut: "swept" },
  bram: { ground: "#F6E7C1", coat: "#9A6700", skin: "#E6B48F", hair: "#77727A", cut: "swept" },
  petra: { ground: "#D2EAF1", coat: "#00748C", skin: "#D9A077", hair: "#4A2F24", cut: "bun" },
};

export function portraitSvg({ ground, coat, skin, hair, cut }: Portrait): string {
  // Later shapes cover earlier ones: ground, hair behind, coat, neck, face, hair over it, then
  // eyes and mouth. "short" and "swept" have an empty first path, which draws nothing.
  const [behind, over] = cuts[cut];
  // Paths count in a grid of 64 by 64, shown four times as large: the middle of the face, at 32
  // and 30, lands on pixel 128 and 120.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="0 0 64 64">
    <path d="M0 0h64v64H0z" fill="${ground}"/><path d="${behind}" fill="${hair}"/>
    <path d="M10 64q0-16 16-16h12q16 0 16 16z" fill="${coat}"/><path d="M27 38h10v11a5 5 0 0 1-10 0z" fill="${skin}"/>
    <ellipse cx="32" cy="30" rx="12" ry="13.500" fill="${skin}"/><path d="${over}" fill="${hair}"/>
    <path d="M27 30v1m10-1v1m-8.500 5.500q3.500 3 7 0" fill="none" stroke="#2A1D18" stroke-width="1.800" stroke-linecap="round"/>
  </svg>`;
}
