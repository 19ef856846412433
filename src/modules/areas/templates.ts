// Loading, making, using and publishing templates.
import "modules/areas/filing";
import "app/templates/fx";
