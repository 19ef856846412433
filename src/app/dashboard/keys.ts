import { pageContext } from "app/frame/page/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { AppState } from "app/state";

/** The dashboard's single keys are bound on every page, but mean something only on its own. Others have a `source`. */
export function isStrayKey(db: AppState, details: TrackingDetails | undefined): boolean {
  if (details?.via !== "keyboard") return false;
  const context = pageContext(db.route);
  // A slip of the hand must not end a talk.
  if (context === "player") return true;
  return details.source === undefined && (db.route?.name === "invite-members" || context !== "workspace");
}
