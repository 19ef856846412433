import { axisOf, type Guide, marginGuides } from "app/editor/canvas/snapping";
import { roundTo } from "lib/geometry";
import { slideHeight } from "model/slide-size";
import { useSub } from "store/views";
import type { View } from "views";

/** Four margins, and three lines each way. */
const USUAL_COUNT = 10;
/** Px, of the element that a guide is stretched from. */
const [SIZE, THICKNESS] = [100, 2];
const OUT_OF_SIGHT = "translate(-10000px, 0)";

function guideTransform({ line, position, extent }: Guide, width: number): string {
  const [from, to] = extent === "margin" ? [0, 1] : extent;
  const upright = axisOf(line) === "horizontal";
  const [across, along] = upright ? [width, slideHeight(width)] : [slideHeight(width), width];
  const place = [Math.round(roundTo(position, 3) * across - THICKNESS / 2), from * along];
  const stretch = [THICKNESS / SIZE, ((to - from) * along) / SIZE];
  const [[x, y], [wide, high]] = upright ? [place, stretch] : [place.toReversed(), stretch.toReversed()];
  return `translate(${x}px, ${y}px) scale(${wide}, ${high})`;
}

/**
 * The browser sorts all that the page shows into layers again whenever a transform changes, unless it may be animated.
 * This animation never begins. Written in the style sheet, it would be worked out anew at each move.
 */
function standStill(guide: HTMLElement | null): () => void {
  const animation = guide?.animate({ transform: ["none", "none"] }, { delay: 1e9 });
  animation?.pause();
  return () => animation?.cancel();
}

/**
 * One margin brings all four; the slide's own edges need no line. While something is moved the elements stay and change
 * only their transform: one that came or went would have the browser sort all blocks into layers again. It does so at
 * each change of a size anyway.
 */
export const SnapGuides: View = () => {
  const guides = useSub("canvas/guides");
  const { width } = useSub("canvas/size");
  const moving = useSub("canvas/mode") === "moving";
  const own = guides.filter(({ extent, position }) => extent !== "margin" && position !== 0 && position !== 1);
  const drawn = guides.some(({ extent }) => extent === "margin") ? [...marginGuides, ...own] : own;
  const slots = Array.from({ length: Math.max(drawn.length, moving ? USUAL_COUNT : 0) }, (_, slot) => slot);
  return slots.map((slot) => {
    const guide = drawn[slot];
    return (
      <div
        key={slot}
        ref={moving ? standStill : undefined}
        className="slide-guide"
        data-test-id={guide && "slide-guide"}
        style={{ width: SIZE, height: SIZE, transform: guide ? guideTransform(guide, width) : OUT_OF_SIGHT }}
      />
    );
  });
};
