// Writing rich text, with the engine that does it.
import "app/text/editor/fx";
import "components/slides/block/text/editable/writing";
