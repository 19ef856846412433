// Each scene draws the picture at a moment, as SVG. What moves is back where it began when the scene ends.

export interface Scene {
  readonly viewBox: string;
  /** Seconds. */
  draw(time: number): string;
}

const cream = "#fff1dc";
const pine = "#0f3b35";
const deep = "#0a2a26";
const red = "#ee4b26";
const gold = "#ffb326";
const peach = "#ffc9a8";

/**
 * Joins without a separator, so the pieces can be path data as well as elements.
 */
const each = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join("");
/** Between -1 and 1. */
const swing = (time: number, period: number, shift = 0) => Math.sin(2 * Math.PI * (time / period + shift));

const pane = (x: number, lit: boolean) =>
  `<rect x="${x}" y="632" width="34" height="30" rx="6" fill="${lit ? gold : "#3a6a60"}"/>`;

/**
 * Carriages are 330 long and 342 apart, which leaves a gap of 12. The remainder picks the dark
 * windows: the second and last in the first carriage, only the fourth in the next, so neighbours
 * don't look alike.
 */
const carriage = (index: number) => `<g transform="translate(${index * 342})">
  <rect y="612" width="330" height="92" rx="16" fill="#061c19"/><path d="M0 676h330v8H0z" fill="${red}"/>
  ${each(6, (at) => pane(24 + at * 49, (index * 2 + at) % 4 !== 1))}</g>`;

/**
 * Built once, since nothing inside it changes. Four carriages end at x 1356; the engine is drawn
 * from 1218 and moved by 150, so it starts at 1368 after the same gap of 12. Its beam refers to
 * the gradient `beam`, which the scene that shows the train has to define.
 */
const train = `${each(4, carriage)}<g transform="translate(150)">
  <path d="M1500 668l520-64v100h-512z" fill="url(#beam)"/>
  <path d="M1218 628a16 16 0 0 1 16-16h150c66 0 108 40 124 92h-290z" fill="#061c19"/>
  <path d="M1218 676h280l5 8h-285z" fill="${red}"/>
  <path d="M1380 632h12c30 0 56 12 72 32h-84z" fill="${gold}"/>${pane(1244, false)}${pane(1293, false)}</g>`;

/**
 * Place and size depend on the index alone, so a star stays put from frame to frame and only its
 * brightness changes.
 */
function star(index: number, time: number): string {
  // The multiplications scatter the stars without a random number: star 1 is at 687 234. The
  // remainders keep x below 1860 and y below 480.
  const [x, y] = [70 + ((index * 617) % 1790), 50 + ((index * index * 53 + index * 131) % 430)];
  // Swings between 0.32 and 0.92 every 4 seconds. The shift by index keeps the stars from
  // twinkling in step.
  const opacity = 0.62 + 0.3 * swing(time, 4, index / 7);
  return `<circle cx="${x}" cy="${y}" r="${3 + (index % 3) * 1.5}" fill="${cream}" opacity="${opacity}"/>`;
}

/** In the middle, where the poster is taken, the whole train is on the bridge. */
const viaduct: Scene = {
  viewBox: "0 0 1920 1080",
  // The train's offset goes from −2180 to 1930 in 8 seconds. At the start even the tip of its
  // beam, 2170 ahead, is still left of the picture, and at the end its tail has left on the right,
  // so the loop has no visible jump. The bridge is painted last, and its even-odd fill cuts the 11
  // arches out of it. Its deck is at y 704, where the wheels' edge of the carriages ends.
  draw: (time) => `
    <linearGradient id="beam"><stop stop-color="${gold}" stop-opacity=".7"/><stop offset="1" stop-color="${gold}" stop-opacity="0"/></linearGradient>
    <path d="M0 0h1920v1080H0z" fill="${pine}"/>${each(30, (index) => star(index, time))}
    <circle cx="1350" cy="470" r="320" fill="#17493f"/><circle cx="1350" cy="470" r="240" fill="${cream}"/>
    <circle cx="1270" cy="380" r="38" fill="#f7e0bd"/><circle cx="1440" cy="450" r="54" fill="#f7e0bd"/><circle cx="1390" cy="325" r="20" fill="#f7e0bd"/>
    <path d="M0 590c170-90 330-120 520-60 180 56 300 40 470 0 230-54 420 10 930 80v470H0z" fill="#4f8f7b"/>
    <path d="M0 900c240-70 420-60 640-10 260 60 420 10 640-30 220-38 420-20 640 40v180H0z" fill="#2f6d5e"/>
    <path d="M0 1020c300-60 520-50 800 0s640 20 1120-50v110H0z" fill="#1d5449"/>
    <g transform="translate(${-2180 + (time / 8) * 4110})">${train}</g>
    <path fill="${deep}" fill-rule="evenodd" d="M0 704h1920v376H0z${each(11, (index) => `M${10 + index * 176} 1080V820a70 70 0 0 1 140 0v260z`)}"/>`,
};

