/*
 * Supplies the folder picker's texts; `{label}` is filled in by the caller.
 */
import { translator } from "app/services/l10n";

export const t = translator({
  "picker/current": "{label} (current place)",
  "picker/view-only": "You can only view this folder.",
  "picker/choose": "Choose a place",
});
