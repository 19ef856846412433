/*
 * Holds the texts of the insert buttons.
 */
import { translator } from "app/services/l10n";

/**
 * The buttons build their keys from an insertion's kind, so each kind needs both a plain key for
 * the title and one ending in -hint for the tooltip.
 */
export const t = translator({
  "insert/text": "Text",
  "insert/text-hint": "Add text",
  "insert/image": "Image",
  "insert/image-hint": "Add an image or a video",
  "insert/shape": "Shape",
  "insert/shape-hint": "Add a shape or a line",
  "insert/sticker": "Sticker",
  "insert/sticker-hint": "Add a sticker",
  "insert/chart": "Chart",
  "insert/chart-hint": "Add a chart",
  "insert/table": "Table",
  "insert/table-hint": "Add a table",
  "insert/embed": "Embed",
  "insert/embed-hint": "Embed a web page",
  "insert/record": "Record",
  "insert/record-hint": "Record yourself on this slide",
});
