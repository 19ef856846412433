import { restyleBlock } from "app/slides/text-style/dom";
import { without } from "lib/collections";
import { sanitizeRichHtml } from "model/rich-html";
import { blockStyle, defaultTheme, expandTheme, textStyles } from "model/theme/core";
import type {
  FontFamilyName,
  ResolvedBlock,
  ResolvedSlide,
  ResolvedTheme,
  TextAttributes,
  TextBlock,
  Theme,
} from "model/types";

const REFERENCE_FONT = "Noto Sans";
const SENTENCE = "The quick brown fox jumps over the lazy dog";
const ALPHABET = "abcdefghijklmnopqrstuvwxyz";
/** A font that runs only this little larger isn't worth a size of its own. */
const NEGLIGIBLE = 0.96;

/** How much smaller a font must be set to take no more room: each 1 at most. */
interface FontMetrics {
  readonly widthRatio: number;
  readonly heightRatio: number;
  /** In capitals. */
  readonly caseRatio: number;
}

function extent(text: string, attributes: TextAttributes) {
  const block: TextBlock = {
    id: "font-metrics",
    kind: "block",
    type: "text",
    textStyle: "paragraph",
    autoResize: true,
    frame: { xStart: 0, xEnd: 0, yStart: 0, yEnd: 0 },
    body: sanitizeRichHtml(`<p>${text}</p>`),
  };
  const { xEnd, yEnd } = restyleBlock(block, attributes, { theme: defaultTheme, keepAnchor: false }).frame;
  return { width: xEnd, height: yEnd };
}

function fontMetrics(fontFamily: FontFamilyName): FontMetrics {
  const reference = extent(SENTENCE, { fontFamily: REFERENCE_FONT });
  const own = extent(SENTENCE, { fontFamily });
  const lower = extent(ALPHABET, { fontFamily });
  const upper = extent(ALPHABET, { fontFamily, textTransform: "uppercase" });
  const ratio = (room: number, needed: number) => (needed > room ? room / needed : 1);
  return {
    widthRatio: ratio(reference.width, own.width),
    heightRatio: ratio(reference.height, own.height),
    caseRatio: ratio(lower.width + lower.height, upper.width + upper.height),
  };
}

interface Adaptation {
  readonly source: ResolvedTheme;
  readonly target: ResolvedTheme;
  readonly metrics: ReadonlyMap<FontFamilyName | undefined, FontMetrics>;
}

const styleSize = (theme: ResolvedTheme, block: TextBlock) => blockStyle(theme, block).fontSize ?? 1;

/** Version 1: text whose new font runs larger than the reference is set smaller. */
function shrinkToFontMetrics(block: TextBlock, { source, target, metrics }: Adaptation): TextBlock {
  const { fontFamily, textTransform } = blockStyle(target, block);
  const { widthRatio = 1, heightRatio = 1, caseRatio = 1 } = metrics.get(fontFamily) ?? {};
  const factor = (textTransform === "uppercase" ? caseRatio : 1) * heightRatio * widthRatio;
  const fontSize = Math.min(styleSize(source, block) * factor, styleSize(target, block));
  return fontSize !== styleSize(target, block) && factor < NEGLIGIBLE ? { ...block, fontSize } : block;
}

/** Version 2: every text keeps the size that it was designed with. */
function keepSize(block: TextBlock, { source, target }: Adaptation): TextBlock {
  const fontSize = block.fontSize ?? styleSize(source, block);
  return fontSize === styleSize(target, block) ? block : { ...block, fontSize };
}

/** Version 3: texts follow the new style, unless that would make them larger than they were designed. */
function neverGrow(block: TextBlock, adaptation: Adaptation): TextBlock {
  return styleSize(adaptation.target, block) > styleSize(adaptation.source, block)
    ? keepSize(block, adaptation)
    : block;
}

/** The slides in another theme, texts fitted to its fonts; without notes. */
export function adaptSlidesToTheme(
  theme: Theme,
  { version, slides }: { readonly version: 1 | 2 | 3; readonly slides: readonly ResolvedSlide[] },
): readonly ResolvedSlide[] {
  const target = expandTheme(theme);
  const fonts = new Set(
    version === 1 ? [target.fontFamily, ...textStyles.map((name) => target.styles[name].fontFamily)] : [],
  );
  const metrics = new Map([...fonts].map((font) => [font, fontMetrics(font)]));
  const adaptation = { source: slides[0]?.theme ?? target, target, metrics };
  const adaptText = version === 1 ? shrinkToFontMetrics : version === 2 ? keepSize : neverGrow;
  const adapt = (block: ResolvedBlock) => (block.type === "text" ? adaptText(block, adaptation) : block);
  return slides.map((slide) => ({
    ...without(slide, "notes"),
    theme: target,
    children: slide.children.map((child) =>
      child.kind === "group" ? { ...child, children: child.children.map(adapt) } : adapt(child),
    ),
  }));
}
