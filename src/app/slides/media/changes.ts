import { createCell } from "lib/async/watchable";

/** Counts up whenever a picture may be shown from another address than before. */
export const mediaChanges = createCell(0);

export function noteMediaChange(): void {
  mediaChanges.set(mediaChanges.get() + 1);
}
