/*
 * Registers the messages of a PDF download with the translator; two of them take a filename.
 */
import { translator } from "app/services/l10n";

export const t = translator({
  "download/pending": "Preparing “{filename}”",
  "download/loading": "Downloading “{filename}”",
  "download/saved": "Your PDF is saved",
  "download/failed": "The PDF couldn’t be made",
  "download/dismiss": "Dismiss",
  "pdf/needs-account": "Log in to export a PDF.",
});
