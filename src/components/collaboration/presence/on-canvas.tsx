// Others on the slide that is being edited, and what they are told of this window.
import type { PresentUser } from "app/collaboration/presence/core";
import { putUpdates } from "app/collaboration/presence/manager";
import { outlineStyle } from "components/editor/canvas/selection/geometry";
import { t } from "components/editor/canvas/texts";
import { classes } from "headless/attributes";
import { listen } from "headless/listen";
import { useWindow } from "headless/window";
import { cssValue } from "lib/css";
import { isEqual } from "lib/equal";
import { clamp } from "lib/number";
import type { DocumentId, Placed, SlideId } from "model/types";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Style, View } from "views";
import "./on-canvas.css";

/**
 * Comes from useJoinedPlace, so whoever holds one may count on the slide's channel being joined.
 */
interface Place {
  readonly documentId: DocumentId;
  readonly slideId: SlideId;
}

/**
 * Sets the custom property that the style sheet colours by. A label sets its own inside an
 * outline, so it can differ from the frame around it.
 */
const inColor = (color: string | undefined): Style => ({ "--color": cssValue("color", color) });

interface OutlineProps {
  readonly entity: Placed;
  readonly color?: string;
  readonly users?: readonly PresentUser[];
  /**
   * Set when the outline surrounds the table that this window has selected alone.
   */
  readonly aboveStrip?: boolean;
}

/**
 * Without users there is no label box, just the frame. The canvas width goes into the outline's
 * style, so the frame follows when the canvas is resized.
 */
const SelectionOutline: View<OutlineProps> = ({ entity, color, users = [], aboveStrip }) => (
  <div
    className="presence-selection"
    data-test-id="presence-selection"
    style={{ ...outlineStyle(entity, useSub("canvas/size").width), ...inColor(color) }}
  >
    {users.length > 0 && (
      <div className={classes("presence-labels", aboveStrip && "above-strip")}>
        {users.map(({ clientId, displayName, color: own, typing }) => {
          // An empty display name also falls back, which ?? would let through.
          const name = displayName || t("canvas/somebody");
          return (
            <span
              key={clientId}
              className={classes("presence-label", typing && "is-typing")}
              title={name}
              style={inColor(own)}
            >
              {name}
              <span className="typing-dots">
                <i />
                <i />
                <i />
              </span>
            </span>
          );
        })}
      </div>
    )}
  </div>
);

const CollaboratorSelections: View<Place> = ({ documentId, slideId }) => {
  // Selections give one frame per block in the colour of its user, without labels. Boxes carry the
  // labels of all users who share them, and take their key and colour from the last of these.
  const { selections, boxes } = useSub("presence/slide-selections", documentId, slideId);
  // Compared with the boxes by value and not by reference, because the frame and the box are
  // separate objects with the same numbers.
  const ownTable = useSub("editor/selected-alone", "table");
  return (
    <>
      {selections.flatMap(({ user, blocks }) =>
        blocks.map((block) => <SelectionOutline key={user.clientId + block.id} entity={block} color={user.color} />),
      )}
      {boxes.map(({ box, users }) => (
        <SelectionOutline
          key={users.at(-1)?.clientId}
          entity={{ frame: box }}
          color={users.at(-1)?.color}
          users={users}
          aboveStrip={isEqual(ownTable?.frame, box)}
        />
      ))}
    </>
  );
};

/** The slide's channel is joined after the slide shows, and again after a new start. */
function useJoinedPlace(): Place | undefined {
  const documentId = useSub("document/current-id");
  const slideId = useSub("editor/current-slide-id");
  // A hook can't be skipped, so this also runs while no slide is current. The line below then
  // disregards its answer.
  const joined = useSub("presence/slide-joined", slideId ?? "");
  return documentId && slideId && joined ? { documentId, slideId } : undefined;
}

/**
 * Draws nothing. It is mounted just while there is a joined place, so after each new joining the
 * selection is sent again.
 */
