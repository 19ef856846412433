// Where presentations and folders lie, and all that changes it. The dashboard and the editor's menus both use it.
import "app/dashboard/subs";
import "app/dashboard/folders/fx";
import "app/dashboard/moves/fx";
import "app/dashboard/presentations/fx";
import "app/dashboard/trash/subs";
import "app/dashboard/page/fx";
import "app/dashboard/preferences/fx";
import "app/dashboard/preferences/subscriptions";
import "app/dashboard/workspace/leaving";
import "app/dashboard/workspace/people";
import "components/dashboard/alerts";
