/*
 * Builds the analytics properties of one slide move in the speaker view, joining the move itself
 * with the measurements of the audience's window at that moment.
 */
import type { Properties } from "app/services/analytics/core";
import { isBlankHtml } from "model/rich-html";
import type { DocumentId, ResolvedSlide } from "model/types";

interface SlideView {
  readonly documentId?: DocumentId;
  readonly slides: readonly ResolvedSlide[];
  /** Indexes. */
  readonly from: number;
  readonly to: number;
  /** How many slides have been shown, this one included. */
  readonly visited: number;
  readonly source?: string;
}

/** Of the audience's window. */
function geometry({ innerWidth, innerHeight, outerWidth, outerHeight, screenX, screenY, screen }: Window): Properties {
  const viewportAspectRatio = innerWidth / innerHeight;
  // Compares the shape of the whole window with that of its content. A window of 1600x1000 with a
  // viewport of 1600x900 gives 1.6 / 1.78, so 0.9; without any frame it is 1.
  const windowViewportRatio = outerWidth / outerHeight / viewportAspectRatio;
  return {
    viewportWidth: innerWidth,
    viewportHeight: innerHeight,
    viewportAspectRatio,
    windowWidth: outerWidth,
    windowHeight: outerHeight,
    windowSize: `${outerWidth}x${outerHeight}`,
    windowViewportRatio,
    screenWidth: screen.width,
    screenHeight: screen.height,
    screenSize: `${screen.width}x${screen.height}`,
    screenWindowRatio: screen.width / screen.height / windowViewportRatio,
    windowTop: screenY,
    windowLeft: screenX,
    windowBottom: screenY + outerHeight,
    windowRight: screenX + outerWidth,
  };
}

/** What is tracked of a move in the speaker view. */
export function slideViewProperties(
  { documentId, slides, from, to, visited, source }: SlideView,
  audience: Window,
): Properties {
  // Every other source, a missing one included, is reported as a mouse click on a button.
  const byKey = source === "keyboard";
  // Progress is rounded and capped: 2 visited of 3 slides give 67, and 7 of 5 give 100 instead of
  // 140. An index without a slide counts as having no notes only if isBlankHtml takes undefined as
  // blank.
  return {
    ...geometry(audience),
    documentId,
    source,
    visited,
    trigger: byKey ? "keyboard" : "button",
    inputMethod: byKey ? "keyboard" : "mouse",
    slideCount: slides.length,
    progress: Math.min(100, Math.round((visited * 100) / slides.length)),
    previousSlide: from,
    nextSlide: to + 1,
    hasNotes: !isBlankHtml(slides[to]?.notes),
  };
}
