// What the design panel offers for selected things.
import type { SelectionContext } from "app/editor/design-panel/core";
import type { SelectionKind } from "app/editor/subs";
import { DataOption } from "components/data/lazy";
import {
  ArrangeAndResetSection,
  GroupingButton,
  MoreLayoutOptionsSection,
} from "components/editor/block-options/arrange";
import { useSelectionContext } from "components/editor/block-options/selection";
import { SizeAndPositionPanel } from "components/editor/block-options/size-and-position";
import { panelViews } from "components/editor/block-options/views";
import { LayersList } from "components/editor/design-panel/layers";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * A fixed set of sections, unlike the body for blocks, which takes its rows from the store. A
 * group can always be reordered here.
 */
const GroupBody: View<SelectionContext> = (context) => (
  <>
    <SizeAndPositionPanel {...context} />
    <MoreLayoutOptionsSection {...context} />
    <GroupingButton action="ungroup" />
    <ArrangeAndResetSection {...context} ordered />
    <LayersList />
  </>
);

const BlockBody: View<SelectionContext & { background: boolean }> = ({ background, ...context }) => {
  const sections = useSub("design-panel/sections");
  const inGroup = useSub("editor/entered-group") !== undefined;
  // The rows keep the order of the subscribed ids. An id without an entry in panelViews isn't
  // dropped but handed to DataOption.
  const ownRows = sections.map((id) => {
    const Section = panelViews[id];
    return Section ? <Section key={id} {...context} /> : <DataOption key={id} section={id} {...context} />;
  });
  // Cropping and cells take over the panel: either id, anywhere in the list, leaves out size,
  // layout, grouping and arranging.
  if (sections.includes("exit-crop") || sections.includes("cells")) return ownRows;
  // The background fills the slide whatever its frame says, and a member goes where its group goes.
  const placed = !background && !inGroup;
  // A member of an entered group loses size, position and ordering but keeps the layout options;
  // the background loses those as well.
  return (
    <>
      {placed && <SizeAndPositionPanel {...context} />}
      {!background && <MoreLayoutOptionsSection {...context} />}
      {ownRows}
      <GroupingButton action="group" />
      <ArrangeAndResetSection {...context} ordered={placed} />
    </>
  );
};

/** Made anew for each selection: what was typed for the one before is stored for that one. */
export const SelectionBody: View<{ kind: SelectionKind }> = ({ kind }) => {
  const context = useSelectionContext("design-panel");
  // Group ids come before block ids: group "g" with blocks "a" and "b" gives "g,a,b". The same ids
  // in another order make another key.
  const key = [...context.groupIds, ...context.ids].join();
  // One group is enough for the group body, even when single blocks are selected along with it.
  if (context.groups.length > 0) return <GroupBody key={key} {...context} />;
  return <BlockBody key={key} {...context} background={kind === "background-image"} />;
};
