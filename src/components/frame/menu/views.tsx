import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

export { MenuBar } from "components/frame/menu/bar";

/** Keeps the shell's application menu in step with the state. Where the system has none, the tab bar draws MenuBar. */
export const ApplicationMenu: View = () => {
  const template = useSub("menu/template");
  useEffect(() => dispatch(["menu/set-template", template]), [template]);
  return <div id="menu" hidden />;
};
