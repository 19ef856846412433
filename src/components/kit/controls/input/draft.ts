import { useBeforeLeaving } from "headless/leaving";
import { useWindow } from "headless/window";
import { useMemo, useRef, useState } from "react";

/**
 * What a control shows while its value is on its way. The way to report it is kept with it, so it reaches what was
 * being edited even when the control has been handed to something else since, or goes away.
 */
export function useDraft<Draft>() {
  const view = useWindow();
  const [draft, setDraft] = useState<Draft>();
  const pending = useRef<{ readonly report: () => void; readonly timer?: number }>(undefined);
  const actions = useMemo(() => {
    function discard(): void {
      view.clearTimeout(pending.current?.timer);
      pending.current = undefined;
      setDraft(undefined);
    }
    function settle(): void {
      const due = pending.current;
      discard();
      due?.report();
    }
    /** Until it is settled, with `ms` at the latest after that time. */
    function hold(next: Draft, report: () => void, ms?: number): void {
      view.clearTimeout(pending.current?.timer);
      pending.current = { report, timer: ms === undefined ? undefined : view.setTimeout(settle, ms) };
      setDraft(next);
    }
    return { hold, settle, discard };
  }, [view]);
  useBeforeLeaving(actions.settle);
  return { draft, ...actions };
}
