/*
 * Turns a selection into a group, takes groups apart, and reports why either was refused. Grouping
 * runs in two events: the first sorts the selection into a context and checks it, the second
 * writes the transaction from that same context and selects the new group. After that, an effect
 * may search the slide for other sets like the new group and offer them in an alert, from which
 * they can be created in one go. Refusals share one event that both shows the alert and tracks the
 * reason.
 */
import { entityById } from "app/documents/entities/core";
import type { GroupingContext } from "app/editor/operations/core";
import { idsOf, isBlock, storedSlide } from "app/editor/operations/edit";
import { regSelectionEvent } from "app/editor/operations/fx/selected";
import { groupBlocks, groupingContext, groupsAmong, ungroup } from "app/editor/operations/grouping";
import {
  blockCounts,
  groupedSelectionProperties,
  type Properties,
  selectionProperties,
} from "app/services/analytics/core";
import { isEnabled } from "app/services/feature-flags/fx";
import { isLocked } from "model/block/core";
import type { Block, BlockType } from "model/types";
import { type EffectMap, regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";

const timeout = 3000;

type Refusal = "group/contains-groups" | "group/locked-blocks" | "group/unsupported-block" | "ungroup/locked-groups";

/**
 * Only describes the refusal as an effect; the handler that returns it makes it happen.
 */
function refused(type: Refusal, properties: Properties, blockType?: BlockType): EffectMap {
  return { dispatch: ["editor/command-refused", { type, timeout, blockType }, properties] };
}

const refusedBlocks = (blocks: readonly Block[]) => ({ refusedCount: blocks.length, refusedIds: idsOf(blocks) });

/** Groups among the selection count before locks, and locks before the blocks' types. */
function groupRefusal({ groupable, notGroupable, groups }: GroupingContext, tracking?: object): EffectMap | undefined {
  const blocks = [...groupable, ...notGroupable];
  const properties = selectionProperties([...blocks, ...groups], { ...tracking, action: "group" });
  const locked = blocks.filter(isLocked);
  if (groups.length > 0) return refused("group/contains-groups", { ...properties, reason: "contains-groups" });
  if (locked.length > 0)
    return refused("group/locked-blocks", { ...properties, ...refusedBlocks(locked), reason: "locked" });
  // Two groupable blocks are enough, even if others have to stay out. Two texts and one
  // unsupported block pass here, while one groupable and one unsupported block are refused below.
  if (groupable.length > 1) return undefined;
  // An empty map isn't undefined, so the caller's ?? stops at it: a selection of fewer than two
  // blocks does nothing and shows no alert.
  if (blocks.length < 2) return {};
  // A set keeps the order of first appearance, so the first type, which the alert names, is that
  // of the first refused block.
  const refusedTypes = [...new Set(notGroupable.map(({ type }) => type))];
  const details = { ...properties, ...refusedBlocks(notGroupable), refusedTypes, reason: "unsupported-block-type" };
  return refused("group/unsupported-block", details, refusedTypes[0]);
}

regSelectionEvent("editor/group", ({ db, slide, selected }, tracking) => {
  // The group's id is drawn here and travels in the context, so that the next event can create the
  // group and select it by the same id.
  const context = groupingContext(slide, selected, db.sources.newId());
  // Stays undefined when no block is left out, and then there is no alert about a partial group.
  const blockType = context.notGroupable[0]?.type;
  return (
    groupRefusal(context, tracking) ?? {
      "dispatch-after": [
        ["editor/group-selection", context, tracking],
        blockType && ["alerts/show", { type: "group/partly-grouped", blockType, timeout }],
      ],
    }
  );
});

regEventFx("editor/group-selection", ({ db }, { groupId, groupable, notGroupable }, tracking) => {
  const grouped = groupBlocks(
    db,
    groupId,
    idsOf(groupable),
    notGroupable.length > 0 ? { groupedWithRefusals: true } : {},
  );
  // Without a transaction no group has come about, so there is nothing to track or to select.
  if (!grouped.transaction) return undefined;
  const properties = { ...tracking, ...blockCounts(groupable), groupId, refusedCount: notGroupable.length };
  return {
    db: grouped,
    "analytics/track": ["group/created", properties],
    "dispatch-after": [["editor/select", { groups: [groupId] }]],
    "editor/suggest-groups": isEnabled("group-auto-detection") ? groupable : undefined,
  };
});

regFx("editor/suggest-groups", async (model) => {
  // Loaded on demand, so the detection code is fetched only when a group has been made and the
  // feature is on. The slide is read after this wait and is therefore the current one.
  const { expandArchetype } = await import("slide-design/group-detection/core");
  const slide = storedSlide(getState());
  // Candidates are single blocks that are neither locked nor the background; existing groups don't
  // take part.
  const loose = slide?.children
    .filter(isBlock)
    .filter((block) => block.id !== slide.backgroundImage && !isLocked(block));
  const ids = idsOf(model);
  // The model's blocks come first and are left out of the loose ones, so that no block is handed
  // over twice.
  const found = [...(expandArchetype(ids, [...model, ...(loose ?? []).filter(({ id }) => !ids.includes(id))]) ?? [])];
  // The set that holds the model's first block is the group just made, and is no suggestion.
  const groups = found.filter((item) => !item.has(ids[0] ?? "")).map((item) => [...item]);
  if (groups.length > 0) dispatch(["alerts/show", { type: "group/created-notice", groups, timeout: 10_000 }]);
});

// Each grouping builds on the state that the one before it returned. Starting each from db would
// keep only the last group.
regEventFx("editor/create-detected-groups", ({ db }, groups) => ({
  db: groups.reduce((state, ids) => groupBlocks(state, db.sources.newId(), ids), db),
  "analytics/track": ["group/detected-groups-created", { groupCount: groups.length }],
  dispatch: ["alerts/close", "group/created-notice"],
}));

regSelectionEvent("editor/ungroup", ({ db, slide, selected }, tracking) => {
  const groups = groupsAmong(slide, selected);
  if (groups.length === 0) return undefined;
  const locked = groups.filter(isLocked);
  const stored = selected.flatMap(({ id }) => entityById(db, id) ?? []);
  const properties = groupedSelectionProperties(stored, { ...tracking, groupIds: idsOf(groups) });
  // One locked group stops the whole command, so that a selection isn't half ungrouped.
  if (locked.length > 0) {
    // The number and ids of the locked ones are added only where several groups were chosen;
    // spreading false adds nothing.
    const which = groups.length > 1 && { lockedCount: locked.length, lockedIds: idsOf(locked) };
    return refused("ungroup/locked-groups", { ...properties, ...which, action: "ungroup", reason: "locked" });
  }
  // A member that was chosen on its own stays the one that is selected.
  const blocks = selected.flatMap((child) => (isBlock(child) ? child.id : idsOf(child.children)));
  // What was inside the groups is selected afterwards: a group of a and b chosen together with a
  // loose c leaves a, b and c selected.
  return {
    db: ungroup(db, slide, groups),
    "analytics/track": ["group/dissolved", properties],
    "dispatch-after": [["editor/select", { blocks }]],
  };
});

regEventFx("editor/command-refused", (_, alert, properties) => ({
  dispatch: ["alerts/show", alert] as AppEvent,
  "analytics/track": ["editor/command-refused", properties],
}));
