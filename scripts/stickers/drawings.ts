// The stickers that are drawn one by one.
import {
  around,
  blue,
  box,
  circle,
  coral,
  cream,
  dieCut,
  emoji,
  gold,
  green,
  ink,
  lettering,
  lilac,
  line,
  mint,
  moving,
  path,
  peach,
  pink,
  sky,
  sparkle,
  tilted,
  violet,
  white,
} from "./parts";

/**
 * Corners take turns between the outer radius of 200 and `inner`, so there are twice as many
 * corners as points. Index 0 is even and lies at the top, which makes one tip point straight up:
 * `star(5, 92)` has ten corners and starts at 256 56.
 */
const star = (points: number, inner: number) =>
  `M${around(points * 2, (index) => (index % 2 ? inner : 200)).join("L")}z`;

/** Each a list of strokes, in the order in which a hand draws them. */
export const strokes = {
  circle: ["M330 128C210 92 52 146 44 262c-7 98 130 140 246 124 110-15 190-76 178-150-12-76-140-112-262-84"],
  loops: [
    "M300 140C170 110 40 170 48 268c8 92 160 124 280 96 100-24 156-84 130-140-34-72-230-84-330-20-70 46-56 130 40 166",
  ],
  underline: ["M36 272c120-30 280-40 440-22"],
  "double-underline": ["M36 240c130-22 290-26 440-12", "M92 300c110-18 230-20 340-12"],
  wave: ["M36 270q28-56 55-14t55-4 55 0 55 0 55 0 55 0 55 0 55-8"],
  zigzag: ["M40 224l430-20L110 280l300-8-200 52"],
  frame: ["M70 150c120-12 260-14 384-6 8 70 8 150 0 222-130 10-270 10-392 2-8-70-6-170 4-246"],
  brackets: ["M130 110H62c-8 100-8 196 0 294h68", "M382 110h68c8 100 8 196 0 294h-68"],
  rays: ["M256 300V120", "M166 330L66 196", "M346 330l100-134"],
  sparkles: [
    "M210 110q16 130 140 156-124 26-140 156-16-130-140-156 124-26 140-156z",
    "M400 76v96",
    "M352 124h96",
    "M404 372v56",
    "M376 400h56",
  ],
  cloud: [
    "M140 370c-120 6-130-160-14-160-4-110 150-130 180-40 70-50 150 10 124 76 76 30 50 128-34 122-70 8-170 6-226 4",
  ],
  highlighter: ["M70 262c120-12 250-16 372-10"],
  straight: ["M48 268c130-14 270-16 408-10", "M376 178l86 80-90 78"],
  curved: ["M56 380C90 200 250 130 440 176", "M374 96l76 82-98 54"],
  looped: ["M44 350c110 30 250-20 240-120-8-70-110-64-108 14 2 100 160 120 280-40", "M362 206l100-12-4 102"],
  down: ["M130 60c150 20 210 170 160 380", "M218 352l70 96 100-66"],
  up: ["M56 410l120-150 84 80 186-220", "M344 120l108-8 4 108"],
  both: ["M56 258c130-8 270-8 400 0", "M128 184l-78 74 80 72", "M384 184l78 74-80 72"],
  back: ["M160 396h150c190 0 190-220 0-220H76", "M156 96l-86 80 88 78"],
  bouncing: ["M44 350c20-190 120-190 130 0 20-190 120-190 130 0 10-130 70-190 150-190", "M394 96l68 62-62 72"],
  star: [star(5, 92)],
  burst: [star(11, 138)],
  check: ["M76 276c50 36 84 76 112 122 60-120 140-220 252-292"],
  cross: ["M108 100c110 90 210 200 296 314", "M406 104C290 196 190 300 106 412"],
  heart: ["M256 432C120 340 52 260 64 176c14-100 160-110 192 14 32-124 178-114 192-14 12 84-56 164-200 262"],
  exclamation: ["M266 64c-2 90-6 180-12 270", "M250 430l1 4"],
  question: ["M158 170c0-130 200-140 200-10 0 90-104 80-104 180", "M252 432l1 4"],
  one: ["M216 204l52-44-4 196"],
  two: ["M196 204c10-70 128-60 118 10-6 46-80 90-120 136h132"],
  three: ["M200 184c50-60 170 10 46 66 140 20 60 160-52 84"],
} as const;

