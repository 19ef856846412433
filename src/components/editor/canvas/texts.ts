/*
 * Holds the wording of the canvas by key and gives the lookup for it; a name in braces, as in
 * "Slide {number}", marks the place of a value that comes with the key.
 */
import { translator } from "app/services/l10n";

export const t = translator({
  "canvas/label": "Slide",
  "canvas/resize": "Resize: {side}",
  "canvas/line-start": "Start of the line",
  "canvas/line-end": "End of the line",
  "canvas/rotate": "Drag to rotate",
  "canvas/swap": "Drag to swap",
  "canvas/stop-following": "Click to stop following",
  "canvas/somebody": "Anonymous",
  "canvas/open-link": "Open the link",
  "canvas/slide-number": "Slide {number}",
  "canvas/slide-skipped": "Skipped slide",
  "canvas/slide-deleted": "Deleted slide",
  "canvas/embed-address": "Paste a link",
  "canvas/embed-submit": "Embed",
  "canvas/embed-invalid": "Start it with “https://”",
});
