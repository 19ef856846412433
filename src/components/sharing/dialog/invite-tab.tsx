/*
 * Shows who can reach a document, and lets people be invited, given another privilege or removed.
 * `InviteTab` reads permissions and dialog state and decides which parts appear: the form, the
 * list of invitees, the footer for copying a link. The form is handed the links while the list
 * subscribes to them itself, both from the same store entry, so a change shows in both. Actions on
 * a link only dispatch events, and the new state arrives through the store.
 */
import type { ShareLink } from "api/endpoints";
import { errorText } from "app/sharing/links/core";
import { canListShareLinks, isOnlySharee } from "app/sharing/permissions";
import { Button } from "components/kit/controls/button/views";
import { Checkbox } from "components/kit/controls/checkbox/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { GUEST_PRIVILEGES, InviteForm, privilegeOptions } from "components/sharing/dialog/invite-form";
import { InviteeList, PrivilegePicker, type ShareePerson } from "components/sharing/dialog/people";
import { LoadFailure, OfflineNotice, type TabProps, TabTitle } from "components/sharing/dialog/pieces";
import { t } from "components/sharing/texts";
import { classes } from "headless/attributes";
import type { DocumentId } from "model/types";
import { useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

const WorkspaceRow: View<{ isOpen: boolean }> = ({ isOpen }) => {
  const workspace = useSub("workspace/current");
  // Read before the early return below, because hooks have to run in the same order at each
  // render.
  const count = useSub("workspace/members").length;
  // There is no row for guests, nor while the workspace is still loading.
  if (!workspace || workspace.guest) return null;
  const { workspaceId, name, picture, color } = workspace;
  return (
    <div className="invitee-list-element" data-test-id="share-dialog-workspace-access">
      <Avatar className="squared" {...{ name, picture, color }} aria-hidden />
      <span className="invitee-lines">
        <span className="invitee-name truncate">{t("invite/everyone", { name })}</span>
        <Tooltip label={t("invite/see-members")}>
          <Link className="secondary" route={{ name: "workspace-editors", params: { workspaceId } }}>
            {t("invite/members", { count })}
          </Link>
        </Tooltip>
      </span>
      <Tooltip label={t(isOpen ? "invite/open" : "invite/closed-hint")} maxWidth={250}>
        <span className="invitee-access">{t(isOpen ? "privilege/edit" : "invite/closed")}</span>
      </Tooltip>
    </div>
  );
};

/**
 * One invitee's access: plain text for those who can't change it, otherwise a picker that also
 * removes.
 */
const LinkAction: View<TabProps & { link: ShareLink }> = ({ documentId, readOnly, link }) => {
  const { shareLinkId, access } = link;
  const mayChangeAll = useSub("document/permissions").has("link:modify");
  const isOwn = useSub("workspace/current-editor-id") === link.createdBy;
  // A link with "member" access reads as "edit" once its address is among the members, and as
  // "member" until then. The picker has no "member" option, so before that no row is highlighted
  // and choosing "edit" does send a change; afterwards "edit" is the current value and choosing it
  // does nothing.
  const isMember = useSub("workspace/members").some(({ email }) => email === link.shareeEmail);
  // Somebody from outside joins the workspace by it.
  const privilege = access === "member" && isMember ? "edit" : access;
  // Either right is enough, the one over all links or having created this one, but `readOnly`
  // overrules both.
  if (readOnly || !(mayChangeAll || isOwn))
    return <span className="invitee-access">{t(`privilege/${privilege}`)}</span>;
  // "remove" is no privilege. It is appended as the last option and leads to revoking the link
  // instead of setting a value on it.
  return (
    <PrivilegePicker
      name={`share/${shareLinkId}`}
      label={t("privilege/of", { name: link.userName ?? link.shareeEmail })}
      options={[...privilegeOptions(GUEST_PRIVILEGES), { value: "remove" }]}
      value={privilege}
      onChange={(choice) =>
        dispatch(
          choice === "remove"
            ? ["share-link/revoke", documentId, shareLinkId]
            : ["share-link/set-privilege", documentId, shareLinkId, choice],
        )
      }
    />
  );
};

/**
 * The rest of the props goes on unchanged to each `LinkAction`, which needs the document and
 * `readOnly`.
 */
const Invitees: View<TabProps & { isOpen: boolean }> = ({ isOpen, ...tab }) => {
  // State and data are looked at separately: after a failed fetch, links that are there already
  // stay in the list with the failure below them. The spinner shows only when there is neither
  // data nor an error.
  const { state, data } = useSub("share-link/links", tab.documentId) ?? {};
  const members = useSub("workspace/members");
  // The order matters. The person's own entry is "you" even without a name, and a link without a
  // user name is "pending" even if its address belongs to a member. "editor" is left for members
  // of an open document, who could edit it without the link.
  const markOf = (link: ShareLink): ShareePerson["mark"] => {
    if (link.you) return "you";
    if (!link.userName) return "pending";
    return isOpen && members.some(({ email }) => email === link.shareeEmail) ? "editor" : undefined;
  };
  // The link travels along with the person, so that the list can hand it back to `action`.
  const people = (data ?? []).map((link) => ({
    link,
    email: link.shareeEmail,
    name: link.userName,
    picture: link.picture,
    color: link.color,
    mark: markOf(link),
  }));
  const retry = () => dispatch(["share-link/fetch", tab.documentId]);
  return (
    <InviteeList
      people={people}
      action={({ link }) => <LinkAction {...tab} link={link} />}
      first={<WorkspaceRow isOpen={isOpen} />}
      last={
        state === "error" ? (
          <LoadFailure message={errorText({ type: "fetch-failed" })} onRetry={retry} />
        ) : (
          !data && <Spinner className="share-loading" />
        )
      }
    />
  );
};

const Footer: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // Kept here only, so the choice is gone when the footer unmounts.
  const [toSlide, setToSlide] = useState(false);
  const slideId = useSub("editor/current-slide-id");
  // Numbered as in the slide list, where skipped slides don't count.
  const shown = useSub("document/current")?.slides.filter(({ visibility }) => visibility !== "hidden") ?? [];
  // A slide that isn't found gives -1 and so the number 0, which stands for skipped. With three
  // slides of which the second is hidden, the third gets number 2 and the second gets 0.
  const number = shown.findIndex(({ id }) => id === slideId) + 1;
  const isSkipped = number === 0;
  return (
    <div className="popover-share-footer" data-test-id="invite-tab-footer">
      {slideId && (
        <Tooltip label={t("invite/skipped")} disabled={!isSkipped} maxWidth={250}>
          <label htmlFor="copy-slide-link" className={classes(isSkipped && "disabled")}>
            <Checkbox
              id="copy-slide-link"
              testId="share-dialog-current-link-option"
              classic
              checked={toSlide}
              onChange={setToSlide}
            />
            {isSkipped ? t("invite/skipped-link") : t("invite/slide-link", { number })}
          </label>
        </Tooltip>
      )}
      <Tooltip label={t(toSlide ? "invite/copy-slide-hint" : "invite/copy-hint")}>
        <Button
          className="transparent has-icon"
          testId="copy-link-btn"
          onClick={() => dispatchSync(["share-dialog/copy-link", documentId, toSlide ? slideId : undefined])}
        >
          <SvgIcon name="link" />
          {t("share/copy-link")}
        </Button>
      </Tooltip>
    </div>
  );
};

