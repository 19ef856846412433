import "app/editor/canvas/fx/drops";
import "app/editor/canvas/fx/gestures";
import "app/editor/canvas/fx/links";
import "app/editor/canvas/fx/placement";
import "app/editor/canvas/fx/selection";
import "app/editor/canvas/fx/swaps";
