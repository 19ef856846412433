import { holdsFocus } from "headless/focus/elements";
import { useEffect, useRef } from "react";

/**
 * For what a dialog is opened for: its field has the focus, also where it comes later than the dialog. A tab that was
 * clicked meanwhile keeps it.
 */
export function useFirstFocus() {
  const around = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const dialog = around.current?.closest("[role=dialog]");
    if (dialog && (!holdsFocus(dialog) || dialog === dialog.ownerDocument.activeElement))
      around.current?.querySelector("input")?.focus();
  }, []);
  return around;
}
