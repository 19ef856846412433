// What the station handbook says of each stop, in the order of the journey.
import type { Hex } from "backend/seed/compose";

/**
 * The handbook reads these fields directly to draw its slides, and it checks none of them. Values
 * that do not fit together show up as odd pictures or sums, not as errors.
 */
export interface Station {
  /**
   * Printed large on the arrival slide and again in the footer and the timetable, so a long name
   * has to fit all three.
   */
  readonly name: string;
  /**
   * Plain text that is shown as it stands and also labels the load chart. Nothing sorts or
   * calculates with it, which is why times can pass midnight without special care.
   */
  readonly time: string;
  /** At that hour: overhead, and at the horizon. */
  readonly sky: readonly [Hex, Hex];
  /** What one sees of the place: a path in a square of 100 that stands on the ground. */
  readonly landmark: string;
  /** The first and the last of the six carriages that stand at the platform. */
  readonly doors: readonly [number, number];
  /** On an average night. */
  readonly boarding: number;
  /**
   * Compared with boarding to decide which of the two the passenger chart shows. Over the whole
   * journey both must have the same total, or the train would not be empty at the end.
   */
  readonly leaving: number;
  /**
   * The line breaks are part of the text. It is set at size 150 on its slide, so lines have to
   * stay short.
   */
  readonly saying: string;
  /**
   * Exactly three, which the tuple type enforces. The checklist puts a box before each entry and
   * joins them with line breaks, so an entry with a break of its own would get a line without a
   * box.
   */
  readonly duties: readonly [string, string, string];
}

/**
 * The order carries meaning: the position sets the dot on the progress line, the colour and height
 * of the sun or moon, the writer and the status of the slides. Inserting a stop shifts all of
 * these for the ones after it, and layouts made for eleven stops no longer fit. Passengers
 * balance: 190 get on and 190 get off, with 97 still aboard for Port Ansel. Some names and times
 * are repeated in the season two deck, at the same positions, and have to be changed there as
 * well.
 */
