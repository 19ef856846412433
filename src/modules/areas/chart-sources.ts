// Where the data of charts come from: files, the clipboard and outside services.
import "modules/areas/charts";
import "app/data/importer/fx";
import "app/data/sources/fx";
import "components/data/chart-popover/alerts";
import { SpreadsheetPickerModal } from "components/data/chart-popover/spreadsheet-picker";
import { ChartPopoverModal } from "components/data/chart-popover/views";
import { ImporterModal } from "components/data/spreadsheet-importer/views";
import { registerView } from "components/frame/registered-views/views";

registerView("chart-popover", ChartPopoverModal);
registerView("google/picker", SpreadsheetPickerModal);
registerView("spreadsheet-importer", ImporterModal);
