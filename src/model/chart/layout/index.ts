export * from "model/chart/layout/cartesian";
export * from "model/chart/layout/labels";
export * from "model/chart/layout/series";
