/*
 * Draws the panel's controls for text: font, colour, size and spacing in one section, alignment in
 * the other. The values shown come from one subscription, read through useTextValues. Changes go
 * out through a TextEdits object, of which there are two kinds: one writes attributes to the
 * selected blocks, the other sends events to the text editor. TextSection chooses between them as
 * it renders and hands its choice on, so the controls work the same way for both. Line height,
 * paragraph spacing and alignment skip that choice and are set through editsOf.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { commonValue } from "app/editor/operations/attributes";
import type { ValueSource } from "app/services/analytics/tracking";
import { editsOf } from "components/editor/block-options/selection";
import { ColorPicker, type ColorPickerProps } from "components/editor/color-picker/views";
import {
  CheckboxRow,
  CollapsibleRow,
  FontStyleSelect,
  LabelledRow,
  Row,
  Section,
  TextAlignmentButtons,
  VerticalAlignSelect,
} from "components/editor/inspector/views";
import { EditableDropDown } from "components/kit/controls/dropdown/views";
import { FontPicker } from "components/slides/font-picker/views";
import { LetterSpacingInput, LineHeightInput, ParagraphSpacingInput } from "components/text/toolbar/numbers";
import { roundTo } from "lib/geometry";
import { fontSizes } from "model/presets";
import { BASE_FONT_SIZE } from "model/slide-size";
import type { FontFamily, FontFamilyName, TextAttributes } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * These are spread straight into the number inputs, so the names have to match the props of those
 * inputs.
 */
interface NumberEdits {
  readonly onPreview: (value: number) => void;
  readonly onChange: (value: number, via?: ValueSource) => void;
  readonly onCancel: () => void;
}

/** What a part of a text can have of its own. */
interface TextEdits {
  /**
   * Takes both the name and the family because the two kinds of edits differ: blocks store the
   * name, while the text editor's event carries the family.
   */
  readonly family: (name: FontFamilyName, family: FontFamily) => void;
  readonly color: Pick<ColorPickerProps, "onPreview" | "onChange">;
  /** Px */
  readonly size: NumberEdits;
  /**
   * May hold one key or neither; a key that is absent means that this attribute is not to be
   * touched.
   */
  readonly variant: (variant: Pick<TextAttributes, "fontWeight" | "fontStyle">) => void;
  readonly letterSpacing: NumberEdits;
  readonly uppercase: (on: boolean) => void;
}

/**
 * Each call of number or color takes a function from the control's value to the attributes to
 * store, and gives back the handlers. Font size is stored as a share of BASE_FONT_SIZE: if that
 * were 20, a choice of 30 px would be stored as 1.5.
 */
function blockEdits(context: SelectionContext): TextEdits {
  const { set, color, number } = editsOf(context);
  return {
    family: (fontFamily) => set({ fontFamily }),
    color: color((textColor) => ({ textColor })),
    size: number((px) => ({ fontSize: px / BASE_FONT_SIZE })),
    variant: set,
    letterSpacing: number((letterSpacing) => ({ letterSpacing })),
    // Off is written as a value of its own, "none", not by leaving the attribute out.
    uppercase: (on) => set({ textTransform: on ? "uppercase" : "none" }),
  };
}

const source = "design-panel";

/**
 * Needs no context, unlike blockEdits, because its events name no block: which text they apply to
 * is left to the text editor. Sizes are divided by BASE_FONT_SIZE here as well, so both kinds of
 * edits send the same unit.
 */
const selectedTextEdits: TextEdits = {
  family: (_, font) => dispatch(["text-editor/set-font-family", { font }]),
  color: {
    onPreview: (color) => dispatch(["text-editor/preview-color", color]),
    onChange: (color, pick) => dispatch(["text-editor/set-color", { color, source: `${source}/${pick}` }]),
  },
  size: {
    onPreview: (px) => dispatch(["text-editor/preview-font-size", px / BASE_FONT_SIZE]),
    onChange: (px, via) => dispatch(["text-editor/set-font-size", { fontSize: px / BASE_FONT_SIZE, source, via }]),
    onCancel: () => dispatch(["text-editor/refocus"]),
  },
  // The control passes on no way of choosing, so "click" is fixed here.
  variant: (variant) => dispatch(["text-editor/set-font-variant", { ...variant, source, via: "click" }]),
  letterSpacing: {
    onPreview: (value) => dispatch(["text-editor/preview-letter-spacing", value]),
    onChange: (letterSpacing) => dispatch(["text-editor/set-letter-spacing", { letterSpacing }]),
    onCancel: () => dispatch(["text-editor/refocus"]),
  },
  // The wanted state is dropped, since this event toggles instead of setting a value.
  uppercase: () => dispatch(["text-editor/toggle-uppercase"]),
};

