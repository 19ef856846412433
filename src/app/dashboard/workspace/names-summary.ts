import { t } from "app/services/l10n";
import { normalizeTitle } from "lib/text/format";

const LIMIT = 30;

/** Names in at most 30 characters, the rest counted; a single name whole; nothing for none. */
export function workspaceNamesSummary(names: readonly string[]): string | undefined {
  const [first] = names;
  if (first === undefined) return undefined;
  if (names.length === 1) return normalizeTitle(first);
  const fitting = names.findIndex((_, index) => names.slice(0, index + 1).join(", ").length >= LIMIT);
  if (fitting < 0) return names.join(", ");
  const shown = fitting === 0 ? [normalizeTitle(first)] : names.slice(0, fitting);
  return t("frame/workspace-names", {
    workspaces_list: shown.join(", "),
    rest_workspaces_count: names.length - shown.length,
  });
}
