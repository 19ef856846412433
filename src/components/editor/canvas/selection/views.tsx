/*
 * Stacks everything that is drawn over the slide: outlines, handles, the selection area, snapping
 * guides, colleagues and the text toolbar. The parts don't pass anything to each other; each
 * subscribes to the store and draws nothing when it has nothing to show. The layer's id matters,
 * since the text toolbar looks the element up by it to measure against.
 */
import { selectedIds } from "app/editor/db";
import { isEnabled } from "app/services/dev-flags";
import { DataOverlay } from "components/data/lazy";
import { outlineStyle } from "components/editor/canvas/selection/geometry";
import { SnapGuides } from "components/editor/canvas/selection/guides";
import {
  BlockSelectionOverlay,
  GroupSelectionOverlay,
  MultiSelectionFrame,
} from "components/editor/canvas/selection/outlines";
import { SwapHandle } from "components/editor/canvas/swap-handle/views";
import { lazyView } from "components/frame/page/pieces";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const BlockOverlays: View = () => {
  const { blocks } = useSub("editor/selection");
  // A background image can be selected like another block but gets no outline.
  const background = useSub("editor/settled-slide")?.backgroundImage;
  return blocks.map((id) => id !== background && <BlockSelectionOverlay key={id} id={id} />);
};

/**
 * An entered group is outlined in addition to the selected ones, so the group stays visible while
 * a member is selected.
 */
const GroupOverlays: View = () => {
  const groups = useSub("editor/selected-groups");
  const entered = useSub("editor/entered-group");
  return (
    <>
      {entered && <GroupSelectionOverlay group={entered} entered />}
      {groups.map((group) => (
        <GroupSelectionOverlay key={group.id} group={group} />
      ))}
    </>
  );
};

const SelectionHandles: View = () => {
  const [id, ...others] = selectedIds(useSub("editor/selection"));
  const mode = useSub("canvas/mode");
  const swappable = useSub("swap/handle-shown", id ?? "");
  // The frame holds the handles, so it has to stay while resizing or the drag would end. Other
  // gestures, such as moving, take it away. A single selected block has its handles in its own
  // outline and gets at most the swap handle here.
  if (others.length > 0) return (mode === "idle" || mode === "resizing") && <MultiSelectionFrame />;
  return id && swappable && <SwapHandle key={id} id={id} />;
};

const SelectedArea: View = () => {
  const frame = useSub("canvas/selected-area");
  const { width } = useSub("canvas/size");
  // No area, no element; the frame has no rotation, so the rectangle is upright.
  return frame && <div className="selector" style={outlineStyle({ frame }, width)} />;
};

/** For developers: the selected text, and those that make way when it grows. */
const PushDownOverlay: View = () => {
  const preview = useSub("editor/push-down-preview");
  const { width } = useSub("canvas/size");
  return (preview ? [preview.resized, ...preview.pushed] : []).map((frame) => (
    <div key={JSON.stringify(frame)} className="frame-box" style={outlineStyle({ frame }, width)} />
  ));
};

// Colleagues are known of only after the slide shows.
const Nothing = () => null;
/**
 * A module is loaded once however often it is imported, so the three views below share one
 * download.
 */
const onCanvas = () => import("components/collaboration/presence/on-canvas");
const PresenceLayer = lazyView(async () => (await onCanvas()).PresenceLayer, Nothing);
const ReportSlidePresence = lazyView(async () => (await onCanvas()).ReportSlidePresence, Nothing);
const CollaboratorViewports = lazyView(async () => (await onCanvas()).CollaboratorViewports, Nothing);

/**
 * Loaded apart from the canvas. A static import of the toolbar in this module would pull its code
 * in with the first load.
 */
const TextToolbarPlacement = lazyView(
  async () => (await import("components/editor/canvas/selection/text-toolbar")).TextToolbarPlacement,
  Nothing,
);

/** Outlines, handles, rotater, guides, other people's selections and viewports: over the slide, in screen pixels. */
export const OverlayLayer: View = () => (
  <div id="edit-layer">
    <DataOverlay />
    <BlockOverlays />
    {isEnabled("block-overlay") && <PushDownOverlay />}
    <GroupOverlays />
    <SelectionHandles />
    <CollaboratorViewports />
    <SelectedArea />
    <SnapGuides />
    <PresenceLayer />
    <ReportSlidePresence />
    <TextToolbarPlacement />
  </div>
);
