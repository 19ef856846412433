import { useWindow } from "headless/window";
import { createPortal } from "react-dom";
import type { Children, View } from "views";

/** Renders into the element "modals" of the document that the view is in. */
export const Portal: View<{ children: Children; document?: Document }> = ({ children, document }) => {
  const own = useWindow().document;
  const target = document ?? own;
  return createPortal(children, target.getElementById("modals") ?? target.body);
};
