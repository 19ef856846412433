// Applying, sharing and editing presentation styles.
import "app/text/styles/editor-fx";
import "app/text/styles/fx";
import "app/text/styles/subs";
