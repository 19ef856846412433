/*
 * Floats the selection toggles next to the selected words of the notes. The place is worked out
 * from the editor's box and the selection's bounds, and written straight into the bar's style.
 */
import { editorView } from "app/text/editor/core";
import { t } from "app/text/texts";
import { SelectionToggles } from "components/text/toolbar/toggles";
import { listen } from "headless/listen";
import type { Edges, SlideId } from "model/types";
import { useLayoutEffect, useRef } from "react";
import type { View } from "views";

const GAP = 6;

/** Centred under the selection, and no further out than the editor's edges. */
export const NotesToolbar: View<{ slideId: SlideId; bounds: Edges }> = ({ slideId, bounds }) => {
  const bar = useRef<HTMLDivElement>(null);
  // Before painting, so the bar is not seen unplaced.
  useLayoutEffect(() => {
    const [element, editor] = [bar.current, editorView(slideId)?.dom];
    if (!element || !editor) return undefined;
    const place = () => {
      const { left, top, right } = editor.getBoundingClientRect();
      // With left 100, bounds 40 to 80 and a bar 60 wide this gives 130: the bar spans 130 to 190,
      // around the middle at 160.
      const centred = left + (bounds.xStart + bounds.xEnd - element.offsetWidth) / 2;
      element.style.left = `clamp(${left}px, ${centred}px, ${right - element.offsetWidth}px)`;
      element.style.top = `min(${top + bounds.yEnd + GAP}px, 100vh - ${element.offsetHeight + GAP}px)`;
    };
    place();
    // Scroll events of inner containers don't bubble; capturing hears them too.
    return listen(editor.ownerDocument, { scroll: place }, { capture: true });
  }, [slideId, bounds]);
  return (
    <div
      ref={bar}
      id="speaker-notes-inline-editor"
      className="inline-editor"
      role="toolbar"
      aria-label={t("toolbar/name")}
    >
      <SelectionToggles source="speaker-notes" />
    </div>
  );
};
