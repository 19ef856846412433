// The dialog that makes a font family of files; the library and every font picker open it.
import "app/dashboard/library/font-upload";
import "app/slides/fonts/fx";
import { FontUploadModal } from "components/dashboard/library/fonts/views";
import { registerView } from "components/frame/registered-views/views";

registerView("font-upload", FontUploadModal);
