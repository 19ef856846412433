// Every file that registers events, effects or subscriptions.
import "store/timers";
import "app/analytics/fx";
import "app/logging/fx";
