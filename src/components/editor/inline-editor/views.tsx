/*
 * Decides which inline bars are drawn, from three subscriptions. The slide options depend on a
 * flag of their own; the selection's editor needs a `kind` and sits inside a boundary that is tied
 * to the settled selection and falls back to nothing.
 */
import { SlideEditor } from "components/editor/inline-editor/slide-editor";
import { lazyView } from "components/frame/page/pieces";
import { DrawBoundary } from "components/slides/block/boundary";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Its code comes by dynamic import, apart from this module; the second function draws nothing.
 */
const SelectionEditor = lazyView(
  async () => (await import("components/editor/inline-editor/selection")).SelectionEditor,
  () => null,
);

/** The bars next to the selection and under the slide; in the slide's own rectangle. */
export const InlineEditor: View = () => {
  const kind = useSub("inline-editor/kind");
  const slideOptions = useSub("editor/slide-options-open");
  // Only the boundary's subject; whether there is an editor, and which, depends on `kind`.
  const selected = useSub("editor/settled-selection");
  return (
    <>
      {slideOptions && <SlideEditor />}
      <DrawBoundary subject={selected} fallback={null}>
        {kind && <SelectionEditor kind={kind} />}
      </DrawBoundary>
    </>
  );
};
