// The threads and their editor, which have to open without a network too.
import "modules/areas/comments";
import "components/collaboration/comments/views";
