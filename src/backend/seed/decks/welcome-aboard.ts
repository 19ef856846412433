/*
 * Builds one six-slide training deck from three small tables of text and a set of drawings. The
 * helper across lays a table out in columns and hands its callback the entry, the left edge and
 * the width, from which the callback places its shapes. The deck's key, its recording and its
 * speaker are made first because several slides share them. The second, third and fourth slides
 * carry both the recording and the speaker, so those slides have to stay in step with the numbers
 * given to the recording.
 */
import {
  across,
  bold,
  caption,
  circle,
  deck,
  group,
  header,
  heading,
  image,
  labelled,
  line,
  paragraph,
  recording,
  rect,
  rgb,
  slide,
  slideIds,
  speaker,
  style,
  subheading,
  table,
  title,
} from "backend/seed/compose";
import { crescent } from "backend/seed/decks/house";
import { conductor, kit } from "backend/seed/drawings/conductor";
import { demoFolder } from "backend/seed/folders";
import { hoursAgo } from "backend/seed/time";

const [sky, navy, butter, red, brass, white] = [
  "#a9d8ec",
  "#18305e",
  "#f9e3a4",
  "#e2503f",
  "#f4b43c",
  "#ffffff",
] as const;
/**
 * Used on four of the six slides. The one on waking people keeps this ink and accent but replaces
 * the ground with butter in its own options.
 */
const uniform = style("Uniform", { ground: sky, ink: navy, accent: red });
const nightShift = style("Night shift", { ground: navy, ink: white, accent: brass });

/**
 * Shared by the deck and by the ids of the recorded slides. If the two differed, the recording
 * would point at slides of another deck.
 */
const key = "welcome-aboard";
/**
 * Slide numbers count from 1 here: 2, 3 and 4 are the slides that pass clip in their options.
 * Moving, adding or removing a slide before the last of them means changing this list too. The
 * time is the same 30 hours as the deck's own.
 */
const clip = recording([2, 3, 4].map(slideIds(key)), hoursAgo(30));
const mara = speaker([1670, 230], 140);
/**
 * Given to header on the three slides that show mara. The slide with the table has no speaker and
 * leaves it out.
 */
const besideMara = 1390;

/**
 * The line breaks are set by hand for a card one fifth of the row wide, so longer words or a sixth
 * day would need them set again.
 */
const week = [
  ["Mon", "The yard", "Meet the train\nwhile it stands\nstill"],
  ["Tue", "Safety", "Doors, brakes\nand the way\nout in the dark"],
  ["Wed", "The beds", "Forty bunks\nin fifty\nminutes"],
  ["Thu", "Sleep", "Your day off.\nYou will\nneed it"],
  ["Fri", "First night", "To Port Ansel,\nwith Leyla at\nyour side"],
] as const;

const waking = [
  ["Knock", "Twice, with one knuckle"],
  ["Wait", "Count slowly to ten"],
  ["Speak", "Their stop, then the time"],
] as const;

/**
 * The drawings are square, which is why the slide uses the column's width for their height as
 * well. A wider column would push the picture down towards its name at 896.
 */
const pockets = [
  [kit.key, "Square key", "Opens every door"],
  [kit.torch, "Torch", "Point it at the floor"],
  [kit.whistle, "Whistle", "Never after ten"],
  [kit.list, "Waking list", "Who leaves where"],
] as const;

function day([name, subject, words]: (typeof week)[number], left: number, width: number) {
  // Friday is the night the week leads up to, so its card is reversed: navy with white text and a
  // brass name. The test is on the short name, so renaming the entry in the table would lose the
  // highlight.
  const [card, color] = name === "Fri" ? [navy, white] : [white, navy];
  // The card comes first so that the text lies on top of it. Taking 64 from the width leaves a
  // margin of about 32 on both sides.
  return group(
    rect([left, 440, width, 530], card, 32),
    heading([left + 32, 560], name, { size: 92, color: name === "Fri" ? brass : red, width: width - 64 }),
    paragraph([left + 34, 760], subject, { fontWeight: 900, color, width: width - 64 }),
    caption([left + 34, 826], words, { color, width: width - 64 }),
  );
}