export const InviteTab: View<TabProps> = ({ documentId, readOnly }) => {
  const permissions = useSub("document/permissions");
  const { inviteOnly } = useSub("share-dialog/state");
  // `||` and not `??`, so that an empty title is replaced as well.
  const title = useSub("document/title") || t("frame/untitled");
  const sharer = useSub("share/sharer");
  const links = useSub("share-link/links", documentId)?.data ?? [];
  const place = useSub("dashboard/document-location", documentId)?.kind;
  // Any other place, and a location that isn't known yet, counts as closed. The flag decides the
  // text of the workspace row, the "editor" marks and the member hint in the form.
  const isOpen = place === "home" || place === "folder" || place === "library";
  // Stands after the other hooks, so their order is the same online and offline. The form unmounts
  // here, but what was typed is kept in the `InviteDraft` context.
  if (useSub("app/offline")) return <OfflineNotice>{t("offline/invite")}</OfflineNotice>;
  // A sharee sees the title of the document and who shared it, where others see the heading for
  // inviting.
  const isSharee = isOnlySharee(permissions);
  return (
    <>
      <TabTitle>{isSharee || inviteOnly ? title : t("invite/title")}</TabTitle>
      {isSharee && (
        <p className="popover-share-text">
          <b>{sharer}</b> {t("invite/shared-by")}
        </p>
      )}
      {!readOnly && <InviteForm documentId={documentId} links={links} isOpen={isOpen} />}
      {canListShareLinks(permissions) && <Invitees documentId={documentId} readOnly={readOnly} isOpen={isOpen} />}
      {!inviteOnly && <Footer documentId={documentId} />}
    </>
  );
};
