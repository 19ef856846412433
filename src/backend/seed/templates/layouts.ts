// The slide picker's layouts. They are shown in whatever style a presentation has, so they name no font and no colour
// but a translucent grey, which is a little darker than a light ground and a little lighter than a dark one.

import { deckId } from "backend/seed/compose/deck";
import { flatten, type Nested } from "backend/seed/compose/draft";
import {
  type Box,
  body,
  centred,
  chart,
  circle,
  columns,
  display,
  drawing,
  edged,
  entry,
  focus,
  grid,
  headline,
  image,
  inset,
  labelled,
  line,
  midway,
  type Part,
  page,
  portrait,
  rect,
  rows,
  rule,
  small,
  stage,
  standing,
  stylesIn,
  subhead,
  table,
  themed,
  topic,
  withoutScale,
} from "backend/seed/templates/kit";
import type { Point } from "lib/geometry";
import type { layoutGroups } from "model/presets";
import { BASE_FONT_SIZE } from "model/slide-size";

/** Only its sizes count: no text is set larger than here, whatever the presentation's style. */
const measure = stylesIn({ headlines: { fontWeight: 700 }, text: "Public Sans", sizes: [130] })("Layouts", {
  ground: "#ffffff",
  ink: "#222222",
  soft: "#222222",
  accent: "#222222",
});

/** Leaves room for long words in the widest of the styles' faces. */
const COLUMN_HEAD = 44 / BASE_FONT_SIZE;

/**
 * Styles differ too much for one arrangement to suit them all, so texts keep their line height and headlines their size.
 * The smallest headline is too faint in some to head a column, so it borrows the look of the next.
 */
function pinned(part: Part): Part {
  // Parts without text, such as pictures, cards and rules, go through as they are; pinning
  // concerns type alone.
  if (part.type !== "text") return part;
  // A text style that measure does not know gives undefined for both values instead of failing.
  // The line height found here replaces whatever the part carried, in each of the three returns
  // below.
  const { fontSize, lineHeight } = measure.styles?.[part.textStyle] ?? {};
  // Texts outside the headline styles get a line height and no size, so a size that the part
  // brought along stays, and one that is missing is left to the style.
  if (!part.textStyle.startsWith("headline")) return { ...part, lineHeight };
  // The line height was looked up above under the small headline's name, so the part keeps the
  // small one's line height although it now bears the medium one's name. A size of its own wins;
  // without one it gets COLUMN_HEAD.
  if (part.textStyle === "headline-small")
    return { ...part, textStyle: "headline-medium", fontSize: part.fontSize ?? COLUMN_HEAD, lineHeight };
  // A size set on the part itself, such as the 150 of the "Title" layout, wins over the one from
  // measure, which fills in only where the part says nothing.
  return { ...part, fontSize: part.fontSize ?? fontSize, lineHeight };
}

/**
 * Makes one page of the picker. Parts may be nested, since columns, rows and grid are given
 * functions that return arrays, and flatten brings them into one list before each is pinned. The
 * name is more than a label: the prototemplate looks its slides up by it, so a new name here has
 * to be entered there too.
 */
function layout(group: (typeof layoutGroups)[number], name: string, ...parts: readonly Nested<Part>[]) {
  // Flattening has to come before pinning, because pinned reads the type of a single part and
  // could make nothing of an array.
  return page(measure, flatten<Part>(parts).map(pinned), { layout: { name, group } });
}

/**
 * The last two digits are the opacity: 66 is 102 of 255, or 40 per cent, enough for a thin line to
 * be seen on any ground.
 */
const EDGE = "#80808c66";
/**
 * Nearly the same grey at 1f, which is 31 of 255 or about 12 per cent, so that a large area stays
 * faint behind text.
 */
const GREY = "#80808c1f";
/**
 * Fills the whole cell that it is given. The margin for the texts on it is up to the caller, which
 * insets the cell for them.
 */
const card = (box: Box) => rect(box, GREY, 24);
/** The default style fills its shapes white on nearly white: the edge keeps them in sight. */
const numeral = (centre: Point, radius: number, number: number) =>
  labelled(edged(circle(centre, radius, themed), EDGE, 3), `${number}`, 0.85 * radius, themed);
