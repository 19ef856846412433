/*
 * Assembles the toolbar for the text being written and computes the range in which it may be
 * placed. The controls show the store's values for the current text, and their callbacks turn
 * previews, changes and steps into events for the text editor. Cancelling a font size preview is
 * done by refocusing the editor. The module also passes on the gradient swatch and the number
 * controls to importers.
 */
import { t } from "app/text/texts";
import { TextColorButton } from "components/editor/color-picker/views";
import { DesignPanelToggle } from "components/editor/design-panel/views";
import { HorizontalAlignButton, ListTypeButton, type Target } from "components/text/toolbar/menus";
import { FontSizeControl } from "components/text/toolbar/numbers";
import { SelectionToggles } from "components/text/toolbar/toggles";
import type { Edges } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export * from "components/text/toolbar/gradient-bubble";
export * from "components/text/toolbar/numbers";

/**
 * Tells the event handlers where a change came from; for colours the part of the picker is
 * appended after a slash.
 */
const source = "text-toolbar";
const MARGIN = 8;
/** The area around the slide has room for a bar under its last line. */
const ROOM_BELOW = 24;

/** Floats under the text being written. */
export const TextToolbar: View<Target> = (target) => (
  <div className="inline-editor text-toolbar" role="toolbar" aria-label={t("toolbar/name")} data-test-id="text-toolbar">
    <FontSizeControl
      fontSize={useSub("text-editor/font-size")}
      tooltipPlacement="bottom"
      onPreview={(fontSize) => dispatch(["text-editor/preview-font-size", fontSize])}
      onChange={(fontSize, via) => dispatch(["text-editor/set-font-size", { fontSize, source, via }])}
      onCancel={() => dispatch(["text-editor/refocus"])}
      onStep={(direction) => dispatch(["text-editor/step-font-size", direction, { source, via: "stepper" }])}
    />
    <TextColorButton
      color={useSub("text-editor/color")}
      below
      tooltipPlacement="bottom"
      onPreview={(color) => dispatch(["text-editor/preview-color", color])}
      onChange={(color, from) => dispatch(["text-editor/set-color", { color, source: `${source}/${from}` }])}
    />
    <span className="toolbar-divider" />
    <HorizontalAlignButton {...target} />
    <ListTypeButton />
    <span className="toolbar-divider" />
    <SelectionToggles source={source} />
    <span className="toolbar-divider" />
    <DesignPanelToggle source={source} placement="bottom" />
  </div>
);

interface Size {
  readonly width: number;
  readonly height: number;
}

/** Where its top-left corner may lie, so that it stays on the canvas; px. */
export function toolbarBounds(toolbar: Size, canvas: Size): Edges {
  // The maximum keeps the range from turning inside out on a narrow canvas: a bar 300 wide on a
  // canvas of 310 would give 2, so the end becomes 8 and equals the start.
  const xEnd = Math.max(MARGIN, canvas.width - toolbar.width - MARGIN);
  // A bar of 300 by 40 on a canvas of 800 by 600 gets xEnd 492 and yEnd 584. At that lowest
  // position its bottom edge is at 624, which is 24 below the canvas.
  return { xStart: MARGIN, xEnd, yStart: 0, yEnd: canvas.height - toolbar.height + ROOM_BELOW };
}
