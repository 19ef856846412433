// Files that the backend makes, and the notices of how they get on.
import "app/import-export/downloads/queue";
import "components/import-export/downloads/alerts";
