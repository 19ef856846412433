/*
 * Builds a welcome deck for a new colleague, from a title page with five day cards to a closing
 * invitation. Three styles share one set of fonts, and repeated content is written as short tuples
 * that a callback turns into shapes and text for each cell. Those callbacks often single out one
 * item by its index, so the order of the tuples decides what is highlighted. Most pages also name
 * a layout type, and a further set of everyday pages is made from the light style.
 */
import {
  body,
  circle,
  columns,
  display,
  entry,
  everydayPages,
  flushRight,
  headline,
  icon,
  image,
  midway,
  ornament,
  page,
  photo,
  portrait,
  rect,
  rows,
  standing,
  stylesIn,
  subhead,
  table,
  topic,
} from "backend/seed/templates/kit";
import type { GalleryTemplate } from "backend/seed/templates/template";

/**
 * Lagoon is a slightly lighter teal, used for cards that must stand out from the teal ground. Mint
 * serves both as the soft text colour on teal and as a fill on the light pages.
 */
const [teal, lagoon, butter, mint, deep] = ["#0f6b5c", "#187a69", "#ffcf5c", "#d5f0e6", "#0f3f37"] as const;
/**
 * A const holding a single string keeps its literal type by itself, so this one needs no
 * assertion, unlike the array above.
 */
const white = "#ffffff";
/**
 * Headlines and text share one family, so weight does the work of telling them apart: 900 for
 * headlines and 800 for subheads, with some pages setting their own.
 */
const style = stylesIn({
  headlines: { fontFamily: "Nunito", fontWeight: 900, letterSpacing: -0.02 },
  subheads: { fontWeight: 800 },
  text: "Nunito",
  sizes: [170],
});
/**
 * Butter is the accent here and needs the dark green on top of it, where the butter style below
 * puts white on teal.
 */
const dark = style("Welcome teal", { ground: teal, ink: white, soft: mint, accent: butter, onAccent: deep });
/**
 * The only one of the three styles that gives no onAccent. It is also the one handed to the
 * everyday pages, so a change here reaches those too.
 */
const light = style("Welcome cream", { ground: "#fffaee", ink: deep, soft: "#3f5f58", accent: teal });
/**
 * Ink and soft are the same dark green, so secondary text keeps its full contrast on the yellow
 * ground.
 */
const sunny = style("Welcome butter", { ground: butter, ink: deep, soft: deep, accent: teal, onAccent: white });

/**
 * The id is a fixed literal, so renaming the key or the title leaves it as it is. On the team page
 * the four columns are (1680 - 3 * 28) / 4 = 399 wide. The portrait is a square of w - 48 = 351
 * that ends at y + 375, and the text starts at y + w - 8 = y + 391. Both follow the column width,
 * so another number of people moves them together, but the text must still fit the height of 650.
 * Index 0, the buddy, gets the butter portrait; in the agenda index 3 gets the butter row.
 */
