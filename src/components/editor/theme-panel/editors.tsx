// The controls of one part of a style.
import type { StyleChange, StyleKey } from "app/text/styles/core";
import { ColorPicker, LabelledColorPicker, PaletteStylesDropdown } from "components/editor/color-picker/views";
import { CheckboxRow, FontStyleSelect, LabelledRow, Row } from "components/editor/inspector/views";
import { usePickerOptions } from "components/editor/theme-panel/pickers";
import { t } from "components/editor/theme-panel/texts";
import { EditableDropDown } from "components/kit/controls/dropdown/views";
import { FontPicker } from "components/slides/font-picker/views";
import { LetterSpacingInput, LineHeightInput, ParagraphSpacingInput } from "components/text/toolbar/views";
import { parseWholeNumber } from "lib/text/number-input";
import { getAllPalettes } from "model/chart/palettes";
import { fontSizes } from "model/presets";
import { BASE_FONT_SIZE } from "model/slide-size";
import { homeOf } from "model/theme/core";
import type { Color, ResolvedTheme, TextStyleName } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Names the parts that have a font family and a font size. Tables and charts count here too, so
 * the family and size controls serve them as well as the text styles.
 */
type Typeset = TextStyleName | "table" | "chart";

/**
 * The tuple type ties part, attribute and value together, so a call with literal names is checked
 * as a whole. Calls whose part is still a union need a cast to StyleChange, which gives up that
 * check.
 */
const set = (...change: StyleChange) => dispatch(["style-editor/set-style-attribute", ...change]);

/** The working copy is a preview itself, so a step shows as soon as it is taken. */
const atOnce = <Value,>(change: (value: Value) => void) => ({ onPreview: change, onChange: change });

/**
 * Passes no preview handler, unlike the size and colour controls, so the working copy changes when
 * a font is chosen.
 */
const Family: View<{ part: Typeset; theme: ResolvedTheme }> = ({ part, theme }) => (
  <FontPicker
    name={`font-picker/style-${part}`}
    className="small"
    placement="right"
    value={theme.styles[part].fontFamily}
    onChange={(name) => set(...([part, "fontFamily", name] as StyleChange))}
  />
);

/**
 * The style stores the size as a multiple of BASE_FONT_SIZE, while the field shows whole pixels.
 * With a base of 40, a stored 0.36 is 14.4 pixels and shows as 14; entering 14 stores 0.35. The
 * rounding is for display, so a fractional size stays in the style until a new one is entered.
 */
const Size: View<{ part: Typeset; theme: ResolvedTheme; className?: string }> = ({ part, theme, className }) => (
  <EditableDropDown
    name={`style-editor/${part}-size`}
    className={className}
    aria-label={t("style/fontSize")}
    {...fontSizes}
    parse={parseWholeNumber}
    value={Math.round(theme.styles[part].fontSize * BASE_FONT_SIZE)}
    {...atOnce((pixels: number) => set(...([part, "fontSize", pixels / BASE_FONT_SIZE] as StyleChange)))}
  />
);

/**
 * Pairs an attribute with its input, in the order of the rows. The literal types from "as const"
 * let the attribute index the style, complete the text key and pass the check in set.
 */
const SPACINGS = [
  ["letterSpacing", LetterSpacingInput],
  ["lineHeight", LineHeightInput],
  ["paragraphSpacing", ParagraphSpacingInput],
] as const;

/**
 * Holds no state of its own: values come from the theme, changes go out as events, and the next
 * theme brings them back. Switching uppercase off stores undefined, not "none", so the attribute
 * is unset.
 */
const TextStyleEditor: View<{ part: TextStyleName; theme: ResolvedTheme }> = ({ part, theme }) => {
  const style = theme.styles[part];
  return (
    <>
      <Row className="style-font-row">
        <Family part={part} theme={theme} />
      </Row>
      <Row className="text-appearance-panel-row">
        <ColorPicker
          id={`style-${part}-color`}
          title={t("text/color")}
          color={style.color}
          {...usePickerOptions()}
          {...atOnce((color: Color) => set(part, "color", color))}
        />
        <Size part={part} theme={theme} className="text-size-input" />
        <FontStyleSelect
          name={`style-editor/${part}-variant`}
          family={useSub("fonts/family", style.fontFamily)}
          value={style}
          onChange={({ fontWeight, fontStyle }) => {
            // The select reports weight and style together, but an event carries one attribute, so
            // a single choice takes two events.
            set(part, "fontWeight", fontWeight);
            set(part, "fontStyle", fontStyle);
          }}
        />
      </Row>
      {SPACINGS.map(([attribute, Input]) => (
        <LabelledRow key={attribute} label={t(`style/${attribute}`)} alignRight className="style-number-row">
          <Input value={style[attribute]} {...atOnce((value: number) => set(part, attribute, value))} />
        </LabelledRow>
      ))}
      <CheckboxRow
        label={t("style/uppercase")}
        checked={style.textTransform === "uppercase"}
        onChange={(on) => set(part, "textTransform", on ? "uppercase" : undefined)}
      />
    </>
  );
};

