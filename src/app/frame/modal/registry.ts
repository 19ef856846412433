import type { ModalId } from "app/frame/modal/core";
import type { OpenPopover, PopoverName, PopoverPlace } from "app/frame/popover/core";

declare module "store/registry" {
  interface Events {
    /** Puts the modal on top of those that are open. */
    "modal/open": {
      [Id in ModalId]: {} extends Modals[Id] ? [id: Id, props?: Modals[Id]] : [id: Id, props: Modals[Id]];
    }[ModalId];
    /** Closes that modal, without an id the one on top. Escape sends it. */
    "modal/close": [which?: ModalId | "all"];

    "popover/open": {
      [Name in PopoverName]: {} extends Popovers[Name]
        ? [name: Name, props?: Popovers[Name], place?: PopoverPlace]
        : [name: Name, props: Popovers[Name], place?: PopoverPlace];
    }[PopoverName];
    "popover/toggle": Events["popover/open"];
    /** Closes that popover if it is open, without a name every one. */
    "popover/close": [name?: PopoverName];
    "popover/close-nested": [];
  }

  interface Subs {
    "modal/open": [[id: ModalId], boolean];
    /** While it is open. In views useModalProps, which knows their type. */
    "modal/props": { [Id in ModalId]: [[id: Id], Modals[Id] | undefined] }[ModalId];
    /** Of the outer one. Hints hide while their own menu is open. */
    "popover/open-name": [[], PopoverName | undefined];
    "popover/open": [[], OpenPopover | undefined];
    "popover/nested": [[], OpenPopover | undefined];
    /** That popover while it is open, on either level. */
    "popover/named": [[name: PopoverName], OpenPopover | undefined];
  }

  interface Modals {
    /** Leave although not everything is synchronised? Exactly one of the two is called. */
    "unsynced-changes": {
      readonly workspaceChange: boolean;
      /** This device has them, and sends them later. */
      readonly kept?: boolean;
      readonly onConfirm: () => void;
      readonly onCancel: () => void;
    };
  }
}
