/*
 * Sections of the design panel that align, distribute, group and reorder the selected blocks, or
 * reset their style. Each one decides from the store's available actions, or from the locks on the
 * selection, whether it has anything to show, and returns null if not. The buttons change nothing
 * themselves: a click dispatches an event that carries the action in its name or its arguments.
 */
import type { GuideLine } from "app/editor/canvas/snapping";
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { TidyRow } from "components/editor/block-options/tidy";
import { FlexRow, GapRow, Row, Section, SectionTitle } from "components/editor/inspector/views";
import { keyCaps } from "components/frame/shortcuts/views";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { isLocked } from "model/block/core";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Sent with the align, distribute, grouping and ordering events. Resetting a style names its
 * source separately, as that depends on the theme builder flag.
 */
const CLICK = { source: "design-panel", via: "click" } as const;

/**
 * Each object becomes one row of buttons, in the order of its keys. A key serves as the event's
 * argument and as part of the label, icon name and test id, so renaming one touches all four. The
 * values are the shortcuts shown in the tooltips.
 */
const ALIGNMENTS: readonly Readonly<Partial<Record<GuideLine, string>>>[] = [
  { left: "alt a", center: "alt h", right: "alt d" },
  { top: "alt w", middle: "alt v", bottom: "alt s" },
];

/**
 * `Object.entries` widens the keys to plain strings; the cast brings back the guide line names
 * that the event and the translated labels need.
 */
const AlignButtons: View = () => (
  <Row className="align-buttons">
    {ALIGNMENTS.map((keys) => (
      <GapRow key={Object.keys(keys).join()}>
        {(Object.entries(keys) as [GuideLine, string][]).map(([side, shortcut]) => (
          <Tooltip key={side} label={t(`panel/align-${side}`)} shortcut={keyCaps(shortcut)} placement="top">
            <IconButton
              name={`block-align-${side}`}
              testId={`layout-align-${side}-btn`}
              aria-label={t(`panel/align-${side}`)}
              onClick={() => dispatch(["arrange/align", side, CLICK])}
            />
          </Tooltip>
        ))}
      </GapRow>
    ))}
  </Row>
);

export const MoreLayoutOptionsSection: View<SelectionContext> = ({ groups }) => {
  const actions = useSub("editor/available-actions");
  // The subscription stands left of `||` so that it runs on each render; behind the action check
  // it would become a conditional hook. Aligning is the condition for the whole section: without
  // it, distributing is not offered either.
  if (!useSub("feature-flags/enabled", "more-layout-options") || !actions.has("align")) return null;
  return (
    <Section title={t("panel/align")}>
      <AlignButtons />
      {actions.has("distribute") && (
        <>
          <SectionTitle title={t("panel/distribute")} />
          <FlexRow>
            {(["horizontal", "vertical"] as const).map((axis) => (
              <Button key={axis} className="small full" onClick={() => dispatch(["arrange/distribute", axis, CLICK])}>
                {t(`panel/distribute-${axis}`)}
              </Button>
            ))}
          </FlexRow>
        </>
      )}
      {groups.length === 0 && <TidyRow />}
    </Section>
  );
};

/** "Group" or "Ungroup", while the selection can be. */
export const GroupingButton: View<{ action: "group" | "ungroup" }> = ({ action }) => {
  // One word does several jobs: "group" is looked up among the available actions, completes the
  // event name as `editor/group`, and picks the label and the test id.
  if (!useSub("editor/available-actions").has(action)) return null;
  return (
    <Section subject="arrange">
      <Tooltip
        label={t(`panel/${action}`)}
        shortcut={keyCaps(action === "group" ? "mod g" : "mod shift g")}
        placement="top"
      >
        <Button className="full" testId={`${action}-btn`} onClick={() => dispatch([`editor/${action}`, CLICK])}>
          {t(`panel/${action}`)}
        </Button>
      </Tooltip>
    </Section>
  );
};

/**
 * `event` names both the dispatched event and the tooltip text, while `label` is the separate text
 * on the button itself. `icon` is part of the test id too.
 */
const ORDERS = [
  { event: "bring-to-front", icon: "bring-front", label: "to-front", keys: "mod ]" },
  { event: "send-to-back", icon: "send-back", label: "to-back", keys: "mod [" },
] as const;

const ArrangeButtons: View = () => (
  <FlexRow>
    {ORDERS.map(({ event, icon, label, keys }) => (
      <Tooltip key={event} label={t(`panel/${event}`)} shortcut={keyCaps(keys)} placement="top">
        <Button
          className="has-icon full"
          testId={`inspector-${icon}-btn`}
          onClick={() => dispatch([`arrange/${event}`, CLICK])}
        >
          <SvgIcon name={icon} />
          {t(`panel/${label}`)}
        </Button>
      </Tooltip>
    ))}
  </FlexRow>
);

/** `ordered`: the selection has a place of its own among the slide's blocks; what is locked keeps it. */
export const ArrangeAndResetSection: View<SelectionContext & { ordered: boolean }> = (props) => {
  const { ids, blocks, groups } = props;
  // One unlocked block or group is enough to keep the order buttons: with one locked and one free
  // they stay, with both locked they go. For an empty selection `every` is true, so the buttons
  // are hidden.
  const ordered = props.ordered && ![...blocks, ...groups].every(isLocked);
  // A selected group rules out the reset, even where the store lists it as available.
  const resettable = useSub("editor/available-actions").has("reset-style") && groups.length === 0;
  // Read before the early return below, since hooks must run in the same order on each render.
  const building = useSub("dev-flags/state")["theme-builder"];
  if (!ordered && !resettable) return null;
  // In the theme builder the same button carries another label and sends another source with the
  // event; the ids are the same in both cases.
  return (
    <Section subject="arrange">
      {ordered && <ArrangeButtons />}
      {resettable && (
        <Button
          className="action full"
          testId="inspector-reset-btn"
          onClick={() => dispatch(["text-style/reset-blocks", ids, building ? "theme-builder" : "design-panel"])}
        >
          {t(building ? "panel/reset-theme-builder" : "panel/reset-style")}
        </Button>
      )}
    </Section>
  );
};
