/*
 * Builds the palette's list of flags from the state: the local ones, which are toggled by name,
 * then the registered ones, whose event sets an override.
 */
import type { QuickMenuEntry, QuickMenuList } from "app/frame/quick-menu/core";
import { devFlags } from "app/services/dev-flags";
import { flagDefinitions } from "app/services/feature-flags/definitions";
import { t } from "app/services/l10n";
import type { AppState } from "app/state";

/**
 * The palette stays open, so that several flags can be switched in a row.
 */
function toggle(on: boolean): Pick<QuickMenuEntry, "action" | "iconText" | "keepOpen"> {
  return { action: t(on ? "palette/flag-on" : "palette/flag-off"), iconText: on ? "✔" : "", keepOpen: true };
}

/** Every flag with a switch. */
export function featureFlagList(state: AppState): QuickMenuList {
  const local = devFlags.map(
    ({ name, label, status }): QuickMenuEntry => ({
      ...toggle(state.devFlags[name] === true),
      id: ["dev-flag", name],
      label,
      status: status === "deprecated" ? "do-not-use" : status,
      event: ["dev-flags/toggle", name],
    }),
  );
  const registered = flagDefinitions.map(({ name, title, status, team }): QuickMenuEntry => {
    // A flag without a merged value counts as off, and its event then carries `true`.
    const on = state.featureFlags.merged[name]?.enabled === true;
    return {
      ...toggle(on),
      id: name,
      label: title,
      status,
      shortcut: team.icon,
      event: ["feature-flags/set-override", name, !on],
    };
  });
  // `toReversed` copies, so `devFlags` keeps its order while its last flag shows first.
  return { commands: [...local.toReversed(), ...registered], placeholder: t("palette/find-flag") };
}
