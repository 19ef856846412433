import { chart } from "app/services/l10n/texts/chart";
import { common } from "app/services/l10n/texts/common";
import { errors } from "app/services/l10n/texts/errors";
import { frame } from "app/services/l10n/texts/frame";
import { kit } from "app/services/l10n/texts/kit";
import { menus } from "app/services/l10n/texts/menus";
import { session } from "app/services/l10n/texts/session";
import { slides } from "app/services/l10n/texts/slides";
import { sync } from "app/services/l10n/texts/sync";
import { workspace } from "app/services/l10n/texts/workspace";

/**
 * Every text that people see. "{name}" stands for a parameter; where the words depend on one, as with plurals,
 * the text is a function of its parameters.
 */
export const table = {
  ...chart,
  ...common,
  ...workspace,
  ...sync,
  ...session,
  ...errors,
  ...frame,
  ...menus,
  ...slides,
  ...kit,
} as const;
