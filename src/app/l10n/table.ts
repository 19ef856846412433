import { common } from "app/l10n/texts/common";
import { kit } from "app/l10n/texts/kit";

/**
 * Every text that people see. "{name}" stands for a parameter; where the words depend on one, as with plurals,
 * the text is a function of its parameters.
 */
export const table = {
  ...common,
  ...kit,
} as const;
