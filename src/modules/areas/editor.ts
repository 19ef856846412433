// Operations on a deck, the canvas and the bars around it.
import "app/editor/canvas/fx";
import "app/editor/canvas/subs";
import "components/editor/operations";
import "app/editor/operations/fx";
import "app/text/editor/subs";
import "app/text/writing/early-keys";
import "app/editor/slides/fx";
import "app/editor/slides/subs";
import "app/editor/slide-navigation/fx";
import "components/editor/page/routes";
import "app/editor/design-panel/fx";
import "app/editor/design-panel/subs";
import "app/editor/inline-editor/subs";
import "app/editor/operations/fx";
import "app/editor/option-panels/fx";
import "app/editor/option-panels/subs";
import "app/text/styles/subs";
