/*
 * Shows a gallery of sample charts by group, and inserts the one that is clicked. Each entry holds
 * a title and the attributes of the new chart. The tile draws those attributes with labels, legend
 * and grid switched off and thicker lines, but the click dispatches them without these changes.
 */
import { t as chartText } from "app/data/chart/texts";
import { t } from "app/data/sources/texts";
import { ChartPreview } from "components/data/chart-preview/views";
import { PickerTiles } from "components/kit/layout/picker/views";
import { type ChartAttributes, severalSamples } from "model/chart/core";
import type { ChartType } from "model/types";
import { dispatch } from "store/events";
import type { View } from "views";

const TILE_WIDTH = 144;
/** At the size of a tile no word could be read. */
const BARE = { showCategoryLabels: false, showScaleLabels: false, showLegend: false, showGrid: false };

/**
 * The title is also the React key and the test id of the tile, so two entries of one type in a
 * group need different titles: the second "bar" passes its own.
 */
function item(chartType: ChartType, own?: Partial<ChartAttributes>, title = chartText(`chart/type-${chartType}`)) {
  // The type comes last, so own attributes cannot replace it.
  return { title, chart: { ...own, chartType } };
}

/**
 * Called at render, so the texts are looked up then and not on import. The first line entry is
 * inserted with a lineWidth of 6, while its tile is drawn with 28.
 */
const groups = () => ({
  [t("sources/group-bars")]: [
    item("bar"),
    item("bar", severalSamples, t("sources/grouped-columns")),
    item("stack-bar"),
    item("horizontal-bar"),
    item("horizontal-bar", severalSamples, t("sources/grouped-bars")),
    item("stack-horizontal-bar"),
  ],
  [t("sources/group-lines")]: [
    item("line", { showDots: true, dotRadius: 8, lineWidth: 6 }, t("sources/line")),
    item("line", { ...severalSamples, showValueLabels: false, lineWidth: 6 }),
    item("area", {}, t("sources/area")),
    item("stack-area", { showValueLabels: false }),
  ],
  [t("sources/group-pies")]: [item("pie"), item("pie", { doughnut: true }, chartText("chart/doughnut"))],
});

/** New charts with sample data, in the style of the slide. */
export const ChartPreviews: View = () => (
  <PickerTiles>
    {Object.entries(groups()).map(([heading, items]) => (
      <section key={heading}>
        <h3 className="picker-heading">{heading}</h3>
        <div className="chart-previews">
          {items.map(({ title, chart }) => (
            <button
              key={title}
              type="button"
              data-test-id={title}
              onClick={() => dispatch(["charts/insert-chart", chart, { fromPreview: true }])}
            >
              <span className="chart-preview" aria-hidden>
                <ChartPreview width={TILE_WIDTH} chart={{ ...chart, ...BARE, lineWidth: 28 }} />
              </span>
              {title}
            </button>
          ))}
        </div>
      </section>
    ))}
  </PickerTiles>
);
