// Notifications.
import "components/collaboration/notifications/alerts";
import { watchInbox } from "app/collaboration/notifications/fx";
import { registerView } from "components/frame/registered-views/views";
import { useEffect } from "react";

// The empty list starts the watch on mounting, not on each render; the view itself draws nothing.
registerView("inbox-watch", () => {
  useEffect(watchInbox, []);
  return null;
});
