// The writer of PowerPoint files.
import "app/slides/fonts/subs";
import "app/import-export/pptx-exporter/fx";
import "components/import-export/pptx-exporter/alerts";
