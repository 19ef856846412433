// Operations on a deck, the canvas and the bars around it.
import "app/editor/canvas/fx";
import "app/editor/canvas/subs";
import "components/editor/operations";
import "app/editor/operations/fx";
import "app/text/editor/subs";
import "app/text/writing/early-keys";
