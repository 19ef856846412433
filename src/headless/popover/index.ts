export { PopoverButton, PopoverCloseButton } from "headless/popover/buttons";
export { PopoverAnchoredPanel, PopoverPanel } from "headless/popover/panels";
export { Popover } from "headless/popover/root";
