// What the design panel and the bar offer for tables and selected cells.
import { cellLook } from "app/data/table/cells";
import { t } from "app/data/table/texts";
import type { ControlId, PanelId } from "app/editor/design-panel/core";
import type { OptionProps } from "components/data/lazy";
import { lookSections } from "components/data/table-editor/look";
import { endPreview } from "components/editor/block-options/selection";
import { useTextValues } from "components/editor/block-options/text";
import { useTidy } from "components/editor/block-options/tidy";
import { ColorPicker, LabelledColorPicker, TextColorButton } from "components/editor/color-picker/views";
import { ColorButton } from "components/editor/inline-editor/pieces";
import {
  FontStyleSelect,
  Row,
  Section,
  TextAlignmentButtons,
  VerticalAlignSelect,
} from "components/editor/inspector/views";
import { Button } from "components/kit/controls/button/views";
import { EditableDropDown } from "components/kit/controls/dropdown/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { HorizontalAlignButton, VerticalAlignButton } from "components/text/toolbar/menus";
import { FontSizeControl } from "components/text/toolbar/numbers";
import { BoldButton, ItalicButton } from "components/text/toolbar/toggles";
import { roundTo } from "lib/geometry";
import { fontSizes } from "model/presets";
import { BASE_FONT_SIZE } from "model/slide-size";
import { cellStyle } from "model/table/core";
import type { CellStyle, TableBlock } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Takes a single table, unlike the look sections, which work on the whole selection context.
 */
type CellView = View<{ table: TableBlock }>;

/**
 * The event names the table but not the cells, so which cells change is settled where it is
 * handled, not here.
 */
const set = ({ id }: TableBlock, style: CellStyle) => dispatch(["table/set-cell-style", id, style]);

/**
 * Gives a control its pair of handlers for one property, ready to be spread into it. Previewing
 * and changing send the same kind of patch under different events, so a colour tried out while
 * dragging is kept apart from the one chosen.
 */
function edits<Key extends keyof CellStyle>(table: TableBlock, key: Key) {
  return {
    onPreview: (value: CellStyle[Key]) => dispatch(["table/preview-cell-style", table.id, { [key]: value }]),
    onChange: (value: CellStyle[Key]) => set(table, { [key]: value }),
  };
}

/** Of the first selected cell. */
function useLook(table: TableBlock) {
  // Without a selection, the top left cell stands in, so the controls still have something to
  // show.
  const [first = [0, 0]] = useSub("table/edit-state", table.id).selected;
  return cellLook(table, first, useSub("design-panel/theme"));
}

/**
 * Shared by the panel's picker and the bar's button, so both show the same colour and edit alike.
 */
function useBackground(table: TableBlock) {
  // The background from the cell style comes first. If it has none, the colour with which the
  // first selected cell is drawn is shown in its place.
  const shared = useSub("table/cell-style", table.id).background;
  const { background } = useLook(table);
  return { color: shared ?? background, allowTransparent: true, ...edits(table, "background") };
}

/**
 * Shows nothing when there is nothing to tidy. Once the table is even the button stays, but looks
 * disabled.
 */
const TidySection: CellView = () => {
  const tidy = useTidy("design-panel");
  return (
    tidy && (
      <Section>
        <Button className={["full has-icon", tidy.done && "disabled"]} testId="design-panel-tidy-btn" {...tidy.button}>
          <SvgIcon name="tidy-new" />
          {t("table/even-out-long")}
        </Button>
      </Section>
    )
  );
};

/**
 * Most values come from the first cell; size, weight and style are read through common instead.
 */
const CellsSection: CellView = ({ table }) => {
  const { first, common } = useTextValues();
  // Stored as a multiple of the base size and shown multiplied by it. If the base were 16, a
  // stored 1.25 would show as 20, and typing 24 would store 1.5. Without a common size the field
  // stays empty, as the multiplication is skipped.
  const fontSize = common("fontSize");
  // Not spread into the field like the others, because both handlers need the size divided by the
  // base first. Cancelling ends the preview, so a size that was only tried is not left showing.
  const size = edits(table, "fontSize");
  return (
    <Section title={t("table/cells")}>
      <div className="text-appearance-panel-row">
        <ColorPicker
          id="cell-text"
          title={t("table/text-color")}
          color={first.textColor}
          {...edits(table, "textColor")}
        />
        <EditableDropDown
          name="design-panel/font-size"
          className="text-size-input"
          aria-label={t("table/font-size")}
          {...fontSizes}
          value={fontSize && roundTo(fontSize * BASE_FONT_SIZE, 1)}
          onPreview={(px) => size.onPreview(px / BASE_FONT_SIZE)}
          onChange={(px) => size.onChange(px / BASE_FONT_SIZE)}
          onCancel={endPreview}
        />
        <FontStyleSelect
          family={useSub("fonts/family", first.fontFamily ?? "")}
          value={{ fontWeight: common("fontWeight"), fontStyle: common("fontStyle") }}
          onChange={({ fontWeight, fontStyle }) => set(table, { fontWeight, cellFontStyle: fontStyle })}
        />
      </div>
      <Row className="split">
        <TextAlignmentButtons value={first.textAlign} onChange={(textAlign) => set(table, { textAlign })} />
        <VerticalAlignSelect value={first.verticalAlign} onChange={(verticalAlign) => set(table, { verticalAlign })} />
      </Row>
      <LabelledColorPicker id="cell-background" label={t("table/background")} {...useBackground(table)} />
    </Section>
  );
};

