/*
 * Builds the editable slide: a frame with a backdrop, a layer that takes presses, and the drawings
 * and editors over it. A press that canStartArea accepts begins an area selection, and its click
 * is sent on in fractions of the slide; a press on the backdrop clears the selections and starts
 * the same kind of drag. The parts work together through the canvas mode in the store, which
 * decides classes, the cover and whether a drag may start. Sizes go the other way, from the DOM
 * into the store.
 */
import { canStartArea } from "app/editor/canvas/area-selection";
import { modifiers } from "app/editor/canvas/interaction";
import { CallOverlays } from "components/collaboration/bar-views";
import { gestureDrag } from "components/editor/canvas/gesture";
import { openCanvasMenu, openSelectionMenu } from "components/editor/canvas/menus";
import { EmbedHintLayer, FollowMarker, ImageLinkButtons } from "components/editor/canvas/overlays/views";
import { OverlayLayer } from "components/editor/canvas/selection/views";
import { ReadLayer } from "components/editor/canvas/slide";
import { t } from "components/editor/canvas/texts";
import { InlineEditor } from "components/editor/inline-editor/views";
import { LayoutIdeasEntry } from "components/editor/suggestions/entry";
import { lazyView } from "components/frame/page/pieces";
import { dragHandlerProps } from "components/kit/dragging/recognizer/dom";
import { MousePositionProvider } from "components/text/editor/mouse-position";
import { classes } from "headless/attributes";
import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { logger } from "lib/logging";
import type { SlideId } from "model/types";
import { Fragment, type MouseEvent, type PointerEvent, useEffect, useLayoutEffect, useRef } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { Children, RefObject, View } from "views";
import "./styles.css";

const log = logger("components/editor/canvas");

const OffSlideGrips = lazyView(
  async () => (await import("components/editor/canvas/off-slide-grips")).OffSlideGrips,
  () => null,
);

/** Tells its box before the first paint, and whenever its size changes. */
function useBoxReport(report: (box: DOMRect) => void): RefObject<HTMLDivElement> {
  const ref = useRef<HTMLDivElement>(null);
  const window = useWindow();
  // The function given as report is a dependency, so it has to stay the same between renders. Both
  // callers pass a constant of the module; one written inline would make a new observer and
  // measure again at each render.
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const measure = () => report(element.getBoundingClientRect());
    const observer = new window.ResizeObserver(measure);
    observer.observe(element);
    measure();
    return () => observer.disconnect();
  }, [window, report]);
  return ref;
}

/**
 * The observer wakes for a change of size, not for a mere move, so top and left are those of the
 * last measuring.
 */
const reportArea = ({ width, height, top, left }: DOMRect) =>
  dispatch(["editor/area-resized", { width, height, top, left }]);

/**
 * A frame that is not laid out measures 0 wide. Nothing is sent then, and the store keeps the size
 * it had.
 */
const reportCanvas = ({ width, height }: DOMRect) => width > 0 && dispatch(["editor/canvas-resized", width, height]);

/** The space around the slide. */
export const CanvasArea: View<{ children: Children }> = ({ children }) => (
  <main
    ref={useBoxReport(reportArea)}
    className={classes("editor-canvas-area", useSub("popover/open-name") === "suggestions" && "slide-suggestions")}
  >
    {children}
  </main>
);

function onSlideClick(event: MouseEvent<HTMLElement>): void {
  if (!canStartArea(event)) return;
  // The place is a fraction of the section's box, independent of zoom: with left 100 and width
  // 800, a click at clientX 300 gives x 0.25.
  const { left, top, width, height } = event.currentTarget.getBoundingClientRect();
  dispatch([
    "canvas/click",
    { x: (event.clientX - left) / width, y: (event.clientY - top) / height },
    modifiers(event),
  ]);
}

/** A drag from an empty place selects what it touches. `slide`: an element that lies where the slide does. */
function followArea(press: PointerEvent<HTMLElement>, slide: Element): void {
  // The slide comes in as an element because React's currentTarget holds only while the handler
  // runs, and this function reads the box whenever gestureDrag calls it.
  const area = gestureDrag(() => {
    const { left, right, top, bottom } = slide.getBoundingClientRect();
    return { mode: "selecting-area", slide: { xStart: left, xEnd: right, yStart: top, yEnd: bottom } };
  });
  // The handlers are made for this one press and called by hand. As canStart stands after the
  // spread it is the one that counts, and it lets an area begin only from the idle mode.
  dragHandlerProps({ ...area, canStart: () => readSub("canvas/mode") === "idle" }).onPointerDown(press);
}

