// Uploading and finding pictures and videos, and the pages that slides show.
import "modules/areas/editor";
import "app/editor/operations/fx/embeds";
import "app/editor/operations/fx/images";
import "app/editor/operations/fx/pictures";
import "app/editor/operations/fx/proportions";
import "app/media/asset/events";
import "app/media/picker/fx";
import "app/media/search/fx";
import "app/media/video/events";
import { registerView } from "components/frame/registered-views/views";
import { MediaPickerModal } from "components/media/picker/views";
import { VideoUploads } from "components/media/uploads/views";

// The same name stands without a slash in this area's list in "modules/features", so a new name
// has to be set in both places.
registerView("media-picker", MediaPickerModal);
// Separate from the picker, so it can be mounted without it.
registerView("video-uploads", VideoUploads);
