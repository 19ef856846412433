import { axisOf, type Guide, marginGuides } from "app/editor/canvas/snapping";
import { roundTo } from "lib/geometry";
import { useSub } from "store/views";
import type { Style, View } from "views";

const percent = (fraction: number) => `${roundTo(fraction * 100, 3)}%`;

function guideStyle({ line, position, extent }: Guide): Style {
  const [from, to] = extent === "margin" ? [0, 1] : extent;
  const at = `calc(${percent(roundTo(position, 3))} - 2px / 2)`;
  return axisOf(line) === "horizontal"
    ? { left: at, top: percent(from), bottom: percent(1 - to), width: "2px" }
    : { top: at, left: percent(from), right: percent(1 - to), height: "2px" };
}

/** One margin brings all four; the slide's own edges need no line. */
export const SnapGuides: View = () => {
  const guides = useSub("canvas/guides");
  const own = guides.filter(({ extent, position }) => extent !== "margin" && position !== 0 && position !== 1);
  const drawn = guides.some(({ extent }) => extent === "margin") ? [...marginGuides, ...own] : own;
  return drawn.map((guide, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: an element serves for whichever guide comes next
    <div key={index} className="slide-guide" data-test-id="slide-guide" style={guideStyle(guide)} />
  ));
};
