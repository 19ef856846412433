import { Slide } from "components/slides/slide/views";
import { makeBlock } from "model/block/make";
import type { ChartAttributes } from "model/chart/core";
import { useSub } from "store/views";
import type { View } from "views";

const FRAME = { xStart: 0.05, xEnd: 0.95, yStart: 0.08, yEnd: 0.92 };
const PIE_FRAME = { xStart: 0.28, xEnd: 0.72, yStart: 0.11, yEnd: 0.89 };
/** Base sizes; it is seen at a fraction of a slide's size. */
const LABEL_SIZE = 1.7;

/** A chart as it would look in the style of the current slide. */
export const ChartPreview: View<{ chart: Partial<ChartAttributes>; width: number }> = ({ chart, width }) => {
  const slide = useSub("editor/settled-slide");
  const documentId = useSub("document/current-id");
  const block = makeBlock("chart-preview", {
    type: "chart",
    frame: chart.chartType === "pie" ? PIE_FRAME : FRAME,
    lineWidth: 14,
    barWidth: 220,
    "category-labels/font-size": LABEL_SIZE,
    "scale-labels/font-size": LABEL_SIZE,
    ...chart,
    showValueLabels: false,
  });
  return (
    slide && (
      <Slide
        slide={{ ...slide, children: [block], backgroundImage: undefined, showSlideNumber: undefined }}
        {...{ width, documentId }}
        preview
      />
    )
  );
};
