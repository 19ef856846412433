/*
 * Draws members, invitations and guests in one list, where each entry is sent to the row component
 * that fits its fields. Only the entries the long-list hook hands back become rows, so the length
 * of the list doesn't decide how many are built.
 */
import type { WorkspaceInvitation } from "api/endpoints";
import type { Workspace, WorkspaceEditor, WorkspaceGuest } from "api/objects";
import { hasRight } from "api/rules/workspace";
import { GuestRow } from "components/dashboard/members/guest-row";
import { InvitationRow } from "components/dashboard/members/invitations";
import { MemberRow } from "components/dashboard/members/member-row";
import { useLongList } from "components/dashboard/rows-in-sight";
import type { View } from "views";

/**
 * One height is given for the whole list, so the three kinds of row must all keep to it.
 */
const ROW_HEIGHT = 56;

type Entry = WorkspaceEditor | WorkspaceInvitation | WorkspaceGuest;
export type Viewer = Pick<Workspace, "editorId" | "role">;

const Row: View<{ entry: Entry; viewer: Viewer }> = ({ entry, viewer }) => {
  const manages = hasRight(viewer.role, "manage-invitations");
  // An entry with an invitation id is taken as an invitation, whatever else it holds. Of the rest,
  // a role marks a member, and its absence a guest.
  if ("invitationId" in entry) return <InvitationRow invitation={entry} manages={manages} />;
  return "role" in entry ? <MemberRow member={entry} viewer={viewer} /> : <GuestRow guest={entry} manages={manages} />;
};

/** Only the pictures of the rows that are made are fetched. */
export const PeopleList: View<{ entries: readonly Entry[]; viewer: Viewer }> = ({ entries, viewer }) => {
  const { attributes, made } = useLongList(entries, ROW_HEIGHT);
  return (
    <div className="members-list">
      <ul {...attributes}>
        {made.map((entry) => (
          <li
            key={"editorId" in entry ? entry.editorId : entry.invitationId}
            className="member-row"
            data-test-id="editor-or-invitation"
          >
            <Row entry={entry} viewer={viewer} />
          </li>
        ))}
      </ul>
    </div>
  );
};
