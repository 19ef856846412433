import { useBeforeLeaving } from "headless/leaving";
import { useEventCallback } from "headless/refs";
import type { RichTextHtml } from "model/types";
import { useMemo } from "react";

const SAVE_EVERY_MS = 500;

/** `keepsRoom`: the text takes as much as when it was saved last. */
type Save<Text> = (text: Text, keepsRoom: boolean) => void;

function textSaver<Text extends string>(save: Save<Text>) {
  let unsaved: Text | undefined;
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
  function change(text: Text, newSize: string, stored = saved): void {
    // The room is another by now when somebody else has written, too.
    if (stored !== saved) savedSize = undefined;
    [unsaved, size] = [text, newSize];
    if (size === savedSize) timer ??= setTimeout(flush, SAVE_EVERY_MS);
    else flush();
  }
  return { change, flush };
}

/** Each save stores and sends the whole text, so keys in a row share one. */
export function useTextSaver<Text extends string = RichTextHtml>(save: Save<Text>) {
  const latest = useEventCallback(save);
  const saver = useMemo(() => textSaver(latest), [latest]);
  useBeforeLeaving(saver.flush);
  return saver;
}
