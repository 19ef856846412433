import "app/editor/operations/fx/arranging";
import "app/editor/operations/fx/attributes";
import "app/editor/operations/fx/grouping";
import "app/editor/operations/fx/inserting";
import "app/editor/operations/fx/nudging";
import "app/editor/operations/fx/others";
import "app/editor/operations/kept-room";
import "app/editor/operations/subs";
