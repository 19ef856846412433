import type { AppState } from "app/state";
import { redo, undo } from "app/text/editor/plugins/shared-undo";
import { beforeUndo, isUndoneInText, redoStackOf } from "app/text/writing/undone";
import type { Command } from "prosemirror-state";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";

const via = { via: "keyboard" } as const;

/** Undo goes through what was written here, and on through what was done to the presentation before or meanwhile. */
export function historyKeys(flush: () => void) {
  /** `toTell`: the event after the text's own turn; nothing when it isn't. */
  const whenSaved =
    (
      own: Command,
      event: "history/undo" | "history/redo",
      toTell: (state: AppState) => AppEvent | undefined,
    ): Command =>
    (_state, _dispatch, view) => {
      flush();
      queueMicrotask(() => {
        if (!view || view.isDestroyed) return;
        const told = toTell(getState());
        if (!told || !own(view.state, view.dispatch)) return dispatch([event, via]);
        flush();
        queueMicrotask(() => dispatch(told));
      });
      return true;
    };
  const again = whenSaved(redo, "history/redo", (state) =>
    isUndoneInText(state) ? ["text-editor/redone", redoStackOf(state)] : undefined,
  );
  const back = whenSaved(undo, "history/undo", (state) => {
    const before = beforeUndo(state);
    return before && ["text-editor/undone", before];
  });
  return { "Mod-z": back, "Mod-y": again, "Mod-Shift-z": again };
}
