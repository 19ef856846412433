// Plain slides for what a template's own story has no need of. Layout ideas take their places from them.
// They have no footer: most people's slides have none, and the ideas prefer what has no place too many.
import { chart, table, withoutScale } from "backend/seed/compose/data";
import type { Box } from "backend/seed/compose/draft";
import { image } from "backend/seed/compose/media";
import { columns, rows, rule } from "backend/seed/templates/kit/arrange";
import { type Page, page } from "backend/seed/templates/kit/page";
import { photo } from "backend/seed/templates/kit/pictures";
import { body, centred, display, headline, midway, standing, subhead, topic } from "backend/seed/templates/kit/text";
import type { StyleEntity } from "model/types";

/**
 * What a template chooses for these slides besides its style. The words, places and figures are
 * the same for whoever calls.
 */
interface Look {
  /**
   * Names without folder or ending, as `photo` takes them. One that it doesn't know throws while
   * the slides are being built. The order counts, since slides ask for a picture by its index.
   */
  readonly photos: readonly [string, string, string, string];
  /** Of the pictures that don't reach the slide's edge. */
  readonly radius?: number;
}

/**
 * The line break is also where two of the slides split the text, into two columns or two rows. A
 * second break would give them a third cell and make the others narrower or lower.
 */
const PARAGRAPHS =
  "Begin with what you found. Then say why it matters to the people in the room, in the words that they would use.\nIf there is more to say, it goes on the next slide.";

/**
 * Makes the whole set anew for each call, in a fixed order. The helpers come first, as they hold
 * on to `photos` and `radius`, then the list of slides, and the last step turns each entry into a
 * page of the given style.
 */
