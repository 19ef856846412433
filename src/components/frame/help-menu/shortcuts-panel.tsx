/*
 * Lists the keyboard shortcuts that can be used where the user is now, grouped by section and
 * searchable. The catalogue goes through withPageCatalogue, then useWorking filters it, and List
 * searches what is left. The query is kept in the store rather than in the view.
 */
import { isAvailable } from "app/frame/available";
import { type Shortcut, shortcutCatalogue } from "app/frame/shortcuts";
import { withPageCatalogue } from "app/frame/shortcuts/dom";
import { t } from "app/services/l10n";
import { ShortcutKeys } from "components/frame/shortcuts/views";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { List } from "components/kit/controls/list/views";
import { entry } from "lib/config";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const NotFound: View = () => (
  <div className="shortcuts-not-found">
    <p>{t("shortcuts/not-found")}</p>
    {useSub("support-chat/available") ? (
      <Button className="action" onClick={() => dispatchSync(["support/contact"])}>
        {t("shortcuts/suggest")}
      </Button>
    ) : (
      <Link href={`mailto:${entry("support-email")}`} target="_blank">
        {t("shortcuts/suggest")}
      </Link>
    )}
  </div>
);

const row = ({ label, keys }: Shortcut) => (
  <div className="shortcuts-panel-row">
    <span>{label}</span>
    <ShortcutKeys keys={keys} />
  </div>
);

/**
 * Calls hooks, so it has to run unconditionally during render.
 */
function useWorking(shortcuts: readonly Shortcut[]): readonly Shortcut[] {
  const inWorkspace = useSub("page/context") === "workspace";
  // "workspace" and "presentation" are opposites: any context but "workspace" counts as a
  // presentation. Without a current workspace, "own-workspace" is false, because undefined isn't
  // false.
  const isHere = {
    desktop: entry("desktop-app"),
    workspace: inWorkspace,
    presentation: !inWorkspace,
    "own-workspace": useSub("workspace/current")?.guest === false,
  };
  // All the places in `only` must apply: ["desktop", "workspace"] hides a shortcut in a browser
  // even when a workspace is shown. A shortcut without `only` passes, since `every` is true for an
  // empty list, and then only its event decides.
  return shortcuts.filter(({ only = [], event }) => only.every((place) => isHere[place]) && isAvailable(event));
}

export const ShortcutsPanel: View = () => (
  <div className="shortcuts-panel" data-test-id="shortcuts-panel">
    <div className="shortcuts-panel-header">
      <h2>{t("shortcuts/title")}</h2>
      <IconButton
        name="revoke"
        className="shortcuts-panel-cancel small"
        aria-label={t("common/close")}
        onClick={() => dispatch(["popover/close"])}
      />
    </div>
    <List
      className="shortcuts-panel-list"
      items={useWorking(withPageCatalogue(shortcutCatalogue))}
      id={({ label }) => label}
      itemView={row}
      section={({ section }) => section}
      highlightMode="none"
      search={{
        keys: ["label", "section", "keys"],
        placeholder: t("shortcuts/find"),
        value: useSub("shortcuts-panel/query"),
        // The field shows the value from the store, so the store has to follow each keystroke at
        // once; a late value could make the caret jump.
        onChange: (query) => dispatchSync(["shortcuts-panel/set-query", query]),
      }}
      empty={<NotFound />}
      footer={<p className="shortcuts-panel-footer">{t("shortcuts/footer")}</p>}
    />
  </div>
);
