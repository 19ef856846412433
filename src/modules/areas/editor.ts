// Operations on a deck, the canvas and the bars around it.
import "app/editor/operations/fx";
