// The share dialog of a presentation, with its links for people and for everybody.
import "modules/areas/filing";
import "app/sharing/subs";
import "app/sharing/links/fx";
import "app/sharing/links/public";
import "app/sharing/managed-links/fx";
import "app/sharing/presentation-analytics/views-lists";
import "components/sharing/dialog/alerts";
import "components/sharing/dialog/views";
import { registerView } from "components/frame/registered-views/views";
import { ManagedLinkModal } from "components/sharing/managed-links/views";

registerView("managed-link-modal", ManagedLinkModal);
