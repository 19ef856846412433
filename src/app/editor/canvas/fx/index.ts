import "app/editor/canvas/fx/selection";
