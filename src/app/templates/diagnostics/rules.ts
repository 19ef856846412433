// Small faults in how a template's slides are built, which would mislead the layout suggestions.
import type { DefectRule, TemplateDefect } from "app/templates/diagnostics/core";
import { type EdgeRect, isFlippedX, isFlippedY, normalizedArea, overlaps, rotatedBounds } from "lib/geometry";
import { allBlocks } from "model/entities/groups";
import { isBlankHtml } from "model/rich-html/sanitize";
import type {
  Block,
  BlockId,
  BlockOf,
  BlockType,
  ResolvedBlock,
  ResolvedSlide,
  RichTextHtml,
  TemplateAnnotation,
} from "model/types";

/**
 * Frames are fractions of the slide, so the slide itself is the unit square.
 */
const SLIDE: EdgeRect = { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 };
const EDGES = ["xStart", "xEnd", "yStart", "yEnd"] as const;
/**
 * Also a fraction: about 2 px on a slide 1920 px wide.
 */
const SLACK = 0.001;
/**
 * Each gives a rule of its own. Both signs are listed because rotations are compared exactly: -90
 * and 270 look alike but aren't equal.
 */
const RIGHT_ANGLES = [90, -90, 180, -180, 270, -270];
const PLAIN_SHAPES: readonly string[] = ["rectangle", "ellipse", "button-shape"];
/**
 * Counted in characters of HTML, tags included: the 7 of "<p></p>" leave room for 22 letters in
 * one paragraph.
 */
const SHORT_BODY = 30;
const SEE_THROUGH = 0.1;

/**
 * Without an annotation decorative blocks are included, which the rules for empty, unseen, stacked
 * and untrimmed texts rely on. The cast is needed because the filter doesn't narrow the type.
 */
function blocksOf<Type extends BlockType>(slide: ResolvedSlide, type: Type, { decorative }: TemplateAnnotation = {}) {
  return allBlocks(slide).filter((block) => block.type === type && !decorative?.has(block.id)) as BlockOf<Type>[];
}

/**
 * The background is left out, as it may reach over the edge and lie around other pictures.
 */
const pictures = (slide: ResolvedSlide, annotation: TemplateAnnotation) =>
  blocksOf(slide, "image", annotation).filter(({ id }) => id !== slide.backgroundImage);

const idsOf = (blocks: readonly Block[]): ReadonlySet<BlockId> => new Set(blocks.map(({ id }) => id));
const isNear = (a: Block, b: Block, slack: number) =>
  EDGES.every((edge) => Math.abs(a.frame[edge] - b.frame[edge]) <= slack);
/**
 * Undefined for a block that can't hold text; whoever compares two bodies must rule that out
 * first, or two pictures would count as having the same words.
 */
const bodyOf = (block: Block) => ("body" in block ? block.body : undefined);

function pairsOf<Some extends Block>(blocks: readonly Some[], test: (a: Some, b: Some) => boolean) {
  // Compares each block with the later ones only, so a pair comes once, the earlier block first.
  // The pair is wrapped in an array because flatMap would otherwise flatten it into two ids.
  return blocks.flatMap((a, index) =>
    blocks.slice(index + 1).flatMap((b) => (test(a, b) ? [[a.id, b.id] as const] : [])),
  );
}

/** A defect only where something was found. */
const when = (found: readonly unknown[], defect: TemplateDefect) => (found.length > 0 ? defect : undefined);

/** Members of groups too; a block for which nothing comes back is removed. */
function withBlocks(slide: ResolvedSlide, change: (block: ResolvedBlock) => ResolvedBlock | []): ResolvedSlide {
  const children = slide.children.flatMap((child): ResolvedSlide["children"][number] | [] => {
    if (child.kind === "block") return change(child);
    // A group that has lost all its members goes too, so that no empty group stays behind.
    const members = child.children.flatMap(change);
    return members.length > 0 ? { ...child, children: members } : [];
  });
  return { ...slide, children };
}

const outsideOfCanvas: DefectRule = (slide) => {
  // Measured by the bounds after rotation, since a turned block can reach into the slide when its
  // plain frame doesn't.
  const found = allBlocks(slide).filter((block) => !overlaps(rotatedBounds(block), SLIDE));
  const ids = idsOf(found);
  // Built even when nothing was found; `when` then drops it with the defect.
  const fix = withBlocks(slide, (block) => (ids.has(block.id) ? [] : block));
  return when(found, { rule: "fully-outside-of-canvas", data: { ids }, fix });
};

