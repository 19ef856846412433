/*
 * Draws the title bar's buttons for inserting things into a slide, each with its own popover,
 * followed by a record button that opens the studio directly. The list of insertions holds what
 * differs between them, and InsertButton turns an entry into a popover with a labelled trigger. A
 * click becomes one or more store events, so whether a popover is open is not kept here but handed
 * to the click handler and the trigger.
 */
import { startTypingAhead } from "app/frame/shortcuts/typed-ahead";
import {
  ChartPopover,
  EmbedPopover,
  MediaPopover,
  ShapePicker,
  StickerPicker,
  TableSizePicker,
} from "components/editor/insert-popovers/views";
import { TextPopover } from "components/editor/title-bar/text-popover";
import { t } from "components/editor/title-bar/texts";
import { fromTitleBar } from "components/frame/title-bar/buttons";
import { LabeledIconButton } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { NamedPopover, type NamedPopoverProps, Tooltip } from "components/kit/overlays/popover/views";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import type { View } from "views";

interface Insertion {
  /**
   * Makes up the popover's name, the text keys and the button's test id, so a new kind needs all
   * of them: "chart" gives title-bar/chart-popover, insert/chart and insert/chart-hint.
   */
  readonly kind: "text" | "image" | "shape" | "sticker" | "chart" | "table" | "embed";
  /**
   * The same as the kind except for the chart. While the popover is open "-filled" is appended, so
   * each icon needs a filled twin; the satisfies check below enforces that when compiling.
   */
  readonly icon: "text" | "image" | "shape" | "sticker" | "bar-chart" | "table" | "embed";
  readonly shortcut?: string;
  /** In place of merely opening the popover. */
  readonly opening?: readonly AppEvent[];
  /**
   * The name and the trigger are left out because InsertButton supplies them.
   */
  readonly popover: Omit<NamedPopoverProps, "name" | "trigger">;
}

/**
 * The order here is the order in the bar. The content elements are created once, when the module
 * loads, so they can't depend on props of the bar.
 */
const insertions: readonly Insertion[] = [
  {
    kind: "text",
    icon: "text",
    shortcut: "t",
    popover: {
      content: <TextPopover />,
      className: "popover-text",
      closeOnClick: true,
      align: "left",
      offsetX: -3,
      minWidth: 180,
    },
  },
  {
    kind: "image",
    icon: "image",
    shortcut: "i",
    opening: [["media-picker/open", "insert", fromTitleBar]],
    popover: { content: <MediaPopover />, className: "media-popover", width: 640, height: 560, noAutoFocus: true },
  },
  {
    kind: "shape",
    icon: "shape",
    shortcut: "s",
    popover: { content: <ShapePicker />, width: 640, height: 420 },
  },
  {
    kind: "sticker",
    icon: "sticker",
    popover: { content: <StickerPicker />, width: 640, height: 444 },
  },
  {
    kind: "chart",
    icon: "bar-chart",
    popover: {
      content: <ChartPopover />,
      className: "popover-charts",
      width: 662,
      height: 484,
      showsBehindNested: true,
    },
  },
  {
    kind: "table",
    icon: "table",
    opening: [["table-size-picker/reset"], ["popover/open", "title-bar/table-popover"]],
    popover: { content: <TableSizePicker />, align: "left", offsetX: -3 },
  },
  {
    kind: "embed",
    icon: "embed",
    opening: [["embed/open-popover", fromTitleBar]],
    popover: { content: <EmbedPopover />, className: "popover-embeds", width: 640, height: 420 },
  },
];

const InsertButton: View<Insertion & { disabled: boolean }> = ({
  kind,
  icon,
  shortcut,
  opening,
  popover,
  disabled,
}) => {
  const name = `title-bar/${kind}-popover` as const;
  function click({ open }: { open: boolean }): void {
    // An entry's own events serve only to open. For the table, a click while closed sends
    // table-size-picker/reset and then popover/open; a click while open sends popover/toggle
    // alone.
    const events = opening && !open ? opening : [["popover/toggle", name] as AppEvent];
    // Gets the type of the first event, before that event is dispatched.
    startTypingAhead(events[0]?.[0]);
    // The order of the list matters: the table size is reset before its popover opens.
    for (const event of events) dispatch(event);
  }
  // The defaults stand before the spread so that an entry can override them: text and table align
  // left but keep the offsetY of 5. The name and what follows it stand after the spread, so no
  // entry can replace them.
  return (
    <NamedPopover
      align="center"
      offsetY={5}
      {...popover}
      name={name}
      disabled={disabled}
      testId={`title-bar-add-${icon}-btn-container`}
      onTriggerClick={click}
      trigger={({ active }) => (
        <Tooltip label={t(`insert/${kind}-hint`)} shortcut={shortcut} disabled={active}>
          <LabeledIconButton
            name={(active ? `${icon}-filled` : icon) satisfies IconName}
            title={t(`insert/${kind}`)}
            testId={`title-bar-add-${kind}-btn`}
            disabled={disabled}
          />
        </Tooltip>
      )}
    />
  );
};

/** Text, image, shape, sticker, chart, table, embed, recording. */
export const InsertButtons: View<{ disabled: boolean }> = ({ disabled }) => (
  <>
    {insertions.map((one) => (
      <InsertButton key={one.kind} {...one} disabled={disabled} />
    ))}
    <Tooltip label={t("insert/record-hint")}>
      <LabeledIconButton
        name="recording-block-outline-medium"
        title={t("insert/record")}
        className="large"
        testId="title-bar-record-btn"
        disabled={disabled}
        onClick={() => dispatch(["clip/open-studio", fromTitleBar])}
      />
    </Tooltip>
  </>
);
