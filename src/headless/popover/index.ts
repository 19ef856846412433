export { PopoverButton, PopoverCloseButton } from "headless/popover/buttons";
export type { PopoverState } from "headless/popover/context";
export { PopoverAnchoredPanel, PopoverPanel } from "headless/popover/panels";
export { Popover } from "headless/popover/root";
