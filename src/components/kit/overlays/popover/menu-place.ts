import type { Box, Size } from "headless/positioning/core";
import { clamp } from "lib/number";

export interface MenuPlacing {
  /** left; the others are tried when it would leave the window */
  readonly align?: "left" | "right" | "center" | "window-center";
  /** Where there is more room. */
  readonly vertical?: "top" | "bottom";
  /** Rather over its trigger than less high. */
  readonly whole?: boolean;
  /** px, 0 */
  readonly offsetX?: number;
  /** px between trigger and popover, 5 */
  readonly offsetY?: number;
  /** px kept free below it, 0 */
  readonly bottomMargin?: number;
}

export interface MenuPlace {
  readonly left: number;
  readonly top: number;
  readonly maxHeight: number;
}

/** px between a popover and the window's upper and lower edge. */
const EDGE = 6;
/** With less room than this, in px, a popover that would be cut off goes to the other side. */
const LEAST_ROOM = 120;

function inside(left: number, top: number, maxHeight: number, content: Size, window: Size): MenuPlace {
  const room = Math.min(maxHeight, window.height - 2 * EDGE);
  return {
    left: Math.round(clamp(left, 0, Math.max(0, window.width - content.width))),
    top: Math.round(clamp(top, 0, window.height - Math.min(content.height, room))),
    maxHeight: room,
  };
}

function alignedLeft(trigger: Box, width: number, window: Size, align: NonNullable<MenuPlacing["align"]>): number {
  if (align === "window-center") return (window.width - width) / 2;
  const spare = trigger.width - width;
  const lefts = { left: trigger.left, center: trigger.left + spare / 2, right: trigger.left + spare };
  const fits = (left: number) => left >= 0 && left + width <= window.width;
  return [lefts[align], lefts.center, lefts.right, lefts.left].find(fits) ?? lefts[align];
}

/** `content` is its size where there is room. */
export function placeAtTrigger(trigger: Box, content: Size, window: Size, placing: MenuPlacing): MenuPlace {
  const { align = "left", offsetX = 0, offsetY = 5, bottomMargin = 0 } = placing;
  const below = trigger.top + trigger.height + offsetY;
  const room = { top: trigger.top - offsetY - EDGE, bottom: window.height - below - bottomMargin - EDGE };
  const wanted = placing.vertical ?? (trigger.top < window.height / 2 ? "bottom" : "top");
  const other = wanted === "top" ? "bottom" : "top";
  const side = room[wanted] < Math.min(content.height, LEAST_ROOM) && room[other] > room[wanted] ? other : wanted;
  const top = side === "bottom" ? below : trigger.top - offsetY - Math.min(content.height, room.top);
  const left = alignedLeft(trigger, content.width, window, align) + offsetX;
  if (!placing.whole) return inside(left, top, room[side], content, window);
  return inside(left, Math.min(top, window.height - EDGE - content.height), window.height, content, window);
}

export function placeAtPoint(
  [x, y]: readonly [number, number],
  content: Size,
  window: Size,
  placing: MenuPlacing,
): MenuPlace {
  const upwards = placing.vertical ? placing.vertical === "top" : y > window.height / 2;
  const left = x > (window.width * 2) / 3 ? x - content.width : x;
  return inside(left, upwards ? y - content.height : y, window.height, content, window);
}
