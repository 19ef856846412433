/*
 * Lets the colours of a chart be chosen, one swatch at a time or as a whole range. A range is
 * repeated or cut to the number of swatches needed, and a change to one swatch sends out the full
 * list with that place replaced. Both exported views show the same list of ranges in a popover.
 * Nothing chosen is kept here: the caller holds the current range and passes it back in.
 */
import { t } from "app/editor/color-picker/texts";
import { ColorPicker } from "components/editor/color-picker/picker";
import { ColorSample, ColorSwatch, inWords } from "components/editor/color-picker/swatch";
import type { ColorRange } from "components/editor/color-picker/types";
import { Button } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover } from "components/kit/overlays/popover/views";
import { classes } from "headless/attributes";
import { isEqual } from "lib/equal";
import type { ChartPalette, Color } from "model/types";
import type { Children, Style, View } from "views";

const MOST_SWATCHES = 8;
const MOST_SIDE_BY_SIDE = 5;

/**
 * Leaves out "auto", so that the rest can treat each entry as a real colour. The indexes used
 * below count without it.
 */
const colorsOf = (range: ColorRange): readonly Color[] => range.colors.filter((color) => color !== "auto");

/** A short range starts over. */
function cycled(colors: readonly Color[], count: number): readonly Color[] {
  // Three colours and a count of 5 give the first, second, third, first and second. With an empty
  // range the index is NaN and the lookup undefined; the [] put in its place vanishes in flat(),
  // so the result is empty instead of full of holes.
  return Array.from({ length: count }, (_, index) => colors[index % colors.length] ?? []).flat();
}

/**
 * The type parameter lets onSelect hand back the caller's own kind of range, such as a
 * ChartPalette. The highlight goes by equal colours, not by id, so a range with the same colours
 * under another name is marked too.
 */
function RangeList<Range extends ColorRange>(props: {
  ranges: readonly Range[];
  current: ColorRange;
  onSelect: (range: Range) => void;
}) {
  return props.ranges.map((range) => (
    <Item
      key={range.id}
      className="color-range-preview"
      testId={range.name}
      title={range.name}
      highlight={isEqual(range.colors, props.current.colors)}
      onClick={() => props.onSelect(range)}
      rightContent={
        <span className="color-range-swatches stack">
          {cycled(colorsOf(range), MOST_SWATCHES).map((color, index) => (
            <ColorSample key={index} color={color} className="small" style={{ zIndex: -index }} />
          ))}
        </span>
      }
    />
  ));
}

interface ColorRangeSelectProps {
  /**
   * Part of the popover names, `color-range/${id}` for the list and `${id}/${index}` for the
   * pickers, so two selects shown together need different ids.
   */
  readonly id: string;
  readonly current: ColorRange;
  readonly ranges: readonly ColorRange[];
  /** Colours that the chart needs. */
  readonly count: number;
  readonly onPreview?: (colors: readonly Color[]) => void;
  /** undefined: the theme's */
  readonly onChange: (colors: readonly Color[] | undefined) => void;
  readonly trigger: Children;
  readonly small?: boolean;
}

/** A chart's colours, each to be changed, and other ranges to take. */
export const ColorRangeSelect: View<ColorRangeSelectProps> = (props) => {
  const { id, current, ranges, onPreview, onChange, small } = props;
  const own = colorsOf(current);
  // A chart that needs 12 colours still gets 8 swatches.
  const count = Math.min(props.count, MOST_SWATCHES);
  const shown = cycled(own, count);
  // The list is made long enough for both the range and the swatches before one place is replaced.
  // With 3 own colours and 5 swatches, changing index 4 gives five colours with the last one new;
  // with 10 own colours and 8 swatches all ten stay. The index has to lie inside the list, since
  // with() throws a RangeError beyond it.
  const withColor = (index: number, color: Color) => cycled(own, Math.max(own.length, count)).with(index, color);
  return (
    <div className="color-range">
      <div className={classes("color-range-swatches", count > MOST_SIDE_BY_SIDE && "stack")}>
        {shown.map((color, index) => (
          <div key={index} className="color-range-swatch" style={{ "--order": count - index } as Style}>
            <ColorPicker
              id={`${id}/${index}`}
              color={color}
              onPreview={(next) => onPreview?.(withColor(index, next))}
              onChange={(next) => onChange(withColor(index, next))}
              trigger={
                <ColorSwatch
                  color={color}
                  className={[small && "small"]}
                  testId={`${current.id}-swatch-${index}`}
                  aria-label={`${t("color/series", { number: index + 1 })}: ${inWords(color)}`}
                />
              }
            />
          </div>
        ))}
      </div>
      <NamedPopover
        name={`color-range/${id}`}
        align="right"
        maxWidth={360}
        closeOnClick
        trigger={props.trigger}
        content={
          <RangeList
            ranges={ranges}
            current={current}
            onSelect={(range) => onChange(range.default ? undefined : colorsOf(range))}
          />
        }
      />
    </div>
  );
};

/**
 * Hands on the chosen palette itself, even a default one, whereas ColorRangeSelect turns a default
 * range into undefined.
 */
export const PaletteStylesDropdown: View<{
  id: string;
  palettes: readonly ChartPalette[];
  selected: ChartPalette;
  onChange: (palette: ChartPalette) => void;
}> = ({ id, palettes, selected, onChange }) => (
  <NamedPopover
    name={`color-range/${id}`}
    testId="color-palette-styles"
    offsetX={6}
    offsetY={10}
    maxWidth={360}
    closeOnClick
    trigger={
      <Button className="select small">
        {selected.name}
        <SvgIcon name="arrow-down-small" />
      </Button>
    }
    content={<RangeList ranges={palettes} current={selected} onSelect={onChange} />}
  />
);
