export * from "app/chart/layout/cartesian";
export * from "app/chart/layout/labels";
export * from "app/chart/layout/series";
export type { ValueLabel } from "app/chart/layout/value-labels";
