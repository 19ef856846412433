// Every file that registers events, effects or subscriptions.
import "store/timers";
import "app/analytics/fx";
import "app/logging/fx";
import "app/alerts/fx";
import "app/dialogs/fx";
import "app/error-page/fx";
import "app/menu/fx";
import "app/shortcuts/fx";
import "app/support-chat/fx";
import "app/tabs/fx";
import "app/update/fx";
import "app/window/fx";
import "app/window/subs";
import "app/workspace-overview/subs";
