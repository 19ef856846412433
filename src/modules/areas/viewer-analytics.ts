// Who has looked at a presentation: the modal, and the older one.
import "modules/areas/sharing";
import "app/sharing/presentation-analytics/fx";
import { registerView } from "components/frame/registered-views/views";
import { ViewsModal } from "components/sharing/presentation-analytics/older/views";
import { AnalyticsModal } from "components/sharing/presentation-analytics/views";

registerView("presentation-analytics-modal", AnalyticsModal);
registerView("presentation-analytics", ViewsModal);
