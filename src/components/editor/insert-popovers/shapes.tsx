/*
 * Draws the shape picker: a sidebar of groups beside sections of tiles, each tile a live preview
 * of its shape on the current slide. The chosen group lives in the store, and `useSections`
 * changes it on a click in the sidebar as well as on scrolling. A click on a tile inserts the
 * preset's attributes as a block and then closes the popover.
 */
import { t } from "app/editor/pickers/texts";
import { type ShapePreset, shapePresets } from "app/editor/shape-picker/core";
import { EditStyleButton } from "components/editor/edit-style-button/views";
import { useSections } from "components/editor/insert-popovers/sections";
import { Category, PickerColumns, PickerTiles } from "components/kit/layout/picker/views";
import { SlidePreview } from "components/slides/slide/scaled";
import { REFERENCE_WIDTH } from "lib/geometry";
import { makeBlock } from "model/block/make";
import { standingOut } from "model/block/standing-out";
import { centeredPixels } from "model/slide-size";
import type { ResolvedSlide } from "model/types";
import { memo, useId } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** px. A tile shows the middle of a small slide, so a shape is seen on the ground that it will stand on. */
const SLIDE_WIDTH = 384;
/**
 * Scales px of the small preview up to slide units: a size of 384 becomes exactly
 * `REFERENCE_WIDTH`.
 */
const TO_SLIDE = REFERENCE_WIDTH / SLIDE_WIDTH;

/**
 * Puts the tile's name together from its attributes; without a `preset` the shape type stands in
 * for it.
 */
function nameOf({ attributes }: ShapePreset): string {
  const { shapeType, preset = shapeType, strokeStyle = "none", markerStart = "none", markerEnd = "none" } = attributes;
  if (shapeType === "marker-line") {
    const name = t(`shapes/line-${strokeStyle}`);
    const ends = { start: t(`shapes/end-${markerStart}`), end: t(`shapes/end-${markerEnd}`) };
    // Both ends are named only if the end has a marker; otherwise the name of the stroke is
    // enough.
    return markerEnd === "none" ? name : t("shapes/line-ends", { name, ...ends });
  }
  // The outline variant shares the words of its base: "wide-shape-3-outline" becomes
  // "wide-shape-3", is named with the number 3, and is wrapped in the outline text at the end.
  const base = preset.replace("-outline", "");
  // Only the last character is taken as the number, so these names must end in a single digit.
  const name = base.startsWith("wide-shape")
    ? t("shapes/wide-shape", { number: base.slice(-1) })
    : t(`shapes/${base as "rectangle"}`);
  return base === preset ? name : t("shapes/outline", { name });
}

/**
 * Scrolling changes the chosen group and renders the picker again. The presets are module
 * constants, so with the same `ground` object the memo spares every preview.
 */
const ShapeTile = memo(function ShapeTile({ preset, ground }: { preset: ShapePreset; ground: ResolvedSlide }) {
  const { attributes, size, rotation } = preset;
  // Preset sizes are px of the preview, so they are scaled before the frame is centred.
  const frame = centeredPixels(size[0] * TO_SLIDE, size[1] * TO_SLIDE);
  // This block exists for the preview alone; `useId` gives each tile an id of its own.
  const block = makeBlock(useId(), { ...attributes, type: "shape", frame, rotation });
  function insert(): void {
    // Neither the preview's frame nor its id and rotation is sent, only the type and the preset's
    // attributes.
    dispatch(["editor/insert-block", { type: "shape", ...attributes }, { via: "click", source: "shape-picker" }]);
    dispatch(["popover/close"]);
  }
  return (
    <button
      type="button"
      className="picker-tile shape-tile"
      data-test-id={`${attributes.preset ?? attributes.shapeType}-menu`}
      aria-label={nameOf(preset)}
      title={nameOf(preset)}
      onClick={insert}
    >
      <span inert>
        <SlidePreview slide={{ ...ground, children: [standingOut(block, ground)] }} width={SLIDE_WIDTH} />
      </span>
    </button>
  );
});

export const ShapePicker: View = () => {
  const selected = useSub("shape-picker/group");
  // While there is no slide, plain `div`s hold the places of the tiles, just as the "empty"
  // entries do, so the grid keeps its layout. Index keys are enough because the lists of presets
  // are fixed.
  const slide = useSub("editor/settled-slide");
  const { choose, content } = useSections(selected, (group) => dispatch(["shape-picker/select-group", group]));
  return (
    <PickerColumns
      sidebar={shapePresets.map(({ group }) => (
        <Category
          key={group}
          label={t(`shapes/${group}`)}
          selected={group === selected}
          onClick={() => choose(group)}
        />
      ))}
    >
      <div className="shape-picker-header">
        {t("shapes/note")}
        <EditStyleButton source="shape-picker" />
      </div>
      <PickerTiles {...content}>
        {shapePresets.map(({ group, entries }) => (
          <section key={group} data-group={group} aria-label={t(`shapes/${group}`)}>
            <div className="picker-heading">{t(`shapes/${group}`)}</div>
            <div className="picker-grid">
              {entries.map((entry, index) =>
                entry === "empty" || !slide ? (
                  <div key={index} />
                ) : (
                  <ShapeTile key={index} preset={entry} ground={slide} />
                ),
              )}
            </div>
          </section>
        ))}
      </PickerTiles>
    </PickerColumns>
  );
};
