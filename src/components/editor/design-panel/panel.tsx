import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import type { SelectionKind } from "app/editor/subs";
import { blockLabel } from "app/slides/block/label";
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
import { SlidePanel } from "components/editor/design-panel/slide";
import { Section } from "components/editor/inspector/views";
import { PanelHeader } from "components/editor/option-panels/header";
import { IconButton } from "components/kit/controls/button/views";
import { DrawBoundary } from "components/slides/block/boundary";
import { dispatch } from "store/events";
import { isRegistered } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

const TableTitle: View = () => {
  const count = useSub("table/edit-state", useSub("editor/selection").blocks[0] ?? "").selected.length;
  return count > 0 ? t("panel/title-cells", { count }) : blockLabel("table");
};

const Title: View<{ kind: SelectionKind }> = ({ kind }) => {
  switch (kind) {
    case "slide":
    case "background-image":
    case "mixed":
    case "group":
    case "block-and-group":
      return t(`panel/title-${kind}`);
    default:
      return kind === "table" && isRegistered("table/edit-state") ? <TableTitle /> : blockLabel(kind);
  }
};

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
  const ownRows = sections.map((id) => {
    const Section = panelViews[id];
    return Section ? <Section key={id} {...context} /> : <DataOption key={id} section={id} {...context} />;
  });
  if (sections.includes("exit-crop") || sections.includes("cells")) return ownRows;
  // The background fills the slide whatever its frame says, and a member goes where its group goes.
  const placed = !background && !inGroup;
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
const SelectionBody: View<{ kind: SelectionKind }> = ({ kind }) => {
  const context = useSelectionContext("design-panel");
  const key = [...context.groupIds, ...context.ids].join();
  if (context.groups.length > 0) return <GroupBody key={key} {...context} />;
  return <BlockBody key={key} {...context} background={kind === "background-image"} />;
};

/** What another person's file holds of the wrong kind costs the options of that block, and not the window. */
const SafeSelectionBody: View<{ kind: SelectionKind }> = ({ kind }) => (
  <DrawBoundary subject={useSub("editor/settled-selection")} fallback={<Section>{t("panel/unreadable")}</Section>}>
    <SelectionBody kind={kind} />
  </DrawBoundary>
);

/** The side panel "design": one body for each kind of selection. */
export const DesignPanel: View = () => {
  const kind = useSub("editor/selection-kind");
  const slideId = useSub("editor/current-slide-id");
  const back = kind === "background-image" && (
    <IconButton
      name="arrow-left"
      className="option-panels-panel-header-back medium"
      aria-label={t("panel/back")}
      onClick={() => dispatch(["editor/clear-selection"])}
    />
  );
  return (
    <>
      <PanelHeader
        testId="inspector-panel-header"
        label={
          <>
            {back}
            <Title kind={kind} />
          </>
        }
        onClose={() => dispatch(["option-panels/open"])}
      />
      <section key={kind} className="option-panel-body" aria-label={t("panel/name")} data-test-id="design-panel">
        {kind === "slide" ? <SlidePanel key={slideId} /> : <SafeSelectionBody kind={kind} />}
      </section>
    </>
  );
};
