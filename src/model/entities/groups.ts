// A member's frame is measured from the top-left corner of its group's unturned, unmirrored frame.

import {
  center,
  isFlippedX,
  isFlippedY,
  minX,
  minY,
  move,
  normalize,
  type Point,
  pointsBounds,
  rotatePoint,
  rotatePoints,
  unlessSame,
} from "lib/geometry";
import type { Block, BlockType, EdgeRect, Placed, ResolvedBlock, ResolvedGroup, ResolvedSlide } from "model/types";

const MIRRORABLE: readonly BlockType[] = ["image", "video", "clip", "sticker", "shape"];

interface Pose {
  readonly frame: EdgeRect;
  readonly rotation: number;
}

function shifted({ frame, rotation = 0 }: Placed, by: Point): Pose {
  return { frame: move(frame, by), rotation };
}

function centeredAt(frame: EdgeRect, [x, y]: Point): EdgeRect {
  const [centerX, centerY] = center(frame);
  return move(frame, [x - centerX, y - centerY]);
}

/** About the group's centre, on each axis on which the group is mirrored. Its own inverse. */
function reflected({ frame, rotation }: Pose, group: Placed): Pose {
  const [x, y] = center(group.frame);
  const flipsX = isFlippedX(group.frame);
  const flipsY = isFlippedY(group.frame);
  return {
    frame: {
      ...frame,
      ...(flipsX && { xStart: 2 * x - frame.xStart, xEnd: 2 * x - frame.xEnd }),
      ...(flipsY && { yStart: 2 * y - frame.yStart, yEnd: 2 * y - frame.yEnd }),
    },
    rotation: flipsX === flipsY ? rotation : -rotation,
  };
}

function turned(pose: Pose, group: Placed, degrees: number): Pose {
  if (degrees === 0) return pose;
  const middle = rotatePoint(center(pose.frame), center(group.frame), degrees);
  return { frame: centeredAt(pose.frame, middle), rotation: pose.rotation + degrees };
}

function poseOnSlide(group: Placed, member: Placed): Pose {
  const inPlace = shifted(member, [minX(group.frame), minY(group.frame)]);
  return turned(reflected(inPlace, group), group, group.rotation ?? 0);
}

function withPose<Member extends Block>(member: Member, pose: Pose): Member {
  const frame = MIRRORABLE.includes(member.type) ? pose.frame : normalize(pose.frame);
  const rotation = ((pose.rotation % 360) + 360) % 360;
  return rotation === (member.rotation ?? 0) ? { ...member, frame } : { ...member, frame, rotation };
}

/** A member as it lies on the slide: the group's place, rotation and mirroring worked in. */
export function memberToSlide<Member extends Block>(group: Placed, member: Member): Member {
  return withPose(member, poseOnSlide(group, member));
}

/** The inverse, for grouping and for edits of members on the canvas. */
export function slideToMember<Member extends Block>(group: Placed, block: Member): Member {
  const unturned = turned({ frame: block.frame, rotation: block.rotation ?? 0 }, group, -(group.rotation ?? 0));
  return withPose(block, shifted(reflected(unturned, group), [-minX(group.frame), -minY(group.frame)]));
}

/** The frame drawn tight around the members again; nothing moves on screen. */
export function fitGroup(group: ResolvedGroup): ResolvedGroup {
  const corners = pointsBounds(group.children.flatMap(({ frame, rotation = 0 }) => rotatePoints(frame, rotation)));
  if (!corners) return group;
  const bounds = { xStart: corners.xStart, xEnd: corners.xEnd, yStart: corners.yStart, yEnd: corners.yEnd };
  const toOrigin: Point = [-bounds.xStart, -bounds.yStart];
  return {
    ...group,
    frame: unlessSame(poseOnSlide(group, { frame: bounds }).frame, group.frame),
    children: group.children.map((member) => ({
      ...member,
      frame: unlessSame(move(member.frame, toOrigin), member.frame),
    })),
  };
}

/** Every block of a slide, lowest first, members of groups as they lie on the slide. */
export function allBlocks(slide: ResolvedSlide): readonly ResolvedBlock[] {
  return slide.children.flatMap((child) =>
    child.kind === "group" ? child.children.map((member) => memberToSlide(child, member)) : child,
  );
}