/**
 * Labelled rows for tables and charts; the text styles place the same two controls without labels.
 */
const FontRows: View<{ part: Typeset; theme: ResolvedTheme }> = (props) => (
  <>
    <LabelledRow label={t("style/font")}>
      <Family {...props} />
    </LabelledRow>
    <LabelledRow label={t("style/fontSize")} alignRight>
      <Size {...props} />
    </LabelledRow>
  </>
);

/**
 * The caller's one onChange serves both preview and final choice, so it runs for previewed colours
 * too and must bear repeated calls.
 */
const ColorRow: View<{ id: string; label: string; color?: Color; onChange: (color: Color) => void }> = ({
  onChange,
  ...picker
}) => <LabelledColorPicker {...picker} {...usePickerOptions()} {...atOnce(onChange)} />;

/**
 * An entry is at once the attribute that is set, the end of the picker's id and the end of the
 * text key. The order is that of the rows.
 */
const SHAPE_COLORS = ["color", "strokeColor", "textColor"] as const;

const TABLE_COLORS = [
  "backgroundColor",
  "color",
  "headerBackgroundColor",
  "headerTextColor",
  "alternateRowBackgroundColor",
  "alternateRowTextColor",
  "borderColor",
] as const;

const ChartEditor: View<{ theme: ResolvedTheme }> = ({ theme }) => {
  const style = theme.styles.chart;
  // Derived from the chart's colour on each render, so the palettes on offer follow a colour
  // change at once.
  const palettes = getAllPalettes(style.color, homeOf(theme));
  // An unset or unknown palette falls back to the first one. Choosing "varied" stores undefined
  // and so takes this path too. With an empty list nothing is selected and the dropdown is left
  // out.
  const selected = palettes.find(({ id }) => id === style.palette) ?? palettes[0];
  // Called as a plain function, not used as a component: a component defined in here would be a
  // new type on each render, and React would remount its open picker.
  function colorRow(attribute: "textColor" | "color" | "strokeColor") {
    // Runs for previews as well, so the palette is already cleared at the first previewed colour.
    // Text and stroke colours leave the palette as it is.
    function change(color: Color): void {
      // Only the tints show the chart's own colour.
      if (attribute === "color") set("chart", "palette", undefined);
      set("chart", attribute, color);
    }
    return (
      <ColorRow id={`chart-${attribute}`} label={t(`chart/${attribute}`)} color={style[attribute]} onChange={change} />
    );
  }
  return (
    <>
      <FontRows part="chart" theme={theme} />
      {colorRow("textColor")}
      {colorRow("color")}
      <LabelledRow label={t("style/palette")} alignRight>
        {selected && (
          <PaletteStylesDropdown
            id="chart-palette"
            palettes={palettes}
            selected={selected}
            onChange={({ id }) => set("chart", "palette", id === "varied" ? undefined : id)}
          />
        )}
      </LabelledRow>
      {colorRow("strokeColor")}
    </>
  );
};

/**
 * The switch narrows part, so that set accepts the attributes of that part. "bullet" is excluded
 * by the type, because its colour is set beside the background in the palettes section.
 */
export const StyleEditor: View<{ part: Exclude<StyleKey, "bullet">; theme: ResolvedTheme }> = ({ part, theme }) => {
  switch (part) {
    // The link colour is read from theme.link, while the other parts are read from theme.styles.
    case "link":
      return (
        <ColorRow
          id="link-color"
          label={t("link/color")}
          color={theme.link.color}
          onChange={(color) => set(part, "color", color)}
        />
      );
    case "shape":
      return SHAPE_COLORS.map((key) => (
        <ColorRow
          key={key}
          id={`shape-${key}`}
          label={t(`shape/${key}`)}
          color={theme.styles.shape[key]}
          onChange={(color) => set(part, key, color)}
        />
      ));
    case "table":
      return (
        <>
          <FontRows part={part} theme={theme} />
          {TABLE_COLORS.map((key) => (
            <ColorRow
              key={key}
              id={`table-${key}`}
              label={t(`table/${key}`)}
              color={theme.styles.table[key]}
              onChange={(color) => set(part, key, color)}
            />
          ))}
        </>
      );
    case "chart":
      return <ChartEditor theme={theme} />;
    // What remains here are the text style names. A new StyleKey that is no text style needs its
    // own case above, or its part will not fit the type of TextStyleEditor.
    default:
      return <TextStyleEditor part={part} theme={theme} />;
  }
};
