// Outlines, and the presentations made from them.
import "app/text/outline/fx";
import "components/text/outline/alerts";
import "components/text/outline/preview";
