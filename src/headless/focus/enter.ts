import { type KeyboardEvent, useState } from "react";
import type { RefObject } from "views";

const DOUBLE_PRESS_MS = 300;

/**
 * Enter on a dialog itself confirms. On a button it is that button's: on "Cancel" it must not delete. Where there is
 * nothing to confirm, the key is left to the dialog's own shortcuts.
 */
export function useConfirmOnEnter(
  dialog: RefObject,
  findConfirm: () => (() => void) | undefined,
): (event: KeyboardEvent) => void {
  const [askedAt] = useState(() => performance.now());
  return (event) => {
    if (event.key !== "Enter" || event.target !== dialog.current) return;
    const confirm = findConfirm();
    if (!confirm) return;
    event.preventDefault();
    event.stopPropagation();
    // The key that opened the question may still be down, or was pressed twice: that alone has deleted a workspace.
    if (!event.repeat && performance.now() - askedAt >= DOUBLE_PRESS_MS) confirm();
  };
}
