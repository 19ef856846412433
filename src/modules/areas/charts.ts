// The options of charts, and the workbench for their data.
import "app/data/chart/fx";
import "components/data/charts";
