/*
 * Draws the body of the folder sharing panel: the invitation field, the list of members and the
 * button that copies the link. It holds no state of its own; what is typed and chosen arrives in
 * the props, and each change goes back through their callbacks. Only someone who can manage the
 * folder gets the invitation field, and the control beside each member depends on that same flag,
 * on the member's privilege and on whether the member is the current user.
 */
import { hasRight } from "api/rules/workspace";
import type { FolderMember } from "app/dashboard/core";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { SvgIcon } from "components/kit/icon/views";
import { InviteRow } from "components/sharing/dialog/invite-row";
import { InviteeList, PrivilegePicker } from "components/sharing/dialog/people";
import type { ShareFolderContentProps } from "components/sharing/folder/panel";
import { t } from "components/sharing/texts";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * A function rather than a constant, so that the texts are looked up on rendering and not when the
 * module loads.
 */
const privileges = () => (["edit", "view"] as const).map((value) => ({ value, description: t(`folder/${value}`) }));

/**
 * Lets the manager pick people of the workspace by name or address. An address outside the
 * suggestions isn't accepted; the note then offers the way to the workspace's own member page.
 */
const Invitation: View<ShareFolderContentProps> = (props) => {
  const { query, suggestions, invitees, allMembers } = props;
  const workspace = useSub("workspace/current");
  const withAddress = (text: string) => suggestions.find(({ email }) => email === text.toLowerCase());
  // Held back once somebody has been chosen, and when the whole workspace is in the folder, where
  // a failed search would say nothing useful.
  const saysNoMatch = !allMembers && invitees.length === 0;
  const mayInvite = hasRight(workspace?.role, "manage-invitations", true);

  // The panel is shown both in a modal and in a popover, so both are closed after navigating,
  // whichever of them is open.
  function showMembers(): void {
    dispatch(["router/navigate", { name: "workspace-editors", params: { workspaceId: workspace?.workspaceId ?? "" } }]);
    dispatch(["modal/close", "share-folder"]);
    dispatch(["popover/close"]);
  }

  // False when neither paragraph applies, so no empty box is rendered.
  const accessNote = (saysNoMatch || mayInvite) && (
    <div className="folder-access-note">
      {saysNoMatch && <p>{t("folder/no-match", { name: query })}</p>}
      {mayInvite && (
        <p>
          {t("folder/not-here")} <Link onClick={showMembers}>{t("folder/invite-to-workspace")}</Link>
        </p>
      )}
    </div>
  );
  return (
    <InviteRow
      testId="share-folder-invite-field"
      placeholder={t("folder/placeholder")}
      emails={invitees.map(({ email }) => email)}
      text={query}
      onTextChange={props.onQueryChange}
      validator={(text) => withAddress(text) !== undefined}
      onAdd={(emails) => {
        // An address without a match becomes an empty array and drops out: of two addresses with
        // one known, onAdd runs once. The calls follow one another within a single handler, so
        // onAdd must build on the latest list and not on the one of this render.
        for (const person of emails.flatMap((email) => withAddress(email) ?? [])) props.onAdd(person);
      }}
      onRemove={props.onRemove}
      suggestions={suggestions}
      onPick={props.onAdd}
      noSuggestions={accessNote}
      listWidth={330}
      picker={
        <PrivilegePicker
          name="share/privilege"
          label={t("privilege/of-invitees")}
          options={privileges()}
          value={props.privilege}
          onChange={props.onPrivilegeChange}
        />
      }
      canSend={invitees.length > 0}
      onSend={props.onInvite}
    />
  );
};

/**
 * The cases are tested in order. The owner, who has no privilege, gets a plain label even when
 * looking at their own row; then a manager gets the picker for everyone else; then a member gets
 * the leave button on their own row.
 */
const MemberAction: View<ShareFolderContentProps & { member: FolderMember }> = ({ member, ...panel }) => {
  const { editorId, privilege, email } = member;
  const isOffline = useSub("app/offline");
  // Has to come before the picker, which needs a privilege as its value.
  if (!privilege) return <span className="invitee-access">{t("folder/owner")}</span>;
  if (panel.canManage) {
    return (
      <PrivilegePicker
        name={`share/${email}`}
        label={t("privilege/of", { name: member.name ?? email })}
        options={[...privileges(), { value: "remove" }]}
        value={privilege}
        onChange={(choice) => panel.onMemberChange(editorId, choice)}
      />
    );
  }
  // Renders nothing for other people's rows when the viewer can't manage the folder.
  return (
    member.self && (
      <Button
        className="small transparent folder-share-popover-action-btn"
        testId="folder-sharing-dialog-leave"
        disabled={isOffline}
        onClick={panel.onLeave}
      >
        {t("folder/leave")}
      </Button>
    )
  );
};

/**
 * The picker for new people and the member rows take the same props object, so a field added to
 * ShareFolderContentProps reaches both without further wiring.
 */
export const ShareFolderContent: View<ShareFolderContentProps> = (props) => {
  const { title, members, canManage } = props;
  const { name = "", picture, color } = useSub("workspace/current") ?? {};
  return (
    <div className="popover-share-v2 folder-share">
      {title && (
        <h2 className="popover-share-title">
          <span className="truncate">{title}</span>
        </h2>
      )}
      <p className="popover-share-text">
        <Avatar className="small squared" {...{ name, picture, color }} aria-hidden />
        {t(canManage ? "folder/managing" : "folder/member", { name })}
      </p>
      {canManage && <Invitation {...props} />}
      <InviteeList
        people={members.map((member) => ({ ...member, mark: member.self ? ("you" as const) : undefined }))}
        action={(member) => <MemberAction {...props} member={member} />}
      />
      <div className="popover-share-footer">
        <Button className="transparent has-icon" onClick={props.onCopyLink}>
          <SvgIcon name="link" />
          {t("share/copy-link")}
        </Button>
      </div>
    </div>
  );
};