/** The one with notes on every slide, and a recording over three of them. */
export const welcomeAboard = deck(
  key,
  {
    name: "Welcome aboard: first week for new conductors",
    place: demoFolder("springPlans"),
    made: { by: "mara", at: hoursAgo(30) },
  },
  [
    slide(
      uniform,
      [
        image(conductor, [1020, 90, 940, 990]),
        title([104, 470], "Welcome\naboard", { size: 210 }),
        paragraph([114, 780], "Your first week as a conductor", { size: 52 }),
      ],
      { notes: "Go round the room first: name, and the longest journey they have ever made." },
    ),
    slide(
      uniform,
      [
        header("Five days, one night", "Four days on solid ground, then the real thing", besideMara),
        across(week, 24, day),
        mara,
      ],
      {
        clip,
        notes: `Nobody rides alone in the first month.\n- Monday starts at nine, at the yard gate\n- ${bold("Thursday is paid")}, people always ask`,
      },
    ),
    slide(
      uniform,
      [
        header("How to wake a stranger", "Twenty minutes before their stop", besideMara),
        mara,
        across(waking, 40, ([verb, how], left, width, index) => {
          // The circle, the word and the explanation are all centred on the middle of the column.
          const x = left + width / 2;
          // The arrow belongs to the step it points at, so the first step has none and gives an
          // empty list. It stops 40 short of its own circle, at x - 170 against an edge at x -
          // 130. Its tail is also measured from this column, so another number of steps or another
          // gap would change its distance from the circle before.
          return [
            group(
              labelled(circle([x, 600], 130, index === 1 ? red : navy), String(index + 1), 150, white, {
                fontFamily: "font-Outfit",
                fontWeight: 800,
              }),
              heading([x, 870], verb, { size: 96, textAlign: "center" }),
              paragraph([x, 946], how, { size: 40, textAlign: "center", width }),
            ),
            index > 0
              ? line([x - 410, 600], [x - 170, 600], navy, 10, { strokeStyle: "dotted", markerEnd: "arrow" })
              : [],
          ];
        }),
      ],
      { ground: butter, clip, notes: "Act it out, and really count to ten. It feels endless, and that is the lesson." },
    ),
    slide(
      nightShift,
      [
        header("In your pockets", "Check all four before the doors open", besideMara),
        mara,
        across(pockets, 88, ([picture, name, use], left, width) =>
          group(
            image(picture, [left, 440, width, width]),
            subheading([left + width / 2, 896], name, { textAlign: "center", width }),
            paragraph([left + width / 2, 956], use, { size: 38, color: sky, textAlign: "center", width }),
          ),
        ),
      ],
      { clip, notes: "Hand the keys out now. Each has a number; write it beside the name." },
    ),
    slide(
      uniform,
      [
        header("When in doubt, call", "Nobody here minds being woken"),
        table(
          [110, 390],
          {
            columns: [820, 560, 312],
            rowHeight: 114,
            figuresFrom: 2,
            fontSize: 1.1,
            marked: { row: 4, fill: red, color: white },
            background: rgb(white),
            alternateRows: false,
            borders: true,
          },
          [
            ["If", "Ask for", "Channel"],
            ["A bed is sold twice", "The train manager", "1"],
            ["A door sticks or a heater is cold", "The fitter", "2"],
            ["Somebody has missed their stop", "The night office", "3"],
            ["Somebody is ill", "Everybody", "9"],
          ],
        ),
      ],
      { notes: "Let everybody switch to channel 9 once, with their eyes shut." },
    ),
    slide(
      nightShift,
      [
        crescent([1560, 340], 220, brass),
        title([104, 600], "See you\non Friday", { size: 210 }),
        paragraph([114, 920], "19:30, Hallow Hill, at the front of the train", { size: 52, color: sky }),
      ],
      { notes: "Leave time for questions, then walk over to the yard together." },
    ),
  ],
);
