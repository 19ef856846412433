// What can be done with the selection. These go by the stored slide, so a drag computes none of them anew.
import { editorState, restingEditor } from "app/editor/db";
import { arrangeTargets } from "app/editor/operations/arrange";
import { commonValue } from "app/editor/operations/attributes";
import { canBeBackground } from "app/editor/operations/blocks";
import { blocksIn, findSelected, isTidyPreviewed, slideIn } from "app/editor/operations/edit";
import { holdsText, textAttributesOf } from "app/editor/operations/formats";
import { canGroup, canUngroup, groupsAmong } from "app/editor/operations/grouping";
import { styleAttributes } from "app/editor/operations/marks";
import { canTidy, cellsToEven, isAlreadyTidy, isEvenTable, tableToTidy } from "app/editor/operations/tidy";
import type { SelectionAction } from "app/editor/subs";
import { isEqual } from "lib/equal";
import { blockStyle } from "model/theme/core";
import type { Block, ResolvedTheme, TextAttributes } from "model/types";
import { type Inputs, regSub } from "store/subs";

/**
 * Gives undefined when no slide is found, so callers destructure from `?? {}` and need test only
 * `slide`; `selected` then falls back to an empty list.
 */
function storedSelection({ select }: Inputs) {
  const slide = slideIn(
    select((db) => db.document),
    select((db) => editorState(db)?.currentSlideId),
  );
  const selection = select((db) => (editorState(db) ?? restingEditor).selection);
  return slide && { slide, selected: findSelected(slide, selection) };
}

/**
 * Counts an attribute only if the block sets it and the value differs from what the theme gives
 * this block. With 2 in the theme's style, a block that stores 2 has no override, one that stores
 * 3 has. Blocks of other types never have any.
 */
function hasOverrides(block: Block, theme: ResolvedTheme): boolean {
  if (block.type !== "text") return false;
  const style: TextAttributes = blockStyle(theme, block);
  return styleAttributes.some((name) => block[name] !== undefined && !isEqual(block[name], style[name]));
}

regSub("editor/styled-blocks", (inputs) => {
  const { slide, selected = [] } = storedSelection(inputs) ?? {};
  return slide ? blocksIn(selected).filter((block) => hasOverrides(block, slide.theme)) : [];
});

regSub("editor/available-actions", (inputs) => {
  const { slide, selected = [] } = storedSelection(inputs) ?? {};
  if (!slide) return new Set();
  const targets = arrangeTargets(slide, selected);
  // Stays undefined for none or several selected, which rules out both background actions. Their
  // check for undefined matters: on a slide without a background image, `only ===
  // slide.backgroundImage` would otherwise hold for undefined on both sides.
  const only = selected.length === 1 ? selected[0]?.id : undefined;
  // As a full record, it makes the compiler ask for a condition whenever an action is added to the
  // type. Distributing takes three targets, since the outer two leave nothing between them to
  // space out.
  const actions: Record<SelectionAction, boolean> = {
    align: targets.length > 0,
    distribute: targets.length > 2,
    group: canGroup(slide, selected),
    ungroup: canUngroup(groupsAmong(slide, selected)),
    "set-background": only !== undefined && canBeBackground(slide, only),
    "unset-background": only !== undefined && only === slide.backgroundImage,
    "reset-style": inputs.read("editor/styled-blocks").length > 0,
  };
  return new Set((Object.keys(actions) as SelectionAction[]).filter((action) => actions[action]));
});

regSub("editor/tidy-state", (inputs) => {
  const { slide, selected = [] } = storedSelection(inputs) ?? {};
  // A table found here goes before the other layout: its cells alone then decide whether it is
  // tidy. Undefined means that there is nothing to tidy.
  const table = slide && tableToTidy(slide, selected);
  if (!slide || !(table || canTidy(slide, selected))) return undefined;
  // Tested before the preview, so what is already tidy as stored answers "tidy" even while a
  // preview is on.
  if (table ? isEvenTable(table, cellsToEven(inputs.read, table)) : isAlreadyTidy(slide, selected)) return "tidy";
  return inputs.select(isTidyPreviewed) ? "previewed" : "untidy";
});

// With previews, so that a field follows its slider.
regSub("editor/text-attributes", ({ read }) => {
  const texts = read("editor/selected-blocks-flat").filter(holdsText);
  // Stays undefined without texts, so the check below also covers an empty selection, and `shown`
  // has at least one entry after it.
  const theme = texts.length > 0 ? read("editor/current-slide")?.theme : undefined;
  if (!theme) return {};
  const shown = texts.map((block) => ({
    ...textAttributesOf(block, theme),
    textStyle: block.type === "text" ? block.textStyle : undefined,
  }));
  // The first one's names are enough: what it lacks can't be common to all.
  const names = Object.keys(shown[0] ?? {}) as (keyof (typeof shown)[number])[];
  const common = names.map((name) => [name, commonValue(shown, (one) => one[name])] as const);
  // An attribute without a common value has no key at all, rather than one that holds undefined.
  return Object.fromEntries(common.filter(([, value]) => value !== undefined));
});
