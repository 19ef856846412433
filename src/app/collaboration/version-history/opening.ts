/*
 * Opens the version history, starting the time measures before the dispatch so that the opening
 * itself is counted.
 */
import { startMeasure } from "app/services/performance";
import type { VersionHistoryTab } from "components/collaboration/version-history/views";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

/** Measures the time until its frame shows, until the backend has answered, and until the entries show. */
export function openVersionHistory(tab: VersionHistoryTab, source: string): void {
  const data = {
    tab,
    source,
    documentId: readSub("document/current-id"),
    slideCount: readSub("document/slide-ids").length,
  };
  // A function, so `seqId` is read when it is called; `data` holds what was true at opening.
  const contextFn = () => ({ transactionCount: getState().document?.seqId });
  // Each end gets a measure of its own, all with the same start.
  for (const end of ["history-opened", "history-loaded", "history-shown"] as const) {
    startMeasure(`measure/version-${end}`, end, { data, contextFn });
  }
  dispatch(["modal/open", "version-history", { tab, source }]);
  dispatch(["analytics/track-event", "version-history/opened", { tab, source }]);
}