/** Of the selected text while somebody writes, else of the selected blocks; their styles' values included. */
export function useTextValues() {
  // The list can be empty, which is why first falls back to an empty object and its attributes
  // then read as undefined.
  const all: readonly TextAttributes[] = useSub("text-editor/formats");
  return {
    all,
    first: all[0] ?? {},
    // Compares one attribute across all the texts. Callers have to cope with undefined, as
    // TextSection does for family and size.
    common: <Key extends keyof TextAttributes>(name: Key) => commonValue(all, (text) => text[name]),
  };
}

const MoreTextOptions: View<SelectionContext & { edits: TextEdits }> = ({ edits, ...context }) => {
  // The number inputs show a common value, but the uppercase box is ticked as soon as one of the
  // texts is uppercase.
  const { all, common } = useTextValues();
  // Line height and paragraph spacing have no place in TextEdits, so they go through the block
  // edits even while edits points at the text editor.
  const { number } = editsOf(context);
  return (
    <>
      <LabelledRow label={t("panel/letter-spacing")} className="spacing-row" alignRight>
        <LetterSpacingInput value={common("letterSpacing")} {...edits.letterSpacing} />
      </LabelledRow>
      <LabelledRow label={t("panel/line-height")} className="spacing-row" alignRight>
        <LineHeightInput value={common("lineHeight")} {...number((lineHeight) => ({ lineHeight }))} />
      </LabelledRow>
      <LabelledRow label={t("panel/paragraph-spacing")} className="spacing-row" alignRight>
        <ParagraphSpacingInput
          value={common("paragraphSpacing")}
          {...number((paragraphSpacing) => ({ paragraphSpacing }))}
        />
      </LabelledRow>
      <CheckboxRow
        label={t("panel/uppercase")}
        testId="text-uppercase-toggle"
        checked={all.some(({ textTransform }) => textTransform === "uppercase")}
        onChange={edits.uppercase}
      />
    </>
  );
};

export const TextSection: View<SelectionContext> = (context) => {
  // The colour shown is that of the first text, even where others differ; the other controls here
  // show common values.
  const { first, common } = useTextValues();
  const edits = useSub("editor/styling-whole-blocks") ? blockEdits(context) : selectedTextEdits;
  // Kept in the store rather than in the component, so the row stays as it was when the section is
  // drawn anew.
  const open = useSub("design-panel/open-sections").has("more-text-options");
  // The size is still a share here. The dropdown gets it multiplied back to px, and undefined
  // skips the arithmetic, which would otherwise give NaN.
  const [fontFamily, fontSize] = [common("fontFamily"), common("fontSize")];
  // Also the yardstick for onChange below: with weight 400 shown and the style mixed, picking 700
  // while the style stays undefined sends the weight alone.
  const variant = { fontWeight: common("fontWeight"), fontStyle: common("fontStyle") };
  return (
    <Section title={t("panel/text")} subject="text">
      <FontPicker className="small" placement="right" value={fontFamily} onChange={edits.family} />
      <div className="text-appearance-panel-row">
        <ColorPicker id="font-color" title={t("panel/text-color")} color={first.textColor} {...edits.color} />
        <EditableDropDown
          name="design-panel/font-size"
          className="text-size-input"
          aria-label={t("panel/font-size")}
          {...fontSizes}
          value={fontSize && roundTo(fontSize * BASE_FONT_SIZE, 1)}
          {...edits.size}
        />
        <FontStyleSelect
          testId="inspector-font-style-picker"
          family={useSub("fonts/family", fontFamily ?? "")}
          value={variant}
          // What stays is left alone, so that italic words survive another weight.
          onChange={({ fontWeight, fontStyle }) =>
            edits.variant({
              ...(fontWeight !== variant.fontWeight && { fontWeight }),
              ...(fontStyle !== variant.fontStyle && { fontStyle }),
            })
          }
        />
      </div>
      <CollapsibleRow
        title={t("panel/more-text-options")}
        testId="text-appearance-collapsible-button"
        open={open}
        onToggle={(next) => dispatch(["design-panel/set-open", "more-text-options", next])}
      >
        <MoreTextOptions {...context} edits={edits} />
      </CollapsibleRow>
    </Section>
  );
};

export const TextAlignSection: View<SelectionContext> = (context) => {
  // Shows the alignment of the first text, while a choice is set through the block edits for the
  // whole selection.
  const { textAlign, verticalAlign } = useTextValues().first;
  const { set } = editsOf(context);
  return (
    <Section subject="text">
      <Row className="split">
        <TextAlignmentButtons value={textAlign} onChange={(side) => set({ textAlign: side })} />
        <VerticalAlignSelect value={verticalAlign} onChange={(level) => set({ verticalAlign: level })} />
      </Row>
    </Section>
  );
};
