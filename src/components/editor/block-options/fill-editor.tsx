/*
 * Edits a background that is either a plain colour or a gradient of two colours and an angle. A
 * menu switches between the two by converting the present value, and the matching controls appear
 * below it. Every edit is reported to the caller as a complete new background with the source of
 * the colour, as a preview or as a change. The value itself stays with the caller, and these
 * components keep no copy.
 */
import { t } from "app/editor/design-panel/texts";
import { degrees } from "app/editor/design-panel/values";
import { AngleDial } from "components/editor/block-options/angle-dial";
import {
  ColorPicker,
  type ColorPickerProps,
  type ColorSource,
  LabelledColorPicker,
} from "components/editor/color-picker/views";
import { LabelledRow } from "components/editor/inspector/views";
import { DebouncedInput } from "components/kit/controls/input/views";
import { Select } from "components/kit/controls/list/views";
import { SvgIcon } from "components/kit/icon/views";
import { GradientBubble } from "components/text/toolbar/gradient-bubble";
import { turnHue } from "lib/color";
import type { SlideBackground } from "model/theme/core";
import type { Color, Gradient } from "model/types";
import { dispatch } from "store/events";
import type { View } from "views";
import "./styles.css";

interface FillProps extends Pick<ColorPickerProps, "allowTransparent" | "ranges" | "showEditStyles"> {
  readonly value: SlideBackground;
  /**
   * Leaving this out turns previews off: the reports then go nowhere, and cancelling does not
   * dispatch an end of preview.
   */
  readonly onPreview?: (value: SlideBackground, source: ColorSource) => void;
  readonly onChange: (value: SlideBackground, source: ColorSource) => void;
  /** Start of its popovers' names. */
  readonly name: string;
  /**
   * Falls back to the translated word for background.
   */
  readonly label?: string;
}

const GradientEditor: View<FillProps & { gradient: Gradient }> = (props) => {
  const { gradient, name, ranges, showEditStyles, onPreview, onChange } = props;
  // Makes the pair of handlers for one field of the gradient. The other fields are copied along,
  // so an angle of 90 is reported with both colours unchanged. `source` has a default because the
  // dial reports a bare number, with no source.
  function changing<Key extends keyof Gradient>(key: Key) {
    const report =
      (to: typeof onPreview) =>
      (value: Gradient[Key], source: ColorSource = "palette") =>
        to?.({ gradient: { ...gradient, [key]: value } }, source);
    return { onPreview: report(onPreview), onChange: report(onChange) };
  }
  // Without a preview of its own the caller has nothing to take back.
  const onCancel = () => onPreview && dispatch(["editor/end-preview"]);
  // The dial and the number field share this one set of props, so both show the same angle and
  // report it the same way.
  const angle = { value: gradient.angle, onCancel, ...changing("angle") };
  return (
    <>
      {(["start", "stop"] as const).map((end) => (
        <LabelledColorPicker
          key={end}
          id={`${name}-gradient-${end}`}
          label={t(`panel/gradient-${end}`)}
          color={gradient[end]}
          {...{ ranges, showEditStyles }}
          {...changing(end)}
        />
      ))}
      <LabelledRow label={t("panel/angle")} alignRight>
        <AngleDial {...angle} />
        <DebouncedInput {...angle} {...degrees} className="small short-field" aria-label={t("panel/angle")} />
      </LabelledRow>
    </>
  );
};

/** Nothing can be made of no fill: it starts from the same colour, opaque. */
function gradientFrom(color: Color): Gradient {
  // Only full transparency is replaced; a colour with an alpha of 0.5 starts the gradient as it
  // is. The far end is the same colour with its hue turned by 40.
  const start = color.a === 0 ? { ...color, a: 1 } : color;
  return { start, stop: turnHue(start, 40), angle: 45 };
}

const MODES = ["color", "gradient"] as const;

/** Colour or gradient, for slides, shapes and styles. */
export const BackgroundFillEditor: View<FillProps> = (props) => {
  const { value, name, label = t("panel/background"), onPreview, onChange } = props;
  const { allowTransparent, ranges, showEditStyles } = props;
  // A gradient decides the mode by being there; the plain colour is looked at only without one.
  const mode = value.gradient ? "gradient" : "color";
  // The value converted to the other mode. Going to a colour keeps the start and drops the stop
  // and the angle, so switching back builds a new gradient, not the former one. A fully
  // transparent colour taken there and back comes out opaque.
  const other = (): SlideBackground =>
    value.gradient ? { color: value.gradient.start } : { gradient: gradientFrom(value.color) };
  // Choosing the mode already in use must be ignored: `other()` converts to the opposite one
  // whatever was chosen, so without the check picking "color" on a colour would produce a
  // gradient.
  const modeSelect = (
    <Select
      name={`design-panel/${name}-mode`}
      align="left"
      options={MODES}
      selected={mode}
      label={(one) => t(`panel/${one}`)}
      onChange={(chosen) => chosen !== mode && onChange(other(), "palette")}
      trigger={
        <button type="button" className="fill-mode" data-test-id="inspector-background-option-btn">
          {t("panel/fill-mode", { label, mode: t(`panel/${mode}`).toLowerCase() })}
          <SvgIcon name="arrow-down-small" size="small" />
        </button>
      }
    />
  );
  return (
    <>
      <LabelledRow label={modeSelect} alignRight>
        {value.gradient ? (
          <GradientBubble gradient={value.gradient} label={t("panel/gradient")} />
        ) : (
          <ColorPicker
            id={`${name}-color`}
            title={label}
            color={value.color}
            {...{ allowTransparent, ranges, showEditStyles }}
            onPreview={(color, source) => onPreview?.({ color }, source)}
            onChange={(color, source) => onChange({ color }, source)}
          />
        )}
      </LabelledRow>
      {value.gradient && <GradientEditor {...props} gradient={value.gradient} />}
    </>
  );
};
