/*
 * Panel sections for pictures: replacing an image or sticker, using it as the background,
 * cropping, and effects such as blur and overlay. They work in two ways. Replacing, cropping and
 * the background toggle dispatch events, most with the panel's source for tracking. The effects
 * read their values through `valuesOf` and write through `editsOf`, so one control serves a
 * selection of several blocks.
 */
import type { SelectionContext } from "app/editor/design-panel/core";
import { t } from "app/editor/design-panel/texts";
import { canRemoveBackground } from "app/editor/operations/attributes";
import { editsOf, valuesOf } from "components/editor/block-options/selection";
import { PercentRow, SliderRow } from "components/editor/block-options/sliders";
import { LabelledColorPicker } from "components/editor/color-picker/views";
import { CheckboxRow, Section } from "components/editor/inspector/views";
import { Button } from "components/kit/controls/button/views";
import { isRecolorable } from "model/block/image";
import { defaultOverlay, limits } from "model/presets";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Runs in an event handler, outside rendering, so it reads the selection with `readSub` and not
 * with the hook. The kind is looked up at the moment of the click, and a background image gets its
 * own purpose in the picker.
 */
export function openReplacePicker(source: string): void {
  const purpose = readSub("editor/selection-kind") === "background-image" ? "replace-background" : "replace-media";
  dispatch(["media-picker/open", purpose, { source, via: "click" }]);
}

export const ReplaceImageSection: View<SelectionContext> = ({ source }) => (
  <Section subject="picture">
    <Button className="full" testId="inspector-replace-media-btn" onClick={() => openReplacePicker(source)}>
      {t("panel/replace-image")}
    </Button>
  </Section>
);

/**
 * Stickers have a picker event of their own, which takes no purpose, unlike the one for images.
 */
export const ReplaceStickerSection: View<SelectionContext> = ({ source }) => (
  <Section subject="picture">
    <Button
      className="full"
      testId="inspector-replace-sticker-btn"
      onClick={() => dispatch(["sticker-picker/open-replace", { source, via: "click" }])}
    >
      {t("panel/replace-sticker")}
    </Button>
  </Section>
);

/**
 * The checkbox keeps no state: it shows the selection kind from the store, so it changes only once
 * the event has taken effect there. Setting names the first selected block; unsetting sends no id.
 */
export const BackgroundImageSection: View<SelectionContext> = ({ ids: [id = ""], source }) => (
  <Section subject="picture">
    <CheckboxRow
      label={t("panel/use-as-background")}
      testId="inspector-background-image-toggle"
      checked={useSub("editor/selection-kind") === "background-image"}
      onChange={(on) => {
        const tracking = { source, via: "click" } as const;
        dispatch(on ? ["editor/set-background-image", id, tracking] : ["editor/unset-background-image", tracking]);
      }}
    />
  </Section>
);

export const CropSection: View<SelectionContext> = ({ ids, source }) => {
  // Cropping and the pannable check concern the first selected block only, while resetting the
  // proportions is sent all the ids.
  const [id = ""] = ids;
  return (
    <Section subject="picture">
      <Button
        className="full"
        testId="crop-btn"
        onClick={() => dispatch(["editor/edit-block", id, { source, via: "click" }])}
      >
        {t("panel/crop")}
      </Button>
      {useSub("editor/image-pannable", id) && (
        <Button
          className="transparent full"
          testId="reset-proportions-btn"
          onClick={() => dispatch(["editor/reset-proportions", ids])}
        >
          {t("panel/reset-proportions")}
        </Button>
      )}
    </Section>
  );
};

/**
 * Ends the editing that the crop button starts with `editor/edit-block`.
 */
export const ExitCropSection: View<SelectionContext> = ({ source }) => (
  <Section>
    <Button
      className="action full"
      testId="exit-crop-btn"
      onClick={() => dispatch(["editor/stop-editing", { source, via: "click" }])}
    >
      {t("panel/exit-crop")}
    </Button>
  </Section>
);

const OverlayRows: View<SelectionContext> = (context) => {
  const { any, common } = valuesOf(context);
  const edits = editsOf(context);
  // The first overlay colour found in the selection, not simply that of the first block: if the
  // first has none and the second has red, the picker shows red. With no colour at all, the two
  // rows below are left out.
  const color = context.blocks.map((block) => valuesOf({ blocks: [block] }).first.overlayColor).find(Boolean);
  // Switching on writes the default overlay, and switching off clears colour and opacity together,
  // so no opacity stays behind without its colour.
  return (
    <>
      <CheckboxRow
        label={t("panel/overlay")}
        checked={any("overlayColor")}
        onChange={(on) => edits.set(on ? defaultOverlay : { overlayColor: undefined, overlayOpacity: undefined })}
      />
      {color && (
        <>
          <LabelledColorPicker
            id="overlay-color"
            label={t("panel/overlay-color")}
            color={color}
            {...edits.color((overlayColor) => ({ overlayColor }))}
          />
          <PercentRow
            name={t("panel/overlay-opacity")}
            className="opacity-slider-row"
            fieldClassName="overlay-inspector-input"
            fieldTestId="overlay-slider-input"
            value={common("overlayOpacity")}
            {...edits.number((overlayOpacity) => ({ overlayOpacity }))}
          />
        </>
      )}
    </>
  );
};

export const EffectsSection: View<SelectionContext> = (context) => {
  const { blocks } = context;
  const { first, any, common } = valuesOf(context);
  const edits = editsOf(context);
  // The flag is read first, so the hook runs on each render whatever the blocks are. One block
  // that does not qualify hides the checkbox for the whole selection.
  const removes = useSub("feature-flags/enabled", "remove-image-background") && blocks.every(canRemoveBackground);
  // Recolouring is offered only if each selected block is a recolorable image, and the picker then
  // shows the first block's colour. The blur slider stands at 0 when `any` finds no blur, and
  // otherwise takes the common value.
  return (
    <Section title={t("panel/effects")} subject="fill">
      {blocks.every((block) => block.type === "image" && isRecolorable(block)) && (
        <LabelledColorPicker
          id="image-color"
          label={t("panel/image-color")}
          color={first.fillColor}
          {...edits.color((fillColor) => ({ fillColor }))}
        />
      )}
      <SliderRow
        name={t("panel/blur")}
        labelled
        {...limits.blur}
        value={any("blur") ? common("blur") : 0}
        {...edits.number((blur) => ({ blur }))}
      />
      <OverlayRows {...context} />
      {removes && <CheckboxRow label={t("panel/remove-background")} {...edits.flag("removeBackground")} />}
    </Section>
  );
};