export const stations: readonly Station[] = [
  {
    name: "Hallow Hill",
    time: "20:40",
    sky: ["#7a3b78", "#ff9a62"],
    doors: [1, 6],
    boarding: 74,
    leaving: 0,
    landmark: "M0 100V66l20-14 18 12V26L50 0l12 26v38l18-12 20 14v34zM50 28a7 7 0 0 0 0 14 7 7 0 0 0 0-14z",
    saying: "The station clock\nis two minutes fast.\nTrust your own.",
    duties: ["Count the linen bags", "Fill both water tanks", "Fetch the waking list"],
  },
  {
    name: "Fennick",
    time: "21:25",
    sky: ["#4f2f78", "#e0708a"],
    doors: [2, 5],
    boarding: 18,
    leaving: 0,
    landmark: "M34 100l7-50L12 72 5 62l37-26L18 7l10-7 24 29L84 6l7 10-32 24 24 30-10 7-12-16 5 39z",
    saying: "Cyclists wait at\nthe wrong end.\nWave them forward.",
    duties: ["Open the bicycle van", "Strap every wheel", "Take the evening post"],
  },
  {
    name: "Brack",
    time: "22:15",
    sky: ["#2b2a6e", "#8a5aa8"],
    doors: [1, 6],
    boarding: 39,
    leaving: 4,
    landmark: "M0 100V70l20-14v14l20-14v14l20-14v14h8l3-70h10l3 70h16v30z",
    saying: "The last stop\nat which we use\nthe loudspeaker.",
    duties: ["Wish everybody good night", "Dim the corridors", "Change into felt soles"],
  },
  {
    name: "Marlow Cross",
    time: "23:00",
    sky: ["#1a2260", "#4a4f9e"],
    doors: [3, 4],
    boarding: 7,
    leaving: 2,
    landmark: "M10 100V52L34 34l24 18v48zM74 100V6h6v6l20-8v9l-20 9v78zM24 58v12h20V58z",
    saying: "We only stop if\nsomebody has lit\nthe green lamp.",
    duties: ["Look out for the lamp", "Put the step down", "Turn the lamp off again"],
  },
  {
    name: "Ossery",
    time: "23:45",
    sky: ["#101a4a", "#2c4288"],
    doors: [1, 4],
    boarding: 12,
    leaving: 3,
    landmark: "M0 100V40h7v8h7v-8h7v26h16V14h8v8h9v-8h8v52h17V40h7v8h7v-8h7v60H60V88a10 10 0 0 0-20 0v12z",
    saying: "The platform bends.\nAt door four the\ngap is a long stride.",
    duties: ["Stand at door four", "Light the gap", "Carry what is heavy"],
  },
  {
    name: "Lower Tarn",
    time: "00:30",
    sky: ["#0a1238", "#1d3570"],
    doors: [1, 6],
    boarding: 21,
    leaving: 9,
    landmark: "M24 100l8-58h-8V14L50 0l26 14v28h-8l8 58h-8l-7-58h-7v58h-8V42h-7l-7 58z",
    saying: "We change engines.\nNobody on board\nshould notice.",
    duties: ["Couple at walking pace", "Test the brakes", "Hand over to the new driver"],
  },
  {
    name: "Upper Tarn",
    time: "02:00",
    sky: ["#07122e", "#12405e"],
    doors: [4, 5],
    boarding: 2,
    leaving: 6,
    landmark:
      "M24 100V88H2l14-24H8l13-22h-6l13-30 13 30h-6l13 22h-8l14 24H32v12zM72 100v-9H54l12-20h-6l16-34 16 34h-6l12 20H80v9z",
    saying: "Six degrees colder\nthan the valley.\nKeep the doors shut.",
    duties: ["Turn the heating up", "Grit the steps", "Walk the whole train"],
  },
  {
    name: "Ember Moor",
    time: "03:35",
    sky: ["#0d2140", "#2a6478"],
    doors: [2, 3],
    boarding: 3,
    leaving: 8,
    landmark: "M4 100l3-34 12-4 3 38zM30 100l2-48h-5V40l46-3v13h-5l2 50H57l-1-49H44l-1 49zM80 100l2-26 12 3 3 23z",
    saying: "Sheep sleep on\nthe platform.\nThey were here first.",
    duties: ["Wake the walkers", "Shut the gate behind them", "Count the sheep, quietly"],
  },
  {
    name: "Inch",
    time: "05:05",
    sky: ["#27457e", "#c58aa0"],
    doors: [1, 5],
    boarding: 5,
    leaving: 27,
    landmark: "M0 100V64l16-16 16 16V46l18-20 8 9V24h7v19l3 3v24l16-14 16 14v30z",
    saying: "The baker brings\n140 warm rolls.\nShe will not wait.",
    duties: ["Take in the bread", "Give back the baskets", "Start the coffee"],
  },
  {
    name: "Saltby",
    time: "06:10",
    sky: ["#3d6fa8", "#ffb68a"],
    doors: [2, 6],
    boarding: 9,
    leaving: 34,
    landmark: "M6 84h88l-14 16H20zM48 78V4L14 78zM54 78V20l32 58z",
    saying: "First sight of the sea,\non the left, just\nafter the tunnel.",
    duties: ["Raise the corridor blinds", "Lay out the trays", "Tell the children"],
  },
  {
    name: "Port Ansel",
    time: "07:10",
    sky: ["#2f7fb8", "#ffe0a0"],
    doors: [1, 6],
    boarding: 0,
    leaving: 97,
    landmark: "M36 100l6-68h-6v-6h6V14h-3L50 2l11 12h-3v12h6v6h-6l6 68zM47 16v8h6v-8z",
    saying: "Whoever is asleep\nmay stay in bed\nuntil eight.",
    duties: ["Show the way to the ferry", "Look under every bunk", "Go and sleep"],
  },
];
