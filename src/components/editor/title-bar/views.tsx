/*
 * Lays out the title bar of the editor: navigation and headline on the left, the insert buttons in
 * the center, people, sharing and playing on the right. EditorBar is memoized and takes just the
 * document's id and the disabled flag, so a new render of its parent with the same props doesn't
 * redraw it. What else changes reaches the parts through their own subscriptions, as in
 * AddPeopleButton.
 */
import { InboxPopover, PeopleAndCall } from "components/collaboration/bar-views";
import { InsertButtons } from "components/editor/title-bar/insert-buttons";
import { QuickMenuButton } from "components/frame/quick-menu/button";
import { fromTitleBar, PlayButton, UndoButton } from "components/frame/title-bar/buttons";
import { Headline } from "components/frame/title-bar/headline";
import { BackToDashboardButton, TitleBarDivider, TitleBarLayout } from "components/frame/title-bar/pieces";
import { t } from "components/frame/title-bar/texts";
import type { TitleBarProps } from "components/frame/title-bar/views";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { ShareButton } from "components/sharing/dialog/button";
import { ViewsButton } from "components/sharing/presentation-analytics/button";
import { OutlineButton } from "components/text/outline/button";
import type { DocumentId } from "model/types";
import { memo } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** Nobody is invited to a template, and a guest invites nobody. */
const AddPeopleButton: View<{ documentId: DocumentId }> = ({ documentId }) => {
  const isTemplate = useSub("document/template");
  // While there is no current workspace this is undefined, which counts as not being a guest.
  const isGuest = useSub("workspace/current")?.guest;
  // Stands below both subscriptions, since hooks may not be skipped from one render to the next.
  if (isTemplate || isGuest) return null;
  // One text serves as the tooltip and as the accessible name, as the button itself shows only an
  // icon.
  const label = t("title-bar/add-people");
  // The click opens the share dialog for this document with inviteOnly set, keeping the title
  // bar's own fields in the same payload.
  return (
    <Tooltip label={label}>
      <IconButton
        name="plus-small"
        testId="add-people-btn"
        aria-label={label}
        onClick={() => dispatch(["share-dialog/open", { ...fromTitleBar, documentId, inviteOnly: true }])}
      />
    </Tooltip>
  );
};

/** The route changes with every slide, this doesn't. */
export const EditorBar: View<TitleBarProps> = memo(({ documentId, disabled }) => (
  <TitleBarLayout
    className="editor-bar"
    left={
      <>
        <BackToDashboardButton />
        <Headline documentId={documentId} readOnly={false} />
        <TitleBarDivider />
        <UndoButton />
      </>
    }
    center={<InsertButtons disabled={disabled} />}
    right={
      <>
        <OutlineButton />
        <InboxPopover />
        <QuickMenuButton path={["document"]} />
        <div className="editor-bar-people">
          <TitleBarDivider />
          {documentId && (
            <PeopleAndCall documentId={documentId} addButton={<AddPeopleButton documentId={documentId} />} />
          )}
        </div>
        <ViewsButton />
        <ShareButton documentId={documentId} disabled={disabled} />
        <PlayButton disabled={disabled} />
      </>
    }
  />
));
