/*
 * Provides the slider rows that other option sections spread their edit handlers into. PercentRow
 * wraps SliderRow and converts at the boundary: 0.256 is shown as 26 %, and moving the slider to
 * 40 reports 0.4. Its percent limits come before the caller's props, so a caller can override
 * them, but not the percent format.
 */
import { Row } from "components/editor/inspector/views";
import { SliderInput } from "components/kit/controls/input/views";
import { limits } from "model/presets";
import type { ComponentProps } from "react";
import type { View } from "views";

type SliderRowProps = Omit<ComponentProps<typeof SliderInput>, "value" | "aria-label" | "className"> & {
  /** Absent: the blocks differ, and the field is empty. */
  readonly value?: number;
  readonly name: string;
  /** Writes the name before the slider. */
  readonly labelled?: boolean;
  readonly className?: string;
};

/**
 * With no value the slider still needs a position, so it rests at its minimum, or at 0 if none is
 * given, while the formatter blanks the field. The name becomes the accessible label whether or
 * not it is also written out.
 */
export const SliderRow: View<SliderRowProps> = ({
  value,
  name,
  labelled,
  className,
  format,
  fieldClassName,
  ...slider
}) => (
  <Row className={["slider-row", className]}>
    {labelled && <span className="secondary">{name}</span>}
    <SliderInput
      {...slider}
      aria-label={name}
      value={value ?? slider.min ?? 0}
      format={value === undefined ? () => "" : format}
      fieldClassName={["small", fieldClassName].flat()}
    />
  </Row>
);

const inPercent = (value: number) => `${Math.round(value)} %`;

/** Takes and reports fractions. */
export const PercentRow: View<SliderRowProps> = ({ value, onPreview, onChange, ...row }) => (
  <SliderRow
    {...limits.percent}
    {...row}
    value={value === undefined ? undefined : Math.round(value * 100)}
    format={inPercent}
    onPreview={(percent) => onPreview?.(percent / 100)}
    onChange={(percent) => onChange?.(percent / 100)}
  />
);
