/*
 * Shows the version history as a modal with two tabs over three screens: one slide's versions, the
 * grid of the presentation, and the deleted slides. The exported view decides from the modal's
 * props, the current document and the editor's state whether there is anything to show. `History`
 * then holds the tab and the slide looked at, and picking a slide in the grid changes both and
 * moves the editor along.
 */
import { t } from "app/collaboration/version-history/texts";
import { endMeasures } from "app/services/performance";
import { DeletedSlides, PresentationHistory } from "components/collaboration/version-history/grids";
import { SlideHistory } from "components/collaboration/version-history/slide-history";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { classes } from "headless/attributes";
import { listen } from "headless/listen";
import type { DocumentId, SlideId } from "model/types";
import { useEffect, useState, useSyncExternalStore } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

export type VersionHistoryTab = "slide-history" | "presentation-history" | "deleted-slides";

/** px */
const [TITLE_HEIGHT, FOOTER_HEIGHT] = [48, 80];
const RATIO = 16 / 9;

/**
 * Kept outside the component because `useSyncExternalStore` subscribes anew whenever it is handed
 * a different function.
 */
const onResize = (resize: () => void) => listen(window, { resize });
/**
 * In a window of 1600 by 1000 the height leaves 950 - 48 - 80 = 822 px, hence a width of about
 * 1461, which is below the 1520 that the window's width allows.
 */
const fittingWidth = () => Math.min(RATIO * (0.95 * innerHeight - TITLE_HEIGHT - FOOTER_HEIGHT), 0.95 * innerWidth);

const TabButton: View<{ label: string; testId: string; selected: boolean; onClick: () => void }> = (props) => (
  <button
    type="button"
    className={classes("versioning-overlay-header-tab", props.selected && "selected")}
    data-test-id={props.testId}
    aria-pressed={props.selected}
    onClick={props.onClick}
  >
    {props.label}
  </button>
);

const History: View<{ documentId: DocumentId; firstTab: VersionHistoryTab }> = ({ documentId, firstTab }) => {
  // `firstTab` counts at mounting; a later change of the prop does not switch the tab.
  const [tab, setTab] = useState(firstTab);
  const currentId = useSub("editor/current-slide-id") ?? "";
  // The editor leaves a slide that a colleague deletes. Whoever looks at its history stays.
  const [slideId, setSlideId] = useState(currentId);
  const width = useSyncExternalStore(onResize, fittingWidth);
  const height = width / RATIO + FOOTER_HEIGHT;
  const showAllSlides = () => setTab("presentation-history");
  useEffect(() => endMeasures("history-opened"), []);

  // `slideId` does not follow the editor, so it is set here as well. It is also the key of
  // `SlideHistory`, which therefore starts afresh for another slide.
  function openSlide(id: SlideId): void {
    dispatch(["editor/go-to-slide", id]);
    setSlideId(id);
    setTab("slide-history");
  }

  const tabs = (
    <div className="versioning-overlay-header-tabs">
      <TabButton
        label={t("history/slides")}
        testId="slide-history-tab"
        selected={tab !== "deleted-slides"}
        onClick={showAllSlides}
      />
      <TabButton
        label={t("history/deleted-slides")}
        testId="deleted-slides-tab"
        selected={tab === "deleted-slides"}
        onClick={() => setTab("deleted-slides")}
      />
    </div>
  );
  return (
    <Modal
      id="version-history"
      aria-label={t("history/title")}
      title={tabs}
      width={width}
      dim="light"
      styled={false}
      autoFocus
    >
      <div className="slide-history" style={{ height }}>
        {tab === "slide-history" && (
          <SlideHistory
            key={slideId}
            documentId={documentId}
            slideId={slideId}
            height={height}
            onAllSlides={showAllSlides}
          />
        )}
        {tab === "presentation-history" && (
          <PresentationHistory documentId={documentId} width={width} lookedAt={slideId} onOpen={openSlide} />
        )}
        {tab === "deleted-slides" && <DeletedSlides documentId={documentId} width={width} />}
      </div>
    </Modal>
  );
};

/** Of the presentation that is being edited; it goes with the editor. */
export const VersionHistoryModal: View = () => {
  const tab = useModalProps("version-history")?.tab;
  const documentId = useSub("document/current-id");
  // The array makes both hooks run on each render. Joined with `&&`, the second would be skipped
  // when the first is false, and React needs a constant order of hooks.
  const isEditing = [useSub("page/context") === "editor", !useSub("document/read-only")].every(Boolean);
  // Rendering nothing would leave the modal open in the store, and it would reappear once editing
  // resumes.
  useEffect(() => {
    if (tab && !isEditing) dispatch(["modal/close", "version-history"]);
  }, [tab, isEditing]);
  return tab && documentId && isEditing && <History key={documentId} documentId={documentId} firstTab={tab} />;
};
