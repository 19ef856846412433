// @vitest-environment happy-dom
import { editLayerRect, svgSize } from "lib/dom";
import { expect, test, vi } from "vitest";

// Sizes come back as whole px: 30.6 rounds to 31, and 36pt is 36 * 96 / 72 = 48. A zero or
// relative length sends the reading to the viewBox.
test.each([
  ['<svg width="40" height="30.6px" viewBox="0 0 1 1"/>', [40, 31]],
  ['<?xml version="1.0"?><svg width="1in" height="36pt"/>', [96, 48]],
  ['<svg width="0" height="10" viewBox="0 0 120.4 80.6"/>', [120, 81]],
  ['<svg width="100%" height="100%" viewBox="0,0,24,12"/>', [24, 12]],
  ['<svg:svg xmlns:svg="http://www.w3.org/2000/svg" viewBox="0 0 3 4"/>', [3, 4]],
  ["<svg/>", [0, 0]],
  ["no picture", [0, 0]],
])("the size of %s", (markup, size) => {
  expect(svgSize(markup)).toEqual(size);
});

test("the edit layer is measured once, and again after a resize or for a new layer", () => {
  expect(editLayerRect()).toBeUndefined();
  const measure = vi.spyOn(Element.prototype, "getBoundingClientRect");
  const mountLayer = () =>
    document.body.replaceChildren(Object.assign(document.createElement("div"), { id: "edit-layer" }));
  // The calls add up over four steps: a first layer is measured, no change reuses the rectangle, a
  // resize drops it, and a new element with the same id is measured afresh.
  const counts = [mountLayer, () => {}, () => window.dispatchEvent(new Event("resize")), mountLayer].map((change) => {
    change();
    editLayerRect();
    return measure.mock.calls.length;
  });
  expect(counts).toEqual([1, 1, 2, 3]);
});
