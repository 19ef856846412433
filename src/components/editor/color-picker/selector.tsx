import { t } from "app/editor/color-picker/texts";
import { hexDigits, parseColor } from "components/editor/color-picker/core";
import { useDraft } from "components/kit/controls/input/draft";
import { DebouncedInput } from "components/kit/controls/input/views";
import { useCalm } from "headless/frames";
import { BLACK } from "lib/color";
import type { Color } from "model/types";
import { type KeyboardEvent, memo, type PointerEvent, useRef, useState } from "react";
import { RgbaColorPicker } from "react-colorful";
import { dispatch } from "store/events";
import type { Children, View } from "views";
import "./styles.css";

interface SelectorProps {
  readonly color?: Color;
  readonly onPreview?: (color: Color) => void;
  readonly onChange: (color: Color) => void;
  /** Stands beside the two sliders. */
  readonly children?: Children;
}

/** Numbers that change with each frame can't be read, and drawing them is a good part of what a move costs. */
const READABLE_MS = 100;

const CHANNELS = ["r", "g", "b"] as const;

/** Before the press moves anything, so that the drag starts from what is typed in a field. */
function focusArea({ target }: PointerEvent): void {
  (target as Element).closest<HTMLElement>("[role=slider]")?.focus();
}

const ColorFields = memo(({ color, onPreview, onChange }: Omit<SelectorProps, "children">) => {
  const withOpacity = (percent: number): Color => ({ ...(color ?? BLACK), a: Math.round(percent) / 100 });
  const withChannel = (channel: keyof Color, value: number): Color => ({
    ...(color ?? BLACK),
    [channel]: Math.round(value),
  });
  return (
    <div className="input-fields">
      <DebouncedInput<Color>
        aria-label={t("kit/hex-color")}
        placeholder={t("kit/mixed")}
        value={color}
        format={hexDigits}
        parse={(text) => parseColor(text, color)}
        onChange={onChange}
      />
      {CHANNELS.map((channel) => (
        <DebouncedInput
          key={channel}
          aria-label={t(`color/${channel}`)}
          value={color?.[channel]}
          min={0}
          max={255}
          step={1}
          onPreview={(value) => onPreview?.(withChannel(channel, value))}
          onChange={(value) => onChange(withChannel(channel, value))}
        />
      ))}
      <DebouncedInput
        aria-label={t("kit/opacity")}
        value={color && color.a * 100}
        min={0}
        max={100}
        format={Math.round}
        onPreview={(percent) => onPreview?.(withOpacity(percent))}
        onChange={(percent) => onChange(withOpacity(percent))}
      />
      {[t("color/hex"), "R", "G", "B", "A"].map((letter) => (
        <span key={letter} aria-hidden="true">
          {letter}
        </span>
      ))}
    </div>
  );
});

/** Areas for saturation, hue and opacity, and fields for the same colour. */
export const ColorSelector: View<SelectorProps> = ({ color, onPreview, onChange, children }) => {
  const { draft, hold, settle, discard } = useDraft<Color>();
  const shown = draft ?? color;
  const readable = useCalm(shown, READABLE_MS);
  const before = useRef<Color>(undefined);
  const [drags, setDrags] = useState(0);

  function move(next: Color): void {
    if (!draft) before.current = color;
    hold(next, () => onChange(next));
    onPreview?.(next);
  }

  /** As with the other sliders, Escape drops what is still held. New areas don't follow the pointer that is down. */
  function drop(event: KeyboardEvent): void {
    if (event.key !== "Escape" || !draft || !before.current) return;
    event.preventDefault();
    discard();
    setDrags(drags + 1);
    onPreview?.(before.current);
    dispatch(["editor/end-preview"]);
  }

  return (
    <div className="color-selector">
      <RgbaColorPicker
        key={drags}
        color={shown ?? BLACK}
        onChange={move}
        onChangeEnd={settle}
        onBlur={settle}
        onPointerDown={focusArea}
        onKeyDown={drop}
      />
      {children}
      <ColorFields color={draft ? readable : color} onPreview={onPreview} onChange={onChange} />
    </div>
  );
};
