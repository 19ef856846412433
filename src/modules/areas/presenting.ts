// What plays and shows a deck, for visitors too: it must bring nothing of editor or dashboard.
import "app/presenting/fx";
import "app/presenting/subs";
import "components/presenting/public-routes";
import "app/sharing/presentation-analytics/viewing";
