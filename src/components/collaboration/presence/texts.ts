/*
 * Holds the English texts of the presence views, with `{name}` and `{count}` filled in by the
 * caller.
 */
import { translator } from "app/services/l10n";

export const t = translator({
  "presence/you": "You ({name})",
  "presence/here": "Who is here",
  "presence/more": "{count} more people",
  "presence/also-here": "Also here",
  "presence/following": "Following",
  "presence/follow": "Follow",
  "presence/stop-following": "Stop following",
});
