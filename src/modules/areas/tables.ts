// Writing in tables, and choosing and changing their cells.
import "modules/areas/text";
import "app/data/table/fx";
import "app/data/table/losses";
import "app/data/table/subs";
import "components/data/tables";
