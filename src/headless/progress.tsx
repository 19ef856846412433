/*
 * Draws a bar whose width or height is a percentage, taken from the caller or else from the slider
 * around it.
 */
import { SliderContext } from "headless/slider/context";
import { Tag } from "headless/tag";
import { clamp } from "lib/number";
import { useContext } from "react";
import type { Attributes, View } from "views";

/** value 0..100; inside a Slider its position. */
export const Progressbar: View<Attributes & { value?: number; vertical?: boolean; as?: string }> = ({
  value,
  vertical,
  style,
  ...rest
}) => {
  const slider = useContext(SliderContext);
  // A given 0 still wins over the slider, as `??` skips only null and undefined. With neither, the
  // bar is empty.
  const percent = clamp(value ?? slider?.state.percent ?? 0, 0, 100);
  return (
    <Tag
      role="progressbar"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      // The slider says its value itself.
      aria-hidden={slider && true}
      {...rest}
      style={{ ...style, [(vertical ?? slider?.vertical) ? "height" : "width"]: `${percent}%` }}
    />
  );
};
