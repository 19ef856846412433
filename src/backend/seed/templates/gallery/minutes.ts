/*
 * Builds an eight-page deck for a weekly meeting, from agenda to task list. Six pages go through
 * one helper that adds the red margin, the heading, the footer and the slide number, so their
 * calls give only a title and the parts in between. The opening page and the red decision page are
 * put together by hand because they carry no such heading or footer. Everything is evaluated once
 * at load, so the helper and the shared parts must come before the page list.
 */
import { deckId } from "backend/seed/compose/deck";
import type { Nested } from "backend/seed/compose/draft";
import {
  body,
  chart,
  columns,
  display,
  entry,
  flushRight,
  footnote,
  grid,
  headline,
  labelled,
  midway,
  type Part,
  page,
  rect,
  rows,
  rule,
  small,
  stage,
  stylesIn,
  subhead,
  table,
  themed,
  tinted,
  topic,
  withoutScale,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * Besides the light style's accent, red is the whole ground of the decision page and marks the
 * agenda numbers and the tasks still open. Both names are also used directly in the pages, so
 * changing a style's colours alone would leave those parts as they were.
 */
const [red, ink] = ["#d9291c", "#141414"] as const;
/**
 * Font settings shared by both styles. The subheads entry names no font family, only weight and
 * spacing.
 */
const style = stylesIn({
  headlines: { fontFamily: "Archivo", fontWeight: 700, letterSpacing: -0.02 },
  subheads: { fontWeight: 600, letterSpacing: 0 },
  text: "Archivo",
  sizes: [200],
});
/**
 * The bare "ink" is shorthand for the constant above; renaming that constant means writing "ink:
 * newName" here, or the style loses its key.
 */
const light = style("Notepad", { ground: "#ffffff", ink, soft: "#474747", accent: red });
/**
 * Ink, soft and accent are all white because the ground is the red that serves as accent
 * elsewhere; red parts would disappear on it. For the same reason the decision page draws its
 * rules in white, not in the ink or red used on the other pages.
 */
const loud = style("Red pen", { ground: red, ink: "#ffffff", soft: "#ffffff", accent: "#ffffff" });

/**
 * Spread into other options before any override, since the later key wins: { ...typed, size: 36 }
 * gives 36, while { size: 36, ...typed } would fall back to 28. The spread copies the object, so
 * the overrides never reach this shared one.
 */
const typed = { fontFamily: "Space Mono", size: 28 } as const;
/**
 * A strip 44 wide down the full height. Page content starts at x 120, which leaves 76 clear. The
 * same object is placed on the opening page and on each page made by sheet, seven in all.
 */
const margin = rect([0, 0, 44, 1080], themed);
/**
 * Any number of parts may follow the title. They go into the page as one nested array, not spread,
 * which is why they are typed as Nested<Part>. The margin is listed first and the footer last,
 * with the caller's parts between them. The week number is fixed text here and appears again in
 * the opening title as "number 42", so a copy for another week needs both changed.
 */
const sheet = (name: string, ...parts: readonly Nested<Part>[]) =>
  page(light, [margin, topic(name), parts, footnote("Weekly meeting · Week 42", { ...typed, size: 24 })], {
    showSlideNumber: true,
  });

/**
 * Several numbers have to agree. The six bars of the customer chart (220 + 240 + 260 + 290 + 380 +
 * 540) add up to the 1,930 printed beside them. The agenda row uses fixed widths: the name runs
 * from x + 190 to x + 1400 and the time from x + 1420 to x + 1680, so they do not follow w if the
 * row gets narrower. In Decisions, y + (h - 110) / 2 centres the 110 square in its row. Row
 * numbers are index + 1 because the index starts at zero.
 */
export const minutes: GalleryTemplate = {
  key: "minutes",
  id: deckId("template-minutes"),
  name: "Weekly meeting",
  description: "Agenda before, minutes after. Plain enough to fill in while people talk, and to copy for next week.",
  categories: ["meetings", "plans"],
  maker: "ostrel",
  preview: "none",
  pages: [
    page(light, [
      margin,
      display([120, 110, 1680, 680], `Weekly meeting ${tinted(red, "number 42")}`, { size: 178 }),
      columns(
        [120, 800, 1680, 170],
        40,
        [
          ["When", "Monday, 9:30"],
          ["Chair", "Nadia Okoro"],
          ["Notes", "Finn Halloran"],
        ],
        ([name, value], [x, y, w, h]) => [
          rule([x, y, w, h], ink, 4),
          small([x, y + 24, w, 44], name, typed),
          subhead([x, y + 76, w, 70], value),
        ],
      ),
    ]),
    sheet(
      "Agenda",
      rows(
        stage,
        0,
        [
          ["Last week’s tasks", "5 min"],
          ["The week in figures", "5 min"],
          ["Round the table", "10 min"],
          ["To decide: opening on Sundays", "20 min"],
        ],
        ([name, time], [x, y, w, h], index) => [
          rule([x, y, w, h]),
          subhead([x, y + 8, 170, h - 16], `${index + 1}`, { ...midway, size: 60, color: red }),
          subhead([x + 190, y + 8, 1210, h - 16], name, { ...midway, size: 60 }),
          small([x + 1420, y + 8, 260, h - 16], time, { ...typed, ...midway, ...flushRight, size: 36 }),
        ],
      ),
    ),
    sheet(
      "Last week’s tasks",
      columns(
        stage,
        80,
        [
          ["Done", "[x] Order the winter stock\n[x] Mend the back door\n[x] Send the rota for November", ink],
          ["Still open", "[ ] Three quotes for the new till\n[ ] Call the landlord about the sign", red],
        ],
        ([name, tasks, color], [x, y, w, h]) => [
          rule([x, y, w, h], color, 4),
          subhead([x, y + 32, w, 70], name, { color }),
          body([x, y + 150, w, h - 150], tasks, { size: 46, paragraphSpacing: 0.9 }),
        ],
      ),
    ),
    sheet(
      "The week in figures",
      rows(
        [120, 340, 520, 620],
        0,
        [
          ["1,930", "customers, up 6%"],
          ["€31.40", "a basket, level"],
          ["4", "complaints, down 3"],
        ],
        ([figure, words], [x, y, w, h]) => [
          rule([x, y, w, h]),
          headline([x, y + 22, w, 110], figure),
          small([x, y + 130, w, 50], words, typed),
        ],
      ),
      chart(
        "bar",
        [760, 330, 1040, 640],
        {
          categories: ["Mon", "Tue", "Wed", "Thu", "Fri", "Sat"],
          series: { Customers: [220, 240, 260, 290, 380, 540] },
        },
        { ...withoutScale, barWidth: 140 },
      ),
    ),
    sheet(
      "Round the table",
      grid(
        stage,
        2,
        60,
        [
          ["Shop floor", "The new shelves are up. We need one more pair of hands on Saturdays."],
          ["Buying", "Coffee goes up 8% in January. We are ordering ahead."],
          ["Online", "Same-day delivery starts on Thursday, in the two nearest districts."],
          ["Office", "The audit is on the 30th. Please hand in your receipts by Friday."],
        ],
        ([name, words], [x, y, w, h]) => [
          rule([x, y, w, h], ink, 4),
          subhead([x, y + 28, w, 70], name),
          body([x, y + 104, w, h - 104], words),
        ],
      ),
    ),
    page(loud, [
      small([120, 110, 1000, 50], "To decide", { ...typed, size: 36 }),
      display([120, 190, 1500, 600], "Do we open on Sundays?", { size: 150 }),
      columns(
        [120, 800, 1680, 200],
        80,
        [
          ["For", "Saturday is full, and the market is next door."],
          ["Against", "Two more shifts, and nobody has a free day."],
        ],
        ([name, words], [x, y, w, h]) => [rule([x, y, w, h], "#ffffff", 4), entry([x, y + 28, w, h - 28], name, words)],
      ),
    ]),
    sheet(
      "Decisions",
      rows(
        stage,
        0,
        [
          "We open on the four Sundays before Christmas",
          "Sunday shifts are voluntary, and paid double",
          "In January we look at the figures and decide again",
        ],
        (words, [x, y, w, h], index) => [
          rule([x, y, w, h]),
          labelled(rect([x, y + (h - 110) / 2, 110, 110], themed), `${index + 1}`, 56, themed),
          subhead([x + 160, y + 10, w - 160, h - 20], words, { ...midway, size: 60 }),
        ],
      ),
    ),
    sheet(
      "Who does what",
      table(
        [120, 340],
        { columns: [1072, 300, 300], rowHeight: 118, fontSize: 0.95, alternateRows: false, borders: true },
        [
          ["Task", "Who", "By"],
          ["Ask who wants a Sunday shift", "Nadia", "Wednesday"],
          ["Apply to the town for the permit", "Omar", "Friday"],
          ["Put the new hours on the door and the site", "Yuna", "Next week"],
          ["Three quotes for the new till", "Finn", "Next week"],
        ],
      ),
    ),
  ],
};
