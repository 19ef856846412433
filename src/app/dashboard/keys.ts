import { pageContext } from "app/frame/page/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { AppState } from "app/state";
import type { RouteName } from "lib/router";

/** Pages that stand in the dashboard's place. */
const OTHERS: readonly (RouteName | undefined)[] = ["invite-members", "app-error"];

/** The dashboard's single keys are bound on every page, but mean something only on its own. Others have a `source`. */
export function isStrayKey(db: AppState, details: TrackingDetails | undefined): boolean {
  if (details?.via !== "keyboard") return false;
  const context = pageContext(db.route);
  // A slip of the hand must not end a talk.
  if (context === "player") return true;
  return details.source === undefined && (OTHERS.includes(db.route?.name) || context !== "workspace");
}
