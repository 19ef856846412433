import { isMac } from "app/frame/shortcuts/keyboard";
import { angle, isFlippedX, isFlippedY, type Point } from "lib/geometry";
import type { TableBorder } from "model/table/core";
import type { BlockId, CanvasRect, EntityId, Placed } from "model/types";

/** `mod`: Command on macOS, Control elsewhere. */
export interface Modifiers {
  readonly shift: boolean;
  readonly alt: boolean;
  readonly mod: boolean;
  /** A press that opens the context menu. */
  readonly contextClick?: boolean;
}

/** CSS px of the window. */
export interface Pointer extends Modifiers {
  readonly x: number;
  readonly y: number;
}

/** The edges that a handle moves, by their stored names: on a mirrored axis the start lies right or below. */
export interface Handle {
  readonly x?: "xStart" | "xEnd";
  readonly y?: "yStart" | "yEnd";
}

/** What a drag on the canvas does */
export type Gesture =
  | { readonly mode: "moving" }
  | { readonly mode: "swapping"; readonly id: EntityId }
  /** One block by its own handle, or several, or a group, by the frame around them. */
  | { readonly mode: "resizing"; readonly ids: readonly EntityId[]; readonly handle: Handle }
  | { readonly mode: "line-end"; readonly id: BlockId; readonly end: "xStart" | "xEnd" }
  /** `center`: of what is turned, in the window. */
  | { readonly mode: "rotating"; readonly center: { readonly x: number; readonly y: number } }
  /** The frame over an image that stands still. */
  | { readonly mode: "cropping"; readonly id: BlockId; readonly handle: Handle }
  /** The image under a frame that stands still. */
  | { readonly mode: "panning"; readonly id: BlockId }
  /** Only says that the zoom slider is held: the scale travels as an attribute. */
  | { readonly mode: "crop-zooming"; readonly id: BlockId }
  /** `lines`: how many rows or columns there were. Once one has come or gone, it would be another one's border. */
  | ({ readonly mode: "table-border"; readonly id: BlockId; readonly lines: number } & TableBorder)
  /** A rectangle on the empty slide. `slide`: where that lies in the window. */
  | { readonly mode: "selecting-area"; readonly slide: CanvasRect };

/** Each step swaps with these anew, in this order, starting from the document. */
export interface SwapState {
  readonly partners: readonly EntityId[];
  /** Not swapped with again until the pointer has left it. */
  readonly lastSwapped?: EntityId;
}

/** "inserting": the next click on the slide places something. */
export type InteractionMode = "idle" | "inserting" | Gesture["mode"];

type KeyState = Pick<KeyboardEvent, "shiftKey" | "altKey" | "ctrlKey" | "metaKey"> & { readonly button?: number };

export function modifiers({ shiftKey, altKey, ctrlKey, metaKey, button }: KeyState): Modifiers {
  const contextClick = button === 2 || (button === 0 && ctrlKey && isMac());
  return { shift: shiftKey, alt: altKey, mod: isMac() ? metaKey : ctrlKey, ...(contextClick && { contextClick }) };
}

export const opposite = { xStart: "xEnd", xEnd: "xStart", yStart: "yEnd", yEnd: "yStart" } as const;

/** The handle as people see it: on a mirrored axis the other one. Its own inverse. */
export function screenHandle({ x, y }: Handle, { frame }: Placed): Handle {
  return {
    ...(x && { x: isFlippedX(frame) ? opposite[x] : x }),
    ...(y && { y: isFlippedY(frame) ? opposite[y] : y }),
  };
}

const SIGNS = { xStart: -1, xEnd: 1, yStart: -1, yEnd: 1 };

/** From the middle towards the handle: -1, 0 or 1 on each axis. */
function handleVector({ x, y }: Handle): Point {
  return [x ? SIGNS[x] : 0, y ? SIGNS[y] : 0];
}

const CURSORS = ["ew-resize", "nwse-resize", "ns-resize", "nesw-resize"] as const;

/** CSS cursor of a handle as people see it. */
export function handleCursor(handle: Handle, rotation: number): string {
  const eighths = Math.round((angle([0, 0], handleVector(handle)) + rotation) / 45);
  return CURSORS[((eighths % 4) + 4) % 4] ?? "default";
}