/**
 * The path has no closing `z`. It sets off to the left from 320 66 and ends at 262 78, 58 units
 * beyond its own start, so the ends overlap as in a circle drawn by hand.
 */
export const ring = "M320 66C180 30 56 130 60 264c4 120 110 196 214 188 110-8 186-100 178-210-8-90-70-160-190-164";

/**
 * Finished markup, ready to be joined to the face. The eyes sit at x 206 and 306, evenly about the
 * middle at 256, and a new pair has to keep to these places to match the cheeks and the mouth.
 */
const EYES = {
  open: [206, 306].map((x) => circle(x, 246, 15, ink) + circle(x + 5, 241, 5, white)).join(""),
  glad: line("M186 252q20-30 40 0M286 252q20-30 40 0", ink, 12),
  shut: line("M186 244q20 22 40 0M286 244q20 22 40 0", ink, 12),
  wink: circle(206, 246, 15, ink) + circle(211, 241, 5, white) + line("M286 250q20-22 40 0", ink, 12),
  shades: path("M156 222h200v20c0 44-84 50-88 4h-24c-4 46-88 40-88-4z", ink),
};
/**
 * The mouths are centred on or near x 256, below the eyes. In `laugh` the coral shape comes second
 * because it lies on top of the dark one.
 */
const MOUTHS = {
  smile: line("M234 284q22 22 44 0", ink, 11),
  laugh: path("M226 278h60a30 30 0 0 1-60 0z", ink) + path("M240 303q16-16 32 0a30 30 0 0 1-32 0z", coral),
  round: circle(256, 292, 13, ink),
  flat: line("M240 294l34-6", ink, 11),
};
/**
 * Only path data, unlike the eyes and mouths, because `spot` adds the legs to the same string and
 * draws all limbs as one stroke. The arms start at x 112 and 400, just inside the body's circle,
 * which hides their ends.
 */
const ARMS = {
  down: "M112 290q-36 30-34 72M400 290q36 30 34 72",
  up: "M112 260q-50-30-52-92M400 260q50-30 52-92",
  one: "M112 290q-36 30-34 72M400 268q52-20 56-84",
};

/** The mascot: the logo's round light, with the slide in it for a face. */
export function spot(eyes: keyof typeof EYES, mouth: keyof typeof MOUTHS, arms: keyof typeof ARMS, extra = ""): string {
  // The legs start at y 400, above the lower edge of the body, so that no gap shows where they
  // meet it. The limbs must therefore be painted before the body.
  const limbs = line(`${ARMS[arms]}M212 400v52h-26M300 400v52h26`, "#3445b0", 26);
  // The white box reaches from 146 to 366 across and from 196 to 326 down; eyes, mouth and cheeks
  // have to fit inside it.
  const body = circle(256, 262, 158, blue) + box(146, 196, 220, 130, 34, white);
  // Later parts cover earlier ones, so `extra` comes last and lies in front of the mascot. It is
  // inside the die cut too, which gives mascot and extras one common white edge.
  return dieCut(
    limbs + body + circle(178, 284, 13, peach) + circle(334, 284, 13, peach) + EYES[eyes] + MOUTHS[mouth] + extra,
  );
}

/**
 * Where an extra is tilted, its own centre is given twice: once to place it and once to turn it.
 * Without the second, `tilted` would turn it around the middle of the sticker and swing it out of
 * place.
 */
export const mascots = {
  hello: spot("open", "laugh", "one", line("M420 128l-10-26M462 124l14-24", gold, 12)),
  hooray: spot(
    "glad",
    "laugh",
    "up",
    sparkle(104, 84, 38, gold) + sparkle(408, 80, 30, pink) + sparkle(256, 56, 24, green),
  ),
  idea: spot("open", "round", "one", emoji("light-bulb", 420, 108, 150)),
  love: spot("glad", "smile", "down", tilted(14, emoji("red-heart", 392, 116, 150), 392, 116)),
  cool: spot("shades", "smile", "down", sparkle(412, 112, 44, gold)),
  thinking: spot(
    "open",
    "flat",
    "down",
    tilted(12, lettering("?", { x: 410, y: 104, size: 170, width: 200, fill: coral }), 410, 104),
  ),
  asleep: spot(
    "shut",
    "round",
    "down",
    tilted(-14, lettering("zZz", { x: 400, y: 96, size: 96, width: 150, fill: violet }), 400, 96),
  ),
  winner: spot("wink", "laugh", "up", tilted(-10, emoji("crown", 244, 92, 140), 244, 92)),
  coffee: spot("glad", "smile", "down", emoji("hot-beverage", 410, 348, 150)),
};

