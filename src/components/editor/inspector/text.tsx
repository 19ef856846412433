/*
 * The inspector's controls for font style, horizontal and vertical alignment. They hold no state:
 * each shows the value it is given and reports a choice through `onChange`. Options and labels
 * come from short lists or from the font family, and drawing and keyboard handling are left to
 * `Select` and `RadioGroup`.
 */
import { t } from "app/editor/design-panel/texts";
import type { PopoverName } from "app/frame/popover/core";
import { fontVariants } from "app/slides/fonts/variants";
import { RadioGroup } from "components/editor/inspector/radio-group";
import { Button } from "components/kit/controls/button/views";
import { Select } from "components/kit/controls/list/views";
import { LabelledIcon, SvgIcon } from "components/kit/icon/views";
import { matchVariant } from "model/text-style";
import { fontFamilyCss } from "model/theme/core";
import type { FontFamily, FontVariant, TextAlign, TextAttributes, VerticalAlign } from "model/types";
import type { View } from "views";

type Variant = Pick<TextAttributes, "fontWeight" | "fontStyle">;

/** For texts of several families, or of one that isn't here. */
const anyFamily = (): FontFamily["variants"] =>
  fontVariants({
    id: "",
    type: "google",
    fontFamily: "",
    variants: [{ name: t("fonts/weight-400"), weight: 400, style: "normal", files: [] }],
  });

/** Weights and styles of a family; empty while the value lacks either. */
export const FontStyleSelect: View<{
  /**
   * Without one, the list falls back to a single regular variant of weight 400.
   */
  family?: FontFamily;
  /**
   * Either part may be missing, for example where the selected texts differ.
   */
  value: Variant;
  /**
   * Reports weight and style together, even if only one of them has changed.
   */
  onChange: (value: Required<Variant>) => void;
  /** Of the popover. */
  name?: PopoverName;
  nested?: boolean;
  testId?: string;
}> = ({ family, value: { fontWeight, fontStyle }, onChange, name = "design-panel/font-style", nested, testId }) => {
  const options = family ? fontVariants(family) : anyFamily();
  // A weight without a style, or the reverse, can't name a variant, so nothing is marked as
  // chosen.
  const selected =
    fontWeight && fontStyle ? matchVariant(options, { weight: fontWeight, style: fontStyle }) : undefined;
  // Shows each entry in its own weight and style. The font family is set only for variants that
  // carry an override, and is otherwise left undefined.
  const drawn = ({ familyOverride, weight, style }: FontVariant) => ({
    style: { fontFamily: familyOverride && fontFamilyCss(familyOverride), fontWeight: weight, fontStyle: style },
  });
  return (
    <Select
      {...{ name, nested, options, selected }}
      align="right"
      maxHeight={206}
      triggerClassName="small"
      triggerTestId={testId}
      label={(variant) => variant.name}
      optionProps={drawn}
      onChange={({ weight, style }) => onChange({ fontWeight: weight, fontStyle: style })}
    />
  );
};

type SideAlign = Exclude<TextAlign, "justify">;
/**
 * These values also build the icon names, text keys and test ids: "left" gives `align-left`,
 * `panel/text-left` and `align-horizontal-left`. A new side needs an icon and a text.
 */
const SIDES: readonly SideAlign[] = ["left", "center", "right"];

/**
 * A justified text matches none of the sides, so no button is checked; the group then makes its
 * first button the tab stop.
 */
export const TextAlignmentButtons: View<{ value?: TextAlign; onChange: (value: SideAlign) => void }> = ({
  value,
  onChange,
}) => (
  <RadioGroup
    className="segments text-alignment-controls"
    aria-label={t("panel/alignment")}
    options={SIDES}
    value={SIDES.find((side) => side === value)}
    onChange={onChange}
    name={(side) => t(`panel/text-${side}`)}
    item={(side) => <SvgIcon name={`align-${side}`} />}
    itemClassName="text-alignment-button"
    testIdPrefix="align-horizontal"
  />
);

/**
 * Here too the values are parts of icon names and text keys, such as `align-vertical-top` and
 * `panel/vertical-top`.
 */
const LEVELS: readonly VerticalAlign[] = ["top", "center", "bottom"];

/**
 * A missing value is shown as "top", both in the trigger and as the selected entry.
 */
export const VerticalAlignSelect: View<{ value?: VerticalAlign; onChange: (value: VerticalAlign) => void }> = ({
  value = "top",
  onChange,
}) => (
  <Select
    name="design-panel/vertical-align"
    align="right"
    options={LEVELS}
    selected={value}
    onChange={onChange}
    label={(level) => <LabelledIcon name={`align-vertical-${level}`} label={t(`panel/vertical-${level}`)} />}
    trigger={
      <Button
        className="select small has-icon vertical-alignment-dropdown"
        aria-label={t("panel/of", { section: t("panel/vertical-alignment"), name: t(`panel/vertical-${value}`) })}
      >
        <SvgIcon name={`align-vertical-${value}`} size="small" />
        <SvgIcon name="arrow-down-small" />
      </Button>
    }
  />
);
