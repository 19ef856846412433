// Films the hint beside "Layout ideas": one slide's picture and words, moving through four layouts.
// Run: npx tsx scripts/videos/layout-ideas.ts
import { mkdirSync, writeFileSync } from "node:fs";
import { resolve } from "node:path";
import { launchBrowser } from "tests/support/browser";
import { film } from "./film";

const [width, height] = [448, 252];
const SECONDS_EACH = 1.5;
/** Of each layout's time, the last part is spent on the way to the next. */
const MOVING = 0.35;

/** The picture's left, top, width and height, then the left and top of the words. */
const layouts = [
  [236, 28, 184, 196, 32, 92],
  [0, 0, 448, 150, 32, 168],
  [0, 0, 220, 252, 252, 92],
  [32, 112, 384, 116, 32, 28],
];

function draw(time: number): string {
  const index = Math.floor(time / SECONDS_EACH);
  const way = Math.max(0, time / SECONDS_EACH - index - 1 + MOVING) / MOVING;
  const [from = [], to = []] = [layouts[index], layouts[(index + 1) % layouts.length]];
  const [x, y, w, h, left, top] = from.map((at, i) => at + (((to[i] ?? at) - at) * (1 - Math.cos(Math.PI * way))) / 2);
  return `<rect width="${width}" height="${height}" fill="#fff1dc"/>
    <svg x="${x}" y="${y}" width="${w}" height="${h}" viewBox="0 0 448 252" preserveAspectRatio="xMidYMid slice">
      <rect width="448" height="252" fill="#ffc9a8"/><circle cx="250" cy="116" r="46" fill="#ee4b26"/>
      <path d="M0 150c70-40 130-20 200 0s160-24 248 0v102H0z" fill="#b6492f"/>
      <path d="M0 186c120-34 240 22 448-14v80H0z" fill="#0f3b35"/>
    </svg>
    <g transform="translate(${left} ${top})" fill="#0f3b35">
      <rect width="140" height="20" rx="5"/>
      <rect y="36" width="164" height="8" rx="4" opacity=".4"/><rect y="54" width="116" height="8" rx="4" opacity=".4"/>
    </g>`;
}

const folder = resolve(import.meta.dirname, "../../resources/public/videos/slide-suggestions");
const measures = { width, height, aspectRatio: width / height, duration: layouts.length * SECONDS_EACH, frameRate: 25 };
const browser = await launchBrowser();
try {
  mkdirSync(folder, { recursive: true });
  writeFileSync(
    `${folder}/suggestions-hint.mp4`,
    await film(browser, { viewBox: `0 0 ${width} ${height}`, draw }, measures, "mp4"),
  );
} finally {
  await browser.close();
}
