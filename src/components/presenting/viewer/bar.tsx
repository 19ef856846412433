/*
 * Builds the title bar for someone viewing a presentation. Permissions, template state and whether
 * playing is possible come from store subscriptions and decide which actions appear. Everyone gets
 * the headline, sharing and play; those who may edit also get the edit button and the present
 * menu, and on a template the button that creates a document from it. The actions themselves are
 * events sent to the store.
 */
import { t } from "app/presenting/texts";
import { fromTitleBar, PlayButton } from "components/frame/title-bar/buttons";
import { Headline } from "components/frame/title-bar/headline";
import { BackToDashboardButton, TitleBarDivider, TitleBarLayout } from "components/frame/title-bar/pieces";
import type { TitleBarProps } from "components/frame/title-bar/views";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { ShareButton } from "components/sharing/dialog/button";
import type { DocumentId } from "model/types";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Shared by the button in the bar and the item in the menu, so both open the editor with the same
 * origin.
 */
const edit = () => dispatchSync(["document/open-in-editor", fromTitleBar]);

/**
 * The document being viewed is itself the template, so its own id is sent as the template id.
 */
const NewFromDocumentButton: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // Any other value disables the button. The tooltip works the other way round: it is off while
  // the button is usable and gives the reason when it is not.
  const usable = useSub("viewer/template") === "usable";
  return (
    <Tooltip title={t("viewer/template-unavailable")} label={t("viewer/template-unavailable-text")} disabled={usable}>
      <Button
        className="action has-icon"
        disabled={!usable}
        onClick={() =>
          dispatch([
            "document/create-from-template",
            { templateId: documentId, tracking: { via: "click", source: "viewer" } },
          ])
        }
      >
        <SvgIcon name="plus" />
        {t("viewer/use-template")}
      </Button>
    </Tooltip>
  );
};

/**
 * Disabling covers the popover as well as its trigger, so the edit item in it is out of reach too.
 * The separate edit button in the bar does not depend on this.
 */
const PresentMenu: View<{ editLabel: string; disabled: boolean }> = ({ editLabel, disabled }) => (
  <NamedPopover
    name="title-bar/present-menu"
    align="right"
    closeOnClick
    disabled={disabled}
    trigger={
      <Tooltip label={t("viewer/present-options")} placement="bottom-end">
        <IconButton
          name="arrow-down-small"
          testId="reader-btn"
          aria-label={t("viewer/present-options")}
          disabled={disabled}
        />
      </Tooltip>
    }
    content={
      <>
        <Item
          icon={<SvgIcon name="presenter-panel-speaker-view" />}
          title={t("player/speaker-view")}
          onClick={() => dispatchSync(["presenting/start", { ...fromTitleBar, speakerView: true }])}
        />
        <Item icon={<SvgIcon name="edit" />} title={editLabel} onClick={edit} />
      </>
    }
  />
);

/** Of the reader. Its routes always only show, so what counts here is whether the person could edit. */
export const ViewingBar: View<TitleBarProps> = ({ documentId, disabled }) => {
  // Until the document's details are known this is true, so the editing actions show at first and
  // go away if the permission turns out to be lacking.
  const mayEdit = useSub("document/meta")?.permissions.has("document:write") ?? true;
  // Every state except undefined marks a template, including those in which it cannot be used.
  const isTemplate = useSub("viewer/template") !== undefined;
  // Applies to play and its menu. Sharing follows the disabled prop alone, so it stays available
  // when there is just nothing to present.
  const cannotPlay = useSub("presenting/disabled") || disabled;
  const editLabel = t(isTemplate ? "viewer/edit-template" : "viewer/edit-presentation");
  return (
    <TitleBarLayout
      left={
        <>
          <BackToDashboardButton />
          <Headline documentId={documentId} readOnly={!mayEdit} />
        </>
      }
      right={
        <>
          {mayEdit && (
            <>
              {isTemplate && documentId && <NewFromDocumentButton documentId={documentId} />}
              <Button className="transparent has-icon" onClick={edit}>
                <SvgIcon name="edit" className="action" />
                {editLabel}
              </Button>
              <TitleBarDivider />
            </>
          )}
          <ShareButton documentId={documentId} disabled={disabled} />
          <PlayButton disabled={cannotPlay} />
          {mayEdit && <PresentMenu editLabel={editLabel} disabled={cannotPlay} />}
        </>
      }
    />
  );
};
