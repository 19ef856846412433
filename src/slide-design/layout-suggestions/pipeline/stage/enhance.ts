// Slides with their sides exchanged, and such copies of the template's as further targets.
import { center, maxX, maxY, minX, minY, normalizedArea, rectWidth } from "lib/geometry";
import type { Block, BlockId, ResolvedBlock } from "model/types";
import { fontSizeOf, isBulletList, isParagraph, isText } from "slide-design/blocks";
import { mirrorPlace } from "slide-design/frames";
import type { Mirroring, PipelineItem } from "slide-design/layout-suggestions/types";
import type { FlatSlide } from "slide-design/slides";

export const mirrorings: readonly Mirroring[] = ["mirror-x", "mirror-y"];

/**
 * A text without an alignment counts as left-aligned further down, so it ends up on the right.
 */
const OPPOSITE = { left: "right", right: "left", center: "center", justify: "justify" } as const;
const UPSIDE_DOWN = { top: "bottom", bottom: "top", center: "center" } as const;

/** Lists, and the texts that line up with one, keep theirs. */
function mirrorTextAlignment(blocks: readonly Block[], block: ResolvedBlock): ResolvedBlock {
  // A list passes this test against itself, so it keeps its alignment too. Left edges are compared
  // with a little slack for rounding.
  const linesUp = (other: Block) => isBulletList(other) && Math.abs(other.frame.xStart - block.frame.xStart) <= 0.001;
  return isText(block) && !blocks.some(linesUp) ? { ...block, textAlign: OPPOSITE[block.textAlign ?? "left"] } : block;
}

function mirrorVerticalAlignment(block: ResolvedBlock): ResolvedBlock {
  return isText(block) ? { ...block, verticalAlign: UPSIDE_DOWN[block.verticalAlign ?? "top"] } : block;
}

function drawnMirrored(block: ResolvedBlock, axis: "x" | "y"): ResolvedBlock {
  const { frame, rotation } = block;
  const [start, end] = [`${axis}Start`, `${axis}End`] as const;
  // Start and end trade values, so the frame runs backwards along the axis, which sets a mirrored
  // drawing apart from a block that has merely moved. A rotation of 30 becomes 330, while 0 or
  // none stays as it is instead of turning into 360.
  return {
    ...block,
    frame: { ...frame, [start]: frame[end], [end]: frame[start] },
    rotation: rotation && 360 - rotation,
  };
}

/** Blocks change places; only ornamental shapes are drawn mirrored. */
export function mirrorSlide(slide: FlatSlide, mirroring: Mirroring, decorative: ReadonlySet<BlockId>): FlatSlide {
  const axis = mirroring === "mirror-x" ? "x" : "y";
  // All blocks move before any alignment changes, because texts are compared with lists at their
  // new places.
  const moved = slide.children.map((block) => mirrorPlace(block, axis));
  const children = moved
    .map((block) => (axis === "x" ? mirrorTextAlignment(moved, block) : mirrorVerticalAlignment(block)))
    .map((block) =>
      block.type === "shape" && !block.body && decorative.has(block.id) ? drawnMirrored(block, axis) : block,
    );
  // The theme's gradient counts only where the slide has neither a gradient nor a background
  // colour of its own. Once turned, it is stored on the copy, and the theme stays untouched.
  const gradient = slide.backgroundGradient ?? (slide.backgroundColor ? undefined : slide.theme.backgroundGradient);
  if (!gradient) return { ...slide, children };
  const angle = axis === "x" ? 360 - gradient.angle : gradient.angle + 90;
  return { ...slide, children, backgroundGradient: { ...gradient, angle } };
}

/** Worth it where a large picture or chart lies to one side. */
export function canMirror(slide: FlatSlide, mirroring: Mirroring): boolean {
  if (slide.children.some(({ lock }) => lock)) return false;
  const large = slide.children.filter(
    ({ type, frame }) => type !== "text" && type !== "shape" && normalizedArea(frame) > 0.2,
  );
  return large.some(({ frame }) => {
    const [x, y] = center(frame);
    // A picture centred at x = 0.7 is 0.2 off the middle and qualifies for mirror-x. Top and
    // bottom are exchanged only if it also spans more than 95% of the width.
    return mirroring === "mirror-x" ? Math.abs(x - 0.5) > 0.1 : rectWidth(frame) > 0.95 && Math.abs(y - 0.5) > 0.1;
  });
}

/** The largest text is still read before those that followed it, and no list has lost its headline to the far side. Lines that begin nowhere are hard to read. */
export function isMirrorAccepted(slide: FlatSlide, mirrored: FlatSlide): boolean {
  const followers = ({ children, theme }: FlatSlide) => {
    // Sorting works on the filtered copy, so the slide's own order stays. Among texts of equal
    // size, the first in that order leads.
    const [lead, ...others] = children.filter(isText).sort((a, b) => fontSizeOf(b, theme) - fontSizeOf(a, theme));
    // Without texts both slides count 0, which passes the comparison below.
    if (!lead) return 0;
    const isAbove = ({ frame }: Block) => maxY(frame) <= minY(lead.frame);
    const isBefore = ({ frame }: Block) => minY(frame) < maxY(lead.frame) && maxX(frame) <= minX(lead.frame);
    return others.filter((other) => !isAbove(other) && !isBefore(other)).length;
  };
  const isFlushRight = (block: Block) => isText(block) && block.textAlign === "right";
  const isTorn = mirrored.children.some(isBulletList) && mirrored.children.some(isFlushRight);
  const isRagged = mirrored.children.some((block) => isParagraph(block) && isFlushRight(block));
  // Equal counts pass: if three texts followed the lead before, three or more must do so
  // afterwards.
  return !isTorn && !isRagged && followers(mirrored) >= followers(slide);
}

function mirroredTargets(item: PipelineItem): readonly PipelineItem[] {
  const { slide, semantics } = item.target;
  if (semantics.groups.size > 0) return [];
  return mirrorings.flatMap((variant) => {
    // A variant that canMirror turns down gives false here, and no slide is built for it.
    const mirrored = canMirror(slide, variant) && mirrorSlide(slide, variant, semantics.decorative);
    if (!mirrored || !isMirrorAccepted(slide, mirrored)) return [];
    return { ...item, target: { ...item.target, slide: mirrored, provenance: { variant, slideBefore: slide } } };
  });
}

export function enhance(items: readonly PipelineItem[]): readonly PipelineItem[] {
  // The untouched item comes first and its accepted mirrorings right after it, so one item becomes
  // three at the most.
  return items.flatMap((item) => [item, ...mirroredTargets(item)]);
}
