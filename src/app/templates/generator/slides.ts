/*
 * Lays out the eight slides of the generated deck. The part functions return drafts, mostly
 * measured in units of the reference slide that frameOf turns into fractions. generateSlides joins
 * the drafts of each slide with one of two styles and gives the blocks their ids in one place.
 * Words pass through paragraph, which escapes them, as a brand's name may hold any character.
 * withOwnStyles comes later, when a template is made of the slides.
 */
import type { GeneratorBrand, GeneratorLook } from "app/templates/generator/core";
import { linkIcon } from "app/templates/generator/drawings";
import { accentStyle, primaryStyle } from "app/templates/generator/styles";
import { getBrightness, WHITE } from "lib/color";
import { type EdgeRect, REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import { escapeHtml } from "lib/text/format";
import { type BlockDraft, makeBlock } from "model/block/make";
import { sanitizeRichHtml } from "model/rich-html/sanitize";
import type { Block, ResolvedSlide, ResolvedTheme, TextStyleName, Uuid } from "model/types";

type Box = readonly [left: number, top: number, width: number, height: number];
type Draft = BlockDraft & { readonly fixedId?: Uuid };

/**
 * The title block has this id in every deck, while the other blocks get new ones.
 */
const TITLE_ID = "0a0ce89b-44d4-423b-bbf5-0da80f4b5320";
const LINK_SOURCE_ID = "fb5d1f7e-5a71-4533-adae-0d15eabac8fc";
const LINKS_CREATED_AT = 1650463111758;
const BRIGHT = 180;
/** Of the largest text style, so many fit on the title's one line. */
const TITLE_LETTERS = 14;
/**
 * Must match the size of headline-big in the styles, which names of up to 14 letters keep. Longer
 * ones shrink in proportion: 20 letters get 5 * 14 / 20 = 3.5, and from 35 letters on the size
 * stays at 2.
 */
const TITLE_SIZE = 5;

const frameOf = ([left, top, width, height]: Box): EdgeRect => ({
  xStart: left / REFERENCE_WIDTH,
  xEnd: (left + width) / REFERENCE_WIDTH,
  yStart: top / REFERENCE_HEIGHT,
  yEnd: (top + height) / REFERENCE_HEIGHT,
});

const paragraph = (words: string) => sanitizeRichHtml(`<p>${escapeHtml(words)}</p>`);

const text = (textStyle: TextStyleName, words: string, box: Box) =>
  ({ type: "text", textStyle, body: paragraph(words), frame: frameOf(box) }) as const;

const headingAt = (width: number, words: string) => text("headline-medium", words, [140, 160, width, 80]);

/** Further lines go up: what is below stands where it is. */
const heading = (words: string) => ({ ...headingAt(1640, words), verticalAlign: "bottom" }) as const;

function title(name: string): Draft {
  // Only the first letter is a capital: "ACME Sons" becomes "Acme sons".
  const words = name.charAt(0).toUpperCase() + name.slice(1).toLowerCase();
  return {
    type: "text",
    fixedId: TITLE_ID,
    textStyle: "headline-big",
    body: paragraph(words),
    frame: {
      xStart: 0.07286482506174177,
      xEnd: 0.9269989396450751,
      yStart: 0.6666666666666666,
      yEnd: 0.8703703703703703,
    },
    verticalAlign: "bottom",
    ...(words.length > TITLE_LETTERS && { fontSize: Math.max(2, (TITLE_SIZE * TITLE_LETTERS) / words.length) }),
  };
}

/** From the left margin; a wide one gets lower, not longer than four times the height. */
function logo({ logoUrl, logoRatio = 1 }: GeneratorLook, top: number, height: number, left = 140) {
  // A ratio of 2 at height 64 gives 128 by 64. A ratio of 8 would give a width of 512; it is cut
  // to 256, and the height becomes 32, so that the proportions hold.
  const width = Math.min(height * logoRatio, 4 * height);
  const frame = frameOf([left, top, width, width / logoRatio]);
  return { type: "image", url: logoUrl, imageRatio: logoRatio, lockProportions: true, frame } as const;
}

/** A brand's colour mostly comes from its logo, which would be lost on a ground of that colour. */
function logoOnCard(look: GeneratorLook, top: number, height: number): readonly Draft[] {
  // A height of 84 gives a gap of 14 and leaves 56 for the image.
  const gap = height / 6;
  const image = logo(look, top + gap, height - 2 * gap, 140 + gap);
  const { xStart, xEnd, yStart, yEnd } = image.frame;
  const [across, down] = [gap / REFERENCE_WIDTH, gap / REFERENCE_HEIGHT];
  // Measured from the image's real frame, so that the card follows a wide logo: for a height of 84
  // and a ratio of 8 the image is 224 by 28 and the card 252 by 56.
  const frame = { xStart: xStart - across, xEnd: xEnd + across, yStart: yStart - down, yEnd: yEnd + down };
  return [{ type: "shape", shapeType: "rectangle", cornerRadius: 0.25, fillColor: WHITE, frame }, image];
}

function linkImages({ links }: GeneratorBrand, { color }: GeneratorLook): readonly Draft[] {
  return links.map(({ kind, url }, index) => {
    // The first icon starts at the left margin. Each step is wider than an icon, which leaves
    // about 0.02 of the slide's width between two.
    const xStart = 0.07291666666666667 * (index + 1);
    return {
      type: "image",
      url: linkIcon(kind, getBrightness(color) > BRIGHT ? "bright" : "dark"),
      frame: { xStart, xEnd: xStart + 0.05208333333, yStart: 0.8153751973942482, yEnd: 0.9079677899868408 },
      link: { url },
      sourceIds: new Set([LINK_SOURCE_ID]),
      imageRatio: 1,
      focalPoint: { x: 50, y: 50 },
      scale: 1,
      lockProportions: true,
      createdAt: LINKS_CREATED_AT,
    };
  });
}

const agenda = (): readonly Draft[] =>
  ["Who we are", "What we do best", "How far we have come", "What comes next"].flatMap((words, index): Draft[] => {
    // Rows start at 300, 436, 572 and 708. The words are 58 high and begin 19 below the top of the
    // circle, which is 96 high, so both have the same middle.
    const top = 300 + index * 136;
    const frame = frameOf([140, top, 96, 96]);
    return [
      { type: "shape", shapeType: "ellipse", frame, body: paragraph(String(index + 1)), fontWeight: 700 },
      text("headline-small", words, [276, top + 19, 1200, 58]),
    ];
  });

function about({ name }: GeneratorBrand, { photo }: GeneratorLook): readonly Draft[] {
  // The photo and the shape that replaces it fill the same frame, so the text needs no other
  // layout without a photo.
  const frame = frameOf([1040, 0, 880, 1080]);
  const words = `Say in two sentences whom ${name} helps, and what is better for them afterwards.`;
  return [
    photo ? { type: "image", ...photo, frame } : { type: "shape", shapeType: "rectangle", frame },
    headingAt(780, "Who we are"),
    text("headline-small", words, [140, 300, 780, 232]),
  ];
}

const strengths = (): readonly Draft[] =>
  [
    ["First", "The one thing that customers name when they recommend you."],
    ["Second", "What you do in another way than the rest, and why it works."],
    ["Third", "A promise that you can keep on your worst day, too."],
  ].flatMap(([name = "", words = ""], index): Draft[] => {
    // Columns start at 140, 700 and 1260. Each is 520 wide, which leaves gaps of 40 and ends the
    // last at 1780, where the heading ends too.
    const left = 140 + index * 560;
    const frame = frameOf([left, 300, 520, 320]);
    return [
      {
        type: "shape",
        shapeType: "rectangle",
        cornerRadius: 0.08,
        frame,
        body: paragraph(name),
        fontSize: 2,
        fontWeight: 700,
      },
      { ...text("paragraph", words, [left, 656, 500, 151]), fontSize: 0.9 },
    ];
  });

const growth = (): Draft => ({
  type: "chart",
  chartType: "bar",
  data: [120, 190, 310, 480].map((count, index) => [`Quarter ${index + 1}`, String(count)]),
  seriesNames: ["Customers"],
  showValueLabels: true,
  showCategoryLabels: true,
  barWidth: 200,
  frame: frameOf([140, 280, 1640, 580]),
});

/**
 * Columns of 792, 420 and 420 make 1632 of the frame's 1640, and four rows of 130 make 520 of its
 * 530. That leaves 2 for each of the four upright and five level borders. Another row or column
 * needs new sizes and a new frame.
 */
const nextSteps = (): Draft => ({
  type: "table",
  cells: [
    ["Step", "Who", "By when"],
    ["Agree on the goal", "All of us", "Today"],
    ["Try it with five customers", "Product team", "In a month"],
    ["Decide, and tell everyone", "Leadership", "Next quarter"],
  ].map((row) => row.map(paragraph)),
  header: true,
  borders: true,
  padding: 1,
  // The frame less its borders.
  sizes: { columns: [792, 420, 420].map((px) => px / REFERENCE_WIDTH), rows: Array(4).fill(130 / REFERENCE_HEIGHT) },
  frame: frameOf([140, 300, 1640, 530]),
});

/** A short deck that every company could hold, in the brand's two styles. */
export function generateSlides(
  brand: GeneratorBrand,
  look: GeneratorLook,
  newId: () => Uuid,
): readonly ResolvedSlide[] {
  // Made once, so that slides of one style share the same theme and its id.
  const [primary, accent] = [primaryStyle(look), accentStyle(look)];
  // One draft serves five slides; each use becomes a block with an id of its own.
  const mark = logo(look, 932, 64);
  const slides: readonly (readonly [ResolvedTheme, ...Draft[]])[] = [
    [accent, ...logoOnCard(look, 140, 190), title(brand.name)],
    [primary, heading("Today"), ...agenda(), mark],
    [primary, ...about(brand, look), mark],
    [
      accent,
      text(
        "headline-medium",
        "If people keep one sentence of this talk, let it be the one that stands here.",
        [140, 420, 1300, 240],
      ),
      ...logoOnCard(look, 916, 84),
    ],
    [primary, heading("What we do best"), ...strengths(), mark],
    [primary, heading("How far we have come"), growth(), mark],
    [primary, heading("What comes next"), nextSteps(), mark],
    [
      accent,
      ...logoOnCard(look, 140, 190),
      text("headline-big", "Thank you", [140, 480, 1640, 200]),
      text("headline-small", brand.domain, [140, 710, 1640, 58]),
      ...linkImages(brand, look),
    ],
  ];
  // newId runs only for a draft without a fixedId, and that field is taken out before makeBlock
  // gets the draft.
  const block = ({ fixedId = newId(), ...draft }: Draft): Block => makeBlock(fixedId, draft);
  return slides.map(([theme, ...drafts], index) => ({
    id: newId(),
    kind: "slide",
    theme,
    index,
    children: drafts.map(block),
  }));
}

/** Styles are told apart by their ids: two templates that shared them would take each other's colours in one deck. */
export function withOwnStyles(slides: readonly ResolvedSlide[], newId: () => Uuid): readonly ResolvedSlide[] {
  // Eight slides bring only two theme ids. A later entry replaces an earlier one for the same id,
  // so the map must be full before it is read; then all slides of one style get the same new id.
  const ids = new Map(slides.map(({ theme }) => [theme.id, newId()]));
  // Copies, so the slides in the state keep their style ids and can serve for another template.
  return slides.map((slide) => ({
    ...slide,
    theme: { ...slide.theme, id: ids.get(slide.theme.id) ?? slide.theme.id },
  }));
}
