/*
 * Renders the panel for size, place, rotation, flipping, locking and tidying of the selection.
 * Number fields read their values from the layout subscription and write through layoutEdits,
 * while the buttons dispatch events of their own. What is shown and enabled depends on whether
 * groups are selected and on which items are locked. While the canvas is in a gesture, the fields
 * share one timer instead of following every change, and the module-level variables below hold
 * that timer and its listeners.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { canLockProportions, degrees, type shownLayout } from "app/editor/design-panel/values";
import { editsOf, layoutEdits, valuesOf } from "components/editor/block-options/selection";
import { TidyRow } from "components/editor/block-options/tidy";
import { CheckboxRow, CollapsibleSection, FlexRow, GapRow } from "components/editor/inspector/views";
import { IconButton } from "components/kit/controls/button/views";
import { DebouncedInput } from "components/kit/controls/input/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { parseWholeNumber } from "lib/text/number-input";
import { canFlip, canRotate, isLocked } from "model/block/core";
import type { Placed } from "model/types";
import { useCallback, useSyncExternalStore } from "react";
import { dispatch } from "store/events";
import { readSub, watchSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

type Measure = keyof ReturnType<typeof shownLayout>;

/**
 * Must have an entry for each measure, since LayoutField looks its sign up by measure.
 */
const SIGNS = {
  x: <span className="field-letter">{t("panel/x")}</span>,
  y: <span className="field-letter">{t("panel/y")}</span>,
  width: <SvgIcon name="width-new" />,
  height: <SvgIcon name="height-new" />,
  rotation: <SvgIcon name="rotation" />,
};

const GESTURE_PACE_MS = 200;

const followers = new Set<() => void>();
/**
 * Set exactly while followers is not empty; followGesture relies on this to start and stop the
 * timer.
 */
let pace: ReturnType<typeof setInterval> | undefined;

/** All fields follow at the same moment, so that the page is drawn once for them. */
function followGesture(changed: () => void): () => void {
  followers.add(changed);
  // Only the first follower starts the interval; later ones join it, whatever the point it has
  // reached. With 200 ms between ticks, a field is redrawn at most about five times a second.
  pace ??= setInterval(() => {
    for (const follow of followers) follow();
  }, GESTURE_PACE_MS);
  return () => {
    followers.delete(changed);
    // The timer must survive as long as one other field still listens.
    if (followers.size > 0) return;
    clearInterval(pace);
    // Without this reset the ??= above would find the old handle at the next gesture and never
    // start a new interval.
    pace = undefined;
  };
}

/** Follows a gesture only as fast as can be read: each new digit has the browser sort the whole slide into layers again. */
function useMeasure(measure: Measure): number | undefined {
  // Every mode other than idle counts as a gesture.
  const inGesture = useSub("canvas/mode") !== "idle";
  // React subscribes anew whenever this function's identity changes. Memoising it on these two
  // values makes the switch between timer and store happen just when a gesture starts or ends, and
  // not on each render.
  const subscribe = useCallback(
    (changed: () => void) => (inGesture ? followGesture(changed) : watchSub("design-panel/layout", [measure], changed)),
    [inGesture, measure],
  );
  // The value is read straight from the store, so a tick only prompts a comparison, and a field
  // whose number has not changed is not drawn again. React also reads it again after subscribing
  // anew, so the final value shows once the gesture is over.
  return useSyncExternalStore(subscribe, () => readSub("design-panel/layout", measure));
}

const LayoutField: View<{ context: SelectionContext; measure: Measure; disabled: boolean }> = (props) => {
  const { context, measure, disabled } = props;
  const value = useMeasure(measure);
  // Width and height cannot go below 1, while x, y and rotation have no lower bound here and may
  // be negative. Rotation brings its own handling from degrees; the other measures are parsed as
  // whole numbers.
  return (
    <div className="field">
      {SIGNS[measure]}
      <DebouncedInput
        id={`panel-layout-${measure}`}
        aria-label={t(`panel/${measure}`)}
        value={value}
        min={measure === "width" || measure === "height" ? 1 : undefined}
        disabled={disabled}
        {...(measure === "rotation" ? degrees : { parse: parseWholeNumber })}
        {...layoutEdits(context, measure)}
      />
    </div>
  );
};

const LockPositionButton: View<{ placed: readonly Placed[] }> = ({ placed }) => {
  // Gives three states. With two of three items locked, some is true and all is false: the icon is
  // the mixed one, and a click unlocks. Only a selection with nothing locked gets locked by a
  // click.
  const [some, all] = [placed.some(isLocked), placed.every(isLocked)];
  const label = t(all ? "panel/unlock-all" : some ? "panel/unlock-some" : "panel/lock");
  return (
    <Tooltip label={label} placement="top" hideOnClick={false}>
      <IconButton
        name={all ? "lock-locked" : some ? "lock-mixed" : "lock-unlocked"}
        className={["small", some && "active"]}
        testId="layout-lock-position-btn"
        aria-label={label}
        onClick={(event) => {
          // Keeps the click from bubbling to the elements around the button, which is placed
          // beside the title of a collapsible section.
          event.stopPropagation();
          // The event carries no ids, unlike the flip event, so the items passed to this component
          // affect only how the button looks.
          dispatch([
            some ? "editor/unlock-position" : "editor/lock-position",
            { source: "design-panel", via: "click" },
          ]);
        }}
      />
    </Tooltip>
  );
};

