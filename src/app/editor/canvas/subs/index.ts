import "app/editor/canvas/subs/canvas";
import "app/editor/canvas/subs/selection";