const emptyText: DefectRule = (slide) => {
  const found = blocksOf(slide, "text").filter(({ body }) => !body || body === "<p></p>");
  return when(found, { rule: "empty-text", data: { ids: idsOf(found) } });
};

const transparentText: DefectRule = (slide) => {
  // A text without a colour of its own counts as opaque.
  const found = blocksOf(slide, "text").filter(({ textColor }) => (textColor?.a ?? 1) <= 0);
  return when(found, { rule: "transparent-text-color", data: { ids: idsOf(found) } });
};

const rotatedImage =
  (degrees: number): DefectRule =>
  (slide, annotation) => {
    const found = blocksOf(slide, "image", annotation).filter(({ rotation }) => rotation === degrees);
    return when(found, { rule: "rotated-image", data: { degrees, ids: idsOf(found) } });
  };

const flippedImage =
  (axis: "horizontal" | "vertical"): DefectRule =>
  (slide, annotation) => {
    const isFlipped = axis === "horizontal" ? isFlippedX : isFlippedY;
    const found = blocksOf(slide, "image", annotation).filter(({ frame }) => isFlipped(frame));
    return when(found, { rule: "coords-start-end-flipped", data: { axis, ids: idsOf(found) } });
  };

const stacked =
  (type: "image" | "text"): DefectRule =>
  (slide) => {
    // Three blocks on one spot give three pairs.
    const pairs = pairsOf(blocksOf(slide, type), (a, b) => isNear(a, b, SLACK));
    return when(pairs, { rule: "stacked-blocks", data: { type, pairs } });
  };

function isSeeThrough(block: Block): boolean {
  const gradient = block.type === "shape" ? block.fillGradient : undefined;
  // The fainter end decides: alphas of 0.05 and 1 make the shape see-through. A shape without a
  // gradient counts as covering.
  return gradient !== undefined && Math.min(gradient.start.a, gradient.stop.a) < SEE_THROUGH;
}

const coveredText: DefectRule = (slide) => {
  const blocks = allBlocks(slide);
  // Later blocks lie above earlier ones, so only the texts before a block can be covered by it. A
  // text over a text is left to the rule for stacked blocks.
  const items = blocks.flatMap((block, index) => {
    if (block.type === "text" || block.id === slide.backgroundImage || isSeeThrough(block)) return [];
    const texts = blocks
      .slice(0, index)
      .filter((lower) => lower.type === "text" && overlaps(rotatedBounds(lower), rotatedBounds(block)));
    return texts.length > 0 ? { blockId: block.id, textIds: idsOf(texts) } : [];
  });
  return when(items, { rule: "block-overlaps-text", data: { items } });
};

/** Without empty paragraphs and blanks at either end. */
function trimmed(body: RichTextHtml): RichTextHtml {
  // Blank paragraphs go first, so that the last two steps meet the first and last paragraphs with
  // words. Those steps keep the tags and cut the blanks inside them: "<p></p><p> One <br></p>"
  // becomes "<p> One <br></p>", then "<p>One <br></p>", then "<p>One</p>". `(?!br)` keeps a
  // leading <br> from being kept as an opening tag.
  return body
    .replace(/^(<p>(\s|&nbsp;|<br>)*<\/p>)+/, "")
    .replace(/(<p>(\s|&nbsp;|<br>)*<\/p>)+$/, "")
    .replace(/^((?:<(?!br)[^/>][^>]*>)*)(?:\s|&nbsp;|<br>)+/, "$1")
    .replace(/(?:\s|&nbsp;|<br>)+((?:<\/[^>]+>)*)$/, "$1") as RichTextHtml;
}

const untrimmedText: DefectRule = (slide) => {
  // A wholly blank text is skipped, as trimming could leave nothing of it.
  const found = blocksOf(slide, "text").filter(({ body }) => body && !isBlankHtml(body) && trimmed(body) !== body);
  const ids = idsOf(found);
  const fix = withBlocks(slide, (block) =>
    block.type === "text" && block.body && ids.has(block.id) ? { ...block, body: trimmed(block.body) } : block,
  );
  return when(found, { rule: "non-trimmed-text", data: { ids }, fix });
};

