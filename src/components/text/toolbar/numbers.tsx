/*
 * Contains the numeric controls for text: a font size field with a list and steppers, and three
 * debounced inputs for spacing. Font sizes are kept as multiples of a base size and converted to
 * whole pixels for display, then divided again before they are reported. Typing, picking from the
 * list and stepping all end in the caller's callbacks, and each closes the list on its way.
 */
import type { ValueSource } from "app/services/analytics/tracking";
import { t } from "app/text/texts";
import { ArrowSteppers } from "components/kit/controls/dropdown/views";
import { DebouncedInput, useField } from "components/kit/controls/input/field";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { leaveField } from "headless/focus/return";
import { parseNumber, parseWholeNumber } from "lib/text/number-input";
import { fontSizes, limits, nextStep } from "model/presets";
import { BASE_FONT_SIZE } from "model/slide-size";
import { dispatch } from "store/events";
import type { View } from "views";
import "./styles.css";

/**
 * The popover's name, shared by the element that opens the list and the event that closes it; the
 * two must stay equal.
 */
const SIZES = "text-toolbar/font-size";

interface FontSizeProps {
  readonly fontSize?: number;
  /** While stepping with the arrow keys. */
  readonly onPreview: (fontSize: number) => void;
  readonly onChange: (fontSize: number, via: ValueSource) => void;
  /** Ends the preview, as on Escape. */
  readonly onCancel: () => void;
  /** Each text or word goes on from its own. */
  readonly onStep?: (direction: 1 | -1) => void;
  readonly tooltipPlacement?: "top" | "bottom";
}

/** Sizes in base sizes; shows pixels. */
export const FontSizeControl: View<FontSizeProps> = (props) => {
  const { fontSize, onPreview, onChange, onCancel, onStep, tooltipPlacement = "top" } = props;
  // Undefined stays undefined, so the field shows its dash. With a base of 20, say, 1.5 would show
  // as 30, and picking 36 would report 1.8.
  const pixels = fontSize === undefined ? undefined : Math.round(fontSize * BASE_FONT_SIZE);
  const closeList = () => dispatch(["popover/close", SIZES]);
  function change(size: number, via: ValueSource): void {
    closeList();
    onChange(size / BASE_FONT_SIZE, via);
  }
  // Works in pixels throughout, limits included. "shown" is what the field holds at the moment and
  // can differ from pixels while something typed is pending.
  const { attributes, shown, discard } = useField({
    value: pixels,
    min: fontSizes.min,
    max: fontSizes.max,
    parse: parseWholeNumber,
    placeholder: "–",
    className: "blend-in inline-numeric",
    testId: "inline-editor-font-size-input",
    "aria-label": t("toolbar/font-size"),
    onPreview(size) {
      closeList();
      onPreview(size / BASE_FONT_SIZE);
    },
    onChange: (size) => change(size, "input"),
    onCancel,
    onEnter: () => leaveField(document),
  });
  // For sizes that do not come from typing. The draft is discarded before the focus leaves the
  // field, and the new size is reported last, so the typed number does not compete with it.
  function choose(size: number, via: ValueSource): void {
    discard();
    leaveField(document);
    change(size, via);
  }
  const step = (direction: 1 | -1) => () => {
    // With nothing pending, the caller steps each text from its own size, which also works when
    // there is no common size and both values are undefined. With a pending number, or without
    // onStep, all texts get the one size next to the shown number. If no number is shown either,
    // the click does nothing.
    if (onStep && shown === pixels) {
      leaveField(document);
      closeList();
      onStep(direction);
    } else if (shown !== undefined) choose(nextStep(fontSizes, shown, direction), "stepper");
  };
  return (
    <Tooltip label={t("toolbar/font-size")} placement={tooltipPlacement}>
      <div className="font-size-control">
        <NamedPopover
          name={SIZES}
          className="tiny"
          align="right"
          maxHeight={310}
          offsetX={30}
          offsetY={7}
          noAutoFocus
          onMouseDown={keepFocus}
          trigger={<input {...attributes} />}
          content={fontSizes.values.map((size) => (
            <Item key={size} title={size} highlight={size === pixels} onClick={() => choose(size, "list")} />
          ))}
        />
        <ArrowSteppers testId="inline-editor-font-size-" onUp={step(1)} onDown={step(-1)} />
      </div>
    </Tooltip>
  );
};

/**
 * Preventing the default of a mouse press leaves the focus in the input while the list is used;
 * otherwise the press would blur the field before the click arrives.
 */
function keepFocus(event: Pick<Event, "preventDefault" | "stopPropagation">): void {
  event.preventDefault();
  event.stopPropagation();
}

interface NumberField {
  readonly value?: number;
  readonly onPreview: (value: number) => void;
  readonly onChange: (value: number) => void;
}

/**
 * Going back through Number drops trailing zeros: 1.5 becomes "1.500" and then 1.5 again, while
 * 0.1234 becomes 0.123.
 */
const threeDecimals = (value: number) => Number(value.toFixed(3));

/**
 * Makes a component from a limit and a name. Call it at module level only: a call during rendering
 * would create a new component type each time, and React would remount the input and lose its
 * draft. The limits are spread after the props and win over props of the same name.
 */
const spacingInput =
  (limit: keyof typeof limits, name: "letter-spacing" | "line-height" | "paragraph-spacing"): View<NumberField> =>
  (props) => (
    <DebouncedInput
      {...props}
      {...limits[limit]}
      parse={parseNumber}
      format={threeDecimals}
      testId={`${name}-input`}
      aria-label={t(`toolbar/${name}`)}
    />
  );

/** em */
export const LetterSpacingInput = spacingInput("letterSpacing", "letter-spacing");
/** Factor. */
export const LineHeightInput = spacingInput("lineHeight", "line-height");
/** em */
export const ParagraphSpacingInput = spacingInput("paragraphSpacing", "paragraph-spacing");
