/*
 * Registers the views of the dashboard's alerts by their type, as a side effect of being imported.
 * Most of them are a `Notice`, a toast that closes itself when its action is used and may lead to
 * a route. Alerts about something trashed add `UntilRestored`, which draws nothing but expires the
 * alert once the thing has left the trash. The loops at the end register types that differ just in
 * text and destination.
 */
import type { ObjectId } from "api/ids";
import { nameOf } from "app/collaboration/users/core";
import { spaceRoute } from "app/dashboard/places";
import { t } from "app/dashboard/texts";
import type { Alert } from "app/frame/alerts/core";
import { AlertIdContext, ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import type { IconName } from "components/kit/icon/types";
import type { Route } from "lib/router";
import type { DocumentId } from "model/types";
import { useContext, useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Without a `target` there is no action label, and `show` merely closes the alert.
 */
const Notice: View<{ message: string; icon: IconName; target?: Route }> = ({ message, icon, target }) => {
  const id = useContext(AlertIdContext);
  function show(): void {
    dispatch(["alerts/close", id]);
    if (target) dispatch(["router/navigate", target]);
  }
  return <ToastAlert icon={icon} title={message} actionLabel={target && t("move/show")} onAction={show} />;
};

/**
 * Picks the members of the `Alert` union that can carry a `trashedId`.
 */
type TrashAlert = Extract<Alert, { readonly trashedId?: ObjectId }>;

/** A colleague may take out what it says is in the trash. */
const UntilRestored: View<{ alert: TrashAlert }> = ({ alert }) => {
  const isTrashed = useSub("dashboard/trash-entries").some(({ id }) => id === alert.trashedId);
  // The alert may be drawn before the trash lists its entry, so absence alone proves nothing. With
  // `isTrashed` going false, true, false, the alert expires at the third step, not at the first.
  const wasTrashed = useRef(false);
  useEffect(() => {
    if (wasTrashed.current && !isTrashed) dispatch(["alerts/expire", alert]);
    wasTrashed.current = isTrashed;
  }, [isTrashed, alert]);
  return null;
};

// The key gives another `trashedId` a fresh `wasTrashed`; otherwise a switch to a thing not yet
// listed would look like a restoration.
registerAlert("dashboard/notice", ({ alert }) => (
  <>
    <Notice {...alert} />
    {alert.trashedId && <UntilRestored key={alert.trashedId} alert={alert} />}
  </>
));

registerAlert("dashboard/document-moved-alert", ({ alert }) => (
  <Notice icon="folder-move" message={t("move/done", alert)} target={alert.target} />
));

const FolderDeleted: View<{ alert: Extract<Alert, { readonly type: "dashboard/folder-deleted-alert" }> }> = ({
  alert,
}) => (
  <>
    <Notice
      icon="trash"
      message={t(useSub("feature-flags/enabled", "trash") ? "delete/in-trash" : "delete/done", { name: alert.name })}
    />
    <UntilRestored key={alert.trashedId} alert={alert} />
  </>
);
registerAlert("dashboard/folder-deleted-alert", FolderDeleted);

const OpenInTrash: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // If the document is not found, `folder` and `restorable` are undefined, which leaves the plain
  // text without a button.
  const { folder, trashedBy = "", restorable } = useSub("dashboard/trashed-document", documentId) ?? {};
  const isOwnDoing = useSub("workspace/current-editor-id") === trashedBy;
  const name = nameOf(useSub("workspace/people")[trashedBy]);
  // Compared with undefined, so a folder whose name is empty still gets the folder's text.
  const text = folder === undefined ? "trash/open" : "trash/open-folder";
  return (
    <ToastAlert
      icon="trash"
      title={name && !isOwnDoing ? t(`${text}-by`, { name, folder }) : t(text, { folder })}
      actionLabel={restorable && t("trash/restore")}
      onAction={() => restorable && dispatch(["trash/restore", [restorable]])}
    />
  );
};
registerAlert("dashboard/open-in-trash", ({ alert }) => <OpenInTrash {...alert} />);

// `as const` keeps the literal types, which `registerAlert` and `t` need to match each type with
// its alert and text.
for (const [type, text, space] of [
  ["dashboard/moved-to-workspace-alert", "move/to-workspace", "workspace"],
  ["dashboard/moved-to-workspace-private-alert", "move/to-workspace-private", "private"],
  ["dashboard/duplicated-to-workspace-alert", "move/copied-to-workspace", "private"],
] as const) {
  registerAlert(type, ({ alert }) => (
    <Notice icon="move" message={t(text, alert)} target={spaceRoute(alert.workspaceId, space)} />
  ));
}

for (const [type, text] of [
  ["share/link-copied", "link/copied"],
  ["dashboard/folder-link-copied", "link/folder-copied"],
  ["dashboard/private-folder-link-copied", "link/private-copied"],
  ["dashboard/shared-folder-link-copied", "link/shared-copied"],
] as const) {
  registerAlert(type, () => <Notice icon="link" message={t(text)} />);
}
