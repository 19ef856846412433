// Recording a narration.
import "modules/areas/editor";
import "modules/areas/talk";
import "app/media/clip/events";
import "components/media/clip/alerts";
import { registerView } from "components/frame/registered-views/views";
import { RecordingOverlay, StudioNoticeDialog } from "components/media/clip/views";

// The overlay and the notice are two views, so that the notice can be shown without the overlay
// being mounted.
registerView("recording-overlay", RecordingOverlay);
registerView("studio-notice", StudioNoticeDialog);
