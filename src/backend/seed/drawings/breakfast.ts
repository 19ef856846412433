// Seen from above, each in a square of 480.
import { drawing } from "backend/seed/compose";

/**
 * The rim fills the whole square and shows as a band 44 wide around the inner disc.
 */
const plate = (rim: string) =>
  `<circle cx="240" cy="240" r="240" fill="${rim}"/><circle cx="240" cy="240" r="196" fill="#fffaf0"/>`;

/**
 * The ellipse turns about a point 120 below its own centre, so different turns spread the folds
 * like a fan. Negative turns lean to the left.
 */
function fold(turn: number, halfWidth: number, halfLength: number, fill: string): string {
  return `<ellipse cx="240" cy="210" rx="${halfWidth}" ry="${halfLength}" fill="${fill}" transform="rotate(${turn} 240 330)"/>`;
}

/**
 * Painted from the tips inwards, so the larger folds overlap the smaller ones and the upright
 * middle one lies on top.
 */
const croissant = `${plate("#c8372d")}
  ${[-78, 78].map((turn) => fold(turn, 40, 30, "#b5651f")).join("")}
  ${[-56, 56].map((turn) => fold(turn, 40, 50, "#cc7d2a")).join("")}
  ${[-30, 30].map((turn) => fold(turn, 46, 70, "#e09a3c")).join("")}${fold(0, 48, 86, "#f0b657")}`;

/**
 * A second disc of the same size covers the plate's cream and leaves its rim.
 */
const egg = `${plate("#2f6f73")}<circle cx="240" cy="240" r="196" fill="#bfdcd6"/>
  <path d="M120 200c8-70 80-104 136-88 44 12 52 38 88 60 50 32 40 104-8 132-34 20-44 66-104 66-44 0-56-36-86-58-34-24-30-74-26-112z" fill="#fff"/>
  <circle cx="244" cy="236" r="62" fill="#f7a21b"/>
  <path d="M208 226a38 38 0 0 1 28-28" fill="none" stroke="#ffe1a0" stroke-width="12" stroke-linecap="round"/>`;

/**
 * The handle comes before the cup, which hides its inner end.
 */
const coffee = `<circle cx="240" cy="240" r="240" fill="#f2c9a0"/>
  <rect x="330" y="210" width="124" height="60" rx="30" fill="#fffaf0" transform="rotate(35 240 240)"/>
  <circle cx="240" cy="240" r="150" fill="#fffaf0"/><circle cx="240" cy="240" r="124" fill="#43241a"/>
  <path d="M244 180a60 60 0 1 0 58 76 48 48 0 0 1-58-76z" fill="#f2c9a0"/>`;

/**
 * The dishes stay bare markup until here, so the tray can reuse them inside its own transforms.
 */
const square = (markup: string) => drawing([0, 0, 480, 480], markup);

export const dishes = { croissant: square(croissant), egg: square(egg), coffee: square(coffee) };

/**
 * Transforms apply from right to left: the croissant is turned about its centre, enlarged to 576
 * and then moved. The egg runs past the right and bottom edges on purpose of the layout, at 996
 * and 1136.
 */
export const breakfastTray = drawing(
  [0, 0, 960, 1080],
  `<g transform="translate(60 40) scale(1.2) rotate(-18 240 240)">${croissant}</g>
  <g transform="translate(420 560) scale(1.2)">${egg}</g>
  <g transform="translate(40 680) scale(.7)">${coffee}</g>
  <circle cx="800" cy="330" r="110" fill="#fffaf0"/><circle cx="800" cy="330" r="84" fill="#c8372d"/>
  <path d="M750 316a52 52 0 0 1 36-36" fill="none" stroke="#e9877a" stroke-width="12" stroke-linecap="round"/>`,
);