/** A line of hills that has moved on by `part` of its length. */
function hills(top: number, height: number, length: number, part: number, fill: string): string {
  // The 44 points run from x 970 to 1830, a little wider than the window, so the ends of the ridge
  // stay hidden.
  const ridge = each(44, (index) => {
    const along = index * 20 + part * length;
    // The second, smaller wave has half the length of the first. Both therefore repeat after
    // `length`, and the hills look the same again whenever `part` is a whole number.
    return `L${970 + index * 20} ${top + height * swing(along, length) + (height / 3) * swing(along, length / 2, 0.2)}`;
  });
  return `<path d="M970 830${ridge}V830z" fill="${fill}"/>`;
}

/**
 * A line of 25 points from y 596 up to 476, bent into one full wave. Subtracting `time / 2` lets
 * the bend climb and brings it back every 2 seconds.
 */
function steam(x: number, time: number, shift: number): string {
  const curl = each(
    25,
    (index) => `${index ? "L" : "M"}${x + 13 * swing(index / 24 - time / 2, 1, shift)} ${596 - index * 5}`,
  );
  return `<path d="${curl}" fill="none" stroke="${cream}" stroke-width="16" stroke-linecap="round" stroke-linejoin="round"/>`;
}

/**
 * The tip is `height` above y 800, and the foot is at 820, below the window's lower edge at 810,
 * where the clip hides it.
 */
const tree = (x: number, height: number) =>
  `<path d="M${x} ${800 - height}l${height / 4.5} ${height + 20}h${-height / 2.25}z" fill="${deep}"/>`;

const breakfast: Scene = {
  viewBox: "855 0 1080 1080",
  // Repeats every 6 seconds: the far hills move on by one length, the near ones by two, and the
  // trees go round twice. Nearer things move faster, about 127, 300 and 433 units a second. A
  // tree's place is taken modulo 1300, with 1300 added and the remainder taken again because `%`
  // keeps a minus sign. Tree 0 starts at x 880 and is at 1530 after 1.5 seconds; the wrap from 880
  // to 2180 happens outside the window.
  draw: (time) => `
    <clipPath id="pane"><rect x="980" y="110" width="830" height="700" rx="120"/></clipPath>
    <path d="M855 0h1080v1080H855z" fill="${red}"/>
    <g clip-path="url(#pane)">
      <path d="M980 110h830v700H980z" fill="${peach}"/><circle cx="1520" cy="470" r="180" fill="${gold}"/>
      ${hills(550, 32, 760, time / 6, "#f08a5d")}${hills(650, 34, 900, time / 3, pine)}
      ${each(6, (index) => tree(880 + ((((index * 410 + (index % 2) * -290 + 2600 - (time / 3) * 1300) % 1300) + 1300) % 1300), 170 + (index % 3) * 45))}
    </g>
    <rect x="980" y="110" width="830" height="700" rx="120" fill="none" stroke="${cream}" stroke-width="26"/>
    <path d="M855 876h1080v204H855z" fill="${cream}"/>
    <path d="M1336 680h34a44 44 0 0 1 0 88h-40" fill="none" stroke="#fff" stroke-width="24"/>
    <path d="M1110 640h230v120a115 115 0 0 1-230 0z" fill="#fff"/><path d="M1110 690h230v22h-230z" fill="${red}"/>
    <rect x="1060" y="862" width="330" height="26" rx="13" fill="${gold}"/>
    ${steam(1185, time, 0)}${steam(1265, time, 0.15)}`,
};

/** 0 to 1. She speaks in sentences, and rests where a slide changes. */
function mouthOpening(time: number): number {
  // In every 5 seconds the mouth is shut until 0.5, from 2.4 to 2.8 and from 4.4 on. The factor 6
  // makes it open or close within a sixth of a second.
  const sentence = Math.min(
    1,
    Math.max(0, 6 * Math.min((time % 5) - 0.5, 4.4 - (time % 5), Math.abs((time % 5) - 2.6) - 0.2)),
  );
  // The two waves have periods that don't fit together, so the speech looks uneven. They needn't
  // meet when the scene ends, as `sentence` is 0 around every multiple of 5 seconds. The weights
  // keep the result between 0 and 1.
  return sentence * (0.5 + 0.3 * swing(time, 0.31) + 0.2 * swing(time, 0.73));
}

