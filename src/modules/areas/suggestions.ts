// Layout ideas for the slide being edited.
import "modules/areas/templates";
import "app/editor/suggestions/fx";
import "components/editor/suggestions/views";