/**
 * Half the box's width goes along as the last argument, 250 for a box of 500. The boxes passed in
 * this module are square, and a new one should be too. The index tells the portraits apart, so the
 * same index stands for the same person across layouts.
 */
const face = (index: number, box: Box) => portrait(index, box, ["#d9dde6", "#566078"], box[2] / 2);

/**
 * Draws one landscape in six colours, given from back to front. The list's length isn't checked,
 * and a missing colour would end up as the word "undefined" in the drawing.
 */
function hills([sky, glow, sun, far, near, front]: readonly string[]) {
  // SVG paints in document order, so sky, sun and the three ridges must stay in this order for the
  // nearer to cover the farther. The gradient runs downwards and reaches its second colour at 0.7,
  // which is 756 of 1080. Each ridge has to span 1920 and close at the bottom: the far one starts
  // at 640, its steps bring it to 420, and v660 then takes it to 1080. Whoever moves a peak must
  // adjust the last step as well.
  return drawing(
    [0, 0, 1920, 1080],
    `<linearGradient id="sky" x2="0" y2="1"><stop stop-color="${sky}"/><stop offset=".7" stop-color="${glow}"/></linearGradient>
    <path d="M0 0h1920v1080H0z" fill="url(#sky)"/><circle cx="1080" cy="400" r="130" fill="${sun}"/>
    <path d="M0 640l260-170 190 110 300-220 330 270 250-130 230 120 360-200v660H0z" fill="${far}"/>
    <path d="M0 760c240-130 460-110 700-20s460 20 680-50 380-20 540 50v340H0z" fill="${near}"/>
    <path d="M0 900c320-90 620-20 920 30s660-110 1000-50v200H0z" fill="${front}"/>`,
  );
}

/**
 * The last three colours grow darker from the far ridge to the front one, here and in the two
 * below, which is what gives the picture its depth.
 */
const dawn = hills(["#b9c9e3", "#f7e3d3", "#fffaf0", "#98a6c4", "#66779c", "#3a4868"]);
/**
 * Drawn once when the module loads, and then shared by each layout that shows it, as are the other
 * two. A change of colour therefore shows in several layouts at once.
 */
const noon = hills(["#a9d3de", "#eef5e9", "#ffffff", "#8db8b0", "#5b9289", "#2f5f5c"]);
/**
 * Like its siblings it fills 1920 by 1080, but the layouts put it into boxes of other proportions,
 * from a strip of 1920 by 800 to an upright 840 by 1080. Nothing that matters should depend on the
 * drawing's outer parts.
 */
const dusk = hills(["#d9a9a6", "#fbe0bd", "#fff6e0", "#c08e8c", "#92666f", "#573f52"]);

/**
 * Texts begin at 120 from the left. The numeral of "Section" keeps to that line through its
 * centre: 200 less the radius of 80 is 120. It reaches down to 370 + 80 = 450, which leaves 60
 * above the words, and its digit is set at 0.85 × 80 = 68.
 */
const titles = [
  layout(
    "title",
    "Title",
    display([120, 200, 1680, 480], "Say it in five words", { ...standing, size: 150 }),
    rule([120, 730, 1680, 0], EDGE),
    body([120, 770, 1500, 120], "Your name, and the day", { size: 44 }),
  ),
  layout(
    "title",
    "Centred title",
    display([200, 180, 1520, 440], "What this is about", { ...standing, ...centred, size: 140 }),
    body([360, 660, 1200, 160], "One line on why it matters today", { ...centred, size: 44 }),
  ),
  layout(
    "title",
    "Title and picture",
    image(dawn, [1080, 0, 840, 1080]),
    display([120, 140, 880, 540], "Begin with a picture", { ...standing, size: 118 }),
    body([120, 720, 860, 160], "Your name, and the day", { size: 44 }),
  ),
  layout("title", "Section", numeral([200, 370], 80, 1), display([120, 510, 1600, 400], "The first part")),
];

/**
 * A line break within a text begins a new paragraph, and paragraphSpacing sets the distance
 * between them. In "Side by side" the headline ends at 120 + 690 = 810, the line stands at 840 and
 * the reasons start at 940. In "Three columns" the words start 140 below the cell's top and are h
 * - 140 high, so they end with the cell whatever its height.
 */
