// The workspace's templates, fonts, images and videos, and the uploads on their way there.
import "modules/areas/dashboard";
import "app/dashboard/library/fx";
import "app/dashboard/library/subs";
import "app/dashboard/library/transfers";
import "app/dashboard/library/uploads";
import { RunningUploadsGuard, UploadModal } from "components/dashboard/library/uploads";
import { LibraryRoute } from "components/dashboard/library/views";
import { inFrame } from "components/dashboard/page/routes";
import { registerRouteViews } from "components/frame/page/route-view";
import { registerView } from "components/frame/registered-views/views";

/**
 * Built once, when the module loads, and shared by both routes below. LibraryRoute gets no props,
 * so it has to find out by other means whether the list or the details are open.
 */
const page = inFrame(<LibraryRoute />);

registerRouteViews({ library: page, "library-details": page });
registerView("library-upload-modal", UploadModal);
// Registered apart from the modal, so the guard doesn't depend on the modal being mounted.
registerView("library-uploads-guard", RunningUploadsGuard);
