// Plain slides for what a template's own story has no need of. Layout ideas take their places from them.
import { chart, table, withoutScale } from "backend/seed/compose/data";
import type { Box } from "backend/seed/compose/draft";
import { image } from "backend/seed/compose/media";
import { columns, rows, rule } from "backend/seed/templates/kit/arrange";
import { type Page, type Part, page } from "backend/seed/templates/kit/page";
import { photo } from "backend/seed/templates/kit/pictures";
import { body, centred, headline, midway, standing, subhead, topic } from "backend/seed/templates/kit/text";
import type { StyleEntity } from "model/types";

interface Look {
  readonly photos: readonly [string, string, string, string];
  /** Of the pictures that don't reach the slide's edge. */
  readonly radius?: number;
  readonly foot?: readonly Part[];
}

const PARAGRAPHS =
  "Begin with what you found. Then say why it matters to the people in the room, in the words that they would use.\nIf there is more to say, it goes on the next slide.";

export function everydayPages(style: StyleEntity, { photos, radius, foot = [] }: Look): readonly Page[] {
  const picture = (index: number, box: Box) => image(photo(photos[index] ?? photos[0]), box, { radius });
  const bleeding = (index: number, box: Box) => image(photo(photos[index] ?? photos[0]), box);
  const points = ["Say the first thing", "Then what follows from it", "And what to do next", "And who will do it"];
  const row = (count: number, title: string) => [
    topic(title),
    columns([120, 310, 1680, 640], 32, photos.slice(0, count), (_, box, index) => picture(index, box)),
  ];
  const listed = (count: number) => [
    headline([120, 140, 620, 800], "Point by point"),
    rows([860, 140, 940, 810], 0, points.slice(0, count), (words, [x, y, w, h]) => [
      rule([x, y, w, h]),
      subhead([x, y + 28, w, h - 40], words, { size: 52 }),
    ]),
  ];
  const slides = [
    ["content", topic("One thought to a slide"), body([120, 330, 1440, 620], PARAGRAPHS, { size: 48 }), foot],
    [
      "content",
      headline([120, 140, 680, 800], "The point on the left", midway),
      body([920, 140, 880, 800], PARAGRAPHS, { ...midway, size: 46 }),
      foot,
    ],
    [
      "content",
      topic("Two sides of it"),
      columns([120, 380, 1680, 560], 96, PARAGRAPHS.split("\n"), (words, [x, y, w, h]) => [
        rule([x, y, w, h]),
        body([x, y + 36, w, h - 36], words, { size: 44 }),
      ]),
      foot,
    ],
    [
      "content",
      headline([120, 140, 620, 800], "One thing, then another"),
      rows([860, 140, 940, 810], 0, PARAGRAPHS.split("\n"), (words, [x, y, w, h]) => [
        rule([x, y, w, h]),
        body([x, y + 32, w, h - 48], words, { size: 44 }),
      ]),
      foot,
    ],
    ["bullet-points", listed(3), foot],
    ["bullet-points", listed(4), foot],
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
      foot,
    ],
    ["image", bleeding(3, [0, 0, 1920, 1080])],
    ["image", bleeding(0, [800, 0, 1120, 1080]), headline([120, 140, 600, 800], "Let it speak", midway)],
    ["image", bleeding(1, [0, 0, 1920, 780]), headline([120, 810, 1680, 230], "Take in the view", midway)],
    [
      "image-and-text",
      picture(2, [1000, 110, 800, 840]),
      headline([120, 110, 780, 360], "Show what you mean", standing),
      body([120, 510, 760, 440], "A picture beside the words, and no more words than it needs.", { size: 42 }),
      foot,
    ],
    ["image", row(2, "Two to compare"), foot],
    [
      "image-and-text",
      bleeding(2, [840, 0, 1080, 534]),
      bleeding(3, [840, 546, 1080, 534]),
      headline([120, 110, 640, 420], "Before and after", standing),
      body([120, 570, 620, 380], "Say what has changed between the two."),
    ],
    ["image", row(3, "Three in a row"), foot],
    [
      "image",
      headline([120, 110, 520, 420], "One leads", standing),
      body([120, 570, 500, 380], "The others add what it doesn’t show."),
      picture(0, [720, 110, 1080, 500]),
      picture(1, [720, 634, 528, 316]),
      picture(2, [1272, 634, 528, 316]),
      foot,
    ],
    ["image", row(4, "Four of a kind"), foot],
    [
      "image",
      headline([120, 110, 520, 420], "A closer look", standing),
      body([120, 570, 500, 380], "Four pictures, and what they share."),
      [0, 1, 2, 3].map((index) => bleeding(index, [720 + (index % 2) * 606, Math.floor(index / 2) * 546, 594, 534])),
    ],
    [
      "content",
      topic("Let the figures tell it"),
      chart(
        "bar",
        [120, 300, 1680, 660],
        { categories: ["Spring", "Summer", "Autumn", "Winter"], series: { Visits: [12, 19, 24, 31] } },
        withoutScale,
      ),
      foot,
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
      foot,
    ],
  ] as const;
  return slides.map(([type, ...parts]) => page(style, parts, { type }));
}