const texts = [
  layout(
    "text",
    "Heading and text",
    topic("One thought to a slide"),
    body(
      [120, 340, 1480, 620],
      "Begin with what you found. Then say why it matters to the people in the room, in the words that they would use.\nIf there is more to say, it goes on the next slide, or into the notes that only you can see.",
      { size: 50, paragraphSpacing: 0.8 },
    ),
  ),
  layout(
    "text",
    "Side by side",
    headline([120, 140, 690, 800], "The point goes on the left", midway),
    line([840, 140], [840, 940], EDGE, 2),
    body(
      [940, 150, 860, 790],
      "The reasons go on the right, where there is room for a few sentences.\nGive each its own paragraph, and put the strongest first.",
      { ...midway, size: 48, paragraphSpacing: 0.8 },
    ),
  ),
  layout(
    "text",
    "Three columns",
    topic("Three things to know"),
    columns(
      [120, 420, 1680, 500],
      60,
      [
        ["What", "Name the thing plainly, without a word that needs explaining."],
        ["Why", "Say what gets better, and for whom it gets better."],
        ["How", "Give the first step, small enough to take this week."],
      ],
      ([name, words], [x, y, w, h]) => [
        rule([x, y, w, h], EDGE),
        subhead([x, y + 40, w, 90], name, { size: 60 }),
        body([x, y + 140, w, h - 140], words, { size: 44 }),
      ],
    ),
  ),
  layout(
    "text",
    "Statement",
    display([260, 200, 1400, 680], "The one sentence that they should take home", { ...centred, ...midway }),
  ),
];

/**
 * The mosaic has gaps of 30 and a margin of 60: 60 + 1100 is 1160 and the next picture starts at
 * 1190, while the two small ones, 465 high each with 30 between them, add up to the 960 of the
 * large one. Change one size and the others have to follow. "Three pictures" needs cells at least
 * 634 high, for a picture of 500, a gap of 24 and a caption of 110.
 */
const images = [
  layout(
    "image",
    "Text and picture",
    image(dawn, [960, 0, 960, 1080]),
    headline([120, 140, 740, 380], "Show, then tell", standing),
    body([120, 560, 720, 380], "The picture sets the mood. These lines say what to see in it.", { size: 44 }),
  ),
  layout(
    "image",
    "Picture and text",
    image(noon, [120, 120, 840, 840], { radius: 24 }),
    headline([1060, 140, 740, 380], "Look closer", standing),
    body([1060, 560, 720, 380], "Point to the one detail that people would miss without you.", { size: 44 }),
  ),
  layout(
    "image",
    "Big picture",
    image(dusk, [0, 0, 1920, 800]),
    headline([120, 840, 1680, 200], "Where we are", midway),
  ),
  layout(
    "image",
    "Three pictures",
    topic("Three views of it"),
    columns(
      stage,
      40,
      [
        [dawn, "In the morning"],
        [noon, "At noon"],
        [dusk, "In the evening"],
      ],
      ([picture, words], [x, y, w]) => [
        image(picture, [x, y, w, 500], { radius: 24 }),
        body([x, y + 524, w, 110], words),
      ],
    ),
  ),
  layout(
    "image",
    "Mosaic",
    image(noon, [60, 60, 1100, 960], { radius: 24 }),
    image(dawn, [1190, 60, 670, 465], { radius: 24 }),
    image(dusk, [1190, 555, 670, 465], { radius: 24, ...focus(60) }),
  ),
];

/**
 * The numbers in "Agenda" and "Timeline" come from the index, so an entry that is added or moved
 * renumbers the rest. The timeline's discs sit on its rule because the columns start at 476 and
 * the centres lie 44 lower, at 520, where the rule is. Move both together. The rule also comes
 * before the columns in the list, as the discs belong on top of it.
 */