/** Takes the presses that meet nothing but the slide. */
const InteractionLayer: View<{ children: Children }> = ({ children }) => {
  const window = useWindow();
  const inserting = useSub("canvas/mode") === "inserting";
  useEffect(() => {
    // Listening in the capture phase on the window hears the press before the elements under it
    // do. A press that canStartArea refuses ends the inserting; one that it accepts is left to the
    // slide.
    const pointerdown = (event: Event) => canStartArea(event) || dispatch(["interaction/cancel"]);
    return inserting ? listen(window, { pointerdown }, { capture: true }) : undefined;
  }, [window, inserting]);
  // Carries the verdict on the press over to the click that follows. It is a ref because nothing
  // drawn depends on it.
  const pressedSlide = useRef(false);
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape clears the selection
    <section
      aria-label={t("canvas/label")}
      className="area-selection-wrapper slide-picker-v2-enabled"
      data-test-id="slide-interaction-layer"
      onPointerDown={(event) => {
        pressedSlide.current = canStartArea(event);
        if (pressedSlide.current) followArea(event, event.currentTarget);
      }}
      // Words selected by a drag out of their block end in a click on the slide too.
      onClick={(event) => pressedSlide.current && onSlideClick(event)}
      onContextMenu={(event) => {
        // On an empty place the selection goes before the menu opens. Elsewhere the selection's
        // menu opens only inside the edit layer, and only if no inner handler has claimed the
        // event with preventDefault.
        if (canStartArea(event)) {
          dispatch(["editor/clear-selection"]);
          openCanvasMenu(event);
        } else if (!event.defaultPrevented && (event.target as Element).closest("#edit-layer"))
          openSelectionMenu(event);
      }}
    >
      {children}
    </section>
  );
};

/** Keeps the cursor of a gesture wherever the pointer goes, and pages on the slide from taking it. */
const GestureCover: View = () => {
  const mode = useSub("canvas/mode");
  const cursor = useSub("canvas/cursor");
  // In these three modes the pointer meets the slide's own elements. With a cover there while
  // inserting, canStartArea would judge the cover instead of what was pressed.
  return ["idle", "inserting", "crop-zooming"].includes(mode) ? null : (
    <div className="gesture-cover" style={{ cursor }} />
  );
};

const CanvasFrame: View<{ children: Children }> = ({ children }) => {
  // "resizing" and "rotating" serve as class names just as they are, so renaming either mode also
  // changes what the styles have to match.
  const mode = useSub("canvas/mode");
  return (
    <div
      ref={useBoxReport(reportCanvas)}
      className={classes(
        "canvas",
        mode === "swapping" && "swapping-active",
        mode === "moving" && "moving",
        (mode === "resizing" || mode === "rotating") && mode,
      )}
      data-test-id="current-slide"
      data-document
    >
      {children}
    </div>
  );
};

/**
 * The parent has to be the frame itself, whose box the area is measured against; one more wrapper
 * around the backdrop would change that box. The selections are cleared in any mode, even when
 * followArea then starts nothing.
 */
function onPressBeside(press: PointerEvent<HTMLElement>): void {
  dispatch(["editor/clear-selection"]);
  dispatch(["slides/select", new Set()]);
  const frame = press.currentTarget.parentElement;
  if (frame) followArea(press, frame);
}

/**
 * The backdrop stands outside InteractionLayer, so that a press on it does not bubble into that
 * layer's handlers as well.
 */
const EditorCanvas: View<{ slideId: SlideId }> = ({ slideId }) => (
  <CanvasFrame>
    <div className="canvas-backdrop" onPointerDown={onPressBeside} />
    <OffSlideGrips />
    <InteractionLayer>
      <MousePositionProvider>
        <ReadLayer slideId={slideId} />
      </MousePositionProvider>
      <OverlayLayer />
      <ImageLinkButtons />
      <EmbedHintLayer />
      <GestureCover />
    </InteractionLayer>
    <FollowMarker />
    <InlineEditor />
    <CallOverlays />
  </CanvasFrame>
);

/** The current slide, editable, with all that is drawn over it. */
export const Canvas: View = () => {
  const slideId = useSub("editor/current-slide-id");
  // A new key mounts the canvas afresh, with its DOM and local state. A new slide id alone only
  // renders it again with other props.
  const key = useSub("editor/canvas-key");
  // In an effect the warning comes when the id goes missing, not again at each render without one.
  useEffect(() => {
    if (!slideId) log.warn("canvas: no slide selected");
  }, [slideId]);
  if (!slideId) return <div />;
  return (
    <Fragment key={key}>
      <EditorCanvas slideId={slideId} />
      <LayoutIdeasEntry />
    </Fragment>
  );
};
