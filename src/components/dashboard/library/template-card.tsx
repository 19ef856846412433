/*
 * Draws a template's card in the library, with its thumbnail, its name and, for those who may
 * manage it, a menu. Much depends on whether the template is published: a click on the preview
 * then opens its details, while a draft opens as a document, and only a published one can be used
 * from the menu. The name's field and the menu's rename item meet in the store, where the id of
 * the document being renamed is held.
 */
import type { DashboardEntry } from "app/dashboard/core";
import { canTakeEntry } from "app/dashboard/trash/core";
import type { MenuItem } from "app/frame/menu/core";
import { canOpenExternally } from "app/services/platform";
import { Thumbnail } from "components/dashboard/cards/thumbnail";
import { dotted } from "components/dashboard/library/pieces";
import { t } from "components/dashboard/library/texts";
import { COPIES, DESTROYS, menuItem, OptionsMenu } from "components/dashboard/menus";
import { t as dashboardText } from "components/dashboard/texts";
import { EditableLabel } from "components/kit/controls/editable-label/views";
import { Card } from "components/kit/display/card/views";
import { entry as config } from "lib/config";
import { formatDate } from "lib/time";
import type { DocumentId } from "model/types";
import { dispatch, dispatchSync } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Both go along with events to tell where an act began: on the card itself or in its menu.
 */
const fromCard = { source: "library", via: "click" } as const;
const fromMenu = { source: "library", via: "menu" } as const;

function templateMenu(documentId: DocumentId, published: boolean, edit: AppEvent): readonly MenuItem[] {
  // The library is no place for a presentation: it goes to the top of the workspace.
  const use: AppEvent = [
    "document/create-from-template",
    { templateId: documentId, tracking: fromMenu, origin: "library" },
  ];
  // Names the other side: the desktop app offers the browser, and the browser offers the app.
  const externally = dashboardText(config("desktop-app") ? "card/open-in-browser" : "card/open-in-app");
  // Items that don't apply are false at first, and the filter takes them out without changing the
  // order. A draft that can't be opened externally is left with five of the seven.
  return [
    published && menuItem(t("library/use-template"), "plus-bold", use, { itemClass: ["action"] }),
    menuItem(t("library/rename"), "rename", ["document/start-renaming", documentId]),
    menuItem(t("library/edit"), "edit", edit),
    menuItem(t("library/duplicate"), "duplicate", ["document/duplicate", { documentId }, fromMenu]),
    menuItem(t("library/copy-link"), "link", ["document/copy-link", documentId], COPIES),
    canOpenExternally() && menuItem(externally, "arrow-next", ["dashboard/open-externally", documentId]),
    menuItem(t("library/delete"), "trash", ["dashboard/request-delete-document", documentId, fromMenu], DESTROYS),
  ].filter((item) => item !== false);
}

export const TemplateCard: View<{ entry: DashboardEntry; width: number; distant: boolean }> = (props) => {
  const { entry, width, distant } = props;
  const { documentId, createdAt } = entry;
  // A name of nothing but spaces counts as none. The replacement is also what the field starts
  // from when such a template is renamed.
  const name = entry.name.trim() || t("frame/untitled");
  const workspaceId = useSub("workspace/current")?.workspaceId;
  // Being listed is what counts, whatever the entry holds.
  const published = useSub("templates/published", documentId) !== undefined;
  const renaming = useSub("document/renaming-id") === documentId;
  // Read from the state as it stands at this render, without a subscription of its own.
  const mayManage = canTakeEntry(getState(), entry);
  // Shared by the click on a draft's preview and the menu's edit item.
  const edit: AppEvent = ["documents/open", { documentId, workspaceId, ...fromCard }];
  const preview = (
    <button
      type="button"
      className="card-preview-content center"
      aria-label={t("library/open", { name })}
      onClick={() => dispatch(published ? ["template-details/open", documentId, fromCard] : edit)}
    >
      {!distant && <Thumbnail entry={entry} width={width} />}
    </button>
  );
  // Without the right to manage, the name can't be turned into a field from here. Typed text goes
  // out with the document's id, so it doesn't depend on which rename is held.
  const title = (
    <EditableLabel
      className="card-name"
      text={name}
      placeholder={t("library/name")}
      editable={mayManage}
      editing={renaming}
      onEdit={() => dispatch(["document/start-renaming", documentId])}
      onAccept={(typed) => dispatchSync(["document/rename", documentId, typed])}
      onAbort={() => dispatch(["document/stop-renaming"])}
    />
  );
  // The items are built by a function, from the `published` and `edit` of this render. Without the
  // right to manage, the card gets false and so no menu.
  const menu = mayManage && (
    <OptionsMenu
      name={`dashboard/library/template/${documentId}`}
      className="library-template-options-menu"
      testId="library-options-menu"
      items={() => templateMenu(documentId, published, edit)}
    />
  );
  // A missing date gives false, so a draft without one shows only its draft label, and a published
  // template without one an empty line.
  const created = createdAt !== undefined && t("library/created", { date: formatDate(createdAt) });
  const subtitle = dotted(!published && t("library/draft"), created);
  return <Card testId="library-template-card" preview={preview} title={title} subtitle={subtitle} actions={menu} />;
};