const lists = [
  layout(
    "list",
    "Bullet points",
    topic("What to take home"),
    body(
      [120, 340, 1500, 620],
      "- Say what you found\n- Say why it matters\n- Say what should happen next\n- Stop before the fifth point",
      { size: 52, paragraphSpacing: 0.6 },
    ),
  ),
  layout(
    "list",
    "Agenda",
    headline([120, 110, 670, 430], "Today"),
    rows(
      [820, 130, 980, 810],
      0,
      ["Where we stand", "What we learned", "What we propose", "What we need from you"],
      (words, [x, y, w, h], index) => [
        rule([x, y, w, h], EDGE),
        numeral([x + 44, y + h / 2], 44, index + 1),
        body([x + 130, y + 20, w - 130, h - 40], words, { ...midway, size: 52 }),
      ],
    ),
  ),
  layout(
    "list",
    "Four cards",
    topic("Four parts of the plan"),
    grid(
      stage,
      2,
      24,
      [
        ["People", "Who does it, who has to agree, and who only needs to know."],
        ["Time", "When it starts, how long it takes, and when we will know."],
        ["Money", "What it costs, what it saves, and who pays until it does."],
        ["Risk", "What could go wrong, how we would notice, and what then."],
      ],
      ([name, words], cell) => [card(cell), entry(inset(cell, 40), name, words)],
    ),
  ),
  layout(
    "list",
    "Timeline",
    topic("From here to there"),
    rule([120, 520, 1680, 0], EDGE),
    columns(
      [120, 476, 1680, 440],
      48,
      [
        ["Spring", "Ask the people who will use it."],
        ["Summer", "Build the smallest thing that works."],
        ["Autumn", "Try it with a few, and mend it."],
        ["Winter", "Open it to everybody."],
      ],
      ([name, words], [x, y, w, h], index) => [
        numeral([x + 44, y + 44], 44, index + 1),
        entry([x, y + 130, w, h - 130], name, words),
      ],
    ),
  ),
];

/**
 * "Two sides" halves the slide at 960, and its right text starts at 1080, so both texts stand 120
 * from the left edge of their half. The table's columns add up to 530 + 3 × 380 = 1670, just
 * within the 1680 between the margins, and five rows of 118 take it from 340 down to 930. A sixth
 * would run to 1048.
 */
const comparisons = [
  layout(
    "comparison",
    "Two sides",
    rect([960, 0, 960, 1080], GREY),
    [
      { left: 120, name: "Before", words: "How it is today, and what that costs the people who live with it." },
      { left: 1080, name: "After", words: "How it will be, and the first thing that they will notice." },
    ].map(({ left, name, words }) => [
      display([left, 200, 720, 320], name, standing),
      body([left, 570, 700, 340], words, { size: 44 }),
    ]),
  ),
  layout(
    "comparison",
    "For and against",
    topic("Weighing it up"),
    columns(
      [120, 340, 1680, 640],
      40,
      [
        [
          "For",
          "- It is quicker to start, and could open before the summer\n- We know the people who would build it, and they know us\n- It can be undone within a week if it doesn’t work out",
        ],
        [
          "Against",
          "- It costs more each year than what we have got today\n- It won’t grow with us once we are more than fifty\n- Somebody has to run it, and nobody has the time for it",
        ],
      ],
      ([name, points], cell) => {
        // Texts go by the inset box and the card by the cell itself, which is why both are kept at
        // hand.
        const [x, y, w, h] = inset(cell, 48);
        // The card comes first, as the ground for the texts after it. The points start 76 below
        // the name's top, and h - 76 lets them end where the inset box does.
        return [
          card(cell),
          subhead([x, y, w, 60], name),
          body([x, y + 76, w, h - 76], points, { size: 38, paragraphSpacing: 0.4 }),
        ];
      },
    ),
  ),
  layout(
    "comparison",
    "Table",
    topic("The options, side by side"),
    table([120, 340], { columns: [530, 380, 380, 380], rowHeight: 118, fontSize: 0.85 }, [
      ["", "Keep it", "Mend it", "Replace it"],
      ["Cost", "Nothing now", "12,000", "40,000"],
      ["Ready in", "Today", "Six weeks", "Half a year"],
      ["Lasts for", "One year", "Five years", "Fifteen years"],
      ["Risk", "High", "Low", "Medium"],
    ]),
  ),
  layout(
    "comparison",
    "Three offers",
    topic("Choose a size"),
    columns(
      stage,
      40,
      [
        ["Small", "€9", "For one person\nThree projects"],
        ["Medium", "€29", "For a team\nTwenty projects"],
        ["Large", "€99", "For everybody\nNo limits"],
      ],
      ([name, price, words], cell) => {
        // The same margin of 48 as in "For and against", so that cards look alike from one layout
        // to the next.
        const [x, y, w, h] = inset(cell, 48);
        // Offsets count from the top of the inset box: the price takes 112 to 222, the rule lies
        // at 272 and the words get what is left below 310. The box must therefore be well over 310
        // high, or no height remains for them.
        return [
          card(cell),
          subhead([x, y, w, 72], name),
          display([x, y + 112, w, 110], price, { size: 86 }),
          rule([x, y + 272, w, 0], EDGE),
          body([x, y + 310, w, h - 310], words),
        ];
      },
    ),
  ),
];

