/*
 * Derives what the design panel and the inline editor offer from the selection and the state. The
 * lists of sections and of controls both go through `merged`, which describes the situation of
 * each selected block and lets `mergeLists` join what the blocks ask for. The rest are small reads
 * of their own: the theme, the slides to act on, the open sections that `fx.ts` stores, and the
 * measures shown for the selection.
 */
import {
  type BlockSituation,
  blockControls,
  blockPanels,
  type ControlId,
  mergeLists,
  type PanelId,
  slidePanelTargets,
} from "app/editor/design-panel/core";
import type { PanelSection } from "app/editor/design-panel/fx";
import { shownLayout } from "app/editor/design-panel/values";
import { commonValue } from "app/editor/operations/attributes";
import { isLocked } from "model/block/core";
import { defaultTheme } from "model/theme/core";
import type { ResolvedBlock, ResolvedTheme, SlideId } from "model/types";
import { type Read, regSub } from "store/subs";

declare module "store/registry" {
  interface Subs {
    /** What all that is selected agrees on. It follows a drag, while the rest of the panel rests. */
    "design-panel/layout": [[measure: "x" | "y" | "width" | "height" | "rotation"], number | undefined];
    /** What all selected blocks have. */
    "design-panel/sections": [[], readonly PanelId[]];
    "inline-editor/controls": [[], readonly ControlId[]];
    /** The current slide's; it stays the same while blocks change. */
    "design-panel/theme": [[], ResolvedTheme];
    "design-panel/target-slides": [[], readonly SlideId[]];
  }
}

function merged<Id extends PanelId | ControlId>(
  read: Read,
  listOf: (block: ResolvedBlock, situation: BlockSituation) => readonly Id[],
): readonly Id[] {
  const blocks = read("editor/selected-blocks");
  // A block may have no state; the empty string then keeps `includes` false. `alone` counts the
  // selected blocks, not the selected entities.
  const situationOf = ({ id, type }: ResolvedBlock): BlockSituation => ({
    background: read("editor/selection-kind") === "background-image",
    cropping: type === "image" && read("editor/block-state", id) === "editing",
    cells: type === "table" && ["cells", "editing"].includes(read("editor/block-state", id) ?? ""),
    chartPart: read("chart/selected-part"),
    alone: blocks.length === 1,
    inGroup: read("editor/entered-group") !== undefined,
  });
  return mergeLists(blocks.map((block) => listOf(block, situationOf(block))));
}

regSub("design-panel/sections", ({ read }) => merged(read, blockPanels));

// One locked block among the selected is enough to take away the controls of them all.
regSub("inline-editor/controls", ({ read }) =>
  read("editor/selected-blocks").some(isLocked) ? [] : merged(read, blockControls),
);

regSub("design-panel/theme", ({ read }) => read("editor/settled-slide")?.theme ?? defaultTheme);

regSub("design-panel/target-slides", ({ read }) => {
  const current = read("editor/current-slide-id");
  return current ? slidePanelTargets(current, read("editor/selected-slide-ids")) : [];
});

regSub("design-panel/open-sections", ({ select }) => {
  // The default is spread first, so that "size-and-position" is open until a stored `false`
  // overrides it. Sections with `false` are then left out of the set.
  const sections = { "size-and-position": true, ...select((db) => db.panelSections) };
  return new Set(Object.entries(sections).flatMap(([section, open]) => (open ? (section as PanelSection) : [])));
});

// `shownLayout` rounds before the values are compared: 99.8 and 100.2 px both count as 100.
regSub("design-panel/layout", ({ read }, measure) =>
  commonValue(read("editor/selected-entities"), (one) => shownLayout(one)[measure]),
);
