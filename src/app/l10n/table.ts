import { chart } from "app/l10n/texts/chart";
import { common } from "app/l10n/texts/common";
import { errors } from "app/l10n/texts/errors";
import { frame } from "app/l10n/texts/frame";
import { kit } from "app/l10n/texts/kit";
import { menus } from "app/l10n/texts/menus";
import { session } from "app/l10n/texts/session";
import { slides } from "app/l10n/texts/slides";
import { sync } from "app/l10n/texts/sync";

/**
 * Every text that people see. "{name}" stands for a parameter; where the words depend on one, as with plurals,
 * the text is a function of its parameters.
 */
export const table = {
  ...chart,
  ...common,
  ...sync,
  ...session,
  ...errors,
  ...frame,
  ...menus,
  ...slides,
  ...kit,
} as const;
