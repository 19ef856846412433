import { useBeforeLeaving } from "headless/leaving";
import { useEventCallback } from "headless/refs";
import type { RichTextHtml } from "model/types";
import { useMemo } from "react";

const SAVE_EVERY_MS = 300;

function textSaver(save: (html: RichTextHtml) => void) {
  let unsaved: RichTextHtml | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let savedSize: string | undefined;

  function flush(): void {
    clearTimeout(timer);
    if (unsaved !== undefined) save(unsaved);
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
export function useTextSaver(save: (html: RichTextHtml) => void) {
  const latest = useEventCallback(save);
  const saver = useMemo(() => textSaver(latest), [latest]);
  useBeforeLeaving(saver.flush);
  return saver;
}
