import "./styles.css";
import { t } from "app/data/chart/texts";
import type { ChartPart } from "app/editor/design-panel/core";
import { classes } from "headless/attributes";
import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { editLayerRect } from "lib/dom";
import { rectsBounds } from "lib/geometry";
import { isLocked } from "model/block/core";
import type { CanvasRect, ChartBlock } from "model/types";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** The drawing has settled by then. */
const MEASURE_MS = 100;
const PADDING = 3;

const SELECTORS: readonly (readonly [ChartPart, string])[] = [
  ["category-axis", ".chart-axis.x"],
  ["legend", ".chart-legend li"],
  ["scale-labels", ".chart-scale-label"],
  ["category-labels", ".chart-category-label"],
  ["value-labels", ".chart-value-label"],
];

interface Marker {
  readonly part: ChartPart;
  readonly box: CanvasRect;
}

/** Labels that stand in a row share one marker; values, and all labels of a pie, have one each. */
function measureMarkers(drawing: Element, { chartType }: ChartBlock): readonly Marker[] {
  const { left = 0, top = 0 } = editLayerRect() ?? {};
  const frame = drawing.getBoundingClientRect();
  const isPie = chartType === "pie";
  return SELECTORS.flatMap(([part, selector]) => {
    const boxes = [...drawing.querySelectorAll(selector)]
      .map((element) => element.getBoundingClientRect())
      // Values beyond a fixed scale lie outside the chart.
      .filter((box) => box.width + box.height > 0 && (isPie || (box.bottom >= frame.top && box.top <= frame.bottom)))
      .map((box) => ({
        xStart: box.left - left,
        xEnd: box.right - left,
        yStart: box.top - top,
        yEnd: box.bottom - top,
      }));
    const apart = part === "value-labels" || (isPie && part !== "legend");
    return (apart ? boxes : [rectsBounds(boxes)]).flatMap((box) => (box ? { part, box } : []));
  });
}

const Markers: View<{ block: ChartBlock; only?: ChartPart }> = ({ block, only }) => {
  const { document } = useWindow();
  const { width } = useSub("canvas/size");
  const selected = useSub("chart/selected-part");
  const [markers, setMarkers] = useState<readonly Marker[]>([]);
  const [hovered, setHovered] = useState<ChartPart>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the drawing grows with the canvas
  useEffect(() => {
    const drawing = document.getElementById(`chart-${block.id}`);
    const timer = setTimeout(() => drawing && setMarkers(measureMarkers(drawing, block)), MEASURE_MS);
    return () => clearTimeout(timer);
  }, [document, block, width]);
  return (
    <div className="chart-edit-ui">
      {markers.map(({ part, box }, index) =>
        only && part !== only ? null : (
          // The design panel offers the same to the keyboard.
          <button
            key={index}
            type="button"
            tabIndex={-1}
            aria-label={t(`chart/part-${part}`)}
            className={classes("selection-marker", part === hovered && "hovered", part === selected && "selected")}
            data-test-id={`chart-selection-marker-${part}`}
            style={{
              left: box.xStart - PADDING,
              top: box.yStart - PADDING,
              width: box.xEnd - box.xStart + 2 * PADDING,
              height: box.yEnd - box.yStart + 2 * PADDING,
            }}
            onPointerEnter={() => setHovered(part)}
            onPointerLeave={() => setHovered(undefined)}
            // With the focus, its keys go neither to the open data nor, where they delete, to the whole chart.
            data-override-shortcuts="backspace delete mod+x"
            onClick={() => dispatch(["chart/select-part", part])}
          />
        ),
      )}
    </div>
  );
};

const selectWhole = () => dispatch(["chart/select-part"]);

/** Over the selected chart. While its data are edited its parts can be picked; else the one from the panel is marked. */
export const ChartEditUi: View<{ block: ChartBlock }> = ({ block }) => {
  const { document } = useWindow();
  const isEdited = useSub("data-workbench/chart-id") === block.id;
  const part = useSub("chart/selected-part");
  const isIdle = useSub("canvas/mode") === "idle";
  useEffect(() => {
    const drawing = document.getElementById(`chart-${block.id}`)?.closest(".position");
    const stop = drawing && listen(drawing, { click: selectWhole });
    return () => {
      stop?.();
      selectWhole();
    };
  }, [document, block.id]);
  return (
    (isEdited || part) && isIdle && !isLocked(block) && <Markers block={block} only={isEdited ? undefined : part} />
  );
};
