export { type HintProps, Popover, Tooltip } from "components/popover/hint";
export type { Placement } from "components/popover/hint-place";
export { CheckboxItem, Header, Item, ItemInner, LinkItem } from "components/popover/items";
export { NamedPopover, type NamedPopoverProps } from "components/popover/named";