const FlipButtons: View<Pick<SelectionContext, "ids"> & { disabled: boolean }> = ({ ids, disabled }) => (
  <GapRow className="flip-buttons">
    {(["horizontal", "vertical"] as const).map((axis) => (
      <Tooltip key={axis} label={t(`panel/flip-${axis}`)} placement="top" disabled={disabled}>
        <IconButton
          name={axis === "horizontal" ? "flip-h" : "flip-v"}
          className="small"
          testId={`layout-flip-${axis}-btn`}
          aria-label={t(`panel/flip-${axis}`)}
          disabled={disabled}
          onClick={() => dispatch(["editor/flip", axis, ids])}
        />
      </Tooltip>
    ))}
  </GapRow>
);

const SizeRows: View<SelectionContext & { locked: boolean }> = ({ locked, ...context }) => {
  const { blocks, types } = context;
  const edits = editsOf(context);
  const hasText = types.has("text");
  // One block with automatic width disables the width field, and one text block disables the
  // height field, for the whole selection. The automatic width switch needs a selection of text
  // alone: with a text and an image selected, the height is disabled and the switch is absent.
  return (
    <>
      <FlexRow>
        <LayoutField context={context} measure="width" disabled={locked || valuesOf(context).any("autoResize")} />
        <LayoutField context={context} measure="height" disabled={locked || hasText} />
      </FlexRow>
      {blocks.every(canLockProportions) && (
        <CheckboxRow
          label={t("panel/keep-proportions")}
          className="block-proportions-toggle"
          testId="layout-block-proportions-toggle"
          {...edits.flag("lockProportions")}
        />
      )}
      {hasText && types.size === 1 && (
        <CheckboxRow
          label={t("panel/auto-width")}
          className="block-proportions-toggle"
          testId="auto-adjust-width-panel"
          checkboxTestId="auto-adjust-width-toggle"
          disabled={locked}
          {...edits.flag("autoResize")}
        />
      )}
    </>
  );
};

const TurnRow: View<SelectionContext & { locked: boolean }> = ({ locked, ...context }) => {
  const [turns, flips] = [context.blocks.every(canRotate), context.blocks.every(canFlip)];
  // Each control requires that all blocks support it, so one block that can neither turn nor flip
  // removes the row.
  if (!turns && !flips) return null;
  // The empty span fills the second place in the row when only rotation is available.
  return (
    <FlexRow>
      {turns && <LayoutField context={context} measure="rotation" disabled={locked} />}
      {flips ? <FlipButtons ids={context.ids} disabled={locked} /> : <span />}
    </FlexRow>
  );
};

/** Size, place, rotation, flipping, lock and tidy; with groups only place, lock and tidy. */
export const SizeAndPositionPanel: View<SelectionContext> = (context) => {
  const open = useSub("design-panel/open-sections").has("size-and-position");
  const tidiesBelow = useSub("feature-flags/enabled", "more-layout-options");
  const placed = [...context.groups, ...context.blocks];
  // True as soon as one item is locked, which is enough to disable size, rotation and flipping and
  // to hide the tidy row.
  const locked = placed.some(isLocked);
  const onlyBlocks = context.groups.length === 0;
  // With groups present, x and y stay editable until everything is locked: a locked block beside
  // an unlocked group leaves both enabled, whereas among blocks alone one lock disables them. The
  // tidy row is also left out for blocks alone when the feature flag is on.
  return (
    <CollapsibleSection
      title={t(onlyBlocks ? "panel/size-and-position" : "panel/position")}
      afterTitle={<LockPositionButton placed={placed} />}
      testId="size-and-position-panel-toggle-btn"
      open={open}
      onToggle={(next) => dispatch(["design-panel/set-open", "size-and-position", next])}
    >
      {onlyBlocks && <SizeRows {...context} locked={locked} />}
      <FlexRow>
        <LayoutField context={context} measure="x" disabled={onlyBlocks ? locked : placed.every(isLocked)} />
        <LayoutField context={context} measure="y" disabled={onlyBlocks ? locked : placed.every(isLocked)} />
      </FlexRow>
      {onlyBlocks && <TurnRow {...context} locked={locked} />}
      {!locked && !(onlyBlocks && tidiesBelow) && <TidyRow />}
    </CollapsibleSection>
  );
};