/**
 * In "Quote" the mark's box ends at 120 + 300 = 420, exactly where the words, the rule and the
 * name begin. In the next layout the portrait is centred on the slide's height: 290 + 250 is 540,
 * half of 1080.
 */
const quotes = [
  layout(
    "quote",
    "Quote",
    display([120, 130, 300, 340], "“", { size: 320 }),
    headline([420, 200, 1380, 540], "Let somebody else say it for you. People will believe it sooner.", { size: 96 }),
    rule([420, 780, 1380, 0], EDGE),
    body([420, 810, 1380, 120], "Their name, and what they do", { size: 44 }),
  ),
  layout(
    "quote",
    "Quote with portrait",
    face(0, [120, 290, 500, 500]),
    headline([740, 130, 1060, 430], "“I was sure it wouldn’t work. I use it every day.”", standing),
    entry([740, 620, 1060, 180], "Their name", "What they do, and where"),
  ),
  layout(
    "quote",
    "Three voices",
    topic("What people say"),
    columns(
      stage,
      40,
      [
        "“It gave me my Friday afternoons back.”",
        "“The first one that nobody had to explain.”",
        "“We should have done this years ago.”",
      ],
      (words, cell, index) => {
        // Words hang from the top of this box, while portrait and name are placed from its bottom
        // at y + h - 100.
        const [x, y, w, h] = inset(cell, 48);
        // The words take 380 and the portrait 100, so the inset box needs a height of at least 480
        // to keep them apart. The name starts at 124, which leaves 24 beside the portrait. The
        // index is raised by one because the quote with a portrait already shows face 0.
        return [
          card(cell),
          face(index + 1, [x, y + h - 100, 100, 100]),
          body([x, y, w, 380], words, { size: 44 }),
          small([x + 124, y + h - 100, w - 124, 100], "Their name", midway),
        ];
      },
    ),
  ),
];

/**
 * Categories of the area chart, which has one value for each in the same order. Add a quarter and
 * the series needs a fifth number.
 */
const quarters = ["Spring", "Summer", "Autumn", "Winter"];

/**
 * Every series holds as many values as there are categories, matched by position. The shares in
 * "Ranking" add up to 100, so a change to one calls for a change to another. Figures in "Three
 * numbers" are plain strings and bring their own comma or per cent sign.
 */
const charts = [
  layout(
    "chart",
    "Chart",
    topic("What grew"),
    chart(
      "bar",
      [120, 330, 1680, 640],
      { categories: ["Jan", "Feb", "Mar", "Apr", "May", "Jun"], series: { Orders: [18, 26, 31, 45, 58, 84] } },
      { ...withoutScale, barWidth: 200, cornerRadius: 14 },
    ),
  ),
  layout(
    "chart",
    "Chart and text",
    headline([120, 140, 650, 380], "Say what the line shows", standing),
    body([120, 560, 560, 380], "Name what is counted, and why it turns where it does.", { size: 44 }),
    chart(
      "area",
      [790, 140, 1010, 800],
      { categories: quarters, series: { Visitors: [24, 31, 58, 86] } },
      { showValueLabels: false, lineWidth: 6, areaOpacity: 0.5, gradientEndOpacity: 0.05 },
    ),
  ),
  layout(
    "chart",
    "Ranking",
    topic("Who is ahead"),
    chart(
      "horizontal-bar",
      [120, 330, 1680, 640],
      { categories: ["North", "East", "South", "West"], series: { Share: [42, 29, 18, 11] } },
      { ...withoutScale, barWidth: 110, cornerRadius: 14 },
    ),
  ),
  layout(
    "chart",
    "Big number",
    display([120, 180, 1680, 480], "84%", { ...centred, ...standing, size: 330 }),
    body([360, 700, 1200, 220], "of an audience remembers just one figure", {
      ...centred,
      size: 44,
    }),
  ),
  layout(
    "chart",
    "Three numbers",
    topic("The year in three figures"),
    columns(
      [120, 440, 1680, 460],
      40,
      [
        ["1,200", "people took part"],
        ["38%", "more than last year"],
        ["4.8", "out of five, they say"],
      ],
      ([figure, words], [x, y, w, h]) => [
        rule([x, y, w, h], EDGE),
        display([x, y + 44, w, 130], figure, { size: 106 }),
        body([x, y + 200, w, 160], words),
      ],
    ),
  ),
];

