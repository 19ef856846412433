/*
 * Draws a slider that runs on the caller's value or its own, and moves it by pointer and keys.
 * Pointer events become values in valueAt, dragTo stores them and reports them while moving, and
 * end closes the gesture. The ref visit ties these handlers together: a drag is running for as
 * long as its dragged is set. The track and the thumb reach the state through SliderContext.
 */
import { render } from "headless/attributes";
import { mergeHandlers } from "headless/focus";
import { usePerFrame } from "headless/frames";
import { useMergedRefs } from "headless/refs";
import { SliderContext, type SliderState, useSliderParts } from "headless/slider/context";
import { normalize, percentOf, valueForKey } from "headless/slider/core";
import { Tag } from "headless/tag";
import { useWindow } from "headless/window";
import { type KeyboardEvent, type PointerEvent, useRef, useState } from "react";
import type { Attributes, Render, View } from "views";

export interface SliderProps extends Omit<Attributes, "children"> {
  /** 0, 100, 1 */
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
  readonly value?: number;
  readonly defaultValue?: number;
  /** When onChange is called; move */
  readonly trigger?: "move" | "end";
  readonly vertical?: boolean;
  readonly trackHover?: boolean;
  readonly onStart?: (value: number) => void;
  readonly onChange?: (value: number) => void;
  readonly onEnd?: (value: number) => void;
  readonly as?: string;
  readonly children?: Render<SliderState>;
}

/**
 * The slider's own value, and whether it shows in place of the caller's: "holding" during a gesture that reports at
 * its end, "waiting" from the release until the caller's value changes.
 */
function useOwnValue(given: number | undefined, first: number) {
  const [own, setOwn] = useState(first);
  const [sync, setSync] = useState<"off" | "holding" | "waiting">("off");
  const [seen, setSeen] = useState(given);
  // Set while rendering, so the outdated value is never painted. Object.is takes NaN as equal to
  // itself; with !== a NaN from the caller would set state again and again.
  if (!Object.is(seen, given)) {
    setSeen(given);
    if (sync === "waiting") setSync("off");
    if (sync === "waiting" && given !== undefined) setOwn(given);
  }
  // Say the caller gives 30 and a drag with trigger "end" goes to 50: the own 50 shows while
  // holding and while waiting, then the caller's new value takes over. Without the waiting the
  // thumb would jump back to 30 on release.
  return { shown: given === undefined || sync !== "off" ? own : given, setOwn, setSync };
}

