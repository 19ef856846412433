import { t } from "app/services/l10n";
import { hexDigits, parseColor } from "components/editor/color-picker/core";
import { useDraft } from "components/kit/controls/input/draft";
import { DebouncedInput } from "components/kit/controls/input/views";
import { BLACK } from "lib/color";
import type { Color } from "model/types";
import type { PointerEvent } from "react";
import { RgbaColorPicker } from "react-colorful";
import type { View } from "views";
import "./styles.css";

interface SelectorProps {
  readonly color?: Color;
  readonly onPreview?: (color: Color) => void;
  readonly onChange: (color: Color) => void;
}

/** Before the press moves anything, so that the drag starts from what is typed in a field. */
function focusArea({ target }: PointerEvent): void {
  (target as Element).closest<HTMLElement>("[role=slider]")?.focus();
}

/** Areas for saturation, hue and opacity, and fields for the same colour. */
export const ColorSelector: View<SelectorProps> = ({ color, onPreview, onChange }) => {
  const { draft, hold, settle } = useDraft<Color>();
  const shown = draft ?? color;
  const withOpacity = (percent: number): Color => ({ ...(shown ?? BLACK), a: Math.round(percent) / 100 });

  function move(next: Color): void {
    hold(next, () => onChange(next));
    onPreview?.(next);
  }

  return (
    <div className="color-selector">
      <RgbaColorPicker
        color={shown ?? BLACK}
        onChange={move}
        onChangeEnd={settle}
        onBlur={settle}
        onPointerDown={focusArea}
      />
      <div className="color-selector-fields">
        <div className="field">
          <span className="field-letter" aria-hidden="true">
            #
          </span>
          <DebouncedInput<Color>
            aria-label={t("kit/hex-color")}
            placeholder={t("kit/mixed")}
            value={shown}
            format={hexDigits}
            parse={(text) => parseColor(text, shown)}
            onChange={onChange}
          />
        </div>
        <DebouncedInput
          aria-label={t("kit/opacity")}
          value={shown && shown.a * 100}
          min={0}
          max={100}
          format={(percent) => `${Math.round(percent)} %`}
          onPreview={(percent) => onPreview?.(withOpacity(percent))}
          onChange={(percent) => onChange(withOpacity(percent))}
        />
      </div>
    </div>
  );
};
