// The dialog of the PowerPoint import. What reads a file is fetched with the first one.
import "app/import-export/importer/fx";
import "components/import-export/importer/alerts";
import { registerView } from "components/frame/registered-views/views";
import { ImportPptxModal } from "components/import-export/importer/views";

registerView("pptx-importer", ImportPptxModal);