export const Slider: View<SliderProps> = (props) => {
  const { min = 0, max = 100, step = 1, value: given, defaultValue = min, trigger = "move", ...others } = props;
  const { vertical = false, trackHover, onStart, onChange, onEnd, ref, children, ...rest } = others;
  // Equal ends pass, and percentOf gives 0 for them.
  if (min > max) throw new Error("min value must be less than the max value");
  const scale = { min, max, step };
  const view = useWindow();
  const { shown, setOwn, setSync } = useOwnValue(given, defaultValue);
  // The caller's value is brought into range too: 140 shows as 100 when max is 100.
  const value = normalize(shown, scale);
  const [hoverValue, setHoverValue] = useState<number>();
  const root = useRef<HTMLElement>(null);
  const track = useRef<HTMLElement>(null);
  /** Lasts from the pointer's coming to its leaving or release. `dragged` is the last value of a running drag. */
  const visit = useRef<{ rect?: DOMRect; dragged?: number }>({});

  function valueAt({ clientX, clientY }: PointerEvent): number {
    // Measured once in a visit and kept for its later moves. Without a SliderTrack the whole
    // slider counts.
    visit.current.rect ??= (track.current ?? root.current)?.getBoundingClientRect();
    const { left, bottom, width, height } = visit.current.rect ?? new DOMRect();
    // A vertical slider grows upwards, hence from the bottom. From 0 to 100 with step 10, a track
    // at left 50 with width 200 and a pointer at 100 give 0.25, so 25, which normalize rounds to
    // 30.
    const fraction = vertical ? (bottom - clientY) / height : (clientX - left) / width;
    return normalize(min + (max - min) * fraction, scale);
  }

  function dragTo(next: number): void {
    setOwn(next);
    // Compared before dragged takes the new value, so moves within one step report nothing.
    if (trigger === "move" && next !== visit.current.dragged) view.setTimeout(() => onChange?.(next));
    visit.current.dragged = next;
  }

  const moves = usePerFrame((event: PointerEvent) => {
    // Tested against undefined because 0 is a value that a drag can have.
    if (visit.current.dragged !== undefined) dragTo(valueAt(event));
    else if (trackHover) setHoverValue(valueAt(event));
  });

  function start(event: PointerEvent): void {
    if (event.button !== 0) return;
    // Moves and the release keep coming here even when the pointer is outside the slider.
    event.currentTarget.setPointerCapture(event.pointerId);
    // Marks the drag as running. As it starts from the present value, a press on that very value
    // calls no onChange in "move" mode.
    visit.current.dragged = value;
    setHoverValue(undefined);
    setSync(trigger === "end" ? "holding" : "off");
    onStart?.(valueAt(event));
    dragTo(valueAt(event));
  }

  function end(event: PointerEvent): void {
    if (visit.current.dragged === undefined) return;
    // A cancelled pointer has no position.
    const last = event.type === "pointerup" ? valueAt(event) : visit.current.dragged;
    // The release may lie beyond the last move that was handled, so its value is stored as well.
    dragTo(last);
    if (trigger === "end") onChange?.(last);
    setSync("waiting");
    onEnd?.(last);
    // Must come before leave, which does nothing while dragged is set.
    visit.current = {};
    leave();
  }

  function leave(): void {
    if (visit.current.dragged !== undefined) return;
    setHoverValue(undefined);
    // A move still pending could otherwise bring the hover value back.
    moves.cancel();
    visit.current = {};
  }

  function keyDown(event: KeyboardEvent): void {
    // Keys pressed in an element inside the slider bubble up to here and are left to that element.
    const next = event.target === event.currentTarget ? valueForKey(event.key, value, scale) : undefined;
    if (next === undefined) return;
    event.preventDefault();
    event.stopPropagation();
    setOwn(next);
    // A key that changes nothing, such as End at the upper end, is still kept from scrolling the
    // page but reports nothing. Otherwise one key press is a whole gesture.
    for (const report of next === value ? [] : [onStart, onChange, onEnd]) report?.(next);
  }

  const state: SliderState = {
    value,
    percent: percentOf(value, scale),
    hoverValue,
    // Works from the latest own value, so two calls in a row add up: from 10 with step 5 to 20.
    increment: (by = step) => setOwn((own) => normalize(own + by, scale)),
    decrement: (by = step) => setOwn((own) => normalize(own - by, scale)),
    set: (next) => setOwn(normalize(next, scale)),
  };
  // When disabled this is false and spreads to nothing, which leaves the caller's own handlers
  // from rest in place.
  const handlers = !rest.disabled && {
    tabIndex: rest.tabIndex ?? 0,
    onPointerDown: mergeHandlers(start, rest.onPointerDown),
    onPointerMove: mergeHandlers(moves.push, rest.onPointerMove),
    onPointerUp: mergeHandlers(end, rest.onPointerUp),
    onPointerCancel: mergeHandlers(end, rest.onPointerCancel),
    onPointerLeave: mergeHandlers(leave, rest.onPointerLeave),
    onKeyDown: mergeHandlers(keyDown, rest.onKeyDown),
  };
  return (
    <Tag
      role="slider"
      aria-orientation={vertical ? "vertical" : undefined}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={value}
      aria-disabled={rest.disabled}
      {...rest}
      {...handlers}
      ref={useMergedRefs(root, ref)}
    >
      <SliderContext value={{ state, vertical, track }}>{render(children, state)}</SliderContext>
    </Tag>
  );
};

/** The area that takes the pointer. */
export const SliderTrack: View<Attributes & { as?: string }> = ({ ref, style, ...rest }) => (
  <Tag
    {...rest}
    ref={useMergedRefs(useSliderParts().track, ref)}
    style={{ userSelect: "none", touchAction: "none", position: "relative", ...style }}
  />
);

export const SliderThumb: View<Attributes & { as?: string }> = ({ style, ...rest }) => {
  const { state, vertical } = useSliderParts();
  const place = { [vertical ? "bottom" : "left"]: `${state.percent}%` };
  // Presses pass through the thumb to what lies beneath. The place comes last, so the caller's
  // style can't override it.
  return <Tag {...rest} style={{ pointerEvents: "none", position: "absolute", ...style, ...place }} />;
};
