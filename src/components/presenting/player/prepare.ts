import type { PlayerState } from "components/presenting/player/types";
import type { PlayerClip } from "components/slides/block/clip/types";
import type { DrawnBlock, DrawnGroup, Highlight } from "components/slides/block/types";
import type { DrawnSlide } from "components/slides/slide/views";
import { maxX, maxY, minX, minY, move, normalizedArea, overlaps, rotatedBounds } from "lib/geometry";
import { isBlankHtml } from "model/rich-html";
import type { BlockId, EdgeRect, ResolvedBlock, ResolvedGroup, ResolvedSlide } from "model/types";
import type { MouseEvent } from "react";

type Child = ResolvedBlock | ResolvedGroup;

export function isInteractive(child: Child): boolean {
  if (child.kind === "group") return child.children.some(isInteractive);
  if (["video", "clip", "embed"].includes(child.type) || ("link" in child && child.link)) return true;
  return "body" in child && /<a\b[^>]*\bhref=/.test(String(child.body));
}

export function isHighlightable(child: Child): boolean {
  // What fills the slide would only hide the words on it.
  if (isInteractive(child) || normalizedArea(child.frame) > 0.95) return false;
  if (child.kind === "group") return true;
  if (child.type === "sticker" || child.type === "text" || child.focus?.type === "none") return false;
  return child.type !== "shape" || !isBlankHtml(child.body);
}

function boundingFrame(frames: readonly EdgeRect[]): EdgeRect {
  return {
    xStart: Math.min(...frames.map(minX)),
    xEnd: Math.max(...frames.map(maxX)),
    yStart: Math.min(...frames.map(minY)),
    yEnd: Math.max(...frames.map(maxY)),
  };
}

function groupOf(first: ResolvedBlock, members: readonly ResolvedBlock[]): ResolvedGroup {
  const frame = boundingFrame(members.map((member) => member.frame));
  const children = members.map((member) => ({ ...member, frame: move(member.frame, [-frame.xStart, -frame.yStart]) }));
  return { id: `xx${first.id.slice(2)}`, kind: "group", frame, children };
}

/** Something else lies on one of them: brought forward, or only up to the highest of them, it would cover that. */
function isCovered(members: readonly ResolvedBlock[], children: readonly Child[]): boolean {
  const below: EdgeRect[] = [];
  return children.some((child) => {
    const bounds = rotatedBounds(child);
    if (child.kind === "group" || !members.includes(child)) return below.some((member) => overlaps(member, bounds));
    below.push(bounds);
    return false;
  });
}

/** Each set of blocks becomes a group, where the highest of them lay. */
export function withAutoGroups(slide: ResolvedSlide, sets: Iterable<Iterable<BlockId>>): ResolvedSlide {
  let { children } = slide;
  for (const set of sets) {
    const ids = new Set(set);
    const members = children.filter((child) => child.kind === "block").filter(({ id }) => ids.has(id));
    const [first] = members;
    if (!first || isCovered(members, children)) continue;
    const taken = new Set<Child>(members);
    children = children.flatMap((child) => {
      if (child === members.at(-1)) return groupOf(first, members);
      return taken.has(child) ? [] : child;
    });
  }
  return { ...slide, children };
}

export interface Preparation extends Pick<PlayerState, "highlight" | "onHighlightChange"> {
  readonly focusEffect: boolean;
  readonly clip?: PlayerClip;
}

function focusMarks(child: Child, { highlight, onHighlightChange }: Preparation) {
  const isForward = highlight?.blockIds.has(child.id);
  const type = child.kind === "block" ? child.type : undefined;
  const next: Highlight = { blockIds: new Set([child.id]), mode: type === "shape" ? "zoom" : "zoom-center" };
  return {
    highlightable: true,
    highlight: isForward ? highlight : undefined,
    onClick(event: MouseEvent) {
      event.stopPropagation();
      onHighlightChange(isForward ? undefined : next, { kind: child.kind, type });
    },
  };
}

/** The slide with the marks by which its blocks react in the player. */
export function preparePlayerSlide(slide: ResolvedSlide, options: Preparation): DrawnSlide {
  const mark = (block: ResolvedBlock): DrawnBlock => {
    // Under the recording's id, so that its video element stays from one slide to the next.
    if (block.type === "clip" && block.clip)
      return { ...block, id: block.clip.id, interactive: true, player: options.clip };
    return isInteractive(block) ? { ...block, interactive: true } : block;
  };
  const children = slide.children.map((child): DrawnBlock | DrawnGroup => {
    const marked = child.kind === "group" ? { ...child, children: child.children.map(mark) } : mark(child);
    const focusable = options.focusEffect && child.id !== slide.backgroundImage && isHighlightable(child);
    return focusable ? { ...marked, ...focusMarks(child, options) } : marked;
  });
  return { ...slide, children };
}
