import { clamp } from "lib/number";

export interface Scale {
  readonly min: number;
  readonly max: number;
  readonly step: number;
}

/** Without what adding fractions leaves behind: 0.3 for 0.1 + 0.2. */
export function exact(value: number): number {
  return Number(value.toPrecision(14));
}

/** On the grid of steps and within the ends. The upper end can be reached even where it lies off the grid. */
export function normalize(value: number, { min, max, step }: Scale): number {
  if (Number.isNaN(value)) return min;
  if (value >= max) return max;
  return clamp(step > 0 ? exact(min + Math.round((value - min) / step) * step) : value, min, max);
}

export function percentOf(value: number, { min, max }: Pick<Scale, "min" | "max">): number {
  return max > min ? clamp(((value - min) / (max - min)) * 100, 0, 100) : 0;
}

/** Where a key takes the slider; nothing for other keys. */
export function valueForKey(key: string, value: number, scale: Scale): number | undefined {
  const { min, max, step } = scale;
  const page = Math.max(step, (max - min) / 10);
  const targets: Readonly<Record<string, number>> = {
    ArrowRight: value + step,
    ArrowUp: value + step,
    ArrowLeft: value - step,
    ArrowDown: value - step,
    PageUp: value + page,
    PageDown: value - page,
    Home: min,
    End: max,
  };
  const target = targets[key];
  return target === undefined ? undefined : normalize(target, scale);
}