const ReportSelection: View<Place> = ({ documentId, slideId }) => {
  const { blocks, groups } = useSub("editor/selection");
  const typing = useSub("editor/typing");
  useEffect(() => {
    // Carries all three fields at each change, so others never have to combine an old selection
    // with a new typing state.
    const updates = { blockSelection: blocks, groupSelection: groups, typing };
    putUpdates({ scope: "slide", id: [documentId, slideId], updates });
  }, [documentId, slideId, blocks, groups, typing]);
  // The channel stays open while the slide is presented.
  useEffect(
    () => () => {
      // Takes the selection back when the slide changes or the layer goes, or others would go on
      // seeing it. This is an effect of its own, without the selection among its dependencies;
      // otherwise each change of selection would first send an empty one. React runs the cleanup
      // before the new effects, and it still holds the old slide's ids, so the old slide is
      // cleared before the next is reported.
      const updates = { blockSelection: undefined, groupSelection: undefined, typing: undefined };
      putUpdates({ scope: "slide", id: [documentId, slideId], updates });
    },
    [documentId, slideId],
  );
  return null;
};

export const PresenceLayer: View = () => {
  const place = useJoinedPlace();
  const shown = useSub("presence/show-collaborators");
  // Hides the others' outlines during the preview. The own selection is still reported, since
  // ReportSelection doesn't depend on this.
  const tidying = useSub("editor/tidy-state") === "previewed";
  return (
    place && (
      <>
        <ReportSelection {...place} />
        {shown && !tidying && <CollaboratorSelections {...place} />}
      </>
    )
  );
};

/** Tells which slide the window shows, and which part of it. */
export const ReportSlidePresence: View = () => {
  const { visualViewport, document } = useWindow();
  // While nothing is joined both ids are undefined, and the two effects below do nothing.
  const { documentId, slideId } = useJoinedPlace() ?? {};
  useEffect(() => {
    // Sent again after a new joining as well: the ids become undefined in between, so the
    // dependencies change twice.
    if (documentId) putUpdates({ scope: "document", id: documentId, updates: { slideId, timestamp: Date.now() } });
  }, [documentId, slideId]);
  const size = useSub("canvas/size");
  // biome-ignore lint/correctness/useExhaustiveDependencies: at another size, another part may be in view
  useEffect(() => {
    if (!slideId || !visualViewport) return;
    const report = () => {
      // Measured here: what is kept for pointers is forgotten only after the slide has got its new size.
      const slide = document.getElementById("edit-layer")?.getBoundingClientRect();
      // The edit layer may not be on the page, and then there is nothing to measure.
      if (!slide) return;
      const { offsetLeft, offsetTop, width, height } = visualViewport;
      // Both edges of the window's visible part, measured from the slide's left edge and kept
      // within the slide. With the slide at 100 and 800 wide, and 600 visible from 0, this gives
      // -100 clamped to 0, and 500. A slide wholly out of view gets two equal edges and so a width
      // of 0.
      const [x, right] = [offsetLeft, offsetLeft + width].map((at) => clamp(at - slide.left, 0, slide.width)) as [
        number,
        number,
      ];
      const [y, bottom] = [offsetTop, offsetTop + height].map((at) => clamp(at - slide.top, 0, slide.height)) as [
        number,
        number,
      ];
      // In the order x, y, width, height, and in pixels of the slide at its present size, which is
      // why a change of size calls for a new report.
      dispatch(["canvas/scrolled", [x, y, right - x, bottom - y]]);
    };
    // The listeners report just later changes, so the first state is sent here.
    report();
    return listen(visualViewport, { resize: report, scroll: report });
  }, [slideId, visualViewport, document, size]);
  return null;
};

export const CollaboratorViewports: View = () => {
  // Read before the check below, because no hook may follow a return that happens just sometimes.
  const viewports = useSub("presence/collaborator-viewports");
  if (!useSub("presence/show-collaborators")) return null;
  // The numbers of rect are used as pixels without any scaling here, so they have to fit this
  // window's canvas already.
  return viewports.map(({ clientId, color, rect: [x, y, width, height] }) => (
    <div
      key={clientId}
      className="presence-viewport"
      style={{ width, height, transform: `translate(${x}px, ${y}px)`, ...inColor(color) }}
    />
  ));
};
