/*
 * Draws the row of a guest in the people list: who they are, a popover with the presentations they
 * can open and, for a viewer who manages, the ways to convert or remove them. The guest carries
 * only document ids, so each presentation in the popover looks up its own entry and location in
 * the store. Nothing is changed here directly: clicks leave as dispatched events, and progress
 * comes back through subscriptions.
 */
import type { WorkspaceGuest } from "api/objects";
import { editorRoute } from "api/rules/routes";
import { nameOf } from "app/dashboard/members/core";
import { Thumbnail } from "components/dashboard/cards/thumbnail";
import { PersonCells } from "components/dashboard/members/pieces";
import { t } from "components/dashboard/members/texts";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { SvgIcon } from "components/kit/icon/views";
import { NamedPopover } from "components/kit/overlays/popover/views";
import { entry as config } from "lib/config";
import type { DocumentId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const PREVIEW_WIDTH = 80;

/**
 * An entry without a location still shows its thumbnail, but the name and links give way to the
 * private text, since both lookups must succeed before there is something to link to.
 */
const GuestPresentation: View<{ documentId: DocumentId }> = ({ documentId }) => {
  const workspaceId = useSub("workspace/current-id") ?? "";
  const entry = useSub("dashboard/document-entry", documentId);
  const location = useSub("dashboard/document-location", documentId);
  // In the desktop app there is no target, and the click dispatches the opening event. Elsewhere
  // the link opens a new tab by itself, so it gets no click handler.
  const target = config("desktop-app") ? undefined : "_blank";
  const open = target ? undefined : () => dispatch(["documents/open", { documentId, workspaceId, source: "guests" }]);
  return (
    <li className="guest-presentation">
      <div className="guest-presentation-preview">{entry && <Thumbnail entry={entry} width={PREVIEW_WIDTH} />}</div>
      {entry && location ? (
        <>
          <div className="member-details">
            <Link className="member-name" route={editorRoute(workspaceId, documentId)} target={target} onClick={open}>
              {entry.name.trim() || t("frame/untitled")}
            </Link>
            <Link className="guest-presentation-place" route={location.route} target={target}>
              {location.name}
            </Link>
          </div>
          <SvgIcon name="arrow-next" className="guest-presentation-item-arrow-icon" />
        </>
      ) : (
        <span className="secondary">{t("members/private-presentation")}</span>
      )}
    </li>
  );
};

export const GuestRow: View<{ guest: WorkspaceGuest; manages: boolean }> = ({ guest, manages }) => {
  const { editorId: guestId, documentIds } = guest;
  // Shared by the removal modal and the conversion event, so both speak of the same guest under
  // the same name.
  const named = { guestId, guestName: nameOf(guest) };
  const count = documentIds.length;
  const converting = useSub("members/converting", guestId);

  // The popover is told to close before the modal is asked for; the removal itself is left to that
  // modal.
  function askToRemove(): void {
    dispatch(["popover/close"]);
    dispatch(["modal/open", "members/remove-guest-access", named]);
  }

  const content = (
    <div className="guest-presentation-popover" data-test-id="view-guest-popover-container">
      <ul className="guest-presentation-items">
        {documentIds.map((documentId) => (
          <GuestPresentation key={documentId} documentId={documentId} />
        ))}
      </ul>
      {manages && (
        <div className="guest-popover-footer" data-test-id="guest-presentations-popover-footer">
          <Button className="medium full error" testId="remove-guest-access-btn" onClick={askToRemove}>
            {t("members/remove-guest")}
          </Button>
        </div>
      )}
    </div>
  );
  // The click handler only reports the view with the number of presentations. Opening is left to
  // the popover that receives this button as its trigger.
  const trigger = (
    <Button
      className="select small"
      onClick={() => dispatch(["analytics/track-event", "workspace/guest-presentations-viewed", { guestId, count }])}
    >
      {t("members/presentations", { count })}
      <SvgIcon name="arrow-down-small" />
    </Button>
  );
  // The guest's id is part of the popover's name, which keeps the popovers of different rows
  // apart.
  return (
    <>
      <PersonCells person={guest} />
      <NamedPopover
        name={`workspace/guest/${guestId}`}
        align="right"
        width={340}
        maxHeight={400}
        {...{ trigger, content }}
      />
      {manages && (
        <Button
          testId="convert-guest-to-member-btn"
          aria-busy={converting}
          onClick={() => dispatch(["workspace/convert-guest", named])}
        >
          {t("members/convert")}
        </Button>
      )}
    </>
  );
};
