/*
 * Places the text toolbar for the text or shape being edited. The selection, the toolbar's own
 * size, the canvas and the block's frame each trigger a new measurement before the browser paints,
 * and the result becomes a transform. While the place is held, that transform gives way to the
 * held one.
 */
import { editorView, selectionBounds } from "app/text/editor/core";
import { useHeldPlace } from "components/editor/inline-editor/holding";
import { useResizeObserver } from "components/kit/hooks";
import { TextToolbar, toolbarBounds } from "components/text/toolbar/views";
import { clamp } from "lib/number";
import type { BlockId } from "model/types";
import { useLayoutEffect, useState } from "react";
import { isRegistered } from "store/subs";
import { useAreas, useSub } from "store/views";
import type { Children, View } from "views";

const GAP = 10;

/** Puts the text toolbar 10 px under the selected text, within the canvas. */
export const TextEditorOverlay: View<{ blockId: BlockId; children: Children }> = ({ blockId, children }) => {
  const { bounds, index, length } = useSub("text-editor/selection", blockId) ?? {};
  const canvas = useSub("canvas/size");
  const frame = useSub("editor/block", blockId)?.frame;
  const [ref, size] = useResizeObserver();
  const [transform, setTransform] = useState<string>();
  const { held, handlers } = useHeldPlace(`${index} ${length}`);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the text moves with the frame
  useLayoutEffect(() => {
    const view = editorView(blockId);
    const slide = view?.dom.ownerDocument.getElementById("edit-layer");
    // Without a place the toolbar stays in the page at zero opacity, because its size has to be
    // observed before it can be placed.
    if (!bounds || !size || !view || !slide) return setTransform(undefined);
    const room = toolbarBounds({ width: size[0], height: size[1] }, canvas);
    // Measured anew: the slide may just have got another size.
    const { xStart, xEnd, yEnd } = selectionBounds(view, slide);
    // Centred under the selection: text from 100 to 300 and a toolbar 120 wide give a left edge of
    // 140.
    const [x, y] = [(xStart + xEnd - size[0]) / 2, yEnd + GAP];
    const [left, top] = [clamp(x, room.xStart, room.xEnd), clamp(y, room.yStart, room.yEnd)].map(Math.round);
    setTransform(`translate(${left}px, ${top}px)`);
  }, [blockId, bounds, size, canvas, frame]);
  if (!bounds) return null;
  // Held by its right edge: with that at 260, a toolbar growing from 120 to 160 px moves its left
  // edge from 140 to 100.
  const shown = held && size ? `translate(${held.right - size[0]}px, ${held.y}px)` : transform;
  return (
    <div ref={ref} className="text-editor-overlay" style={shown ? { transform: shown } : { opacity: 0 }} {...handlers}>
      {children}
    </div>
  );
};

export const TextToolbarPlacement: View = () => {
  useAreas();
  const id = useSub("editor/editing-block");
  const block = useSub("editor/block", id ?? "");
  const type = block?.kind === "block" ? block.type : undefined;
  // The overlay subscribes to the text selection, so it must not be drawn before that subscription
  // is registered.
  if (!id || (type !== "text" && type !== "shape") || !isRegistered("text-editor/selection")) return null;
  return (
    <TextEditorOverlay key={id} blockId={id}>
      <TextToolbar id={id} ids={[id]} type={type} />
    </TextEditorOverlay>
  );
};
