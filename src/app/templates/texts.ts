/*
 * Holds the wording of the template messages under keys and hands it to `translator`; other
 * modules call the result with a key to get the text.
 */
import { translator } from "app/services/l10n";

/**
 * Callers pass these keys as literals, so a renamed key has to change with them. The braces in
 * "templates/left-as-draft" mark where a name goes, and a reworded text must keep them.
 */
export const t = translator({
  "templates/all": "All templates",
  "templates/all-description": "Every template of the gallery. All of them can be changed in any way.",
  "templates/not-used": "The presentation couldn’t be made. Check your connection and try again.",
  "templates/not-used-gone": "This template no longer exists. Choose another one.",
  "templates/place-gone": "That folder is gone, or you may add nothing to it. Choose another place.",
  "templates/not-saved": "The template couldn’t be saved. Check your connection and try again.",
  "templates/too-large": "The template couldn’t be saved: it is too large. Remove some slides and try again.",
  "templates/left-as-draft": "“{name}” was saved as a draft. Open it from the library to publish it.",
  "templates/not-published":
    "The template wasn’t published. Your changes are safe; check your connection and try again.",
  "templates/not-allowed": "Only its maker and the workspace’s admins may publish this template.",
  "templates/no-slides": "This template couldn’t be loaded. Check your connection and try again.",
});
