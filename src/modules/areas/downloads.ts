// Files that the backend makes, and the notices of how they get on.
import "app/import-export/downloads/queue";
import { registerView } from "components/frame/registered-views/views";
import { Downloads } from "components/import-export/downloads/views";

registerView("downloads", Downloads);
