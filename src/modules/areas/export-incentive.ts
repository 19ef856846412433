// A link is offered in place of the next exported file.
import { registerView } from "components/frame/registered-views/views";
import { ExportIncentiveHost } from "components/import-export/export-incentive/views";

registerView("export-incentive", ExportIncentiveHost);
