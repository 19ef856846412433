import { chart } from "app/l10n/texts/chart";
import { common } from "app/l10n/texts/common";
import { errors } from "app/l10n/texts/errors";
import { frame } from "app/l10n/texts/frame";
import { kit } from "app/l10n/texts/kit";
import { menus } from "app/l10n/texts/menus";
import { onboarding } from "app/l10n/texts/onboarding";
import { session } from "app/l10n/texts/session";
import { slides } from "app/l10n/texts/slides";
import { sync } from "app/l10n/texts/sync";
import { workspace } from "app/l10n/texts/workspace";

/**
 * Every text that people see. "{name}" stands for a parameter; where the words depend on one, as with plurals,
 * the text is a function of its parameters.
 */
export const table = {
  ...chart,
  ...common,
  ...onboarding,
  ...workspace,
  ...sync,
  ...session,
  ...errors,
  ...frame,
  ...menus,
  ...slides,
  ...kit,
} as const;