/**
 * The bar's counterpart of the panel section, asking for the same command on behalf of the inline
 * editor. Its hint also tells when the table is already even.
 */
const TidyControl: CellView = () => {
  const tidy = useTidy("inline-editor");
  return (
    tidy && (
      <Tooltip
        label={t(tidy.done ? "table/even-already" : "table/even-out-long")}
        shortcut={tidy.hint.shortcut}
        placement="top"
      >
        <ToolbarButton
          className={[tidy.done && "panel-item-inline-disabled"]}
          testId="inline-editor-tidy-btn"
          label={t("table/even-out")}
          {...tidy.button}
        >
          <SvgIcon name="tidy-new" />
        </ToolbarButton>
      </Tooltip>
    )
  );
};

/**
 * Appears as soon as one of the selected cells has a style of its own, even if the others have
 * none. Otherwise the result is false, which React draws as nothing.
 */
const ResetControl: CellView = ({ table }) =>
  useSub("table/edit-state", table.id).selected.some((cell) => cellStyle(table, cell)) && (
    <Tooltip label={t("table/reset-hint")} placement="top">
      <ToolbarButton label={t("table/reset")} onClick={() => dispatch(["table/reset-cell-style", table.id])} />
    </Tooltip>
  );

/**
 * Passes the size on as stored, without the conversion that the panel's field does. Stepping is a
 * separate event with only a direction, so no new size is worked out here.
 */
const SizeControl: CellView = ({ table }) => (
  <FontSizeControl
    fontSize={useTextValues().common("fontSize")}
    {...edits(table, "fontSize")}
    onCancel={endPreview}
    onStep={(direction) => dispatch(["table/step-font-size", table.id, direction])}
  />
);

/**
 * Takes the colour from the look of the first selected cell, so it has one to show even where the
 * cell sets none itself.
 */
const TextColorControl: CellView = ({ table }) => (
  <TextColorButton color={useLook(table).text.textColor} {...edits(table, "textColor")} />
);

/**
 * Weights from 600 count as bold, and a missing one as 400: 500 leaves the button off, 700 turns
 * it on. The click sends only the format to toggle, neither the table nor the new weight.
 */
const BoldControl: CellView = ({ table }) => (
  <BoldButton
    testId="inline-editor-table-cell-toolbar-font-weight"
    active={(useLook(table).text.fontWeight ?? 400) >= 600}
    onClick={() => dispatch(["table/toggle-format", "bold"])}
  />
);

/**
 * Only the exact style italic lights the button, judged by the first selected cell even if others
 * differ.
 */
const ItalicControl: CellView = ({ table }) => (
  <ItalicButton
    testId="inline-editor-table-cell-toolbar-font-italic"
    active={useLook(table).text.fontStyle === "italic"}
    onClick={() => dispatch(["table/toggle-format", "italic"])}
  />
);

/**
 * Gets colour, transparency and both handlers from the shared hook in one go.
 */
const BackgroundControl: CellView = ({ table }) => (
  <ColorButton
    id="inline-table-background"
    testId="inline-table-background-color-picker"
    label={t("table/background")}
    {...useBackground(table)}
  />
);

/**
 * Panel ids for the look of the whole table are not listed here, as they are found in the other
 * map.
 */
const sections: { readonly [Id in PanelId]?: CellView } = { "tidy-table": TidySection, cells: CellsSection };

/**
 * The two alignment entries reuse the text toolbar's menus: the type cell tells them what they act
 * on, and the table's id is passed both alone and as the only one in the list.
 */
const controls: { readonly [Id in ControlId]?: CellView } = {
  "tidy-table": TidyControl,
  "cell-font-size": SizeControl,
  "cell-text-color": TextColorControl,
  "cell-align": ({ table: { id } }) => <HorizontalAlignButton id={id} ids={[id]} type="cell" />,
  "cell-vertical-align": ({ table: { id } }) => <VerticalAlignButton id={id} ids={[id]} type="cell" />,
  "cell-bold": BoldControl,
  "cell-italic": ItalicControl,
  "cell-background": BackgroundControl,
  "reset-cells": ResetControl,
};

/**
 * The one entrance for both places: props with a section come from the panel, those with a control
 * from the bar.
 */
export const CellOption: View<OptionProps> = (props) => {
  const [table] = props.blocks;
  const Look = "section" in props && lookSections[props.section];
  // Look sections come first and get the props whole, with the blocks as they are, so they can
  // serve a selection of several tables.
  if (Look) return <Look {...props} />;
  const Option = "section" in props ? sections[props.section] : controls[props.control];
  // The rest work on the first block alone, and only if it is a table. An id in neither map, an
  // empty selection or another kind of block shows nothing.
  return Option && table?.type === "table" && <Option table={table} />;
};
