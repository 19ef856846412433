/*
 * Builds the bar for the current selection. The context from useSelectionContext goes down to each
 * control, while the store's list of control ids decides which are drawn and in what order. An id
 * is looked up in controlViews, and one without an entry goes to DataOption. The place comes from
 * the held position while something in the bar is being used, and otherwise from the bounds of the
 * selection.
 */
import type { ControlId, SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { DataOption } from "components/data/lazy";
import { useSelectionContext } from "components/editor/block-options/selection";
import { InlineEditorContainer } from "components/editor/inline-editor/container";
import { heldPosition, useHeldPlace } from "components/editor/inline-editor/holding";
import { TidyOrUnlock } from "components/editor/inline-editor/layout-controls";
import {
  CropControl,
  CropDoneControl,
  CropZoomControl,
  ImageColorControl,
  PlaybackControl,
  PosterControl,
  RecordControl,
  ReplaceImageControl,
  ReplaceStickerControl,
} from "components/editor/inline-editor/media-controls";
import { inlineEditorPosition } from "components/editor/inline-editor/positioning";
import {
  BorderColorControl,
  BorderWidthControl,
  DashesControl,
  FillControl,
  LineColorControl,
  LineThicknessControl,
  ShadowControl,
} from "components/editor/inline-editor/shape-controls";
import { countControl, flagControl } from "components/editor/inline-editor/table-controls";
import {
  BoldControl,
  ItalicControl,
  StyleChangedControl,
  TextAlignControl,
  TextColorControl,
  TextSizeControl,
  TextStyleControl,
} from "components/editor/inline-editor/text-controls";
import { Fragment } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/** Draws each control that blockControls names; those of cells and charts come with their own scripts. */
const controlViews: { readonly [Id in ControlId]?: View<SelectionContext> } = {
  "text-style": TextStyleControl,
  "style-changed": StyleChangedControl,
  "font-size": TextSizeControl,
  "text-color": TextColorControl,
  "text-align": TextAlignControl,
  bold: BoldControl,
  italic: ItalicControl,
  fill: FillControl,
  "border-color": BorderColorControl,
  "border-width": BorderWidthControl,
  "line-color": LineColorControl,
  "line-thickness": LineThicknessControl,
  dashes: DashesControl,
  shadow: ShadowControl,
  "replace-image": ReplaceImageControl,
  crop: CropControl,
  "image-color": ImageColorControl,
  "crop-zoom": CropZoomControl,
  "crop-done": CropDoneControl,
  playback: PlaybackControl,
  "replace-sticker": ReplaceStickerControl,
  record: RecordControl,
  poster: PosterControl,
  "column-count": countControl("column"),
  "row-count": countControl("row"),
  header: flagControl("header", "header"),
  "alternate-rows": flagControl("alternateRows", "stripes"),
  borders: flagControl("borders", "borders"),
};

/**
 * A divider is drawn before each of these, wherever it comes in the list. Ids drawn by DataOption
 * are named here too, since the divider is added outside the control. A new control that should
 * begin a section has to be added here.
 */
const AFTER_DIVIDER: readonly ControlId[] = [
  "font-size",
  "text-align",
  "dashes",
  "crop-done",
  "header",
  "cell-font-size",
  "cell-align",
  "cell-background",
  "chart-data",
  "pie-style",
  "bar-width",
  "line-width",
];

/**
 * Blocks come first, then groups. The order matters to the key made in SelectionEditor, which
 * joins the ids as they stand.
 */
const selectedIn = ({ blocks, groups }: SelectionContext) => [...blocks, ...groups];

/**
 * For a group only the tidy or unlock button is drawn, as the control list is skipped. For a table
 * cell or a selected part of a chart it is the other way round: the layout button is left out and
 * the controls stay.
 */
const SelectionBar: View<{ kind: string; context: SelectionContext }> = ({ kind, context }) => {
  const controls = useSub("inline-editor/controls");
  const part = useSub("chart/selected-part");
  // Called without a subject, because a changed selection remounts this component through its key
  // and so drops the held place anyway.
  const { held, handlers } = useHeldPlace();
  const selected = selectedIn(context);
  // The held place comes first, but heldPosition returns nothing when the bar's start would be
  // hidden, and then the ordinary position is used. It is worked out again on each render with the
  // latest measured size, so the bar's end stays put while its width changes.
  return (
    <InlineEditorContainer
      position={(viewport) => (held && heldPosition(held, viewport)) || inlineEditorPosition(selected, viewport)}
      handlers={handlers}
      label={t("panel/selection-bar")}
      source={context.source}
      testId={`${kind}-inline-editor`}
    >
      {kind !== "table-cell" && !part && <TidyOrUnlock selected={selected} />}
      <span className="toolbar-divider" />
      {kind !== "group" &&
        controls.map((id) => {
          // The capital letter is needed: JSX would take a lowercase name for an HTML tag.
          const Control = controlViews[id];
          return (
            <Fragment key={id}>
              {AFTER_DIVIDER.includes(id) && <span className="toolbar-divider" />}
              {Control ? <Control {...context} /> : <DataOption control={id} {...context} />}
            </Fragment>
          );
        })}
    </InlineEditorContainer>
  );
};

/** The bar next to what is selected. */
export const SelectionEditor: View<{ kind: string }> = ({ kind }) => {
  const context = useSelectionContext("inline-editor");
  const ids = selectedIn(context).map(({ id }) => id);
  // With another set of ids the bar starts afresh: it is hidden until measured again, and no held
  // place or control state carries over. Changes to the same blocks keep the key, so an edit does
  // not reset the bar in the middle of its use.
  return <SelectionBar key={ids.join()} kind={kind} context={context} />;
};
