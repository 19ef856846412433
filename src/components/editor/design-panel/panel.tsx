/*
 * Draws the design panel from the kind of the selection, which decides the title, the back button
 * and the body. The kind "slide" gets the slide's own options; the others go to a body that is
 * loaded on demand and stands inside a boundary for drawing errors. The kind is the key of the
 * section, and the slide's id that of the slide body, so React builds them anew when these change
 * and no local state is carried over.
 */
import { t } from "app/editor/design-panel/texts";
import type { SelectionKind } from "app/editor/subs";
import { blockLabel } from "app/slides/block/label";
import { SlidePanel } from "components/editor/design-panel/slide";
import { Section } from "components/editor/inspector/views";
import { PanelHeader } from "components/editor/option-panels/header";
import { EmptyMeanwhile, lazyView } from "components/frame/page/pieces";
import { IconButton } from "components/kit/controls/button/views";
import { DrawBoundary } from "components/slides/block/boundary";
import { dispatch } from "store/events";
import { isRegistered } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

const TableTitle: View = () => {
  // Hooks must run on every draw, so an empty selection asks with "" as the id. Selected cells are
  // counted in the title; with none, it names the table.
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
      // TableTitle reads "table/edit-state" and is mounted only where that is registered;
      // otherwise the plain label stands in. It is a component of its own because a hook can't be
      // called under a condition.
      return kind === "table" && isRegistered("table/edit-state") ? <TableTitle /> : blockLabel(kind);
  }
};

const SelectionBody = lazyView(
  async () => (await import("components/editor/design-panel/selection")).SelectionBody,
  EmptyMeanwhile,
);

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
  // The slide's panel leads to the image's options by selecting the image, so clearing the
  // selection is the way back.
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
