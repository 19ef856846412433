// A chart as static markup, stored on its block until the chart changes.
import { makeTransaction } from "app/documents/entities/core";
import { transact } from "app/documents/entities/fx";
import { findPlaced, storedSlide } from "app/editor/operations/edit";
import { ChartBody } from "components/slides/block/chart/views";
import { rectHeight, rectToUnits, rectWidth } from "lib/geometry";
import { seriesColors } from "model/chart/core";
import { sanitizeSvg } from "model/rich-html";
import { slideBackground } from "model/theme/core";
import type { ChartBlock, ResolvedSlide } from "model/types";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { regFx } from "store/effects";
import { getState } from "store/state";

/** At 1920 px. The markup stands alone, so the theme's colours are written into it. */
export function chartSnapshot(chart: ChartBlock, slide: ResolvedSlide): string {
  // The caller hands in a resolved slide because colours and background are worked out from its
  // theme here, not looked up later.
  const { theme } = slide;
  const rect = rectToUnits(chart.frame);
  const size = { width: rectWidth(rect), height: rectHeight(rect) };
  // The host is never put into the page, so nothing flashes up and no page layout takes part.
  const host = document.createElement("div");
  const root = createRoot(host);
  // A root renders later by default; without the flush, innerHTML would still be empty when it is
  // read below.
  flushSync(() =>
    root.render(
      <ChartBody
        {...chart}
        {...size}
        theme={theme}
        colors={seriesColors(chart, theme)}
        slideBackground={slideBackground(slide)}
      />,
    ),
  );
  // Must be read before the unmount, which empties the host.
  const markup = sanitizeSvg(host.innerHTML);
  root.unmount();
  return markup;
}

regFx("charts/snapshot", (ids) => {
  const state = getState();
  const slide = storedSlide(state);
  if (!slide) return undefined;
  // Ids that turn out to be no chart block give an empty list, which flatMap drops, so a mixed
  // selection may be passed.
  const putEntities = findPlaced(slide, ids).flatMap(({ id }) => {
    const chart = state.document?.entities[id];
    // The spread makes a new entity with the fresh markup and leaves the one in the state
    // untouched.
    return chart?.kind === "block" && chart.type === "chart"
      ? { ...chart, svgString: chartSnapshot(chart, slide) }
      : [];
  });
  return transact(makeTransaction(state, { putEntities, meta: { chartSnapshot: true } }));
});
