/*
 * Checks how stored entities, which may be incomplete, repeated or malformed, become a slide that
 * can be drawn, and which colours are read from blocks and themes. The slide cases pass one shared
 * entity map, or a map with some entries replaced, to resolveSlide, which takes the index from the
 * document's list and follows the ids of clip, children and theme. The maps are cast through
 * unknown because their entries don't satisfy the types.
 */
import { blockColors, resolveSlide, themePreviewColors } from "model/presentation/core";
import { builtInThemes, defaultTheme } from "model/theme/core";
import type { Block, EntityMap, RichTextHtml } from "model/types";
import { expect, it } from "vitest";

const frame = { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 };
const rgb = (r: number) => ({ r, g: 0, b: 0, a: 1 });

/**
 * The children of "slide" hold what has to be skipped: an id without an entity, an entity without
 * a kind, a repeated id and the slide itself. The group lists itself too, which must not lead to
 * recursion.
 */
const entities = {
  document: { id: "document", kind: "document", slides: ["empty", "slide"] },
  empty: { id: "empty", kind: "slide", theme: "from-a-newer-version" },
  deleted: { id: "deleted", kind: "slide", theme: "dark", children: [] },
  slide: {
    id: "slide",
    kind: "slide",
    theme: "style",
    clips: ["clip"],
    children: ["group", "missing", "remnant", "text", "text", "slide"],
  },
  style: { id: "style", kind: "style", name: "Own", primaryColor: rgb(9) },
  group: { id: "group", kind: "group", frame, children: ["camera", "group"] },
  camera: { id: "camera", kind: "block", type: "clip", frame },
  text: { id: "text", kind: "block", type: "text", textStyle: "paragraph", frame },
  remnant: { id: "remnant", frame },
  clip: { id: "clip", kind: "clip" },
} as unknown as EntityMap;

it("resolves a slide's blocks, groups, clip, theme and place, and skips what is no block", () => {
  const slide = resolveSlide(entities, "slide");

  expect(slide).toMatchObject({
    index: 1,
    clip: entities.clip,
    theme: { name: "Own", link: { color: rgb(9) } },
    children: [{ id: "group", children: [{ id: "camera", clip: entities.clip }] }, { id: "text" }],
  });
  // Identity, not just equality: a block with no marks to remove and a known text style comes
  // through uncopied.
  expect(slide?.children[1]).toBe(entities.text);
});

it("resolves slides without blocks, known theme or place, and nothing that is no slide", () => {
  // Its theme is neither an entity nor a UUID, so the lookup ends at the default theme.
  expect(resolveSlide(entities, "empty")).toMatchObject({ children: [], theme: defaultTheme, index: 0 });
  // The document's list lacks this slide, hence -1, yet it still resolves.
  expect(resolveSlide(entities, "deleted")).toMatchObject({ theme: builtInThemes.dark, index: -1 });
  expect(resolveSlide(entities, "text")).toBeUndefined();
});

it("gives a slide whose style has been deleted the oldest of the others", () => {
  const slide = { id: "slide", kind: "slide", theme: "0b9a2f4e-6c1d-4e8f-9a7b-3c5d1e2f4a6b" };
  // "Own" has no createdAt, which counts as 0 and so as older than 5. "newer" comes first in the
  // map, so taking the first style unsorted would fail.
  const newer = { ...entities.style, id: "newer", name: "Newer", createdAt: 5 };
  const styles = { newer, ...entities, slide } as unknown as EntityMap;
  expect(resolveSlide(styles, "slide")).toMatchObject({ theme: { name: "Own" } });
});

it("lists a block's colours in the order of its keys, but none that its words speak of", () => {
  const body =
    '<p><span style="color:rgb(1, 0, 0)">a; color: red</span><a style="text-decoration:none;color:#020000">b</a></p>' as RichTextHtml;
  const block: Block = {
    id: "a",
    kind: "block",
    type: "shape",
    shapeType: "star",
    frame,
    body,
    fillGradient: { start: rgb(3), stop: rgb(4), angle: 0 },
    borderColor: rgb(5),
  };

  // The red values give the order: 1 and 2 from the body, 3 and 4 from the gradient, 5 from the
  // border.
  expect(blockColors(block)).toEqual([1, 2, 3, 4, 5].map(rgb));
});

it("previews a theme with its first two different accents", () => {
  const preview = themePreviewColors({ id: "own", name: "", primaryColor: rgb(1), textColor: rgb(2) });
  expect(preview).toMatchObject({ text: rgb(1), accents: [rgb(2), rgb(1)] });
});

it("drops what only the player and the studio may hang on blocks and groups", () => {
  const marks = { interactive: true, highlightable: true, highlight: { mode: "zoom" }, onClick: "x", preRender: true };
  const playing = { live: {}, player: { videoRef: {} }, playback: { src: "file:///a", status: "playing" }, clip: {} };
  const forged = {
    slide: { id: "slide", kind: "slide", children: ["group"] },
    group: { ...entities.group, ...marks },
    camera: { ...entities.camera, ...marks, ...playing, fromNewerVersion: 1 },
  } as unknown as EntityMap;

  // The unknown key stays, since only listed marks are dropped.
  expect(resolveSlide(forged, "slide")?.children).toEqual([
    { ...entities.group, children: [{ ...entities.camera, fromNewerVersion: 1 }] },
  ]);
});

it("resolves a slide whose references are no ids", () => {
  // Used as a property key this throws, because toString can't be called and valueOf gives no
  // primitive. Ids must therefore be checked before any lookup.
  const noId = { toString: 1 };
  const slide = { id: "slide", kind: "slide", theme: noId, clips: [noId], children: [noId, "text", "camera"] };
  const forged = { ...entities, slide, camera: { ...entities.camera, id: noId } } as unknown as EntityMap;

  expect(resolveSlide(forged, "slide")).toMatchObject({ theme: defaultTheme, children: [{ id: "text" }] });
});
