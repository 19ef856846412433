// What repeats on a slide comes forward as one. Loaded once somebody presents with it.
import type { Child } from "components/presenting/player/prepare";
import { maxX, maxY, minX, minY, move, overlaps, rotatedBounds } from "lib/geometry";
import type { BlockId, EdgeRect, ResolvedBlock, ResolvedGroup, ResolvedSlide } from "model/types";

export { detectGroups } from "slide-design/group-detection/core";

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
