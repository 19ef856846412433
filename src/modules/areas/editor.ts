// Operations on a deck, the canvas and the bars around it.
import "app/editor/canvas/fx";
import "app/editor/canvas/subs";
import "components/editor/operations";
