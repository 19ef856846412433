/*
 * Draws two scenes in the house colours: a night train on a viaduct, and a cup by a carriage
 * window. Both are painted from back to front.
 */
import { drawing } from "backend/seed/compose";
import { house } from "backend/seed/decks/house";

const { cream, pine, deep, red, gold, peach } = house;
const unlit = "#2c5a52";

/**
 * Eleven openings 140 wide, 176 apart, so the piers are 36 wide and the last opening ends at 1920.
 * The even-odd fill turns them into holes that show the hills behind.
 */
const arches = Array.from({ length: 11 }, (_, index) => `M${20 + index * 176} 1080V820a70 70 0 0 1 140 0v260z`).join(
  "",
);

const pane = (x: number, fill: string) => `<rect x="${x}" y="632" width="34" height="30" rx="6" fill="${fill}"/>`;

/**
 * The numbers in lit are window positions from 0 to 5. The floor is at 704, the top of the
 * viaduct.
 */
function carriage(x: number, lit: readonly number[]): string {
  const panes = Array.from({ length: 6 }, (_, index) => pane(x + 24 + index * 49, lit.includes(index) ? gold : unlit));
  return `<rect x="${x}" y="612" width="330" height="92" rx="16" fill="${deep}"/>
    <path d="M${x} 676h330v8H${x}z" fill="${red}"/>${panes.join("")}`;
}

/**
 * Carriages start 342 apart, which leaves 12 between them, and the first begins beyond the left
 * edge.
 */
export const viaduct = drawing(
  [0, 0, 1920, 1080],
  `<path d="M0 0h1920v1080H0z" fill="${peach}"/>
  <circle cx="1350" cy="520" r="250" fill="${red}"/>
  <path d="M0 620c170-90 330-120 520-60 180 56 300 20 470-40 230-80 420-30 930 90v470H0z" fill="#f08a5d"/>
  <path d="M0 720c240-70 420-60 640-10 260 60 420 10 640-50 220-58 420-30 640 40v380H0z" fill="#b6492f"/>
  ${carriage(-150, [1, 2, 4])}${carriage(192, [0, 3, 5])}${carriage(534, [2, 3])}${carriage(876, [0, 1, 4])}
  <path d="M1218 628a16 16 0 0 1 16-16h150c66 0 108 40 124 92h-290z" fill="${deep}"/>
  <path d="M1218 676h280l5 8h-285z" fill="${red}"/>
  <path d="M1380 632h12c30 0 56 12 72 32h-84z" fill="${gold}"/>${pane(1244, unlit)}${pane(1293, unlit)}
  <path fill="${pine}" fill-rule="evenodd" d="M0 704h1920v376H0z${arches}"/>
  <path d="M0 704h1920v12H0z" fill="${deep}"/>`,
);

/**
 * The view is cut to the window's rounded shape. The frame comes afterwards and covers the cut
 * edge.
 */
export const coffeeByTheWindow = drawing(
  [900, 0, 1020, 1080],
  `<clipPath id="pane"><rect x="980" y="110" width="830" height="700" rx="120"/></clipPath>
  <path d="M900 0h1020v1080H900z" fill="${red}"/>
  <g clip-path="url(#pane)">
    <path d="M980 110h830v700H980z" fill="${peach}"/>
    <circle cx="1500" cy="560" r="190" fill="${gold}"/>
    <path d="M980 600c200-90 380-60 520 0s240 30 310-10v240H980z" fill="${pine}"/>
    <path d="M980 690c260-70 500 20 830-50v190H980z" fill="${deep}"/>
  </g>
  <rect x="980" y="110" width="830" height="700" rx="120" fill="none" stroke="${cream}" stroke-width="26"/>
  <path d="M900 850h1020v230H900zM1110 640h230v120a115 115 0 0 1-230 0z" fill="${cream}"/>
  <path d="M1336 680h34a44 44 0 0 1 0 88h-40" fill="none" stroke="${cream}" stroke-width="24"/>
  <rect x="1060" y="850" width="330" height="26" rx="13" fill="${gold}"/>
  <path d="M1180 590c-30-40 30-60 0-110M1260 590c-30-40 30-60 0-110" fill="none" stroke="${cream}" stroke-width="16" stroke-linecap="round"/>`,
);
