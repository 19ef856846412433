/*
 * Holds the wording of the colour picker, which other code gets by key through `t`.
 */
import { translator } from "app/services/l10n";

/**
 * The keys are used as literals elsewhere, as "color/dropper-failed" is for the alert, so renaming
 * one means changing its callers too. `{number}` is a placeholder and has to stay in the wording
 * of "color/series".
 */
export const t = translator({
  "color/theme": "Colours of the style",
  "color/custom": "Your colours",
  "color/auto": "Automatic",
  "color/add": "Mix a colour",
  "color/no-fill": "Transparent fill",
  "color/text": "Text colour",
  "color/series": "Colour {number}",
  "color/hex": "Hex",
  "color/r": "Red",
  "color/g": "Green",
  "color/b": "Blue",
  "color/dropper": "Pick from the screen",
  "color/dropper-missing": "Colours can’t be picked from the screen here",
  "color/dropper-missing-browser": "This browser has no eye-dropper. The desktop application has one.",
  "color/dropper-missing-desktop": "This system doesn’t let Ostrel read the screen. Paste the colour’s code instead.",
  "color/dropper-help": "Learn more",
  "color/dropper-failed": "The colour couldn’t be picked from the screen. Try again, or paste its code.",
});
