// Templates' slides and layouts, to add to the open presentation.
import "modules/areas/templates";
import "components/templates/slide-picker/views";
