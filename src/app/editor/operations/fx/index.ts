import "app/editor/operations/fx/attributes";
import "app/editor/operations/fx/inserting";
