/*
 * Builds a nine-slide workshop deck as one constant, ready as soon as the module is loaded. Two
 * styles that share their type and differ in colour take turns on the slides, and `sticky`,
 * `timer` and `task` draw what comes back from slide to slide. Boxes are in px on a slide of 1920
 * by 1080, and the kit turns them into blocks. Since `page` measures its texts at once, the font
 * files must be there at load time, and a family or weight without one makes the import fail.
 */
import { deckId } from "backend/seed/compose/deck";
import {
  body,
  columns,
  display,
  entry,
  grid,
  type Hex,
  headline,
  labelled,
  line,
  midway,
  page,
  pill,
  rect,
  rows,
  rule,
  standing,
  stylesIn,
  subhead,
  table,
  themed,
  topic,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * `ink` is more than a fill: it is the text on the notes, the board's headlines and the words on
 * the loud style's accent. `as const` keeps the literal types, where a plain array would give
 * `string`.
 */
const [violet, ink, yellow, green, pink, blue] = [
  "#5b3df5",
  "#1d1440",
  "#ffe45e",
  "#8ff0c0",
  "#ff9ec7",
  "#a8dcff",
] as const;
/**
 * Only the big headline is set, so the medium one stays at 88 px. The displays below bring their
 * own sizes, 130 to 134. Without `subheads`, the small headline gets weight 700 and the text's
 * family.
 */
const style = stylesIn({
  headlines: { fontFamily: "Work Sans", fontWeight: 800, letterSpacing: -0.03 },
  text: "Work Sans",
  sizes: [190],
});
/**
 * `onAccent` would fall back to the ground, violet on yellow, so the dark ink is given instead.
 */
const loud = style("Marker violet", { ground: violet, ink: "#ffffff", soft: "#efebff", accent: yellow, onAccent: ink });
/**
 * Here the accent is the other style's ground, which ties the two together. The name goes into the
 * style's id, so the two names have to differ.
 */
const board = style("Whiteboard", { ground: "#f8f7fc", ink, soft: "#4b4470", accent: violet, onAccent: "#ffffff" });

/**
 * Used for the notes and also for a few headlines. Those are text blocks, whose height is measured
 * with this family and weight, so a change here needs a font file that matches.
 */
const handwritten = { fontFamily: "Caveat", fontWeight: 700, lineHeight: 1 } as const;

/** The words are the note's own, so that it can be moved and copied in one piece. */
function sticky(
  [left, top, side]: readonly [number, number, number],
  words: string,
  fill: Hex,
  tilt: number,
  size = side / 5.6,
) {
  const shadow = { enabled: true, preset: "medium", opacity: 0.18 } as const;
  // The lettering grows with the note: a side of 400 gives about 71 px, one of 230 about 41.
  // Adding 360 before the remainder turns a tilt to the left into a positive angle, so -6 becomes
  // 354 while 7 stays 7.
  return labelled(rect([left, top, side, side], fill), words, size, ink, {
    ...handwritten,
    shadow,
    rotation: (tilt + 360) % 360,
  });
}

/**
 * Fills the top right corner, from 1560 to the margin at 1800.
 */
const timer = (minutes: number) => labelled(pill([1560, 120, 240, 84], themed), `${minutes} min`, 40, themed);
/**
 * A `topic` cut short for the timer: it ends at 1520, 40 px before the pill, where the full width
 * of 1680 would run underneath it.
 */
const task = (words: string) => headline([120, 110, 1400, 200], words);

/**
 * The plan's times, 10 + 40 + 40 + 30, make the two hours of the description, and the timers
 * repeat three of them, so they change together. Its columns are (1680 + 56) / 4 - 56 = 378 wide:
 * the note is 348 square, and its entry ends 598 below the top of a 600 px cell. On the wall of
 * ideas, colours go round by `index % 4` and tilts stay within -3 and 3, as index 3 gives 15 % 7 -
 * 3 = -2. Cards stand before their words, because `page` looks for a text's ground among earlier
 * parts only.
 */
export const workshop: GalleryTemplate = {
  key: "workshop",
  id: deckId("template-workshop"),
  name: "Workshop",
  description:
    "Two hours from a question to three things to try. Timed exercises, and notes that everybody can move about.",
  categories: ["meetings", "teaching"],
  maker: "amara-quist",
  isNew: true,
  pages: [
    page(loud, [
      sticky([1250, 110, 400], "What if it were free?", yellow, -6),
      sticky([1450, 440, 380], "Do the opposite", pink, 7),
      sticky([1110, 600, 370], "Ask a child", green, -3),
      display([120, 110, 990, 660], "Bring bad ideas", { ...midway, size: 134 }),
      body([120, 850, 900, 120], "A workshop in two hours", { ...standing, size: 46 }),
    ]),
    page(board, [
      topic("Open up, then narrow down"),
      columns(
        [120, 360, 1680, 600],
        56,
        [
          ["Warm up", "10 min", "Get the worst idea out of the way.", yellow, -3],
          ["Collect", "40 min", "Alone first, then around the table.", green, 2],
          ["Sort", "40 min", "What is worth it, and what is easy?", pink, -2],
          ["Decide", "30 min", "Three things, each with a name on it.", blue, 3],
        ],
        ([name, time, words, fill, tilt], [x, y, w]) => [
          sticky([x + 10, y, w - 30], name, fill, tilt),
          entry([x + 10, y + w + 20, w - 10, 200], time, words),
        ],
      ),
    ]),
    page(loud, [
      headline([120, 110, 650, 420], "Four rules for today"),
      sticky([150, 570, 360], "Phones in the basket, please!", yellow, -5),
      rows(
        [820, 120, 980, 840],
        0,
        [
          "Many ideas beat good ideas",
          "Say “yes, and”, never “yes, but”",
          "One thought to a note",
          "The quietest person goes first",
        ],
        (words, [x, y, w, h], index) => [
          rule([x, y, w, h]),
          headline([x, y + 10, 125, h - 20], `${index + 1}`, { ...handwritten, ...midway, size: 130, color: yellow }),
          subhead([x + 130, y + 10, w - 130, h - 20], words, { ...midway, size: 54, fontWeight: 600 }),
        ],
      ),
    ]),
    page(board, [
      rect([120, 110, 1680, 860], yellow),
      subhead([220, 190, 1400, 100], "Our question", { ...handwritten, size: 84, color: violet }),
      display([214, 300, 1480, 660], "How might we get teenagers into the library?", { size: 130 }),
    ]),
    page(loud, [
      timer(10),
      task("Warm up: make it worse"),
      body(
        [120, 420, 660, 380],
        "1. Think of the surest way to keep them out\n2. Read it aloud, with pride\n3. Now turn it around",
        { ...midway, size: 46, paragraphSpacing: 0.9 },
      ),
      sticky([880, 420, 380], "Close when school ends", pink, -4),
      line([1290, 610], [1390, 610], themed, 10, { markerEnd: "arrow" }),
      sticky([1420, 420, 380], "Stay open until ten", green, 4),
    ]),
    page(
      board,
      [
        timer(40),
        task("Collect: one idea to a note"),
        grid(
          [130, 320, 1660, 650],
          5,
          50,
          [
            "A room where you may be loud",
            "Lend games and guitars",
            "They buy the books",
            "Exam nights with pizza",
            "No fines, ever",
            "A studio for podcasts",
            "Sofas by the window",
            "Saturday jobs",
            "A shelf at the skate park",
            "Your idea here",
          ],
          (words, [x, y, w], index) =>
            sticky(
              [x, y, w],
              words,
              ([yellow, green, pink, blue] as const)[index % 4] ?? yellow,
              ((index * 5) % 7) - 3,
              50,
            ),
        ),
      ],
      { notes: "Ten minutes in silence. Everybody copies a note and writes on it, at the same time." },
    ),
    page(board, [
      headline([120, 110, 560, 420], "Sort: is it worth the work?", { size: 84 }),
      body([120, 620, 500, 340], "Move every note to its place. Talk only about those that move twice.", standing),
      grid(
        [700, 110, 1100, 860],
        2,
        16,
        [
          ["Do it now", "#e2dbff"],
          ["Plan it", "#eeebf9"],
          ["If there is time", "#eeebf9"],
          ["Let it go", "#eeebf9"],
        ],
        ([name, fill], [x, y, w, h]) => [
          rect([x, y, w, h], fill, 20),
          subhead([x + 36, y + 28, w - 72, 64], name, { size: 40 }),
        ],
      ),
      sticky([728, 250, 230], "No fines, ever", yellow, -4),
      sticky([982, 265, 230], "Exam nights", blue, 3),
      sticky([1440, 250, 230], "A loud room", green, 4),
      sticky([860, 690, 230], "Window sofas", pink, -2),
      sticky([1500, 690, 230], "Podcast studio", blue, -5),
    ]),
    page(board, [
      timer(30),
      task("Decide: who tries what?"),
      table([120, 350], { columns: [580, 530, 270, 290], rowHeight: 140, fontSize: 0.95 }, [
        ["We try", "It worked if", "Who", "By"],
        ["No fines for under-18s", "Loans rise by a fifth", "Mei", "1 May"],
        ["Two exam nights", "Thirty people come", "Theo", "20 May"],
        ["They choose fifty books", "Forty are out in a month", "Imani", "1 June"],
      ]),
    ]),
    page(loud, [
      display([120, 20, 1680, 400], "Before you go", { ...standing, size: 132 }),
      columns(
        [160, 470, 1600, 460],
        110,
        [
          ["I liked …", yellow, -4],
          ["I wish …", pink, 3],
          ["I will …", green, -2],
        ],
        ([words, fill, tilt], [x, y, w]) => sticky([x, y, w], words, fill, tilt),
      ),
    ]),
  ],
};
