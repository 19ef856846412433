import { useBeforeLeaving } from "headless/leaving";
import type { BlockId, RichTextHtml } from "model/types";
import { useMemo } from "react";
import { dispatch } from "store/events";

const SAVE_EVERY_MS = 300;

function textSaver(id: BlockId) {
  let unsaved: RichTextHtml | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let savedSize: string | undefined;

  function flush(): void {
    clearTimeout(timer);
    if (unsaved !== undefined) dispatch(["text-editor/save-text", id, unsaved]);
    [unsaved, timer] = [undefined, undefined];
  }

  /** A text that takes other room than before is saved at once, since its frame and the texts below follow it. */
  function change(html: RichTextHtml, size: string): void {
    unsaved = html;
    if (size === savedSize) timer ??= setTimeout(flush, SAVE_EVERY_MS);
    else flush();
    savedSize = size;
  }
  return { change, flush };
}

/** Each save stores and sends the whole text, so keys in a row share one. */
export function useTextSaver(id: BlockId) {
  const saver = useMemo(() => textSaver(id), [id]);
  useBeforeLeaving(saver.flush);
  return saver;
}
