/*
 * Checks the addresses that assetUrl makes for each kind of provider, comparing whole texts, so
 * the order of the query parameters counts as well.
 */
import { entry } from "lib/config";
import { assetUrl, type ImagePreset, type ImageUrlOptions } from "lib/media/image-cdn";
import { afterEach, expect, it, vi } from "vitest";

const stored = `${entry("user_assets_endpoint")}id`;
const sized = `${entry("publish_user_assets_endpoint")}id`;
const gif = "https://media.giphy.com/media/abc/";
/**
 * The block takes half the screen each way: 1920 points at ratio 2 are 3840 pixels, so 1920 by
 * 1080 remain for it.
 */
const half = {
  presenting: true,
  screenWidth: 1920,
  pixelRatio: 2,
  blockFrame: { xStart: 0.5, xEnd: 0, yStart: 0, yEnd: 0.5 },
};

afterEach(() => vi.unstubAllGlobals());

// With the ratio 16 / 9, "L" gives 2666 by 1500. The half block needs less and wins with 1920; as
// a background it would need 3840, so the size by ratio stays.
it.each<[string, ImagePreset, ImageUrlOptions, string]>([
  [
    `${stored}?ostrel-bytes=1`,
    "S",
    { aspectRatio: 16 / 9 },
    `${sized}?ostrel-bytes=1&w=666&h=375&fit=max&auto=format&q=60&frame=1`,
  ],
  [stored, "L", { aspectRatio: 1.7809 }, `${sized}?w=2669&h=1498&fit=max&auto=format&q=100`],
  [stored, "L", { ...half, aspectRatio: 16 / 9 }, `${sized}?w=1920&h=1080&fit=max&auto=format&q=100`],
  [
    stored,
    "L",
    { ...half, aspectRatio: 16 / 9, backgroundImage: true },
    `${sized}?w=2666&h=1500&fit=max&auto=format&q=100`,
  ],
  [stored, "L", half, `${sized}?w=1920&fit=max&auto=format&q=100`],
  [
    stored,
    "full-size",
    { aspectRatio: 2, cropRect: "0,0,1,1", removeBackground: true },
    `${sized}?fit=max&auto=none&q=100&rect=0%2C0%2C1%2C1&bg-remove=true`,
  ],
  [`${stored}?ostrel-gifm=true`, "L", {}, sized],
  [
    `${stored}?ostrel-gifm=true`,
    "L-still",
    {},
    `${sized}?ostrel-gifm=true&w=2000&h=2000&fit=max&auto=format&q=100&frame=1`,
  ],
  [`${gif}source.gif`, "S", {}, `${gif}200w_d.gif`],
  [`${gif}source.gif`, "card", {}, `${gif}source.gif`],
  [
    "https://images.unsplash.com/a?fm=jpg",
    "S",
    { format: "mp4" },
    "https://images.unsplash.com/a?w=500&h=500&fit=max&q=60&auto=format",
  ],
  ["https://example.org/a.png?w=1", "S", {}, "https://example.org/a.png?w=1"],
])("asks for %s at %s with %o", (url, preset, options, expected) => {
  expect(assetUrl(url, preset, options)).toBe(expected);
});

it("asks for smaller pictures on an iPhone, in their own format", () => {
  vi.stubGlobal("navigator", { userAgent: "iPhone Safari" });
  // The memo's key holds nothing of the device, so the suffix gives this test an address that no
  // other case has used.
  expect(assetUrl(`${stored}-phone`, "L")).toBe(`${sized}-phone?w=1000&h=1000&fit=max&q=100`);
});
