// Makes texts fit a slide: first their frames, then the texts around them, then smaller sizes.
import { maxY, minY, move, offset, REFERENCE_WIDTH, rectHeight, rectWidth } from "lib/geometry";
import { sanitizeRichHtml } from "model/rich-html";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { BlockId, TextAttributes, TextBlock } from "model/types";
import { fontSizeOf, isParagraph, isText, wordsOf } from "slide-design/blocks";
import { type Reference, textProblems } from "slide-design/layout-suggestions/pipeline/text-problems";
import type {
  PipelineOptions,
  ReflowStep,
  ResizeStep,
  TextFitReport,
  TextFitting,
} from "slide-design/layout-suggestions/types";
import { type FlatSlide, withBlocks } from "slide-design/slides";

/** A text makes way only for those of its own column. */
export interface FitOptions extends Omit<PipelineOptions, "pictureFn">, Pick<Reference, "referenceSlide" | "columns"> {
  readonly slide: FlatSlide;
}

type Fitting = FitOptions & Reference;

const SHARES = [0.88, 0.76, 0.66, 0.56, 0.47, 0.38];
/** px; smaller than this, running text can't be read from the back, and a headline is none. */
const SMALLEST = { text: 26, subhead: 34, headline: 60 };
const GROWS_UPWARDS = { top: 0, center: 0.5, bottom: 1 } as const;

function smallerSizes(text: TextBlock, size: number): readonly number[] {
  const least = isParagraph(text)
    ? SMALLEST.text
    : text.textStyle === "headline-small"
      ? SMALLEST.subhead
      : SMALLEST.headline;
  const pixels = SHARES.map((share) => Math.max(least, Math.round(size * share * BASE_FONT_SIZE)));
  return [...new Set(pixels)].map((px) => px / BASE_FONT_SIZE).filter((smaller) => smaller < size);
}

/** With the frame that it needs, standing on or hanging from the edge that it is aligned to. */
async function resized(text: TextBlock, attributes: TextAttributes, options: FitOptions): Promise<TextBlock> {
  await options.pause();
  const after = options.resizeTextBlockFn(text, attributes, { theme: options.slide.theme });
  const growth = rectHeight(after.frame) - rectHeight(text.frame);
  return { ...after, frame: move(after.frame, [0, -growth * (GROWS_UPWARDS[text.verticalAlign ?? "top"] ?? 0)]) };
}

/** At font size 1. It is measured only where it might not fit on a line. */
async function longestWordWidth(text: TextBlock, options: FitOptions): Promise<number> {
  const word = wordsOf(text)
    .split(/[\s-]+/)
    .reduce((a, b) => (b.length > a.length ? b : a));
  const size = fontSizeOf(text, options.slide.theme);
  if (word.length * size * BASE_FONT_SIZE * 0.8 < rectWidth(text.frame) * REFERENCE_WIDTH) return 0;
  // Scripts without spaces break anywhere, and so may an address.
  if (word.length > 30 || /[\u0e00-\u0eff\u3000-\u9fff]/.test(word)) return 0;
  await options.pause();
  const alone = { ...text, body: sanitizeRichHtml(`<p>${word}</p>`), autoResize: true };
  return (
    rectWidth(options.resizeTextBlockFn(alone, {}, { theme: options.slide.theme, keepAnchor: false }).frame) / size
  );
}

const current = (slide: FlatSlide, text: TextBlock) =>
  slide.children.filter(isText).find(({ id }) => id === text.id) ?? text;

function reflowPass(start: FlatSlide, texts: readonly TextBlock[], fitting: Fitting) {
  const columnOf = ({ id }: TextBlock) => fitting.columns?.find((ids) => ids.has(id));
  const steps: ReflowStep[] = [];
  let slide = start;
  for (const text of texts.toSorted((a, b) => maxY(a.frame) - maxY(b.frame))) {
    const after = current(slide, text);
    // The others are pushed by as much as it has grown, so it is shown to them in its old size.
    const before = { ...text, frame: move(text.frame, offset(current(start, text).frame, after.frame)) };
    const all = slide.children.filter(isText);
    const around = all
      .filter((other) => columnOf(other) === columnOf(text) && minY(other.frame) < 0.9)
      .map((other) => (other === after ? before : other));
    const reflowedBlocks = fitting.reflowTextFn([after], around, slide.theme);
    const slideAfter = withBlocks(slide, reflowedBlocks);
    const problems = textProblems(slideAfter, reflowedBlocks, fitting);
    const fullSlide = reflowedBlocks.length === all.length && problems.length === 0;
    steps.push({ before, after, slideBefore: slide, slideAfter, problems, reflowedBlocks, fullSlide });
    if (problems.length === 0 && reflowedBlocks.length > 1) slide = slideAfter;
    if (fullSlide) break;
  }
  return { slide, steps };
}

async function shrink(
  slideBefore: FlatSlide,
  text: TextBlock,
  fitting: Fitting,
): Promise<TextFitReport["resizeAttempts"][number]> {
  const size = fontSizeOf(text, slideBefore.theme);
  const stepTo = (after: TextBlock, fontSize: number): ResizeStep => {
    const slideAfter = withBlocks(slideBefore, [after]);
    return {
      before: text,
      after,
      slideBefore,
      slideAfter,
      fontSize,
      problems: textProblems(slideAfter, [after], fitting),
    };
  };
  const before = current(slideBefore, text);
  const failedAttempts: ResizeStep[] = [];
  let step = stepTo(before, size);
  for (const fontSize of smallerSizes(text, size)) {
    if (step.problems.length === 0) break;
    failedAttempts.push(step);
    step = stepTo(await resized(before, { fontSize }, fitting), fontSize);
  }
  return { ...step, failedAttempts: step.problems.length > 0 ? [...failedAttempts, step] : failedAttempts };
}

/** It never fails: what it can't mend stays in `problems`. */
export async function fitText(options: FitOptions, texts: readonly TextBlock[]): Promise<TextFitting> {
  const wordWidths = new Map<BlockId, number>();
  const fitting = { ...options, wordWidths };
  let slide = options.slide;
  for (const text of texts) {
    wordWidths.set(text.id, await longestWordWidth(text, options));
    slide = withBlocks(slide, [await resized(text, {}, options)]);
  }
  const resizeProblems = textProblems(slide, texts, fitting);

  const reflowed = reflowPass(slide, texts, fitting);
  slide = reflowed.slide;

  // Of two that collide, the one that has grown most gives way.
  const growth = (text: TextBlock) => rectHeight(current(reflowed.slide, text).frame) - rectHeight(text.frame);
  const resizeAttempts = [];
  for (const text of texts.toSorted((a, b) => growth(b) - growth(a))) {
    const attempt = await shrink(slide, text, fitting);
    resizeAttempts.push(attempt);
    slide = attempt.slideAfter;
  }
  const report = { resizeProblems, reflowPass: reflowed.steps, resizeAttempts };
  return { slide, report, problems: textProblems(slide, texts, fitting) };
}
