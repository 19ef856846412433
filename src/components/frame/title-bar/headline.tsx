/*
 * Shows a presentation's title with its sync state, badges, menu and place. Headline decides from
 * the workspace, the document id and the registered subscriptions whether the title can be edited
 * and whether a place is shown. Renaming is state in the store, not in a view: the menu row and
 * the label both dispatch "document/start-renaming", and EditableTitle and TemplateBadge react to
 * the same id. Parts that need subscriptions from an area are components of their own, mounted
 * only after isRegistered has said yes.
 */
import { SyncStatusIndicator } from "components/documents/sync/views";
import { fromTitleBar } from "components/frame/title-bar/buttons";
import { t } from "components/frame/title-bar/texts";
import { IconButton } from "components/kit/controls/button/views";
import { EditableLabel } from "components/kit/controls/editable-label/views";
import { Link } from "components/kit/controls/link/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Item, LinkItem, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { entry } from "lib/config";
import type { DocumentId } from "model/types";
import { useEffect } from "react";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import { getState } from "store/state";
import { isRegistered } from "store/subs";
import { useAreas, useSub } from "store/views";
import type { View } from "views";

type OfDocument = { readonly documentId: DocumentId };

/**
 * The event is plain data and is dispatched on click. Title, test id and class name pass through
 * to Item unchanged.
 */
const MenuRow: View<{ icon: IconName; title: string; event: AppEvent; testId?: string; className?: string }> = ({
  icon,
  event,
  ...row
}) => <Item {...row} icon={<SvgIcon name={icon} />} onClick={() => dispatch(event)} />;

/**
 * The tooltip tells the present state, while the row offers the opposite: for a subscriber it
 * shows "bell-inactive" and dispatches "subscriptions/unsubscribe". It is a component of its own
 * because hooks can't be called conditionally, and its subscription may not be registered.
 */
const SubscribeRow: View<OfDocument> = ({ documentId }) => {
  const subscribed = useSub("subscriptions/subscribed", documentId);
  const change = subscribed ? "unsubscribe" : "subscribe";
  return (
    <Tooltip placement="right" onTop label={t(subscribed ? "title-bar/subscribed" : "title-bar/not-subscribed")}>
      <div>
        <MenuRow
          icon={subscribed ? "bell-inactive" : "bell"}
          title={t(`title-bar/${change}`)}
          testId={`${change}-to-presentation`}
          event={[`subscriptions/${change}`, documentId, fromTitleBar]}
        />
      </div>
    </Tooltip>
  );
};

/**
 * Each row has its own condition, so the menu differs by place and role. A guest, or someone whose
 * document lies in a "shared-space", gets no row to move, delete or save as a template.
 */
const PresentationMenu: View<OfDocument & { mayRename: boolean }> = ({ documentId, mayRename }) => {
  const isTemplate = useSub("document/template");
  const workspaceId = useSub("workspace/current-id");
  const isGuest = useSub("workspace/current")?.guest;
  const place = useSub("dashboard/document-location", documentId)?.kind;
  // Without a link there is neither a row for the browser nor one for the app.
  const elsewhere = useSub("document/link", documentId, useSub("editor/current-slide-id"));
  // An unknown place doesn't count as one's own. "library" does, so a presentation there can be
  // deleted though the move row is left out. "shared-folder" counts too, but has no row to save as
  // a template.
  const isOwn = !isGuest && place !== undefined && place !== "shared-space";
  return (
    <>
      {mayRename && (
        <MenuRow
          icon="rename"
          title={t(isTemplate ? "title-bar/rename-template" : "title-bar/rename")}
          testId="menu-rename-presentation"
          event={["document/start-renaming", documentId]}
        />
      )}
      {isOwn && place !== "library" && (
        <MenuRow
          icon="folder-move"
          title={t("title-bar/move")}
          testId="menu-move-presentation"
          event={["modal/open", "dashboard/move-presentation-modal", { documentId, source: "headline-menu" }]}
        />
      )}
      {!isTemplate && (
        <MenuRow
          icon="duplicate"
          title={t("title-bar/duplicate")}
          testId="menu-duplicate-presentation"
          event={["document/duplicate", { documentId }, fromTitleBar]}
        />
      )}
      {isRegistered("subscriptions/subscribed") && <SubscribeRow documentId={documentId} />}
      {isTemplate && workspaceId && (
        <MenuRow
          icon="library"
          title={t("title-bar/view-templates")}
          event={["router/navigate", { name: "library", params: { workspaceId, libraryFolderKey: "templates" } }]}
        />
      )}
      {!isTemplate && isOwn && place !== "shared-folder" && (
        <MenuRow
          icon="save-template"
          title={t("title-bar/save-as-template")}
          event={["modal/open", "convert-template", { documentId }]}
        />
      )}
      {isOwn && (
        <MenuRow
          icon="trash"
          className="action-delete"
          title={t("title-bar/delete")}
          event={["dashboard/request-delete-document", documentId, fromTitleBar]}
        />
      )}
      {elsewhere &&
        // The desktop's windows follow a link to a presentation themselves.
        (entry("desktop-app") ? (
          <MenuRow icon="arrow-next" title={t("title-bar/open-in-browser")} event={["app/open-url", elsewhere]} />
        ) : (
          <LinkItem icon={<SvgIcon name="arrow-next" />} title={t("title-bar/open-in-app")} href={elsewhere} />
        ))}
    </>
  );
};

