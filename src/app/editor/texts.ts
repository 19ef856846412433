/*
 * Gives the wording of a slide's status by key.
 */
import { translator } from "app/services/l10n";

export const t = translator({
  "slide-status/none": "No status",
  "slide-status/todo": "To do",
  "slide-status/in-progress": "In progress",
  "slide-status/done": "Done",
});
