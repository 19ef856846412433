/*
 * Supplies the toolbar's drop-down menus for horizontal alignment, vertical alignment and list
 * type. Each reads the current value from the first entry of a store subscription, so a mixed
 * selection shows the state of its first part. A shared button handles the popover, the tooltip
 * and the return of focus to the text. Alignment goes either to table cells or to whole blocks,
 * depending on the target; list types go to the text editor.
 */
import type { PopoverName } from "app/frame/popover/core";
import { t } from "app/text/texts";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import type { BlockId, BlockType, CellStyle, TextAttributes } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

export interface Target {
  /**
   * Used when the type is "cell", where it names the block that the cell event addresses; for
   * other types the change goes to ids.
   */
  readonly id: BlockId;
  readonly ids: readonly BlockId[];
  /** "cell": the selected cells of a table. */
  readonly type: BlockType | "cell";
}

interface MenuButtonProps {
  readonly name: PopoverName;
  readonly label: string;
  readonly icon: IconName;
  readonly testId: string;
  readonly children: Children;
}

const MenuButton: View<MenuButtonProps> = ({ name, label, icon, testId, children }) => {
  // Separates two uses of the same menus. While a text is being edited, closing returns the focus
  // there and the tooltip sits below; with no editor open there is nothing to refocus.
  const isWriting = useSub("text-editor/current") !== undefined;
  // An "outside" close is exempt from refocusing, so the focus is not pulled back from what the
  // user clicked.
  return (
    <NamedPopover
      name={name}
      offsetX={-5}
      offsetY={7}
      closeOnClick
      onClose={(reason) => isWriting && reason !== "outside" && dispatch(["text-editor/refocus"])}
      content={children}
      trigger={
        <Tooltip label={label} placement={isWriting ? "bottom" : "top"}>
          <ToolbarButton aria-label={label} testId={testId}>
            <SvgIcon name={icon} />
          </ToolbarButton>
        </Tooltip>
      }
    />
  );
};

/**
 * Type "table" takes the second path like any block: it sets the attribute on the whole table,
 * while "cell" changes the selected cells only.
 */
function align({ id, ids, type }: Target, alignment: Pick<CellStyle, "textAlign" | "verticalAlign">): void {
  dispatch(type === "cell" ? ["table/set-cell-style", id, alignment] : ["editor/set-attributes", ids, alignment]);
}

/**
 * The empty object lets callers destructure when no formats are reported; each attribute then
 * reads as undefined.
 */
const useFirstFormats = (): TextAttributes => useSub("text-editor/formats")[0] ?? {};

const SIDES = ["left", "center", "right"] as const;

export const HorizontalAlignButton: View<Target> = (target) => {
  const { textAlign } = useFirstFormats();
  // Used for the icon only. The highlight compares with textAlign itself, so an unset or unlisted
  // alignment shows the left icon with no entry highlighted.
  const shown = SIDES.find((side) => side === textAlign) ?? "left";
  return (
    <MenuButton
      name="text-toolbar/align"
      label={t(target.type === "table" || target.type === "cell" ? "toolbar/align-cells" : "toolbar/align")}
      icon={`align-${shown}`}
      testId="inline-editor-text-toolbar-font-align"
    >
      {SIDES.map((side) => (
        <Item
          key={side}
          icon={<SvgIcon name={`align-${side}`} />}
          title={t(`toolbar/${side}`)}
          highlight={side === textAlign}
          testId={`inline-editor-text-toolbar-align-${side}`}
          onClick={() => align(target, { textAlign: side })}
        />
      ))}
    </MenuButton>
  );
};

const HEIGHTS = ["top", "center", "bottom"] as const;

export const VerticalAlignButton: View<Target> = (target) => {
  const { verticalAlign } = useFirstFormats();
  // Unlike the horizontal menu, the highlight uses this fallback too: with no value set, "top" is
  // both the icon and the highlighted entry.
  const shown = HEIGHTS.find((height) => height === verticalAlign) ?? "top";
  return (
    <MenuButton
      name="text-toolbar/vertical-align"
      label={t("toolbar/align-vertical")}
      icon={`align-vertical-${shown}`}
      testId="inline-editor-text-toolbar-font-align-vertical"
    >
      {HEIGHTS.map((height) => (
        <Item
          key={height}
          icon={<SvgIcon name={`align-vertical-${height}`} />}
          title={t(height === "center" ? "toolbar/middle" : `toolbar/${height}`)}
          highlight={height === shown}
          testId={`inline-editor-text-toolbar-align-vertical-${height}`}
          onClick={() => align(target, { verticalAlign: height })}
        />
      ))}
    </MenuButton>
  );
};

const LISTS = ["bullet_list", "ordered_list", "unchecked_list"] as const;

/** Choosing the type that the lines have takes them out of the list. */
export const ListTypeButton: View = () => {
  const [first] = useSub("text-editor/list-types");
  // The menu has a single entry for checklists, so a ticked first line has to count as
  // "unchecked_list" or nothing would be highlighted.
  const current = first === "checked_list" ? "unchecked_list" : first;
  return (
    <MenuButton
      name="text-toolbar/list-type"
      label={t("toolbar/list")}
      icon="list-generic"
      testId="inline-editor-text-selection-list-type"
    >
      {LISTS.map((type) => (
        <Item
          key={type}
          title={t(`toolbar/${type}`)}
          highlight={type === current}
          onClick={() => dispatch(["text-editor/set-list-type", type])}
        />
      ))}
    </MenuButton>
  );
};