export const firstWeek: GalleryTemplate = {
  key: "first-week",
  id: "0ffe143c-961e-46d6-b7c4-cc19e6f7aa11",
  name: "First week",
  description:
    "All that a new colleague would be too polite to ask: the days, the people, the habits and the door code.",
  categories: ["people"],
  maker: "ostrel",
  pages: [
    page(
      dark,
      [
        display([120, 26, 1680, 390], "Your first week", { ...standing, size: 130 }),
        columns(
          [120, 470, 1680, 490],
          28,
          [
            ["Mon", "Keys", "key-round"],
            ["Tue", "People", "users"],
            ["Wed", "Tools", "laptop"],
            ["Thu", "Ask", "message-circle"],
            ["Fri", "Cake", "cake-slice"],
          ],
          ([day, name, sign], [x, y, w, h], index) => {
            // Friday is found by its position, the fifth card, and not by its name; adding or
            // moving a day means changing the 4. Fill and text colour are picked as a pair, so
            // dark text lands on butter and white on lagoon.
            const [fill, color] = index === 4 ? ([butter, deep] as const) : ([lagoon, white] as const);
            // The card goes first so that the rest lies on top of it. With five columns and gaps
            // of 28 a card is (1680 - 4 * 28) / 5 = 313.6 wide. Down its height of 490 the day
            // takes 36 to 100, the icon 220 to 340 and the name 380 to 452.
            return [
              rect([x, y, w, h], fill, 44),
              icon(sign, [x + 32, y + 220, 120], color),
              subhead([x + 36, y + 36, w - 56, 64], day, { color, fontWeight: 600 }),
              headline([x + 34, y + 380, w - 40, 72], name, { color, size: 50 }),
            ];
          },
        ),
      ],
      { type: "title" },
    ),
    page(
      light,
      [
        image(photo("two-dogs-at-a-gate"), [1120, 80, 720, 920], { radius: 56 }),
        headline([120, 130, 900, 360], "Hello Sam, we have been waiting for you", standing),
        body(
          [120, 530, 860, 420],
          "Nobody expects you to be useful this week. Meet people, get lost, and write down all that seems odd: in a month you won’t notice.\nThe dogs are called Pickle and Moss.",
        ),
      ],
      { type: "image-and-text" },
    ),
    page(
      sunny,
      [
        ornament(icon("sprout", [1380, 540, 420], teal)),
        subhead([120, 110, 1000, 70], "Why we are here"),
        display([120, 220, 1260, 820], "We help schools grow their own lunch.", { size: 136 }),
      ],
      { type: "divider" },
    ),
    page(
      light,
      [
        topic("Monday, hour by hour"),
        rows(
          [120, 320, 1680, 640],
          20,
          [
            ["9:30", "Breakfast with the team", "In the kitchen"],
            ["10:30", "Keys, laptop and a tour", "With Finn"],
            ["13:00", "Visit a school garden", "Bring boots"],
            ["16:00", "Go home early", "We mean it"],
          ],
          ([time, name, words], [x, y, w, h], index) => [
            rect([x, y, w, h], index === 3 ? butter : mint, 40),
            subhead([x + 48, y, 220, h], time, { ...midway, size: 56, fontWeight: 900 }),
            subhead([x + 300, y, 860, h], name, { ...midway, fontWeight: 700 }),
            body([x + 1180, y, 450, h], words, { ...midway, ...flushRight }),
          ],
        ),
      ],
      { type: "agenda" },
    ),
    page(
      dark,
      [
        topic("Four people to know"),
        columns(
          [120, 320, 1680, 650],
          28,
          [
            ["Nadia", "Your buddy. Always ask her first."],
            ["Finn", "Laptops, keys and all that beeps."],
            ["Yuna", "Your lead. You meet on Tuesdays."],
            ["Omar", "Pay, holidays and the cake rota."],
          ],
          ([name, words], [x, y, w, h], index) => [
            rect([x, y, w, h], lagoon, 44),
            portrait(index, [x + 24, y + 24, w - 48, w - 48], [index ? mint : butter, deep], 28),
            entry([x + 24, y + w - 8, w - 44, 220], name, words, { color: white }),
          ],
        ),
      ],
      { type: "team" },
    ),
    page(
      light,
      [
        topic("How we work together"),
        columns(
          [120, 400, 1680, 550],
          64,
          [
            ["pencil-line", "We write it down", "What was decided is in the handbook, for all to read."],
            ["hand", "We ask early", "Stuck for half an hour? That is the moment, not tomorrow."],
            ["sunset", "We stop at five", "No messages at night. They don’t make plants grow."],
          ],
          ([sign, name, words], [x, y, w, h]) => [
            rect([x, y, 220, 220], butter, 64),
            icon(sign, [x + 50, y + 50, 120], deep),
            entry([x, y + 270, w, h - 270], name, words),
          ],
        ),
      ],
      { type: "columns" },
    ),
    page(light, [
      topic("Where to find things"),
      table([120, 330], { columns: [560, 712, 400], rowHeight: 120, fontSize: 0.95 }, [
        ["You need", "It is", "Or ask"],
        ["The door code", "On the card in your welcome bag", "Finn"],
        ["A day off", "In the shared calendar: just add it", "Omar"],
        ["Money back", "A photo of the receipt, by mail", "Omar"],
        ["A quiet hour", "In the greenhouse, on the roof", "Nobody"],
      ]),
    ]),
    page(
      sunny,
      [
        ornament(rect([860, 110, 940, 860], "#fffaee", 56)),
        headline([120, 110, 640, 440], "To tick off by Friday"),
        body([120, 640, 600, 310], "None of it is a test. What is left over can wait until next week.", standing),
        body(
          [940, 160, 800, 760],
          "[x] Find the coffee\n[ ] Sign in to mail and calendar\n[ ] Have lunch with another team\n[ ] Read ten pages of the handbook\n[ ] Correct one of them\n[ ] Plant something",
          { ...midway, size: 40, fontWeight: 600, paragraphSpacing: 0.9 },
        ),
      ],
      { type: "bullet-points" },
    ),
    page(
      light,
      [
        topic("And after this week"),
        columns(
          [120, 340, 1680, 620],
          28,
          [
            ["30 days", "Join in", "Three school visits, with somebody beside you.", mint, deep],
            ["60 days", "Take over", "Two schools are yours. We stay within earshot.", butter, deep],
            ["90 days", "Change things", "Get out your list of odd things, and pick one.", teal, white],
          ],
          ([when, name, words, fill, color], [x, y, w, h], index) => {
            // Makes a staircase: with y at 340 the cards start at 540, 440 and 340, each 100
            // higher than the one before. The 2 is the last index, so a fourth card would start at
            // 240, above the box, unless it becomes 3.
            const top = y + (2 - index) * 100;
            // All cards end on the same line, y + h = 960, so their heights are 420, 520 and 620.
            // The heading hangs from the card's top, while the text is measured from the bottom
            // and starts at 704 in each. The first card is the tight one: its heading ends at 540
            // + 40 + 110 = 690, just 14 above the text. A larger step or a lower box would make
            // them overlap.
            return [
              rect([x, top, w, y + h - top], fill, 44),
              headline([x + 44, top + 40, w - 80, 110], when, { color }),
              entry([x + 44, y + h - 256, w - 80, 220], name, words, { color }),
            ];
          },
        ),
      ],
      { type: "columns" },
    ),
    page(
      dark,
      [
        ornament(circle([1460, 540], 330, butter), icon("cake-slice", [1270, 340, 380], deep)),
        display([120, 80, 900, 630], "Glad you are here", { ...standing, size: 124 }),
        body([120, 740, 800, 200], "Friday, three o’clock, in the kitchen. You choose the cake.", { size: 46 }),
      ],
      { type: "closing" },
    ),
  ],
  everyday: everydayPages(light, {
    photos: ["paint-brushes", "dandelions-in-evening-light", "yellow-flower", "rows-of-coloured-cups"],
    radius: 40,
  }),
};
