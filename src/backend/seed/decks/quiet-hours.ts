/*
 * Builds a six-slide demo deck on noise in the sleeping cars, with one reworded line in its
 * history and one comment thread. The drawings that follow from numbers are worked out first as
 * constants, and the deck call at the end places them on slides in one of two colour styles. Texts
 * and figures repeat across slides, so a changed decibel value has to be followed through the
 * title, the circles, the charts and the history.
 */
import {
  across,
  caption,
  chart,
  circle,
  deck,
  group,
  type Hex,
  header,
  heading,
  labelSizes,
  paragraph,
  pill,
  reword,
  slide,
  slideIds,
  style,
  subheading,
  title,
  withLegend,
  withoutScale,
} from "backend/seed/compose";
import { demoFolder } from "backend/seed/folders";
import { daysAgo, hoursAgo } from "backend/seed/time";

const [plum, milk, coral, rose, lilac, haze] = [
  "#26122f",
  "#fff1e6",
  "#ff6f4e",
  "#f7a98f",
  "#b29bd0",
  "#cdb9dc",
] as const;
const hush = style("Hush", { ground: plum, ink: milk, accent: coral });
const loud = style("Hush, out loud", { ground: coral, ink: plum, accent: milk });

/**
 * Factors of at most 1 that make neighbouring bars uneven. The sixteen values repeat along the 44
 * bars, so the seventeenth bar takes 0.62 again.
 */
const peaks = [0.62, 0.9, 0.48, 1, 0.7, 0.84, 0.55, 0.95, 0.4, 0.78, 0.6, 0.88, 0.5, 0.72, 0.95, 0.44];
const tones: readonly Hex[] = [coral, "#ff8e6a", rose, "#d9a7bd"];

/**
 * Bars start 39 apart and are 22 wide: the first at 110, the last at 110 + 43 * 39 = 1787, which
 * ends at 1809. A different count or step moves that right edge.
 */
const dyingNoise = Array.from({ length: 44 }, (_, index) => {
  // The power curve makes the sound die away quickly at first. Bar 0 is 22 + 640 * 0.62, about 419
  // high; bar 22 is about 104. The added 22 equals the width, so the quietest bars shrink to dots
  // and not to nothing.
  const height = 22 + 640 * (1 - index / 44) ** 2.1 * (peaks[index % peaks.length] ?? 0);
  // Subtracting half the height centres the bars on y 436. The colour changes after seven bars,
  // and from bar 28 on the list of tones has run out, so the rest fall back to lilac.
  return pill([110 + index * 39, 436 - height / 2, 22, height], tones[Math.floor(index / 7)] ?? lilac);
});

/**
 * The radii are set by hand and are not proportional to the decibels: 270 for 61, but 84 for 31.
 * Circles are centred on y 570 and the month is written at 920, so a radius near 350 would run
 * into it.
 */
const levels = [
  { x: 390, radius: 270, color: coral, decibels: "61", when: "March", like: "a lively dinner" },
  { x: 1040, radius: 170, color: rose, decibels: "45", when: "April", like: "rain on the roof" },
  { x: 1590, radius: 84, color: lilac, decibels: "31", when: "Now", like: "a whisper" },
] as const;

const rules = [
  ["No speakers", "Stops are told at the door,\nand only to those who leave.", coral],
  ["Soft shoes", "Felt soles for everybody\nwho walks the corridor.", rose],
  ["Slow couplings", "Walking pace at Lower Tarn.\nIt costs four minutes.", lilac],
] as const;

/**
 * Slide numbers count from 1, so the thread on slide 4 belongs to the felt chart. The first slide
 * says 33 because the history rewords that to 31; change both together. The savings 11 + 8 + 7 + 4
 * make the thirty between 61 and 31.
 */
export const quietHours = deck(
  "quiet-hours",
  {
    name: "Quiet hours: sound in the sleeping cars",
    place: demoFolder("springPlans"),
    made: { by: "jonas", at: daysAgo(15) },
    followers: ["mara"],
    history: [{ by: "jonas", at: hoursAgo(1.1), change: reword("33 now", "31 now") }],
    threads: [
      {
        by: "bram",
        at: hoursAgo(20),
        slideId: slideIds("quiet-hours")(4),
        message: "<p>There is felt left for two more carriages.</p>",
      },
    ],
  },
  [
    slide(hush, [
      group(dyingNoise),
      title([880, 900], "Hush.", { size: 330 }),
      paragraph([896, 984], "61 decibels in the sleeping cars in March, 33 now", { color: haze, width: 1000 }),
    ]),
    slide(hush, [
      header("Down to a whisper"),
      levels.map(({ x, radius, color, decibels, when, like }) =>
        group(
          circle([x, 570], radius, color),
          heading([x, 570 + radius * 0.31], decibels, { size: radius * 0.9, color: plum, textAlign: "center" }),
          paragraph([x, 920], when, { fontWeight: 900, textAlign: "center" }),
          paragraph([x, 974], like, { size: 38, color: haze, textAlign: "center" }),
        ),
      ),
    ]),
    slide(hush, [
      header("The bang at half past twelve", "Decibels at the pillow, through one night"),
      chart(
        "area",
        [110, 330, 1700, 660],
        {
          categories: ["21:30", "22:30", "23:30", "00:30", "01:30", "02:30", "03:30", "04:30", "05:30", "06:30"],
          series: { March: [60, 58, 56, 78, 57, 55, 59, 56, 64, 63], Now: [40, 31, 29, 35, 28, 27, 29, 28, 31, 36] },
          colors: [coral, lilac],
        },
        { ...withLegend, lineWidth: 8, areaOpacity: 0.7, gradientEndOpacity: 0.05 },
      ),
    ]),
    slide(hush, [
      header("Felt did the most", "Decibels saved, of thirty in all"),
      chart(
        "horizontal-bar",
        [110, 360, 1700, 620],
        {
          categories: ["Felt under the bunks", "Soft door latches", "Reground wheels", "No announcements"],
          series: { Decibels: [11, 8, 7, 4] },
          colors: [coral],
        },
        { ...withoutScale, ...labelSizes(60, 44), barWidth: 100, cornerRadius: 50 },
      ),
    ]),
    slide(loud, [
      heading([104, 360], "“I slept through the\ncoupling at Lower Tarn.\nI was almost sorry.”", {
        size: 150,
        lineHeight: 1.05,
      }),
      paragraph([112, 960], "A retired signalman, compartment four", { fontWeight: 700 }),
    ]),
    slide(hush, [
      caption([112, 170], "Quiet hours, from Monday", { size: 44, color: haze }),
      title([100, 400], "22:00 to 06:30", { size: 240 }),
      across(rules, 50, ([rule, how, color], left, width) =>
        group(
          pill([left, 660, width, 14], color),
          subheading([left, 780], rule, { color, width }),
          paragraph([left, 860], how, { size: 38, width }),
        ),
      ),
    ]),
  ],
);
