/*
 * Builds the design panel's sections for the look of whole tables: colours and padding, header,
 * alternate rows, and borders. Each section receives the selection context and hands it on to its
 * rows, which read the present values from it and write their edits back through it. Three of the
 * sections hang on a switch that hides their rows while it is off. The map at the end is how other
 * code finds a section by its panel id.
 */
import type { PanelId, SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { editsOf, valuesOf } from "components/editor/block-options/selection";
import { BorderWidthRow } from "components/editor/block-options/shape";
import { SliderRow } from "components/editor/block-options/sliders";
import { LabelledColorPicker } from "components/editor/color-picker/views";
import { CheckboxRow, FontStyleSelect, LabelledRow, Section } from "components/editor/inspector/views";
import { Select } from "components/kit/controls/list/views";
import { limits } from "model/presets";
import type { TableStyle } from "model/types";
import { useSub } from "store/views";
import type { Children, View } from "views";

/** A table's colours, each with the key under which its style has it. */
const THEMED = {
  background: "backgroundColor",
  textColor: "color",
  headerBackground: "headerBackgroundColor",
  headerTextColor: "headerTextColor",
  alternateBackground: "alternateRowBackgroundColor",
  alternateTextColor: "alternateRowTextColor",
  borderColor: "borderColor",
} as const satisfies Record<string, keyof TableStyle>;

/**
 * The name serves three ends: it finds the selection's own colour, the theme's colour through the
 * table above, and the property to write. For borderColor an edit becomes { borderColor: color }.
 * Since both sides of the table are type-checked names, a new colour needs an entry there before
 * it can have a row.
 */
const ColorRow: View<SelectionContext & { name: keyof typeof THEMED; label: string }> = ({
  name,
  label,
  ...context
}) => {
  // Shown when the first selected table has no colour of its own. It is only displayed, and not
  // written to the table until someone picks a colour.
  const themed = useSub("design-panel/theme").styles.table[THEMED[name]];
  // Transparency is for fills only: the test matches background, headerBackground and
  // alternateBackground, but not the text or border colours. The subscription stands before the
  // name test so that the hook runs on every render.
  const transparent = useSub("feature-flags/enabled", "advanced-color-picker") && /background/i.test(name);
  return (
    <LabelledColorPicker
      id={`table-${name}`}
      label={label}
      color={valuesOf(context).first[name] ?? themed}
      allowTransparent={transparent}
      {...editsOf(context).color((color) => ({ [name]: color }))}
    />
  );
};

/** A switch as the title, and its rows while it is on. */
const SwitchedSection: View<
  SelectionContext & { flag: "header" | "alternateRows" | "borders"; title: string; children: Children }
> = ({ flag, title, children, ...context }) => {
  // One object both drives the checkbox and tells whether the rows appear. While the switch is off
  // the children are not mounted, so their own subscriptions do not run either.
  const row = editsOf(context).flag(flag);
  return (
    <Section role="group" aria-label={title}>
      <CheckboxRow label={title} className="panel-switch-title" testId={`table-${flag}-toggle`} {...row} />
      {row.checked && children}
    </Section>
  );
};

/**
 * The colours are read from the first table, the padding through common, so with several tables
 * selected the two kinds of row can describe the selection differently.
 */
const ColorsSection: View<SelectionContext> = (context) => (
  <Section title={t("panel/table")}>
    <ColorRow {...context} name="background" label={t("panel/background")} />
    <ColorRow {...context} name="textColor" label={t("panel/text")} />
    <SliderRow
      name={t("panel/padding")}
      labelled
      {...limits.padding}
      value={valuesOf(context).common("padding")}
      {...editsOf(context).number((padding) => ({ padding }))}
    />
  </Section>
);

const HeaderSection: View<SelectionContext> = (context) => {
  const { first, common } = valuesOf(context);
  // Writes several properties in one edit, which the font style below needs for weight and style
  // together.
  const { set } = editsOf(context);
  const theme = useSub("design-panel/theme");
  // The font of the first table, or else that of the theme. The header has no family of its own
  // here, so its choice of styles comes from the table's font.
  const family = useSub("fonts/family", first.fontFamily ?? theme.styles.table.fontFamily);
  // The weight shown is the header's own, then the table's, then 400: with no header weight and a
  // table weight of 600, it shows 600. Picking a style writes the two header properties only, so
  // the table's own weight and style stay as they are.
  return (
    <SwitchedSection {...context} flag="header" title={t("panel/header")}>
      <LabelledRow label={t("panel/place")}>
        <Select
          name="design-panel/header-position"
          align="right"
          triggerClassName="small"
          triggerTestId="table-header-position"
          options={["top", "left", "both", "bottom"] as const}
          selected={common("headerPosition")}
          label={(position) => t(`panel/header-${position}`)}
          onChange={(headerPosition) => set({ headerPosition })}
        />
      </LabelledRow>
      <ColorRow {...context} name="headerBackground" label={t("panel/background")} />
      <ColorRow {...context} name="headerTextColor" label={t("panel/text")} />
      <LabelledRow label={t("panel/font-style")}>
        <FontStyleSelect
          name="design-panel/header-font-style"
          testId="table-header-font-style"
          family={family}
          value={{
            fontWeight: first.headerFontWeight ?? first.fontWeight ?? 400,
            fontStyle: first.headerFontStyle ?? first.fontStyle ?? "normal",
          }}
          onChange={({ fontWeight, fontStyle }) => set({ headerFontWeight: fontWeight, headerFontStyle: fontStyle })}
        />
      </LabelledRow>
    </SwitchedSection>
  );
};

/**
 * These colours fall back to the theme's alternate row colours, not to the table's general
 * background and text.
 */
const RowsSection: View<SelectionContext> = (context) => (
  <SwitchedSection {...context} flag="alternateRows" title={t("panel/alternate-rows")}>
    <ColorRow {...context} name="alternateBackground" label={t("panel/background")} />
    <ColorRow {...context} name="alternateTextColor" label={t("panel/text")} />
  </SwitchedSection>
);

/**
 * The width row is the one from the shape options, working here on the same selection context.
 */
const BordersSection: View<SelectionContext> = (context) => (
  <SwitchedSection {...context} flag="borders" title={t("panel/borders")}>
    <ColorRow {...context} name="borderColor" label={t("panel/color")} />
    <BorderWidthRow {...context} />
  </SwitchedSection>
);

/**
 * Ids without an entry give undefined. The table options look here first and go on to their own
 * sections if nothing is found.
 */
export const lookSections: { readonly [Id in PanelId]?: View<SelectionContext> } = {
  "table-colors": ColorsSection,
  "table-header": HeaderSection,
  "table-rows": RowsSection,
  "table-borders": BordersSection,
};
