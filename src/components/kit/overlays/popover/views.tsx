export { type HintProps, Popover, Tooltip } from "components/kit/overlays/popover/hint";
export { CheckboxItem, Header, Item, ItemInner, LinkItem } from "components/kit/overlays/popover/items";
export { NamedPopover, type NamedPopoverProps } from "components/kit/overlays/popover/named";
