/*
 * Makes loose blocks of a slide into a group and takes groups apart again, each in one transaction
 * on the app's state. What a selection allows can be asked beforehand, but grouping looks at the
 * stored slide once more and leaves out what doesn't qualify. Members are reckoned from the slide
 * to the group's frame on the way in and back on the way out, so the two directions have to match.
 */
import { withTransaction } from "app/documents/entities/core";
import type { GroupingContext } from "app/editor/operations/core";
import {
  changedSlide,
  entitiesOf,
  groupOf,
  idsOf,
  isBlock,
  isGroup,
  type SlideChild,
  storedSlide,
} from "app/editor/operations/edit";
import { rememberGroup } from "app/editor/operations/own-room";
import { boundsOf, coveredShare } from "app/editor/operations/placing";
import type { AppState } from "app/state";
import { rotatedBounds } from "lib/geometry";
import { isLocked } from "model/block/core";
import { memberToSlide, slideToMember } from "model/entities/groups";
import type { Block, BlockId, Entity, GroupId, ResolvedGroup, ResolvedSlide, TransactionMeta } from "model/types";

const isGroupable = (slide: ResolvedSlide, block: Block) =>
  block.type !== "embed" && block.type !== "clip" && block.id !== slide.backgroundImage;

/** The selected groups, and those of which a member is selected on its own. */
export function groupsAmong(slide: ResolvedSlide, selected: readonly SlideChild[]): readonly ResolvedGroup[] {
  // A set, so that a group counts once when several of its members are selected.
  return [...new Set(selected.flatMap((child) => (isGroup(child) ? child : (groupOf(slide, child.id) ?? []))))];
}

export function groupingContext(
  slide: ResolvedSlide,
  selected: readonly SlideChild[],
  groupId: GroupId,
): GroupingContext {
  const blocks = selected.filter(isBlock);
  return {
    groupId,
    groupable: blocks.filter((block) => isGroupable(slide, block)),
    notGroupable: blocks.filter((block) => !isGroupable(slide, block)),
    groups: groupsAmong(slide, selected).map((group) => ({ ...group, children: idsOf(group.children) })),
    slide,
  };
}

/** More than one block that may be grouped, no group among them, none locked. */
export function canGroup(slide: ResolvedSlide, selected: readonly SlideChild[]): boolean {
  const groupable = selected.filter((child) => isBlock(child) && isGroupable(slide, child));
  return groupable.length > 1 && groupsAmong(slide, selected).length === 0 && !selected.some(isLocked);
}

export function canUngroup(groups: readonly ResolvedGroup[]): boolean {
  return groups.length > 0 && !groups.some(isLocked);
}

/** In place of the topmost member, or under what lies on one and would be hidden more than it hides. */
function groupPlace(children: readonly SlideChild[], members: readonly SlideChild[]): number {
  // Later children lie on top, so the search starts at the topmost member and goes down from
  // there.
  let place = children.findLastIndex((child) => members.includes(child));
  let [seen, most] = [0, 0];
  for (const child of children.slice(0, place).reverse()) {
    if (members.includes(child)) continue;
    const index = children.indexOf(child);
    for (const member of members) {
      const [own, other] = [rotatedBounds(child), rotatedBounds(member)];
      // A block above a member would be hidden by a group that stays on top, which speaks for
      // going below it; one under a member would hide that, which speaks against. The sum runs on
      // downwards, and the place with the highest is kept: after 0.5, 0.3 and 0.4 it is the first.
      seen += children.indexOf(member) < index ? coveredShare(other, own) : -coveredShare(own, other);
    }
    if (seen > most) [place, most] = [index, seen];
  }
  return place;
}

/** Those of the blocks that still lie loose on the current slide become a group. */
export function groupBlocks(
  state: AppState,
  id: GroupId,
  blockIds: readonly BlockId[],
  meta?: TransactionMeta,
): AppState {
  const slide = storedSlide(state);
  if (!slide) return state;
  const blocks = slide.children
    .filter(isBlock)
    .filter((block) => blockIds.includes(block.id) && isGroupable(slide, block) && !isLocked(block));
  if (blocks.length < 2) return state;
  // The frame is needed before the group exists, since the members are reckoned from it.
  const placed = { frame: boundsOf(blocks) };
  const group: ResolvedGroup = {
    id,
    kind: "group",
    ...placed,
    children: blocks.map((block) => slideToMember(placed, block)),
  };
  rememberGroup(group, blocks);
  const members = idsOf(blocks);
  const place = groupPlace(slide.children, blocks);
  // The group goes in before the child at its place. Of a, b and c with a and c as members, place
  // 2 gives b and the group, place 1 the group and b.
  const children = idsOf(slide.children).flatMap((one, index) => [
    ...(index === place ? [id] : []),
    ...(members.includes(one) ? [] : [one]),
  ]);
  return withTransaction(state, {
    putEntities: [changedSlide(state, slide.id, { children }), ...entitiesOf(group)],
    meta: { group: "create", ...meta },
  });
}

/** The members take the group's place, as they lie on the slide. */
export function ungroup(state: AppState, slide: ResolvedSlide, groups: readonly ResolvedGroup[]): AppState {
  const dissolved = groups.flatMap((group): readonly Entity[] => [
    { ...group, children: [] },
    ...group.children.flatMap((member) => entitiesOf(memberToSlide(group, member))),
  ]);
  // Groups are found by identity, so they have to come from this very slide. Otherwise a group
  // would be emptied but keep its place.
  const children = slide.children.flatMap((child) =>
    isGroup(child) && groups.includes(child) ? idsOf(child.children) : child.id,
  );
  return withTransaction(state, {
    putEntities: [...dissolved, changedSlide(state, slide.id, { children })],
    meta: { group: "dissolve" },
  });
}
