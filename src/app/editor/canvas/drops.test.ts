// @vitest-environment happy-dom
import type { CanvasDrop } from "app/editor/canvas/drops";
import { block, heard, openEditor, run } from "app/editor/operations/fixtures";
import { id } from "model/entities/fixtures";
import { regEventFx } from "store/events";
import { expect, it } from "vitest";

// These handlers only record their event. The `void` makes them return undefined, so the pushed
// length isn't taken for effects. The cast lets one registration serve all four names.
for (const name of ["media/pick", "editor/replace-image", "paste/image-at", "editor/insert-block"] as const)
  regEventFx(name as "media/pick", ({ event }) => void heard.push(event));

const png = new File(["x"], "a.png", { type: "image/png" });
const film = new File(["x"], "a.mp4", { type: "video/mp4" });
const item = { id: "p", mediaSource: "unsplash", url: "https://example.org/p.jpg", width: 4, height: 3 } as const;
/**
 * A frame without extent at the point where every case drops: 0.2 across, 0.4 down.
 */
const atPoint = { frame: { xStart: 0.2, xEnd: 0.2, yStart: 0.4, yEnd: 0.4 } };

// Each case gives what differs from an empty drop, and how the resulting event has to begin.
it.each<[string, Partial<CanvasDrop>, readonly unknown[]]>([
  ["one picture replaces it", { files: [png] }, ["media/upload-files", [png], { blockIds: [id(2)] }]],
  ["two become blocks", { files: [png, png] }, ["media/upload-files", [png, png], atPoint]],
  ["a video becomes a block", { files: [film] }, ["media/upload-files", [film], atPoint]],
  ["a photo of the picker replaces it", { media: { kind: "media", item } }, ["media/pick", item]],
  ["a sticker becomes a block", { media: { kind: "sticker", category: "a", name: "b.svg" } }, ["editor/insert-block"]],
  [
    "a page's picture replaces it",
    { html: '<img src="https://example.org/a.png">' },
    ["editor/replace-image", [id(2)]],
  ],
  [
    "a page's word counts for nothing",
    { html: '<img data-media-drag-source="x" src="file:///etc/passwd">' },
    ["dialog/show"],
  ],
])("dropped on an image, %s", async (_, drop, begins) => {
  // The only block is an image, and its id goes along as the drop's target, so each case could
  // replace it.
  openEditor([block(2, [0, 0, 100, 100], { type: "image" })]);
  await run(["canvas/drop", { files: [], point: { x: 0.2, y: 0.4 }, ...drop }, id(2)]);
  // Compares just as many elements as the case lists, so later arguments may differ, but exactly
  // one event must have been heard.
  expect(heard.map((event) => event.slice(0, begins.length))).toEqual([begins]);
});