/**
 * The card is centred on 256 256, the point around which `tilted` turns by default, so card and
 * art lean together without moving sideways.
 */
const card = (fill: string, art: string) => dieCut(tilted(-4, box(56, 76, 400, 360, 48, fill) + art));
/**
 * All columns stand on y 388, so a height of 262 starts at y 126. They are 80 apart, and four of
 * them span 104 to 408, which leaves 48 units of the card on either side. Only the last one gets
 * the accent colour.
 */
const columns = (heights: readonly number[], last: string) =>
  heights
    .map((height, index) =>
      box(104 + index * 80, 388 - height, 64, height, 14, index === heights.length - 1 ? last : ink),
    )
    .join("");
/**
 * One part of a ring, as a single dash on a circle. `pathLength` of 100 turns `from` and `share`
 * into percentages, and the gap of 200 is longer than the circle, so the dash can't repeat. One
 * unit is left out to part the slices, and the -90 moves the start from the right to the top.
 * `slice(46, 32, …)` gives a dash of 31, turned by 46 × 3.6 − 90 = 75.6 degrees.
 */
const slice = (from: number, share: number, color: string, radius: number, width: number) =>
  `<circle cx="256" cy="256" r="${radius}" fill="none" stroke="${color}" stroke-width="${width}" pathLength="100" stroke-dasharray="${share - 1} 200" transform="rotate(${from * 3.6 - 90} 256 256)"/>`;

/**
 * The doughnut's shares have to add up to 100, as 46, 32 and 22 do, and each slice starts where
 * the ones before it end. The funnel's rows move in by 48 and lose 96 in width, which keeps them
 * centred: the last one spans 200 to 312. The target's discs are painted from the largest, radius
 * 196, to the smallest, radius 32, or the small ones would be hidden.
 */
export const graphs = {
  "bars-up": card(gold, columns([70, 120, 176, 262], coral)),
  "bars-down": card(lilac, columns([262, 190, 130, 70], violet)),
  "trend-up": card(mint, line("M112 364l92-104 72 60 120-160M316 152l84 2 8 84", green, 30)),
  "trend-down": card(peach, line("M112 150l92 104 72-60 120 160M316 362l84-2 8-84", coral, 30)),
  doughnut: dieCut(
    circle(256, 256, 200, white) +
      slice(0, 46, blue, 150, 104) +
      slice(46, 32, coral, 150, 104) +
      slice(78, 22, gold, 150, 104),
  ),
  pie: dieCut(path("M240 272V76a196 196 0 1 0 196 196z", violet) + path("M272 240V44a196 196 0 0 1 196 196z", gold)),
  funnel: dieCut(
    [blue, violet, pink, gold]
      .map((fill, row) => box(56 + row * 48, 76 + row * 92, 400 - row * 96, 82, 26, fill))
      .join(""),
  ),
  target: dieCut(
    [coral, cream, coral, cream, coral].map((fill, index) => circle(244, 268, 196 - index * 41, fill)).join("") +
      line("M244 268L430 82M388 124V72M388 124h52M418 94V50M418 94h44", ink, 18),
  ),
  rocketship: dieCut(circle(256, 256, 190, sky) + emoji("rocket", 256, 256, 390)),
};

/**
 * This one has no die cut, so the band itself is the outer edge. The logo ends at x 164; the name
 * is centred on 316 and at most 300 wide, so it starts at 166 or later and never runs into the
 * logo.
 */
export function badge(fill: string, mark: string, slide: string): string {
  const logo = circle(112, 256, 52, mark) + box(81, 238.5, 62, 35, 6, slide);
  const small = lettering("Built with", { x: 262, y: 214, size: 36, width: 300, fill: white });
  return (
    box(24, 170, 464, 172, 44, fill) +
    logo +
    small +
    lettering("Ostrel", { x: 316, y: 278, size: 92, width: 300, fill: white })
  );
}

/** The sign of a recording; its light blinks. */
export const recordingSign = (text: string, fill: string, light: string) =>
  dieCut(box(36, 176, 440, 160, 80, fill) + lettering(text, { x: 300, size: 104, width: 250, fill: white })) +
  moving("blink", circle(116, 256, 36, light));
