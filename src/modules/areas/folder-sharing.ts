// Who is in a private folder.
import "modules/areas/filing";
import "app/sharing/folders/fx";
import { registerView } from "components/frame/registered-views/views";
import { ShareFolderModal } from "components/sharing/folder/views";

registerView("share-folder", ShareFolderModal);
