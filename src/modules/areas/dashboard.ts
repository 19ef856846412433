// Folders, cards and the workspace around them.
import "modules/areas/filing";
import "components/dashboard/page/routes";
