/*
 * Draws the outlines around selected blocks and groups, and one frame around several. A single
 * unlocked block gets handles and a rotater within its outline, so they turn along with it; when
 * several are selected, the handles sit on the common frame instead. The canvas mode decides which
 * of these parts are there, and a part that holds a running drag has to stay through the mode
 * which that drag sets.
 */
import { boundsOfAll } from "app/editor/canvas/scene";
import { selectedIds } from "app/editor/db";
import { handleName, handlesAround, outlineStyle, sizeOnScreen } from "components/editor/canvas/selection/geometry";
import { BlockHandles, ResizeHandle } from "components/editor/canvas/selection/handles";
import { Rotater } from "components/editor/canvas/selection/rotater";
import { ImageContent } from "components/slides/block/image/views";
import { frameStyle } from "components/slides/block/style";
import type { BlockViewProps } from "components/slides/block/views";
import { blockViewProps } from "components/slides/block/views";
import { classes } from "headless/attributes";
import { isEqual } from "lib/equal";
import { isEndpointLine, isLine, isLocked } from "model/block/core";
import { defaultTheme } from "model/theme/core";
import type { BlockId, EntityId, ImageBlock, ResolvedGroup } from "model/types";
import { memo } from "react";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * In these modes the grid takes over from the outline of the image being cropped.
 */
const CROP_MODES = ["cropping", "panning", "crop-zooming"];
/**
 * Besides the resting canvas, these are the modes that the handles' own drags bring about. Without
 * one of them here, its drag would remove the handle that it hangs on.
 */
const SIZING_MODES = ["idle", "resizing", "line-end", "cropping"];

function useOutlineClasses(id: EntityId): readonly (string | false)[] {
  // More than one selected thing makes each single outline transparent, as the common frame is
  // there too.
  const several = selectedIds(useSub("editor/selection")).length > 1;
  const tidying = useSub("editor/tidy-state") === "previewed";
  const animated = useSub("swap/animated-ids").has(id);
  return [several && "transparent-selection-outline", tidying && "tidy-preview", animated && "animate-swap"];
}

/** Pale, around the part that the frame shows. */
const WholePicture: View<{ image: ImageBlock }> = ({ image }) => {
  const { width } = useSub("canvas/size");
  const context = { documentId: useSub("document/current-id"), slideWidth: width, theme: defaultTheme };
  // Styled from the frame as it is, while the outline gets a normalized one: a mirrored image
  // keeps its mirroring here, and the outline has none.
  return (
    <div className="whole-picture" style={frameStyle(image, width)}>
      <ImageContent {...(blockViewProps(image, context) as BlockViewProps<"image">)} />
    </div>
  );
};

const THIRDS = [0, 1, 2];

const CroppingGrid: View = () => (
  <table className="cropping-grid" role="presentation">
    <tbody>
      {THIRDS.map((row) => (
        <tr key={row}>
          {THIRDS.map((column) => (
            <td key={column} />
          ))}
        </tr>
      ))}
    </tbody>
  </table>
);

/** Outline of one selected block with its handles. */
export const BlockSelectionOverlay = memo(({ id }: { readonly id: BlockId }) => {
  const block = useSub("canvas/outlined", id);

  const { width } = useSub("canvas/size");
  const mode = useSub("canvas/mode");
  const editing = useSub("editor/block-state", id) === "editing";
  const alone = selectedIds(useSub("editor/selection")).length === 1;
  const group = useSub("editor/entered-group");
  const shared = useOutlineClasses(id);
  // A text or table being edited goes without an outline, while an edited image, shape or embed
  // keeps one. This return must stay below the hooks.
  if (block?.kind !== "block" || (editing && (block.type === "text" || block.type === "table"))) return null;
  const isMember = group?.children.some((member) => member.id === id);
  // A lock on the entered group holds for its members too, even when the block itself has none.
  const locked = isLocked(block) || Boolean(isMember && group && isLocked(group));
  const cropping = editing && block.type === "image";
  // Editing takes the handles away, except from an image, where they crop. The rotater has a
  // stricter test below and is gone while cropping as well.
  const hasHandles = alone && !locked && (!editing || cropping);
  const showsGrid = cropping && CROP_MODES.includes(mode);
  return (
    <>
      {cropping && <WholePicture image={block} />}
      <div
        className={classes(
          "selection",
          shared,
          isMember && "group-child-selection",
          showsGrid ? "invisible-selection-outline" : editing && block.type !== "embed" && "editing",
          editing && block.type === "embed" && "interactive-embed-selection",
          locked && "locked",
          isLine(block) && "line",
          hasHandles && isEndpointLine(block) && "invisible-selection-outline",
        )}
        data-test-id="block-selection"
        style={outlineStyle(block, width)}
      >
        {hasHandles && SIZING_MODES.includes(mode) && <BlockHandles block={block} cropping={cropping} />}
        {hasHandles && !editing && (mode === "idle" || mode === "rotating") && <Rotater id={id} />}
        {showsGrid && sizeOnScreen(block, width).every((length) => length >= 20) && <CroppingGrid />}
      </div>
    </>
  );
});

/**
 * The same outline serves a selected group and one that was entered to reach a member; only the
 * class differs. It has no handles of its own.
 */
export const GroupSelectionOverlay: View<{ group: ResolvedGroup; entered?: boolean }> = ({ group, entered }) => {
  const shared = useOutlineClasses(group.id);
  const locked = isLocked(group);
  return (
    <div
      className={classes(
        "selection",
        shared,
        entered ? "group-selection-with-child" : "group-selection",
        locked && "locked",
      )}
      data-test-id="group-selection"
      style={outlineStyle(group, useSub("canvas/size").width)}
    />
  );
};

/** Around several, with the handles that size them together. */
export const MultiSelectionFrame: View = () => {
  const selected = useSub("editor/selected-entities");
  const blocks = useSub("editor/selected-blocks-flat");
  const { width } = useSub("canvas/size");
  const active = useSub("canvas/active-handle");
  const ids = selected.map(({ id }) => id);
  // One unlocked thing among the selected is enough for handles. An upright text beside an image
  // leaves left and right; a block turned by 45 degrees leaves the four corners, text or not.
  const handles = selected.every(isLocked) ? [] : handlesAround(blocks);
  // The bounds come without a rotation, so this frame stands upright even around turned blocks.
  return (
    <div
      className="selection multi-selection"
      data-test-id="multi-selection"
      style={outlineStyle({ frame: boundsOfAll(selected) }, width)}
    >
      {handles.map((handle) => (
        <ResizeHandle
          key={handleName(handle)}
          gesture={{ mode: "resizing", ids, handle }}
          side={handle}
          visible={!active || isEqual(active, handle)}
        />
      ))}
    </div>
  );
};
