// What the editor shows only when it is asked for. Fetched ahead, it is there when the network isn't.
import "components/data/chart-popover/views";
import "components/data/charts";
import "components/data/tables";
import "components/editor/color-picker/content";
import "components/editor/design-panel/selection";
import "components/editor/embed-popover/views";
import "components/editor/inline-editor/selection";
import "components/editor/insert-popovers/shapes";
import "components/editor/insert-popovers/stickers";
import "components/editor/insert-popovers/table-size";
import "components/editor/theme-panel/views";
import "components/frame/help-menu/shortcuts-panel";
import "components/media/picker/views";
import "components/sharing/dialog/views";
import "components/templates/slide-picker/views";
import "components/text/notes/views";
import "components/text/outline/views";