function face(time: number): string {
  // At 0 the curves of the two lips almost meet, with control points at 314 and 316, and the
  // stroke shows a closed mouth. At 1 they are at 300 and 338, and the corners have moved in by 4
  // each.
  const open = mouthOpening(time);
  // A blink every 3.75 seconds, centred on 2.4. The eye is fully open, at 9, from about 0.09
  // seconds before or after that, and never gets flatter than 1.35.
  const eye = 9 * Math.min(1, 0.15 + 9 * Math.abs((time % 3.75) - 2.4));
  // The brows only rise, by up to 2.5, because the lower half of the wave is cut off.
  const lift = 2.5 * Math.max(0, swing(time, 5, -0.1));
  return `
    <path d="M228 190c0-76 42-112 92-112s92 36 92 112c0 92-38 158-92 158s-92-66-92-158z" fill="#f3c9a8"/>
    <circle cx="268" cy="264" r="19" fill="#efb598"/><circle cx="372" cy="264" r="19" fill="#efb598"/>
    <path d="M266 ${197 - lift}q18-12 36-4M338 ${193 - lift}q18-8 36 4" fill="none" stroke="#9a5322" stroke-width="7" stroke-linecap="round"/>
    <ellipse cx="286" cy="222" rx="7" ry="${eye}" fill="#1d1a1f"/><ellipse cx="354" cy="222" rx="7" ry="${eye}" fill="#1d1a1f"/>
    <path d="M320 228l-8 34q8 7 18 2" fill="none" stroke="#dba582" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"/>
    <path d="M${294 + 4 * open} 296Q320 ${314 - 14 * open} ${346 - 4 * open} 296Q320 ${316 + 22 * open} ${294 + 4 * open} 296z" fill="#8c3b32" stroke="#8c3b32" stroke-width="7" stroke-linejoin="round"/>
    <path d="M222 214c-8-90 40-150 100-150 56 0 104 46 98 146-14-44-40-74-74-92-30 40-84 62-124 96z" fill="#b9692e"/>`;
}

/**
 * One colour for each of the five books on the shelf; drawing more books needs more colours here.
 */
const books = [red, cream, pine, gold, "#0b7a75"];

const mara: Scene = {
  viewBox: "0 0 640 480",
  draw(time) {
    // Used for the hair behind and for the face, so the two move as one while neck and clothes,
    // painted between them, don't turn along. The centre 320 340 lies near the neck. With the
    // blink's 3.75 seconds and the sway's 5, all these periods fit into 15 seconds.
    const head = `translate(0 ${2 * swing(time, 2.5)}) rotate(${1.6 * swing(time, 7.5) + 0.6 * swing(time, 3)} 320 340)`;
    // The figure is enlarged a little and moved up by at most 11. Its lower edge then lies at 493
    // or below, outside the picture's 480, so swaying never uncovers it.
    return `
    <filter id="far"><feGaussianBlur stdDeviation="3"/></filter>
    <path d="M0 0h640v480H0z" fill="#cfe8e4"/>
    <g filter="url(#far)">
      <path d="M36 44h150v206H36z" fill="${peach}"/><circle cx="120" cy="190" r="40" fill="${red}"/><path d="M36 214q70-30 150 6v30H36z" fill="${pine}"/>
      <path d="M36 44h150v206H36zM36 130h150" fill="none" stroke="#fff" stroke-width="12"/>
      ${each(5, (index) => `<path d="M${478 + index * 24} 190v${-66 + ((index * 37) % 22)}h20V190z" fill="${books[index]}"/>`)}
      <path d="M468 190h144v10H468z" fill="#8a6a4f"/>
    </g>
    <g transform="translate(-16 ${-10 + swing(time, 5)}) scale(1.05)">
      <path transform="${head}" d="M214 214c-14-110 40-166 106-166s122 52 108 164c-4 50 8 140 18 220H194c12-80 24-168 20-218z" fill="#a55a25"/>
      <path d="M280 350h80v20q34 22 92 34 66 16 78 76H110q12-60 78-76 58-12 92-34z" fill="#0b7a75"/>
      <path d="M278 290h84v78q-12 40-42 40t-42-40z" fill="#dba582"/>
      <g transform="${head}">${face(time)}</g>
    </g>`;
  },
};

/**
 * The keys are the sample names by which the build script looks up a scene. A sample's duration
 * has to fit its scene's cycle for the loop to close: 8 seconds, 6 and 15, in this order.
 */
export const scenes = { viaduct, breakfast, mara };
