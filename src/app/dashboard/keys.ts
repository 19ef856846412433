import { pageContext } from "app/frame/page/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { AppState } from "app/state";

/** The dashboard's single keys are bound on every page, but mean something only on its own. */
export function isStrayKey(db: AppState, details: TrackingDetails | undefined): boolean {
  const isBusy = db.route?.name === "invite-members";
  return (
    details?.via === "keyboard" && details.source === undefined && (isBusy || pageContext(db.route) !== "workspace")
  );
}
