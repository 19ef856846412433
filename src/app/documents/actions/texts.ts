/*
 * Holds the texts for duplicating and creating presentations; the argument fills {name}, so
 * "Plans" gives "Copy of Plans".
 */
import { translator } from "app/services/l10n";

export const t = translator({
  "documents/copy-title": "Copy of {name}",
  "documents/duplicate-failed": "The presentation couldn’t be duplicated. Check your connection and try again.",
  "documents/create-failed": "The presentation couldn’t be made. Try again.",
  "documents/too-large": "The presentation is too large to be stored. Make it in several parts.",
});
