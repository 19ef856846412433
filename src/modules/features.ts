// Every file that registers events, effects or subscriptions.
import "store/timers";
