/*
 * Holds sample data for charts and turns a sample into a complete block of a given type. Each case
 * names only what differs from a new block, and chartOfCase fills in the rest, so one case can be
 * drawn as every chart type. The keys of chartCases serve as headings, and their order matters to
 * the chart story, which picks the second one by position.
 */
import { chartTypes, newChartBlock } from "model/chart/core";
import { pixelFrame } from "model/slide-size";
import type { ChartBlock, ChartType } from "model/types";

/**
 * Data is the one field a case must bring.
 */
export type ChartCase = Partial<ChartBlock> & Pick<ChartBlock, "data">;

/**
 * Cells stay strings and rows may differ in length: "Tue;" gives ["Tue", ""], while "Sun" gives
 * ["Sun"].
 */
const rows = (text: string) => text.split("|").map((row) => row.split(";"));

/**
 * The long labels use the first six. Index 2, Salzburg, gets a line break instead of the long
 * text, and the values run from 1,250,000 to 7,500,000.
 */
const STOPS = "Vienna Linz Salzburg Munich Ulm Stuttgart Mannheim Mainz Koblenz Cologne".split(" ");

/** Data that each kind of chart has to cope with, by what is special about them. */
export const chartCases: Readonly<Record<string, ChartCase>> = {
  "One series": { data: rows("Spring;32|Summer;54|Autumn;41|Winter;23") },
  "Three series": {
    data: rows("2022;18;9;4|2023;26;14;9|2024;31;22;17|2025;38;27;29"),
    seriesNames: ["Seats", "Couchettes", "Sleepers"],
    showLegend: true,
    showDots: true,
    doughnut: true,
    cornerRadius: 12,
  },
  "Negative values": {
    data: rows("Q1;-420;150|Q2;-130;-240|Q3;260;-80|Q4;610;320"),
    formats: [{}, { kind: "currency", currencyCode: "EUR", locale: "de-DE" }],
    labelPosition: "none",
    labelOverflow: "none",
    showValueLabels: true,
  },
  "Gaps and words": { data: rows("Mon;12|Tue;|Wed;18|Thu;n/a|Fri;9|Sat;14|Sun"), labelPositioning: "radial" },
  Zeros: { data: rows("North;0|East;0|South;0") },
  "One category": { data: rows("On time;94"), formats: [{}, { kind: "percentage", multiplier: 0.01 }] },
  "Forty categories": {
    data: Array.from({ length: 40 }, (_, week) => [
      `Week ${week + 1}`,
      String(Math.round(5200 + week * 130 + 1900 * Math.sin(week / 3))),
    ]),
    formats: [{}, { style: "short-form", decimals: 1 }],
  },
  "Long labels": {
    data: STOPS.slice(0, 6).map((stop, index) => [
      index === 2 ? `${stop}\ntwo lines` : `${stop} central station, night platform by the old customs hall`,
      String(1_250_000 * (index + 1)),
    ]),
  },
  "A fixed scale": {
    data: rows("A;20|B;55|C;80|D;140"),
    scaleMin: 40,
    scaleMax: 100,
    scaleSteps: 3,
    scalePosition: "right",
    showScaleAxis: true,
    showScaleTicks: true,
    showCategoryTicks: true,
    dashedGrid: false,
    smooth: false,
    categoryLabelMode: "rotate",
  },
};

export const allChartTypes = [...chartTypes.keys()];

/**
 * The order of the spreads decides. A case overrides the defaults and may set a margin again, but
 * id, kind and frame come last and are the same for every chart.
 */
export function chartOfCase(chartType: ChartType, chartCase: ChartCase): ChartBlock {
  const frame = pixelFrame(160, 120, 1600, 840);
  return {
    ...newChartBlock(chartType, chartCase.data),
    margin: undefined,
    ...chartCase,
    id: "chart",
    kind: "block",
    frame,
  };
}