const EditableTitle: View<OfDocument & { title: string }> = ({ documentId, title }) => {
  // Compared by id, so that renaming another document leaves this title as it is.
  const renaming = useSub("document/renaming-id") === documentId;
  // Renaming writes the entry in a listing, which whoever got it by a link or as a guest doesn't have.
  const mayRename = useSub("dashboard/document-location", documentId)?.kind !== "shared-space";
  const label = t("title-bar/menu");
  // Called when the label accepts its text. A blank or unchanged name sends no rename, but
  // renaming ends in either case; otherwise the field would stay open.
  function accept(name: string): void {
    if (name.trim() && name !== title) dispatch(["document/rename", documentId, name]);
    dispatch(["document/stop-renaming"]);
  }
  // The menu's button is left out while the title is being renamed, and comes back once the id is
  // cleared.
  return (
    <>
      <h1 className="title-bar-headline-label editable">
        <EditableLabel
          text={title}
          placeholder={title}
          inputClassName="plain bold"
          editable={mayRename}
          editing={renaming}
          onEdit={() => dispatch(["document/start-renaming", documentId])}
          onAccept={accept}
          onAbort={() => dispatch(["document/stop-renaming"])}
        />
      </h1>
      {!renaming && (
        <NamedPopover
          name="title-bar/presentation-menu"
          className="presentation-menu"
          targetClassName="title-bar-headline-icon"
          align="left"
          closeOnClick
          content={<PresentationMenu documentId={documentId} mayRename={mayRename} />}
          trigger={({ active }) => (
            <Tooltip label={label} disabled={active}>
              <IconButton
                name="arrow-down-small"
                className="small"
                testId="title-bar-presentation-menu-btn"
                aria-label={label}
              />
            </Tooltip>
          )}
        />
      )}
    </>
  );
};

/**
 * Gives the workspace's name when the location isn't known, plain text for somebody else's trash,
 * and otherwise a link to the place. The hooks stand before these returns because React needs them
 * in the same order on each render.
 */
const Location: View<OfDocument> = ({ documentId }) => {
  const location = useSub("dashboard/document-location", documentId);
  const workspace = useSub("workspace/current");
  const access = useSub("dashboard/document-entry", documentId)?.access;
  const isInTrash = useSub("dashboard/trashed-document", documentId) !== undefined;
  // Shows the alert for a document in the trash, and closes it when the document leaves the trash,
  // the id changes or the view unmounts. The tabs are read with getState, not subscribed to, so
  // closing a tab doesn't run this again. The early return shows no alert and so needs no cleanup.
  useEffect(() => {
    // Whoever has just put it there is leaving it.
    if (!isInTrash || !getState().tabs.documents[documentId]) return;
    dispatch(["alerts/show", { type: "dashboard/open-in-trash", documentId }]);
    return () => dispatch(["alerts/close", "dashboard/open-in-trash"]);
  }, [isInTrash, documentId]);
  // With neither a location nor a workspace the line stays empty.
  if (!location) return workspace?.name;
  // What its owner has put there doesn't lie in this person's trash.
  if (location.kind === "trash" && access !== "edit") return location.name;
  return (
    <Tooltip label={t("title-bar/open-location", { title: location.name })}>
      <Link className="truncate" onClick={() => dispatch(["router/navigate", location.route])}>
        {location.name}
      </Link>
    </Tooltip>
  );
};

/**
 * A template that isn't published is marked as a draft. The badge gives way while the title is
 * being renamed.
 */
const TemplateBadge: View<OfDocument> = ({ documentId }) => {
  const isTemplate = useSub("document/template");
  const published = useSub("templates/published", documentId);
  const renaming = useSub("document/renaming-id") === documentId;
  if (!isTemplate || renaming) return null;
  return <span className="title-bar-badge">{t(published ? "title-bar/template" : "title-bar/draft")}</span>;
};

/** Title, sync state, badge, menu, place. Menu and place need the area "filing", which a public page doesn't load. */
export const Headline: View<{ documentId?: DocumentId; readOnly: boolean }> = ({ documentId, readOnly }) => {
  useAreas();
  // An empty title also falls back to the "untitled" text. EditableTitle gets that text as its
  // title, so accepting it unchanged renames nothing.
  const title = useSub("document/title", documentId) || t("frame/untitled");
  // Needs a workspace, a document id and the location subscription together. EditableTitle and
  // Location use that subscription without checking again, so they must stay behind this
  // condition. A reader still sees the place, but gets a plain heading without a menu.
  const isFiled = useSub("workspace/current") && documentId && isRegistered("dashboard/document-location");
  return (
    <div className="title-bar-headline">
      <div className="title-bar-headline-primary">
        {isFiled && !readOnly ? (
          <EditableTitle documentId={documentId} title={title} />
        ) : (
          <h1 className="title-bar-headline-label truncate" title={title}>
            {title}
          </h1>
        )}
        <SyncStatusIndicator
          documentId={documentId}
          keyspaces={documentId ? [["document", documentId]] : []}
          delay={350}
        />
        {isFiled && isRegistered("templates/published") && <TemplateBadge documentId={documentId} />}
        {readOnly && <span className="title-bar-badge">{t("frame/read-only")}</span>}
      </div>
      <div className="title-bar-headline-secondary truncate">{isFiled && <Location documentId={documentId} />}</div>
    </div>
  );
};
