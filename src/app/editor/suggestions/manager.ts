// The editor's own suggestion manager.
import { editorState } from "app/editor/db";
import { storedSlide } from "app/editor/operations/edit";
import { reflowTextBlocks } from "app/editor/operations/text";
import { ideasIn, isSameLayout } from "app/editor/suggestions/core";
import { createPictureReader } from "app/editor/suggestions/dom";
import { restyleBlock } from "app/slides/text-style/dom";
import { isEqual } from "lib/equal";
import {
  createManager,
  type SuggestionDelivery,
  type SuggestionManager,
} from "slide-design/layout-suggestions/manager";
import type { Suggestion } from "slide-design/layout-suggestions/types";
import { dispatchSync } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

/**
 * Any of these makes a run skip and stops the search of a picture: typing, a canvas mode other
 * than idle, a shown preview, or the focus in a field outside the canvas.
 */
function isBusy(): boolean {
  const isPreviewing = Object.keys(editorState(getState())?.preview ?? {}).length > 0;
  return readSub("editor/typing") || readSub("canvas/mode") !== "idle" || isPreviewing || isInTextField();
}

/** Notes, a comment, a chart's data. */
function isInTextField(): boolean {
  // An input without a type attribute is a text field as well. Comparing with true turns a missing
  // active element into false.
  return (
    document.activeElement?.matches("textarea, input[type=text], input:not([type]), [contenteditable=true]") === true
  );
}

export function createEditorManager(): SuggestionManager {
  return createManager({
    resizeTextBlockFn: restyleBlock,
    reflowTextFn: reflowTextBlocks,
    pictureFn: createPictureReader(isBusy),
    // Asks the store anew at every call, so a run works with the slide and template of that
    // moment. Without either there is no input.
    inputFn() {
      const [sourceSlide, template] = [storedSlide(getState()), readSub("templates/current-template")];
      if (!sourceSlide || !template) return undefined;
      const targetSlides = [...template.slides, ...(template.everydaySlides ?? [])];
      return { sourceSlide, targetSlides, templateId: template.id, skip: isBusy() };
    },
    // Dispatched synchronously, so that the ideas are in the store when applyIdea reads them after
    // a run.
    onResult: ({ sourceSlide, suggestions, templateId, trace }) =>
      dispatchSync(["suggestions/received", { sourceSlide, suggestions, templateId }, trace]),
    onFailed: ({ sourceSlide, templateId }) => dispatchSync(["suggestions/failed", sourceSlide.id, templateId]),
  });
}

/** Of an idea that was made before the last edit, the same layout is made anew. False: that layout no longer fits. */
export async function applyIdea(
  manager: SuggestionManager,
  delivery: SuggestionDelivery,
  idea: Suggestion,
): Promise<boolean> {
  const { sourceSlide, templateId } = delivery;
  // The slide is as it was when the idea was made, so the idea can be used unchanged. The next run
  // is started but not waited for, as it only provides ideas for the new layout.
  if (isEqual(storedSlide(getState()), sourceSlide)) {
    dispatchSync(["suggestions/apply-layout", { ...idea, templateId }]);
    void manager.runOnce();
    return true;
  }
  // A colleague may go on editing while a run is under way.
  const outcome = await manager.runOnce();
  // Read after the run and not taken from its outcome, as the ideas may have come from another run
  // in the meantime.
  const fresh = readSub("suggestions/current");
  const same = ideasIn(fresh).find((other) => isSameLayout(other, idea));
  // The person has gone to another slide or there are no ideas to compare, which doesn't mean that
  // the layout no longer fits.
  if (typeof fresh !== "object" || fresh.sourceSlide.id !== sourceSlide.id) return true;
  // "nothing-changed" counts only if the store holds another delivery than the one passed in. With
  // the same one, the call below would repeat itself with equal arguments.
  const hasRun = typeof outcome === "object" || (outcome === "nothing-changed" && fresh !== delivery);
  // Goes through the comparison again with the fresh delivery: if the slide was edited during the
  // run, another run follows, otherwise the layout is applied.
  return hasRun && same !== undefined && applyIdea(manager, fresh, same);
}
