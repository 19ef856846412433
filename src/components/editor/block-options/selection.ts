/*
 * Connects the current selection with the controls that show and change it. The context splits the
 * selection into blocks and groups; valuesOf reads what a control should display, and editsOf and
 * layoutEdits return handlers to spread into that control. Handlers only dispatch events: previews
 * while a value is being tried, then a set event that also carries tracking details.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { type BlockAttributes, commonValue, type Layout } from "app/editor/operations/attributes";
import { idsOf, isBlock, isGroup } from "app/editor/operations/edit";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { ColorSource } from "components/editor/color-picker/views";
import { withDefaults } from "model/block/core";
import type { Color } from "model/types";
import { useMemo } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";

type Via = TrackingDetails["via"];
type Name = keyof BlockAttributes;

export function useSelectionContext(source: SelectionContext["source"]): SelectionContext {
  const selected = useSub("editor/settled-selection");
  // Memoised so that the context and its arrays keep their identity until the selection or the
  // source changes.
  return useMemo(() => {
    const [blocks, groups] = [selected.filter(isBlock), selected.filter(isGroup)];
    const types = new Set(blocks.map(({ type }) => type));
    return { ids: idsOf(blocks), blocks, types, groupIds: idsOf(groups), groups, source };
  }, [selected, source]);
}

export const endPreview = () => dispatch(["editor/end-preview"]);

/** What controls show of the selected blocks: colours the first one's, numbers the common one, switches on for any. */
export function valuesOf({ blocks }: Pick<SelectionContext, "blocks">) {
  // Defaults are filled in before comparing, so a block lacking an attribute agrees with one that
  // holds the default explicitly.
  const all: readonly BlockAttributes[] = blocks.map(withDefaults);
  // With nothing selected, first is an empty object and its fields read as undefined instead of
  // throwing, while any gives false.
  return {
    first: all[0] ?? {},
    common: <Key extends Name>(name: Key) => commonValue(all, (block) => block[name]),
    any: (name: Name) => all.some((block) => Boolean(block[name])),
  };
}

/** Edits of all selected blocks, and the handlers that give them to a control. */
export function editsOf(context: Pick<SelectionContext, "ids" | "blocks" | "source">) {
  const { ids, source } = context;
  const preview = (attributes: BlockAttributes) => dispatch(["editor/preview-attributes", ids, attributes]);
  const set = (attributes: BlockAttributes, via: Via = "click") =>
    dispatch(["editor/set-attributes", ids, attributes, { source, via }]);
  return {
    set,
    // The caller says which attributes a number stands for, and the same mapping serves preview
    // and final change, so the two cannot drift apart.
    number: (attributesOf: (value: number) => BlockAttributes) => ({
      onPreview: (value: number) => preview(attributesOf(value)),
      onChange: (value: number, via: Via = "input") => set(attributesOf(value), via),
      onCancel: endPreview,
    }),
    color: <Value = Color>(attributesOf: (value: Value) => BlockAttributes) => ({
      onPreview: (value: Value) => preview(attributesOf(value)),
      // The part of the picker that was used is appended to the source for tracking, as in
      // "design-panel/" followed by the pick.
      onChange: (value: Value, pick: ColorSource) =>
        dispatch(["editor/set-attributes", ids, attributesOf(value), { source: `${source}/${pick}`, via: "click" }]),
    }),
    /** Off is stored as absent. */
    flag: (name: Name) => ({
      checked: valuesOf(context).any(name),
      // True stays true and false becomes undefined, but the key is still in the patch, so the
      // change names the attribute either way.
      onChange: (on: boolean) => set({ [name]: on || undefined }),
    }),
  };
}

/** The handlers of a field for one measure, of the selected groups too. */
export function layoutEdits({ ids, groupIds, source }: SelectionContext, measure: keyof Layout) {
  // Unlike the edits above, which address block ids only, layout changes address the groups as
  // well.
  const all = [...groupIds, ...ids];
  return {
    onPreview: (value: number) => dispatch(["editor/preview-layout", all, { [measure]: value }]),
    onChange: (value: number, via: Via = "input") =>
      dispatch(["editor/set-layout", all, { [measure]: value }, { source, via }]),
    onCancel: endPreview,
  };
}
