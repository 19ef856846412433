/*
 * Lays out the editor page and moves between slides. A choice in the list, a link on a slide and
 * the arrow keys all end in goToSlide, which replaces the route and keeps no state here; the slide
 * shown is read back from the store. The current slide is settled once per render and handed to
 * the list, the stage and the arrow keys, so they agree.
 */
import type { SlideId } from "app/entities/types";
import { isAvailable } from "app/frame/available";
import { routeAtSlide } from "app/frame/routes";
import { t } from "app/l10n";
import { isShortcutAllowed } from "app/shortcuts";
import { Hero } from "components/hero/views";
import { PreloadDocumentMedia } from "components/media/views";
import { type Feature, NotBuiltNote } from "components/not-built/views";
import { SlideStage } from "components/slide/views";
import { SlideList } from "components/slide-list/views";
import { TitleBar } from "components/title-bar/views";
import { listen } from "headless/listen";
import { useEventCallback } from "headless/refs";
import { type KeyboardEvent, useEffect } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const steps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 };

/** The address says which slide shows, so that a reload and a copied link lead to it. */
function goToSlide(slideId: SlideId): void {
  // Without a current route there is no address to change, and the call does nothing.
  const route = readSub("router/current-route");
  if (route) dispatch(["router/navigate-replace", routeAtSlide(route, slideId)]);
}

function useArrowKeys(slideIds: readonly SlideId[], currentId: SlideId | undefined): void {
  const keydown = useEventCallback((event: globalThis.KeyboardEvent) => {
    const step = steps[event.key];
    // Arrows with a modifier are left to others, such as the browser or a text selection.
    const modified = event.ctrlKey || event.metaKey || event.altKey || event.shiftKey;
    if (
      !step ||
      modified ||
      event.defaultPrevented ||
      !isShortcutAllowed(event.key.slice("Arrow".length).toLowerCase())
    )
      return;
    // No wrapping at the ends: from the first slide, 0 - 1 gives index -1, which holds nothing, so
    // the slide stays.
    const next = slideIds[slideIds.indexOf(currentId ?? "") + step];
    if (next) goToSlide(next);
  });
  // Listens on the document, so the arrows work wherever the focus is, unless an element took the
  // key by preventing it, as an open menu does.
  useEffect(() => listen(document, { keydown }), [keydown]);
}

function addSlideOnEnter({ key, shiftKey }: KeyboardEvent): void {
  // While the slide picker is open, Enter must not ask for it again.
  if (key !== "Enter" || shiftKey || readSub("popover/open-name") === "slide-picker") return;
  if (isAvailable("slide-picker/open")) dispatch(["slide-picker/open", { via: "keyboard", source: "navigator" }]);
}

/** Title bar, slide list and the current slide of the open document. */
export const EditorLayout: View<{ missing: Feature }> = ({ missing }) => {
  const slideIds = useSub("document/slide-ids");
  const wanted = useSub("editor/current-slide-id");
  // Somebody else may have deleted it.
  const currentId = wanted && slideIds.includes(wanted) ? wanted : slideIds[0];
  // Gets the settled id, not the wanted one, so after a deletion the arrows count from the first
  // slide, which is the one on show.
  useArrowKeys(slideIds, currentId);
  return (
    <div className="editor-page">
      <TitleBar />
      <div className="editor">
        <PreloadDocumentMedia />
        <nav className="sidebar" aria-label={t("frame/slides")} onKeyDown={addSlideOnEnter}>
          <SlideList slideIds={slideIds} currentId={currentId} onSelect={goToSlide} />
        </nav>
        <main className="canvas-area">
          <div className="canvas" data-test-id="current-slide" data-document>
            {currentId ? (
              <SlideStage slideId={currentId} onSlideLinkClick={goToSlide} />
            ) : (
              <Hero title={t("frame/no-slides")} />
            )}
          </div>
          <NotBuiltNote feature={missing} />
        </main>
      </div>
    </div>
  );
};
