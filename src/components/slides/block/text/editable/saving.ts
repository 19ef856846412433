import { useBeforeLeaving } from "headless/leaving";
import { useEventCallback } from "headless/refs";
import type { RichTextHtml } from "model/types";
import { useMemo } from "react";

const SAVE_EVERY_MS = 500;

/** `keepsRoom`: the text takes as much as when it was saved last. */
type Save = (html: RichTextHtml, keepsRoom: boolean) => void;

function textSaver(save: Save) {
  let unsaved: RichTextHtml | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let [size, savedSize, saved]: (string | undefined)[] = [];

  function flush(): void {
    clearTimeout(timer);
    if (unsaved !== undefined) {
      save(unsaved, size === savedSize);
      [saved, savedSize] = [unsaved, size];
    }
    [unsaved, timer] = [undefined, undefined];
  }

  /** A text that takes other room than before is saved at once, since its frame and the texts below follow it. */
  function change(html: RichTextHtml, newSize: string, stored = saved): void {
    // The room is another by now when somebody else has written, too.
    if (stored !== saved) savedSize = undefined;
    [unsaved, size] = [html, newSize];
    if (size === savedSize) timer ??= setTimeout(flush, SAVE_EVERY_MS);
    else flush();
  }
  return { change, flush };
}

/** Each save stores and sends the whole text, so keys in a row share one. */
export function useTextSaver(save: Save) {
  const latest = useEventCallback(save);
  const saver = useMemo(() => textSaver(latest), [latest]);
  useBeforeLeaving(saver.flush);
  return saver;
}
