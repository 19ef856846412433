import "app/editor/canvas/subs/canvas";
import "app/editor/canvas/subs/drawing";
import "app/editor/canvas/subs/presence";
import "app/editor/canvas/subs/selection";
