/*
 * A round slider for an angle in whole degrees, turned by dragging or with the arrow keys. Both
 * ways go through `turnTo`, which holds the new angle as a draft and previews it at once, while
 * `onChange` waits in the held callback. Losing pointer capture or focus settles the draft, and
 * Escape drops it.
 */
import { t } from "app/editor/design-panel/texts";
import { useDraft } from "components/kit/controls/input/draft";
import { arrowSteps } from "model/presets";
import type { KeyboardEvent, PointerEvent } from "react";
import type { View } from "views";

/**
 * Given to `hold` for arrow keys only; a drag passes no delay and settles when the capture is
 * lost.
 */
const STEP_COMMIT_MS = 500;

/** Degrees clockwise from the top, as a gradient counts them. */
function angleAt({ currentTarget, clientX, clientY }: PointerEvent): number {
  const { left, top, width, height } = currentTarget.getBoundingClientRect();
  // With x first and y counted upward, zero points up and angles grow clockwise. Straight right
  // gives 90, straight left -90, which `turnTo` wraps to 270.
  return (Math.atan2(clientX - left - width / 2, top + height / 2 - clientY) * 180) / Math.PI;
}

export const AngleDial: View<{
  value: number;
  onPreview: (angle: number) => void;
  onChange: (angle: number) => void;
  onCancel: () => void;
}> = ({ value, onPreview, onChange, onCancel }) => {
  const { draft, hold, settle, discard } = useDraft<number>();
  // The draft goes first, so repeated key presses add to the angle still waiting, not to the
  // committed one.
  const shown = draft ?? value;

  function turnTo(degrees: number, commitMs?: number): void {
    // `%` keeps the sign in JavaScript, hence the second round: -15 becomes 345. Rounding comes
    // first, so 359.6 becomes 360 and then 0.
    const angle = ((Math.round(degrees) % 360) + 360) % 360;
    hold(angle, () => onChange(angle), commitMs);
    onPreview(angle);
  }

  function keyDown(event: KeyboardEvent<HTMLElement>): void {
    const step = event.shiftKey ? arrowSteps.large : arrowSteps.default;
    if (event.key === "ArrowUp" || event.key === "ArrowRight") turnTo(shown + step, STEP_COMMIT_MS);
    else if (event.key === "ArrowDown" || event.key === "ArrowLeft") turnTo(shown - step, STEP_COMMIT_MS);
    else if (event.key === "Enter") event.currentTarget.blur();
    else if (event.key === "Escape") {
      // The draft has to be discarded before the blur, because blurring settles whatever is still
      // held.
      if (draft !== undefined) onCancel();
      discard();
      event.currentTarget.blur();
    } else return;
    // Keys not handled above have returned already and keep their default action, such as Tab
    // moving the focus.
    event.preventDefault();
  }

  return (
    <div
      className="angle-dial"
      role="slider"
      tabIndex={0}
      aria-label={t("panel/angle")}
      aria-valuemin={0}
      aria-valuemax={359}
      aria-valuenow={Math.round(shown)}
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        // Capture keeps the moves coming when the pointer leaves the dial, and it is also how the
        // move handler tells a drag from mere hovering.
        event.currentTarget.setPointerCapture(event.pointerId);
        turnTo(angleAt(event));
      }}
      onPointerMove={(event) => event.currentTarget.hasPointerCapture(event.pointerId) && turnTo(angleAt(event))}
      onLostPointerCapture={settle}
      onKeyDown={keyDown}
      onBlur={settle}
    >
      <span className="angle-dial-knob" style={{ transform: `rotate(${shown}deg)` }} />
    </div>
  );
};