/**
 * The order matters, since the index chooses the face: Yuna is at index 2, and the "Speaker"
 * layout shows face 2 under her name. Thanks to "as const" each entry is a pair, so name and role
 * can be taken apart without a check for undefined.
 */
const crew = [
  ["Nadia", "Leads the project"],
  ["Finn", "Builds it"],
  ["Yuna", "Designs it"],
  ["Omar", "Tells the world"],
] as const;

/**
 * The faces in "Team" are centred in their cells by half of what is left over: a cell 384 wide
 * puts a face of 320 at x + 32. "Six people" adds two after the crew, so the first four keep their
 * faces, and its texts start at 162, 18 beyond a face of 144.
 */
const teams = [
  layout(
    "team",
    "Team",
    topic("Who we are"),
    columns([120, 370, 1680, 560], 48, crew, ([name, role], [x, y, w], index) => [
      face(index, [x + (w - 320) / 2, y, 320, 320]),
      entry([x, y + 360, w, 190], name, role, centred),
    ]),
  ),
  layout(
    "team",
    "Six people",
    topic("Whom to ask"),
    grid(
      [120, 380, 1680, 540],
      3,
      20,
      [...crew, ["Clara", "Keeps the books"], ["Ade", "Takes the calls"]],
      ([name, role], [x, y, w], index) => [
        face(index, [x, y, 144, 144]),
        entry([x + 162, y + 10, w - 162, 190], name, role),
      ],
    ),
  ),
  layout(
    "team",
    "Speaker",
    face(2, [120, 220, 640, 640]),
    display([880, 160, 920, 350], "I’m Yuna", standing),
    body([880, 550, 900, 360], "Two sentences on who you are, and why you are the one to tell this story.", {
      size: 44,
    }),
  ),
];

/**
 * "Thank you" has its rule and its last line in the same places as "Title", so that the first and
 * last slides match. In "Next steps" the second text starts at 1080 and is w - 1136 wide, which
 * leaves 56 on the right as on the left: in a row of 1680 it is 544 wide and ends at 1624. Rows
 * must be wider than 1136.
 */
const closings = [
  layout(
    "closing",
    "Thank you",
    display([120, 240, 1680, 440], "Thank you", { ...standing, size: 200 }),
    rule([120, 730, 1680, 0], EDGE),
    body([120, 770, 1500, 120], "you@company.example", { size: 44 }),
  ),
  layout(
    "closing",
    "Next steps",
    topic("What happens next"),
    rows(
      stage,
      24,
      [
        ["Decide on the plan", "Nadia, today"],
        ["Tell the teams", "Omar, by Friday"],
        ["Meet again", "All of us, in a month"],
      ],
      ([step, who], [x, y, w, h]) => [
        card([x, y, w, h]),
        body([x + 56, y, 1000, h], step, { ...midway, size: 48, fontWeight: 700 }),
        body([x + 1080, y, w - 1136, h], who, { ...midway, textAlign: "right" }),
      ],
    ),
  ),
  layout(
    "closing",
    "Questions",
    image(dusk, [0, 0, 840, 1080]),
    display([960, 160, 840, 440], "Questions?", standing),
    body([960, 640, 840, 220], "Ask now, or write to me later", { size: 44 }),
  ),
];

/**
 * The empty page is made with page directly, as it belongs to no group, and layout would demand
 * one. It stands alone among lists of pages, and flat turns both into one list, whose order is
 * that of the slides. Key and id are made from the same string and should stay so.
 */
export const keyLayouts = {
  key: "key-layouts",
  id: deckId("key-layouts"),
  pages: [
    page(measure, [], { layout: { name: "Empty" } }),
    titles,
    texts,
    images,
    lists,
    comparisons,
    quotes,
    charts,
    teams,
    closings,
  ].flat(),
};