export function everydayPages(style: StyleEntity, { photos, radius }: Look): readonly Page[] {
  // For pictures that stand free within the margins. An index past the fourth photo falls back to
  // the first one.
  const picture = (index: number, box: Box) => image(photo(photos[index] ?? photos[0]), box, { radius });
  // For pictures that touch at least one edge of the slide. It leaves out `radius`, since a
  // rounded corner there would let the ground show through.
  const bleeding = (index: number, box: Box) => image(photo(photos[index] ?? photos[0]), box);
  // Shared by both lists: the one of three leaves out the last point, so the first three have to
  // make sense without it.
  const points = ["Say the first thing", "Then what follows from it", "And what to do next", "And who will do it"];
  // The cells share 1680 px with gaps of 32: two pictures are 824 wide, four are 396. The box
  // begins at 310, just where the title's room ends. Only the number of photos matters to
  // `columns`, as the picture is found by its index, and more than four can't be had.
  const row = (count: number, title: string) => [
    topic(title),
    columns([120, 310, 1680, 640], 32, photos.slice(0, count), (_, box, index) => picture(index, box)),
  ];
  // The rows divide 810 px without gaps, so three are 270 high and four 202.5. Words begin 28
  // under their rule and have `h - 40` of room, which leaves 12 px before the next rule.
  const listed = (count: number) => [
    headline([120, 140, 690, 800], "Point by point"),
    rows([860, 140, 940, 810], 0, points.slice(0, count), (words, [x, y, w, h]) => [
      rule([x, y, w, h]),
      subhead([x, y + 28, w, h - 40], words, { size: 52 }),
    ]),
  ];
  // Values belong to the categories by position, so both lists need the same length. Three chart
  // slides show these figures.
  const visits = { categories: ["Spring", "Summer", "Autumn", "Winter"], series: { Visits: [12, 19, 24, 31] } };
  // An entry is the slide's type and then its parts, nested as the helpers return them. `as const`
  // keeps the type a literal, which `page` asks for, and the entry a tuple that can be taken
  // apart. Pictures are sized to close up: 1092 + 32 + 556 fills the 1680 between the margins, 304
  // + 32 + 304 equals the large picture's 640, and 954 + 12 + 954 spans the slide. Whoever changes
  // one number has to change its neighbours.
  const slides = [
    [
      "title",
      display([120, 200, 1680, 480], "Say it in five words", standing),
      body([120, 740, 1500, 160], "Your name, and the day", { size: 44 }),
    ],
    [
      "big-number",
      display([120, 180, 1680, 480], "84%", { ...centred, ...standing, size: 330 }),
      body([360, 700, 1200, 220], "of an audience remembers just one figure", { ...centred, size: 48 }),
    ],
    ["content", topic("One thought to a slide"), body([120, 330, 1440, 620], PARAGRAPHS, { size: 48 })],
    [
      "content",
      headline([120, 140, 680, 800], "The point on the left", midway),
      body([920, 140, 880, 800], PARAGRAPHS, { ...midway, size: 46 }),
    ],
    [
      "content",
      topic("Two sides of it"),
      columns([120, 380, 1680, 560], 96, PARAGRAPHS.split("\n"), (words, [x, y, w, h]) => [
        rule([x, y, w, h]),
        body([x, y + 36, w, h - 36], words, { size: 44 }),
      ]),
    ],
    [
      "content",
      headline([120, 140, 690, 800], "One thing, then another"),
      rows([860, 140, 940, 810], 0, PARAGRAPHS.split("\n"), (words, [x, y, w, h]) => [
        rule([x, y, w, h]),
        body([x, y + 32, w, h - 48], words, { size: 44 }),
      ]),
    ],
    ["bullet-points", listed(3)],
    ["bullet-points", listed(4)],
    [
      "content",
      subhead(
        [280, 170, 1360, 580],
        "“Let somebody else say it. A sentence or two in their own words is worth a page of yours.”",
        {
          ...centred,
          ...midway,
          size: 76,
        },
      ),
      body([460, 800, 1000, 120], "Who said it, and where", { ...centred, size: 36 }),
    ],
    ["image", bleeding(3, [0, 0, 1920, 1080])],
    ["image", bleeding(0, [800, 0, 1120, 1080]), headline([120, 140, 660, 800], "Let it speak", midway)],
    ["image", bleeding(1, [0, 0, 1920, 780]), headline([120, 810, 1680, 230], "Take in the view", midway)],
    ["image", headline([120, 40, 1680, 220], "Look closer", midway), bleeding(2, [0, 300, 1920, 780])],
    ["image", bleeding(3, [0, 0, 1120, 1080]), headline([1200, 140, 660, 800], "Begin with a picture", midway)],
    [
      "image-and-text",
      picture(2, [1000, 110, 800, 840]),
      headline([120, 110, 780, 360], "Show what you mean", standing),
      body([120, 510, 760, 440], "A picture beside the words, and no more words than it needs.", { size: 42 }),
    ],
    [
      "image-and-text",
      picture(1, [120, 110, 800, 840]),
      headline([1020, 110, 780, 360], "Show, then tell", standing),
      body([1020, 510, 760, 440], "The picture sets the mood. These lines say what to see in it.", { size: 42 }),
    ],
    [
      "image-and-text",
      bleeding(3, [0, 0, 1920, 690]),
      headline([120, 730, 780, 280], "Set the scene", midway),
      body([960, 730, 840, 280], "Where it was, when it was, and why it matters here.", { ...midway, size: 42 }),
    ],
    ["image", row(2, "Two to compare")],
    [
      "image-and-text",
      bleeding(2, [840, 0, 1080, 534]),
      bleeding(3, [840, 546, 1080, 534]),
      headline([120, 110, 690, 420], "Before and after", standing),
      body([120, 570, 620, 380], "Say what has changed between the two."),
    ],
    [
      "image-and-text",
      bleeding(0, [0, 0, 954, 740]),
      bleeding(1, [966, 0, 954, 740]),
      headline([120, 780, 780, 230], "Side by side", midway),
      body([960, 780, 840, 230], "Say what tells the one from the other.", { ...midway, size: 42 }),
    ],
    ["image", row(3, "Three in a row")],
    [
      "image",
      topic("A large one first"),
      picture(0, [120, 310, 1092, 640]),
      picture(1, [1244, 310, 556, 304]),
      picture(2, [1244, 646, 556, 304]),
    ],
    [
      "image",
      headline([120, 110, 570, 420], "One leads", standing),
      body([120, 570, 500, 380], "The others add what it doesn’t show."),
      picture(0, [720, 110, 1080, 500]),
      picture(1, [720, 634, 528, 316]),
      picture(2, [1272, 634, 528, 316]),
    ],
    ["image", row(4, "Four of a kind")],
    [
      "image",
      headline([120, 110, 780, 200], "Four at a glance"),
      body([960, 116, 840, 200], "What they have in common, in a line or two.", { size: 42 }),
      columns([120, 360, 1680, 590], 32, photos, (_, box, index) => picture(index, box)),
    ],
    [
      "image",
      headline([120, 110, 570, 420], "A closer look", standing),
      body([120, 570, 500, 380], "Four pictures, and what they share."),
      [0, 1, 2, 3].map((index) => bleeding(index, [720 + (index % 2) * 606, Math.floor(index / 2) * 546, 594, 534])),
    ],
    ["content", topic("Let the figures tell it"), chart("bar", [120, 320, 1680, 640], visits, withoutScale)],
    [
      "content",
      headline([120, 140, 650, 380], "Say what the chart shows", standing),
      body([120, 560, 580, 380], "Name what is counted, and why it turns where it does.", { size: 42 }),
      chart("bar", [790, 120, 1010, 840], visits, withoutScale),
    ],
    [
      "content",
      chart("bar", [120, 90, 1680, 620], visits, withoutScale),
      headline([120, 760, 780, 220], "In short"),
      body([960, 766, 840, 200], "One sentence on what follows from the figures.", { size: 42 }),
    ],
    [
      "content",
      topic("Set it out in rows"),
      table([120, 320], { columns: [712, 480, 480], rowHeight: 150 }, [
        ["What", "Who", "When"],
        ["Draft", "Ana", "Monday"],
        ["Review", "Ben", "Wednesday"],
        ["Decide", "All", "Friday"],
      ]),
    ],
  ] as const;
  // No backdrop is passed, so even a picture all over the slide is an ordinary part and is counted
  // from 0 in the annotation.
  return slides.map(([type, ...parts]) => page(style, parts, { type }));
}
