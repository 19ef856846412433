/*
 * Builds the inside of the colour picker: titled ranges of swatches, a free choice of colour and,
 * depending on flag and props, buttons for the eye dropper, the styles and no fill. A chosen
 * colour goes out through onChange with a word for its source: "palette", "color-dropper" or
 * "transparent". With the facelift and an editable range the free choice opens from a "+" swatch
 * in that range; otherwise it stands below the ranges. The custom colours gathered on the way live
 * in this component and are lost when it unmounts.
 */
import "app/editor/color-picker/fx";
import { t } from "app/editor/color-picker/texts";
import { EyeDropperButton } from "components/editor/color-picker/eye-dropper";
import { ColorSelector } from "components/editor/color-picker/selector";
import { ColorSwatch, inWords } from "components/editor/color-picker/swatch";
import type { ColorPickerProps, ColorRange, PickedColor } from "components/editor/color-picker/types";
import { EditStyleButton } from "components/editor/edit-style-button/views";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { BLACK, isTransparent } from "lib/color";
import type { Color } from "model/types";
import { useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

type Props = ColorPickerProps<PickedColor>;

/**
 * "auto" has no channels to start from, so the selector and the transparent button treat it like
 * no colour at all.
 */
const plain = (color: PickedColor | undefined): Color | undefined => (color === "auto" ? undefined : color);

const Selector: View<Props & { withDropper?: boolean }> = ({ color, onPreview, onChange, withDropper }) => (
  <ColorSelector
    color={plain(color)}
    onPreview={(next) => onPreview?.(next, "palette")}
    onChange={(next) => onChange(next, "palette")}
  >
    {withDropper && <EyeDropperButton iconOnly onPick={(next) => onChange(next, "color-dropper")} />}
  </ColorSelector>
);

const RangeView: View<Props & { range: ColorRange; children?: Children }> = ({ range, color, onChange, children }) => (
  <section aria-label={range.name} data-test-id={range.name}>
    <div className="color-picker-range-title">{range.name}</div>
    <div className="color-swatches">
      {children}
      {range.colors.map((offered, index) => {
        // Colours are compared by their wording, which works for "auto" too. Two swatches with the
        // same words would both show as selected.
        const name = inWords(offered);
        const selected = name === inWords(color);
        return (
          <ColorSwatch
            key={index}
            color={offered}
            className={[selected && "selected"]}
            testId={offered === "auto" ? "auto-color-bubble-btn" : undefined}
            title={name}
            aria-label={name}
            aria-pressed={selected}
            onClick={() => onChange(offered, "palette")}
          />
        );
      })}
    </div>
  </section>
);

/** The "+" that leads to the free choice. There are only two levels of popovers: on the second `inPlace` shows it. */
const CustomColorEditor: View<Props & { inPlace: () => void }> = ({ inPlace, ...picker }) => {
  function start(): void {
    const color = plain(picker.color);
    // A transparent start is first made opaque with its channels kept, so that a: 0 becomes a: 1.
    // Otherwise a colour mixed at the old opacity could not be seen.
    if (color && isTransparent(color)) picker.onChange({ ...color, a: 1 }, "palette");
    if (picker.nested) inPlace();
    else dispatch(["popover/toggle", "color-picker/editor", undefined, { nested: true }]);
  }
  return (
    <NamedPopover
      name="color-picker/editor"
      className="color-picker-editor-popover advanced-popover plain"
      width={264}
      vertical={picker.below ? "bottom" : undefined}
      whole={picker.below}
      offsetX={-12}
      offsetY={-24}
      nested
      onTop
      noAutoFocus={picker.noAutoFocus}
      onTriggerClick={start}
      trigger={
        <Tooltip label={t("color/add")} onTop>
          <button
            type="button"
            className="color-swatch add"
            aria-label={t("color/add")}
            onMouseDown={(event) => event.preventDefault()}
          >
            <SvgIcon name="plus-small" size="small" />
          </button>
        </Tooltip>
      }
      content={<Selector {...picker} withDropper />}
    />
  );
};

const TransparentButton: View<Props> = ({ id, color, onChange }) => {
  // The channels survive the clearing and only the opacity falls to 0. Without a colour, or with
  // "auto", the result is a black with a: 0.
  const current = plain(color) ?? BLACK;
  function clear(): void {
    // The name has to match the one that ColorPicker builds from the same id, or the popover stays
    // open.
    dispatch(["popover/close", `color-picker:${id}`]);
    onChange({ ...current, a: 0 }, "transparent");
  }
  return (
    <Button
      className="full has-icon"
      testId="editor-popover-transparent-fill-btn"
      disabled={isTransparent(current)}
      onClick={clear}
    >
      <SvgIcon name="transparent-swatch-small" />
      {t("color/no-fill")}
    </Button>
  );
};

/** A colour that goes out of use stays until the picker closes, so that no swatch moves away under the pointer. */
function useGrowing(colors: readonly Color[], frozen: boolean): readonly Color[] {
  const seen = useRef(new Map<string, Color>());
  // Setting a key that the map already has keeps its place, so the order is that of first
  // appearance: [red, blue] followed by [blue, green] gives red, blue, green. While frozen nothing
  // is added, so the steps of mixing a colour do not each leave a swatch behind.
  if (!frozen) for (const color of colors) seen.current.set(inWords(color), color);
  return [...seen.current.values()];
}

function useRanges({ ranges, allowAuto }: Props, facelift: boolean): readonly ColorRange[] {
  const { theme, custom } = useSub("document/colors");
  // True while the free choice is open in its own popover. Once it closes, the next render takes
  // in the colour that the document ended up with.
  const mixing = useSub("popover/named", "color-picker/editor") !== undefined;
  // useState keeps only its first value, so without the facelift the custom range stays as it was
  // when the picker was mounted.
  const [atOpening] = useState(custom);
  const own = useGrowing(facelift ? custom : atOpening, mixing);
  // Ranges from the props replace both of these. The hooks above run all the same, as their number
  // may not change between renders.
  const all = ranges ?? [
    { id: "theme-colors", name: t("color/theme"), colors: allowAuto ? ["auto", ...theme] : theme },
    { id: "custom-colors", name: t("color/custom"), colors: own, editable: facelift },
  ];
  // Empty ranges drop out, except an editable one with the facelift: it has to stay because it
  // carries the "+" swatch.
  return all.filter((range) => range.colors.length > 0 || (facelift && range.editable));
}

/** With the facelift the free choice has a popover of its own; before, it stood below the ranges. */
export const PickerContent: View<Props> = (picker) => {
  const facelift = useSub("feature-flags/enabled", "advanced-color-picker");
  const ranges = useRanges(picker, facelift);
  const [mixingInPlace, setMixingInPlace] = useState(false);
  // This takes the place of the ranges inside the same popover. Nothing sets it back to false, so
  // the ranges return when the content is mounted anew.
  if (mixingInPlace) return <Selector {...picker} withDropper />;

  // Only the first editable range gets the "+". If the ranges from the props have none, this is
  // undefined and the selector is shown below them instead.
  const editable = facelift ? ranges.find((range) => range.editable) : undefined;
  return (
    <div className={`color-picker-popover--content${facelift ? " color-picker-facelift" : ""}`}>
      {ranges.length > 0 && (
        <div className="color-picker-available-colors">
          {ranges.map((range) => (
            <RangeView key={range.id} {...picker} range={range}>
              {range === editable && <CustomColorEditor {...picker} inPlace={() => setMixingInPlace(true)} />}
            </RangeView>
          ))}
        </div>
      )}
      {ranges.length > 0 && picker.showEditStyles !== false && (
        <EditStyleButton source="color-picker" className="color-picker-edit" />
      )}
      {!facelift && <EyeDropperButton onPick={(color) => picker.onChange(color, "color-dropper")} />}
      {!editable && <Selector {...picker} withDropper={facelift} />}
      {facelift && picker.allowTransparent && <TransparentButton {...picker} />}
    </div>
  );
};
