import type { Gesture, Pointer } from "app/editor/canvas/interaction";
import type { Drag } from "components/kit/dragging/recognizer/dom";
import { dispatch } from "store/events";

/** Every drag on the canvas speaks to the editor in the same words. The gesture is asked for when the drag begins. */
export function gestureDrag(gesture: (press: Pointer) => Gesture | undefined): Drag {
  return {
    onStart(press) {
      const begun = gesture(press);
      if (begun) dispatch(["interaction/start", begun, press]);
    },
    onMove: (pointer) => dispatch(["interaction/update", pointer]),
    onKeys: (pointer) => dispatch(["interaction/set-modifiers", pointer]),
    onEnd: (pointer) => dispatch(["interaction/end", pointer]),
    onCancel: () => dispatch(["interaction/cancel"]),
  };
}
