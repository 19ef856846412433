/*
 * Decides how each child of a slide reacts in the player and returns the slide with those marks on
 * it. A child is interactive, can be brought forward by a click, or does neither; interactive
 * wins. `preparePlayerSlide` applies both predicates and adds the click handler, while the
 * highlight itself lives with the caller and comes back in through `Preparation`.
 */
import type { PlayerState } from "components/presenting/player/types";
import type { PlayerClip } from "components/slides/block/clip/types";
import type { DrawnBlock, DrawnGroup, Highlight } from "components/slides/block/types";
import type { DrawnSlide } from "components/slides/slide/views";
import { normalizedArea } from "lib/geometry";
import { isBlankHtml } from "model/rich-html";
import type { ResolvedBlock, ResolvedGroup, ResolvedSlide } from "model/types";
import type { MouseEvent } from "react";

export type Child = ResolvedBlock | ResolvedGroup;

export function isInteractive(child: Child): boolean {
  if (child.kind === "group") return child.children.some(isInteractive);
  if (["video", "clip", "embed"].includes(child.type) || ("link" in child && child.link)) return true;
  // Finds links inside the text: `<a href="…">` matches, an anchor without `href` doesn't.
  return "body" in child && /<a\b[^>]*\bhref=/.test(String(child.body));
}

export function isHighlightable(child: Child): boolean {
  // What fills the slide would only hide the words on it.
  if (isInteractive(child) || normalizedArea(child.frame) > 0.95) return false;
  // Must come before the tests of `type`, which only blocks have.
  if (child.kind === "group") return true;
  if (child.type === "sticker" || child.type === "text" || child.focus?.type === "none") return false;
  return child.type !== "shape" || !isBlankHtml(child.body);
}

export interface Preparation extends Pick<PlayerState, "highlight" | "onHighlightChange"> {
  readonly focusEffect: boolean;
  readonly clip?: PlayerClip;
}

function focusMarks(child: Child, { highlight, onHighlightChange }: Preparation) {
  const isForward = highlight?.blockIds.has(child.id);
  const type = child.kind === "block" ? child.type : undefined;
  // A shape gets "zoom"; other blocks and groups get "zoom-center".
  const next: Highlight = { blockIds: new Set([child.id]), mode: type === "shape" ? "zoom" : "zoom-center" };
  return {
    highlightable: true,
    highlight: isForward ? highlight : undefined,
    // A second click on the highlighted child takes the highlight away. The event stops here, so
    // that handlers further up don't act on the same click.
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
  // Members of a group are only marked as interactive; the highlight goes to the group as a whole.
  // The test looks at the unmarked child, whose id is also the one `focusMarks` stores and
  // compares.
  const children = slide.children.map((child): DrawnBlock | DrawnGroup => {
    const marked = child.kind === "group" ? { ...child, children: child.children.map(mark) } : mark(child);
    const focusable = options.focusEffect && child.id !== slide.backgroundImage && isHighlightable(child);
    return focusable ? { ...marked, ...focusMarks(child, options) } : marked;
  });
  return { ...slide, children };
}
