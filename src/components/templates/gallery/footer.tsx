/*
 * Renders the bottom of a template's details: a folder picker for the destination, the button that
 * makes a presentation, and a menu for managing the template. The button doesn't pass the chosen
 * folder along; its event carries the template's id, tracking data and what should follow. The
 * menu needs a workspace entry, the right to manage it and a library page as the route shown.
 * Whatever is chosen leaves as a store event.
 */
import { hasRight } from "api/rules/workspace";
import type { DashboardEntry } from "app/dashboard/core";
import { FolderPicker } from "components/dashboard/folder-picker/views";
import { Button, IconButton } from "components/kit/controls/button/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { t } from "components/templates/texts";
import type { DocumentId } from "model/types";
import { useEffect, useRef } from "react";
import { dispatch, dispatchSync } from "store/events";
import type { AppEvent } from "store/registry";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The tracking data shared by the menu's events and, with its source adjusted, by the main button.
 */
const fromDetails = { via: "click", source: "template-details" } as const;

const Options: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // Handed to duplicating as `onDone`, so the details stay open until that calls back. The other
  // items don't close them. After a deletion they close by way of useCloseWhenGone, once the entry
  // has left the list.
  const close = () => dispatch(["template-details/close"]);
  // At once: the clipboard takes a link only inside the person's gesture.
  const item = (icon: IconName, title: string, event: AppEvent, className?: string) => (
    <Item icon={<SvgIcon name={icon} />} title={title} className={className} onClick={() => dispatchSync(event)} />
  );
  // The tooltip is disabled while the menu is open, so that the two don't overlap. Deleting only
  // dispatches a request, which leaves the document in place at this point.
  return (
    <NamedPopover
      name="templates/options"
      align="right"
      closeOnClick
      testId="folder-picker-secondary-action"
      trigger={({ active }) => (
        <Tooltip label={t("details/more")} disabled={active}>
          <IconButton name="dots" testId="template-options-trigger" aria-label={t("details/more")} />
        </Tooltip>
      )}
      content={
        <>
          {item("edit", t("details/edit"), ["documents/open", { ...fromDetails, documentId }])}
          {item("duplicate", t("details/duplicate"), [
            "document/duplicate",
            { documentId, onDone: close },
            fromDetails,
          ])}
          {item("link", t("details/copy-link"), ["document/copy-link", documentId])}
          {item(
            "trash",
            t("details/delete"),
            ["dashboard/request-delete-document", documentId, fromDetails],
            "action-delete",
          )}
        </>
      }
    />
  );
};

/** Where the presentation goes, and the button that makes it. `entry`: of a workspace's template. */
export const DetailsFooter: View<{ templateId: DocumentId; entry?: DashboardEntry }> = ({ templateId, entry }) => {
  // The route decides two things below: the source named in tracking, and whether the menu may
  // appear.
  const page = useSub("page/shown-route")?.name;
  const workspace = useSub("workspace/current");
  // Only marks the button as busy; the click handler doesn't look at it.
  const creating = useSub("templates/creating");
  const phone = useSub("window/size-class") === "phone";
  const button = useRef<HTMLButtonElement>(null);
  // After the dialog has given the focus to its first control.
  useEffect(() => queueMicrotask(() => button.current?.focus()), []);
  // Stays undefined without an entry, so templates from outside the workspace get no menu whatever
  // the role. The last argument tells hasRight whether the current editor created the template,
  // since the right may depend on that.
  const mayManage = entry && hasRight(workspace?.role, "manage-templates", entry.createdBy === workspace?.editorId);
  // The spread comes first so that `source` can replace the shared one. On the route
  // "template-details" the result is via "click" with source "template-picker/details"; on others
  // the source stays "template-details".
  const tracking = {
    ...fromDetails,
    source: page === "template-details" ? "template-picker/details" : fromDetails.source,
  };
  // Travels inside the create event instead of being dispatched on click, so the click itself
  // doesn't close the modal.
  const afterCreate: readonly AppEvent[] = [["modal/close", "template-details"]];
  return (
    <div className="gallery-footer">
      {phone && <p className="secondary">{t("details/phone-text")}</p>}
      <FolderPicker name="folder-picker/template-details" source="template-details" label={t("details/destination")} />
      <Button
        ref={button}
        className="action big"
        testId="folder-picker-cta-btn"
        aria-busy={creating}
        onClick={() =>
          dispatch(["document/create-from-template", { templateId, origin: "gallery", tracking, afterCreate }])
        }
      >
        {t("template/use-template")}
      </Button>
      {mayManage && (page === "library" || page === "library-details") && <Options documentId={templateId} />}
    </div>
  );
};