const filteredImage: DefectRule = (slide, annotation) => {
  // Keys that are set to undefined don't count as a filter, but an amount of 0 does.
  const found = blocksOf(slide, "image", annotation).filter(({ filter = {} }) =>
    Object.values(filter).some((amount) => amount !== undefined),
  );
  return when(found, { rule: "image-filter", data: { ids: idsOf(found) } });
};

const uncroppedImage: DefectRule = (slide, annotation) => {
  const found = pictures(slide, annotation).filter(({ frame }) =>
    EDGES.some((edge) => frame[edge] < -SLACK || frame[edge] > 1 + SLACK),
  );
  return when(found, { rule: "non-cropped-image-outside-canvas", data: { ids: idsOf(found) } });
};

function encloses({ frame: outer }: Block, { frame: inner }: Block): boolean {
  // All comparisons are strict: a shared edge is not enclosure, and a frame whose start lies after
  // its end neither encloses nor is enclosed.
  const isInsideX = outer.xStart < inner.xStart && inner.xStart < inner.xEnd && inner.xEnd < outer.xEnd;
  return isInsideX && outer.yStart < inner.yStart && inner.yStart < inner.yEnd && inner.yEnd < outer.yEnd;
}

const enclosedImages: DefectRule = (slide, annotation) => {
  // Tried both ways, because the smaller picture may lie below or above the larger one; the pair's
  // order doesn't tell which is which.
  const pairs = pairsOf(pictures(slide, annotation), (a, b) => encloses(a, b) || encloses(b, a));
  return when(pairs, { rule: "enclosed-images", data: { pairs } });
};

/**
 * A shape with words of its own is out, since it already has its label.
 */
const isPlainShape = (block: Block) =>
  block.type === "shape" && PLAIN_SHAPES.includes(block.shapeType) && !block.rotation && isBlankHtml(block.body);

const textInShape: DefectRule = (slide, { decorative }) => {
  const blocks = allBlocks(slide);
  const isLabel = (block: Block) =>
    block.type === "text" && !decorative?.has(block.id) && !block.rotation && (block.body ?? "").length < SHORT_BODY;
  const pairs = blocks.flatMap((shape, index) => {
    if (!isPlainShape(shape)) return [];
    // The second match is taken only to reject the shape: with two labels it is a panel rather
    // than the back of one text. So is a shape of at least twice the label's area: 0.09 around
    // 0.04 is too large, 0.04 behind 0.04 is not.
    const [label, another] = blocks
      .slice(index + 1)
      .filter(isLabel)
      .filter(({ frame }) => overlaps(frame, shape.frame) && normalizedArea(shape.frame) < 2 * normalizedArea(frame));
    return label && !another ? [[shape.id, label.id] as const] : [];
  });
  return when(pairs, { rule: "text-in-shape", data: { pairs } });
};

/**
 * Frames at 0.1 and 0.11 match. The lower limit leaves out blocks that are in the same place, and
 * also a block compared with itself, as the slide may be among those it is compared with.
 */
const isAlmostAt = (a: Block, b: Block) =>
  bodyOf(a) !== undefined && bodyOf(a) === bodyOf(b) && isNear(a, b, 0.03) && !isNear(a, b, 0.002);

const inconsistentPositions =
  (slides: readonly ResolvedSlide[]): DefectRule =>
  (slide) => {
    // One item for each slide with matches, which may name a block several times.
    const items = slides.flatMap((other) => {
      const others = allBlocks(other);
      const matches = allBlocks(slide).flatMap((block) =>
        others
          .filter((similar) => isAlmostAt(block, similar))
          .map(({ id }) => ({ entity: block.id, similarEntity: id })),
      );
      return matches.length > 0 ? { otherSlide: other.id, matches } : [];
    });
    return when(items, { rule: "inconsistent-positions", data: { items } });
  };

/** The twenty in their order, for a template with these slides. */
export function rules(slides: readonly ResolvedSlide[]): readonly DefectRule[] {
  // Defects are reported in this order. The last rule holds on to the slides given here, so a
  // changed template needs a new list.
  return [
    outsideOfCanvas,
    emptyText,
    transparentText,
    ...RIGHT_ANGLES.map(rotatedImage),
    flippedImage("horizontal"),
    flippedImage("vertical"),
    stacked("image"),
    stacked("text"),
    coveredText,
    untrimmedText,
    filteredImage,
    uncroppedImage,
    enclosedImages,
    textInShape,
    inconsistentPositions(slides),
  ];
}
