import type { Highlight } from "components/slides/block/types";
import { cssValue, px } from "lib/css";
import {
  center,
  isFlippedX,
  isFlippedY,
  minX,
  minY,
  move,
  rectHeight,
  rectWidth,
  roundTo,
  scaleRect,
} from "lib/geometry";
import { clamp } from "lib/number";
import { filterFunctions } from "model/block/image";
import { shadows } from "model/presets";
import { slideHeight } from "model/slide-size";
import { textStyleToCss } from "model/theme/core";
import type { CanvasRect, MediaAttributes, Placed, Shadow, TextAttributes } from "model/types";
import type { Style } from "views";

function zoomRect(rect: CanvasRect, canvasWidth: number, highlight?: Highlight): CanvasRect {
  if (highlight?.mode !== "zoom-center") return rect;
  const [x, y] = center(rect);
  return move(rect, [canvasWidth / 2 - x, slideHeight(canvasWidth) / 2 - y]);
}

function zoomScale(entity: Placed & { readonly type?: string }, highlight?: Highlight): number {
  if (highlight?.mode !== "zoom-center") return highlight?.mode === "zoom" ? 1.1 : 1;
  // A chart's labels reach beyond its frame.
  const share = entity.type === "chart" ? 0.7 : 0.8;
  return clamp(share / Math.max(rectWidth(entity.frame), rectHeight(entity.frame)), 1, 5);
}

/** Scales about the centre, and mirrors where the frame is mirrored. */
export function mirrorTransform({ frame }: Placed, scale = 1): string {
  return `scale(${isFlippedX(frame) ? -scale : scale}, ${isFlippedY(frame) ? -scale : scale})`;
}

/** Size and transform of a block's or group's wrapper on a canvas of this width. */
export function frameStyle(entity: Placed, canvasWidth: number, highlight?: Highlight): Style {
  const rect = zoomRect(scaleRect(entity.frame, canvasWidth), canvasWidth, highlight);
  return {
    width: rectWidth(rect),
    height: rectHeight(rect),
    transform: [
      `translate(${px(minX(rect))}, ${px(minY(rect))})`,
      `rotate(${Number(entity.rotation) || 0}deg)`,
      mirrorTransform(entity, zoomScale(entity, highlight)),
    ].join(" "),
  };
}

/**
 * Where something stands that is neither turned nor mirrored, and so needs no transform: the browser sorts whatever has
 * one into its layers anew, whenever something beside it changes its size.
 */
export function cornerStyle({ frame, rotation }: Placed, canvasWidth: number): Style | undefined {
  if (rotation || isFlippedX(frame) || isFlippedY(frame)) return undefined;
  const { xStart, yStart } = scaleRect(frame, canvasWidth);
  return { left: roundTo(xStart, 6), top: roundTo(yStart, 6), transform: undefined };
}

export function blockStyleToCss(
  attributes: TextAttributes & {
    readonly opacity?: number;
    readonly whiteSpace?: string;
    readonly verticalSquash?: number;
  },
): Style {
  const { textColor, textAlign = "left", whiteSpace = "pre-wrap", opacity, verticalSquash } = attributes;
  return {
    ...textStyleToCss({ ...attributes, color: textColor }),
    textAlign: cssValue("text-align", textAlign) as Style["textAlign"],
    whiteSpace,
    ...(opacity !== undefined && { opacity }),
    ...(verticalSquash && { transform: `scaleY(${verticalSquash})`, transformOrigin: "top left" }),
  };
}

/** text: glyphs; drop: outline of a drawing; box: frame. scale: drawn px for each of the reference slide. */
export function shadowStyle(shadow: Shadow | undefined, kind: "text" | "drop" | "box", scale = 1): Style {
  const geometry = shadow?.enabled ? shadows[kind === "text" ? "text" : "box"][shadow.preset] : undefined;
  if (!shadow || !geometry) return {};
  const value = `0 ${px(geometry.offsetY * scale)} ${px(geometry.blur * scale)} rgba(0, 0, 0, ${Number(shadow.opacity)})`;
  return (
    { text: { textShadow: value }, drop: { filter: `drop-shadow(${value})` }, box: { boxShadow: value } }[kind] ?? {}
  );
}

/** CSS filter of a picture's filter and blur. */
export function filterStyle({ filter, blur = 0 }: Pick<MediaAttributes, "filter" | "blur">, scale = 1): Style {
  const functions = filterFunctions(filter);
  if (blur > 0) functions.push(`blur(${px(blur * scale)})`);
  return functions.length > 0 ? { filter: functions.join(" ") } : {};
}

/** A blurred picture is drawn a little larger, so that its fading edges lie outside the frame. */
export function blurOverscan(blur = 0): Style {
  return blur > 0 ? { transform: `scale(${1 + 0.008 * blur}) translateZ(0)` } : {};
}

/** Of pictures and videos: round corners, and an ellipse at 1. `shorterSide` is a CSS length. */
export function roundingStyle(rounding: number | undefined, shorterSide: string): Style {
  if (!rounding) return {};
  return { borderRadius: rounding >= 1 ? "50%" : `calc(${shorterSide} * ${rounding / 2})` };
}
