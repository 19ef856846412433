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

/** What `cancel` goes back to is the colour from before the first preview. */
function useCancelable({ color, onPreview, onChange }: Omit<SelectorProps, "children">) {
  const before = useRef<Color>(undefined);
  return {
    preview(next: Color): void {
      before.current ??= color;
      onPreview?.(next);
    },
    change(next: Color): void {
      before.current = undefined;
      onChange(next);
    },
    cancel(): void {
      if (!before.current) return;
      onPreview?.(before.current);
      before.current = undefined;
      dispatch(["editor/end-preview"]);
    },
  };
}

/** Before the press moves anything, so that the drag starts from what is typed in a field. */
function focusArea({ target }: PointerEvent): void {
  (target as Element).closest<HTMLElement>("[role=slider]")?.focus();
}

const ColorFields = memo((props: Omit<SelectorProps, "children">) => {
  const { color } = props;
  const { preview, change, cancel } = useCancelable(props);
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
        onChange={change}
        onCancel={cancel}
      />
      {CHANNELS.map((channel) => (
        <DebouncedInput
          key={channel}
          aria-label={t(`color/${channel}`)}
          value={color?.[channel]}
          min={0}
          max={255}
          step={1}
          onPreview={(value) => preview(withChannel(channel, value))}
          onChange={(value) => change(withChannel(channel, value))}
          onCancel={cancel}
        />
      ))}
      <DebouncedInput
        aria-label={t("kit/opacity")}
        value={color && color.a * 100}
        min={0}
        max={100}
        format={Math.round}
        onPreview={(percent) => preview(withOpacity(percent))}
        onChange={(percent) => change(withOpacity(percent))}
        onCancel={cancel}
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
  const { preview, change, cancel } = useCancelable({ color, onPreview, onChange });
  const [drags, setDrags] = useState(0);

  function move(next: Color): void {
    hold(next, () => change(next));
    preview(next);
  }

  /** As with the other sliders, Escape drops what is still held. New areas don't follow the pointer that is down. */
  function drop(event: KeyboardEvent): void {
    if (event.key !== "Escape" || !draft) return;
    event.preventDefault();
    discard();
    setDrags(drags + 1);
    cancel();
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
