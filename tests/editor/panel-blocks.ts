// One block of every kind, each in a place of its own.
import { demoVideos } from "backend/seed/videos";
import { newChartBlock } from "model/chart/core";
import { pixelFrame } from "model/slide-size";
import { newTable } from "model/table/core";
import type { Block } from "model/types";
import { block, html, image, moonUrl, shape, text } from "playground/stories/slides/samples";

/** A red square that is no vector image. */
const PHOTO =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAADElEQVR4nGN4560GAAOKAWAZ0rBCAAAAAElFTkSuQmCC";

/**
 * `satisfies` checks that each value is a block yet keeps the keys, so a test can write
 * `everyKind().photo` and a misspelt kind fails to compile. `shape` and `line` are both shapes,
 * and `photo` and `drawing` both images that differ in their address.
 */
export function everyKind() {
  const table = { ...newTable({ columns: 2, rows: 3 }), header: true, alternateRows: true, borders: true };
  const chart = newChartBlock("bar", [
    ["A", "3"],
    ["B", "5"],
  ]);
  // The frames don't overlap and stay within 1920 by 1080. The chart is first built with a dummy
  // frame of [0, 0, 1, 1]; `frame` comes after the spread so that the real one replaces it.
  return {
    text: text("paragraph", [100, 200, 400, 48], "Night trains"),
    shape: shape("rectangle", [600, 220, 300, 160], { body: html("Beds"), border: true }),
    line: shape("marker-line", [1000, 260, 300, 8]),
    photo: image([1400, 200, 300, 160], { url: PHOTO, imageRatio: 1 }),
    drawing: image([100, 460, 200, 200], { url: moonUrl, imageRatio: 1 }),
    video: block("video", [400, 460, 320, 180], {
      sources: [{ type: "mux", playbackId: demoVideos.viaduct.playbackId }],
    }),
    clip: block("clip", [820, 460, 320, 180], {}),
    table: block("table", [1200, 460, 580, 280], table),
    chart: { ...block("chart", [0, 0, 1, 1], chart), frame: pixelFrame(100, 740, 500, 300) },
    embed: block("embed", [700, 760, 480, 270], { url: "" }),
  } satisfies Record<string, Block>;
}
