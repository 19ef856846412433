import type { PopoverName } from "app/frame/popover/core";
import { useSub } from "store/views";
import type { Children, View } from "views";

/** Keeps clicks inside a popover while a dropdown in it is open. */
export const DropdownClickGuard: View<{ name: PopoverName; className?: string; children: Children }> = (props) => {
  const open = useSub("popover/named", props.name) !== undefined;
  return (
    <div role="none" className={props.className} onClick={(event) => open && event.stopPropagation()}>
      {props.children}
    </div>
  );
};
