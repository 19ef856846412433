/*
 * Draws the bar's controls for images, stickers, crops, clips and recordings. Each control takes
 * the selection context where it needs one, reads its present value through valuesOf or a hook,
 * and either writes through editsOf or dispatches an event. The crop controls belong together: one
 * starts the editing of a block, the slider scales it, and the last one stops the editing.
 */
import { modifiers } from "app/editor/canvas/interaction";
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { openReplacePicker } from "components/editor/block-options/image";
import { playbackSwitch } from "components/editor/block-options/playback";
import { PosterPicture, RecordingPosterPicker, useRecordButton } from "components/editor/block-options/recording";
import { editsOf, valuesOf } from "components/editor/block-options/selection";
import { ColorButton, OptionsPopover } from "components/editor/inline-editor/pieces";
import { ActiveInput } from "components/kit/controls/input/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { CheckboxItem, NamedPopover } from "components/kit/overlays/popover/views";
import { limits } from "model/presets";
import type { ComponentProps } from "react";
import { dispatch } from "store/events";
import type { View } from "views";

/**
 * Goes with the click events as their origin; `as const` keeps both strings as literal types.
 */
const CLICK = { source: "inline-editor", via: "click" } as const;

/**
 * Takes out `icon` and hands everything else to the toolbar button, so callers can pass a badge or
 * a class name as well.
 */
const ActionButton: View<ComponentProps<typeof ToolbarButton> & { icon: IconName }> = ({ icon, ...button }) => (
  <ToolbarButton {...button}>
    <SvgIcon name={icon} />
  </ToolbarButton>
);

export const ReplaceImageControl: View<SelectionContext> = ({ source }) => (
  <ActionButton
    icon="replace"
    label={t("panel/replace")}
    testId="inline-editor-replace-media-btn"
    onClick={() => openReplacePicker(source)}
  />
);

/**
 * Needs no context: the event names no sticker, so its handler has to find the selected one
 * itself.
 */
export const ReplaceStickerControl: View = () => (
  <ActionButton
    icon="replace"
    label={t("panel/replace")}
    testId="inline-editor-replace-sticker-btn"
    onClick={() => dispatch(["sticker-picker/open-replace", CLICK])}
  />
);

/**
 * Only the first selected id is used, since one block is edited at a time by this event.
 */
export const CropControl: View<SelectionContext> = ({ ids: [id = ""] }) => (
  <ActionButton
    icon="crop"
    label={t("panel/crop")}
    testId="inline-editor-crop-image-btn"
    onClick={() => dispatch(["editor/edit-block", id, CLICK])}
  />
);

/**
 * The slider's value goes through the ordinary number edits as `scale`, while pressing and
 * releasing the mouse also bracket the drag as an interaction. The value shown is the first
 * block's, and a block without a scale stands at 1.
 */
export const CropZoomControl: View<SelectionContext> = (context) => {
  const [id = ""] = context.ids;
  return (
    <div className="crop-zoom" data-test-id="crop-inline-editor-zoom-slider">
      {t("panel/zoom")}
      <ActiveInput
        aria-label={t("panel/zoom")}
        {...limits.cropZoom}
        value={valuesOf(context).first.scale ?? 1}
        {...editsOf(context).number((scale) => ({ scale }))}
        onMouseDown={({ clientX: x, clientY: y, nativeEvent, button }) => {
          // Only the main button starts zooming. The pointer's place and modifier keys go along in
          // the shape that the interaction expects.
          if (button === 0)
            dispatch(["interaction/start", { mode: "crop-zooming", id }, { x, y, ...modifiers(nativeEvent) }]);
        }}
        onMouseUp={() => dispatch(["interaction/end"])}
      />
    </div>
  );
};

export const CropDoneControl: View = () => (
  <ToolbarButton
    label={t("panel/done")}
    testId="crop-inline-editor-done-button"
    onClick={() => dispatch(["editor/stop-editing", CLICK])}
  />
);

/**
 * Shows the first block's fill colour, even when several are selected, but the edit is made
 * through the whole context.
 */
export const ImageColorControl: View<SelectionContext> = (context) => (
  <ColorButton
    id="image-color-inline"
    label={t("panel/color")}
    testId="image-color-picker"
    color={valuesOf(context).first.fillColor}
    {...editsOf(context).color((fillColor) => ({ fillColor }))}
  />
);

/**
 * One name serves as key, as text id and as the setting to switch: "loop" gives the title
 * `panel/loop` and the switch for `loop`.
 */
export const PlaybackControl: View<SelectionContext> = (context) => (
  <NamedPopover
    name="inline-editor/playback"
    align="left"
    offsetY={10}
    trigger={<ActionButton icon="options-settings" label={t("panel/playback")} className="playback-options-inline" />}
    content={(["autoplay", "loop", "muted"] as const).map((name) => (
      <CheckboxItem key={name} title={t(`panel/${name}`)} {...playbackSwitch(context, name)} />
    ))}
  />
);

export const RecordControl: View = () => {
  // `count` is taken out because it belongs in the badge, not among the button's own props.
  const { count, ...button } = useRecordButton("clip-inline-editor");
  const popover = { content: t("panel/recordings", { count }), placement: "top", distance: 17 } as const;
  return (
    <ActionButton {...button} testId="inline-editor-clip-record" badge={{ count, max: 99, grey: true, popover }} />
  );
};

/**
 * Needs a clip block that already has a recording. Otherwise it draws nothing, even if the control
 * was listed for the selection.
 */
export const PosterControl: View<SelectionContext> = (context) => {
  const [block] = context.blocks;
  // Both checks are needed: the first narrows the type so that `clip` can be read, the second
  // leaves out a clip block that is still empty.
  if (block?.type !== "clip" || !block.clip) return null;
  return (
    <OptionsPopover
      name="inline-editor/poster"
      trigger={
        <ToolbarButton>
          {t("panel/poster")}
          <PosterPicture block={block} className="background-image-preview" />
        </ToolbarButton>
      }
    >
      <RecordingPosterPicker {...context} source="clip-inline-editor" block={block} />
    </OptionsPopover>
  );
};
