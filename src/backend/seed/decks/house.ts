// The look of Vesper Line itself, which several decks share.
import { seedObjectId } from "backend/seed/acting";
import { circle, type Draft, type Hex, outline, rect, style } from "backend/seed/compose";
import type { Point } from "lib/geometry";

export const house = {
  cream: "#fff1dc",
  pine: "#0f3b35",
  deep: "#0a2a26",
  red: "#ee4b26",
  gold: "#ffb326",
  peach: "#ffc9a8",
  mint: "#cfe6d6",
} as const;

/**
 * The workspace id marks a style that is also published for the workspace; the night style has
 * none and stays with its decks.
 */
export const vesperDay = {
  ...style("Vesper by day", { ground: house.cream, ink: house.pine, accent: house.red }),
  workspaceStyleId: seedObjectId("style", "vesper-day"),
};

export const vesperNight = style("Vesper by night", { ground: house.pine, ink: house.cream, accent: house.gold });

export function crescent([x, y]: Point, radius: number, fill: Hex): Draft {
  const [tip, hollow] = [radius * 0.966, radius * 0.8];
  // The long arc runs from the top round the left to a tip on the same circle, as 0.966² + 0.26²
  // is about 1. The smaller arc leads back and hollows out the upper right. Its radius has to be
  // at least half the distance between the ends, about 0.794 of the radius.
  const path = `M${x} ${y - radius}A${radius} ${radius} 0 1 0 ${x + tip} ${y + radius * 0.26}A${hollow} ${hollow} 0 0 1 ${x} ${y - radius}z`;
  return outline([x - radius, y - radius, 2 * radius, 2 * radius], path, fill);
}

export interface Livery {
  readonly body: Hex;
  readonly stripe: Hex;
  readonly windows: Hex;
  readonly wheels: Hex;
}

/** From the side; 0.3 of its length high. */
export function carriage([left, top]: Point, length: number, livery: Livery): readonly Draft[] {
  // All measures below are hundredths of the length. The wheels reach down to 26.5 + 3.5 = 30, and
  // the body ends at 26, over their upper part.
  const unit = length / 100;
  const part = (x: number, y: number, width: number, height: number, fill: Hex, radius = 0) =>
    rect([left + x * unit, top + y * unit, width * unit, height * unit], fill, radius * unit);
  return [
    ...[12, 21, 79, 88].map((x) => circle([left + x * unit, top + 26.5 * unit], 3.5 * unit, livery.wheels)),
    part(0, 0, 100, 26, livery.body, 4.5),
    part(0, 18, 100, 2.5, livery.stripe),
    ...[7, 22, 37, 52, 67, 82].map((x) => part(x, 5.5, 11, 9, livery.windows, 2)),
  ];
}
