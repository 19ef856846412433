/*
 * Shows an open document one slide at a time and lets the user move through it. Arrow keys, the
 * slide list and links on a slide all end in goToSlide, which sets the current slide in the store
 * and then brings the address in line. The layout reads the slide back from the store, so the
 * stage and the list agree on it.
 */
import { cursorReporter } from "app/collaboration/presence/manager";
import { isAvailable } from "app/frame/available";
import { routeAtSlide } from "app/frame/routes";
import { isShortcutAllowed } from "app/frame/shortcuts";
import { t } from "app/services/l10n";
import { SlideList } from "components/editor/slide-list/views";
import { type Feature, NotBuiltNote } from "components/frame/not-built/views";
import { TitleBar } from "components/frame/title-bar/views";
import { Hero } from "components/kit/display/hero/views";
import { PreloadDocumentMedia } from "components/slides/preload/views";
import { SlideStage } from "components/slides/slide/views";
import { classes } from "headless/attributes";
import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { editLayerRect } from "lib/dom";
import type { SlideId } from "model/types";
import { type KeyboardEvent, type PointerEvent, useEffect, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { getState } from "store/state";
import { isRegistered, readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const steps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 };

/** The address says which slide shows, so that a reload and a copied link lead to it. */
function goToSlide(slideId: SlideId): void {
  const route = readSub("router/current-route");
  // At once, so that the next key counts from here and not from where the address still is.
  dispatchSync(["slide/set-current", slideId]);
  // Replaces the address instead of adding one, so that paging through slides doesn't fill the
  // history.
  if (route) dispatch(["router/navigate-replace", routeAtSlide(route, slideId)]);
}

/**
 * Listens on the whole document, so the keys work wherever the focus is, unless one of the checks
 * below rules them out.
 */
function useArrowKeys(slideIds: readonly SlideId[], currentId: SlideId | undefined): void {
  const keydown = useEventCallback((event: globalThis.KeyboardEvent) => {
    // Undefined for any key but the four arrows. The check of `step` comes first, so the name is
    // cut only from an arrow key: "ArrowDown" is asked about as "down".
    const step = steps[event.key];
    const modified = event.ctrlKey || event.metaKey || event.altKey || event.shiftKey;
    if (
      !step ||
      modified ||
      event.defaultPrevented ||
      !isShortcutAllowed(event.key.slice("Arrow".length).toLowerCase())
    )
      return;
    // The slides behind an open modal must stay where they are.
    if (getState().modals.length > 0) return;
    // There is no wrapping. With three slides and the last one current, 2 + 1 is 3, which gives
    // undefined, and nothing happens; the same goes for -1 before the first.
    const next = slideIds[slideIds.indexOf(currentId ?? "") + step];
    if (next) goToSlide(next);
  });
  useEffect(() => listen(document, { keydown }), [keydown]);
}

function addSlideOnEnter({ key, shiftKey }: KeyboardEvent): void {
  // Shift+Enter is left alone, and an open slide picker isn't opened a second time.
  if (key !== "Enter" || shiftKey || readSub("popover/open-name") === "slide-picker") return;
  if (isAvailable("slide-picker/open")) dispatch(["slide-picker/open", { via: "keyboard", source: "navigator" }]);
}

/** Tells the others where the pointer is, and ends a drag whose release the window would never hear of. */
function usePointer(): (event: PointerEvent) => void {
  // The initialiser runs once per mount, so one reporter serves all renders and keeps whatever it
  // remembers between moves.
  const [reportCursor] = useState(() => cursorReporter(editLayerRect));
  useEffect(
    () => listen(window, { blur: () => isAvailable("interaction/cancel") && dispatch(["interaction/cancel"]) }),
    [],
  );
  return (event) => {
    // Asks first whether the subscription is registered, so that it is never read when it isn't.
    // The check is made on each move, so reporting can start or stop without a new render.
    if (isRegistered("live-collab/cursors-reported") && readSub("live-collab/cursors-reported")) reportCursor(event);
  };
}

interface LayoutProps {
  /**
   * Names the feature for the note under the slide.
   */
  readonly missing: Feature;
  readonly backgroundColor?: string;
  readonly hideSidebar?: boolean;
  /** Without the space around the slide. */
  readonly bareCanvas?: boolean;
  /** The slide's place stays empty. */
  readonly noCanvasOverlays?: boolean;
}

/** Title bar, slide list and the current slide of the open document. */
export const EditorLayout: View<LayoutProps> = ({
  missing,
  backgroundColor,
  hideSidebar,
  bareCanvas,
  noCanvasOverlays,
}) => {
  const slideIds = useSub("document/slide-ids");
  const wanted = useSub("editor/current-slide-id");
  // Somebody else may have deleted it.
  const currentId = wanted && slideIds.includes(wanted) ? wanted : slideIds[0];
  useArrowKeys(slideIds, currentId);
  // No id is left only if the document has no slides.
  const slide = currentId ? (
    <SlideStage slideId={currentId} onSlideLinkClick={goToSlide} />
  ) : (
    <Hero title={t("frame/no-slides")} />
  );
  // usePointer is a hook although it is called within the markup. It has to stay on an element
  // that is drawn in each render, or the order of hooks would change.
  return (
    <div className="editor-page" style={{ backgroundColor }} onPointerMove={usePointer()}>
      <TitleBar />
      <div className="editor">
        <PreloadDocumentMedia />
        {!hideSidebar && (
          <nav className="sidebar" aria-label={t("frame/slides")} onKeyDown={addSlideOnEnter}>
            <SlideList slideIds={slideIds} currentId={currentId} onSelect={goToSlide} />
          </nav>
        )}
        <main className={classes("canvas-area", bareCanvas && "bare")}>
          <div className="canvas" data-test-id="current-slide" data-document>
            {!noCanvasOverlays && slide}
          </div>
          <NotBuiltNote feature={missing} />
        </main>
      </div>
    </div>
  );
};
