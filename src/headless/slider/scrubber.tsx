/*
 * Turns a slider into a time line with a preview that follows the pointer. The last pointer event
 * is kept as state: it opens the preview through OpenContext and gives its place through
 * FloatingContext, and leaving clears it. The value itself is left to Slider, which reports it on
 * release.
 */
import { render } from "headless/attributes";
import { type Floating, FloatingContext } from "headless/floating";
import { mergeHandlers } from "headless/focus";
import { usePerFrame } from "headless/frames";
import { type PositionOptions, positionAtCoordinate } from "headless/positioning";
import { useMergedRefs } from "headless/refs";
import { Slider, type SliderProps } from "headless/slider/slider";
import { OpenContext } from "headless/tag";
import { clamp } from "lib/number";
import { type PointerEvent, useRef, useState } from "react";
import type { View } from "views";

type Edge = "top" | "right" | "bottom" | "left";

interface ScrubberProps
  extends Omit<SliderProps, "value" | "min" | "max" | "trigger" | "trackHover">,
    Pick<PositionOptions, "strategy" | "delta" | "overflowDelta"> {
  readonly time: number;
  /**
   * With 30 here and a duration of 60 the slider runs from 30 to 90, and time counts on that same
   * scale.
   */
  readonly startTime?: number;
  readonly duration: number;
  /** Edge along which the preview moves; top */
  readonly placement?: Edge;
}

/**
 * The pointer moves the point along the edge only. For "top" and a slider from 100 to 500, a
 * pointer at 520 gives x 500 and y the slider's top.
 */
function pointOnEdge(rect: DOMRect, edge: Edge, { clientX, clientY }: PointerEvent) {
  if (edge === "top" || edge === "bottom") return { x: clamp(clientX, rect.left, rect.right), y: rect[edge] };
  return { x: rect[edge], y: clamp(clientY, rect.top, rect.bottom) };
}

/** A slider over a time, with a FloatingContent that follows the pointer. All in the same unit. */
export const Scrubber: View<ScrubberProps> = ({
  time,
  startTime = 0,
  duration,
  placement = "top",
  strategy = "adjust-xy",
  delta = 0,
  overflowDelta,
  ref,
  children,
  ...rest
}) => {
  const anchor = useRef<HTMLElement>(null);
  const [pointer, setPointer] = useState<PointerEvent>();
  const moves = usePerFrame<PointerEvent>(setPointer);
  const options = { position: "bottom", strategy, delta, overflowDelta } as const;
  const floating: Floating = {
    anchor,
    // Nothing without a pointer. The slider is measured at each call, so a slider that has moved
    // or grown is met where it is.
    position: (slider, element) =>
      pointer &&
      positionAtCoordinate(pointOnEdge(slider.getBoundingClientRect(), placement, pointer), element, options),
  };

  // Without the cancel, a move still waiting for its frame could set the pointer again and reopen
  // the preview.
  function leave(): void {
    moves.cancel();
    setPointer(undefined);
  }

  // What follows the spread replaces what is in it, so the caller's pointer handlers are merged
  // in.
  return (
    <Slider
      {...rest}
      ref={useMergedRefs(anchor, ref)}
      value={time}
      min={startTime}
      // The duration of media that hasn't loaded is NaN.
      max={startTime + (duration || 0)}
      trigger="end"
      trackHover
      onPointerMove={mergeHandlers(moves.push, rest.onPointerMove)}
      onPointerLeave={mergeHandlers(leave, rest.onPointerLeave)}
    >
      {(state) => (
        <FloatingContext value={floating}>
          <OpenContext value={pointer !== undefined}>{render(children, state)}</OpenContext>
        </FloatingContext>
      )}
    </Slider>
  );
};
