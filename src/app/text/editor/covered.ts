// Of two saves that cross, the later one covers the earlier, whose writer then lays both together. Whoever has closed the
// window or gone to another presentation can't, so the colleague does it.
import { onForeignText } from "app/documents/entities/origins";
import type { TextEditorId } from "app/text/editor/core";

/** Longer than it takes the writer on a slow network. */
const PATIENCE_MS = 3000;

/** Gives the last text of somebody else, once nobody has stored another for a while. */
export function watchForeignText(id: TextEditorId, uncover: (html: string) => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = onForeignText(id, (html) => {
    clearTimeout(timer);
    timer = setTimeout(uncover, PATIENCE_MS, html);
  });
  return () => {
    clearTimeout(timer);
    stop();
  };
}
