/*
 * Holds the state of folder sharing and leaves the drawing to the view passed as content. Members
 * and workspace people come from the store, while the query, the chosen people and their privilege
 * are local. From these it derives who can manage and who may still be suggested, and hands
 * everything to the content with callbacks. People collect in the local list through onAdd, and a
 * single event carries them off when onInvite is called.
 */
import type { FolderShare, WorkspaceEditor } from "api/objects";
import type { FolderMember } from "app/dashboard/core";
import { filterItems } from "components/kit/controls/list/views";
import type { EditorId, FolderId } from "model/types";
import { useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

type Privilege = FolderShare["privilege"];

/** What the panel's body shows and can ask for. */
export interface ShareFolderContentProps {
  /** Absent in the modal, which says it itself. */
  readonly title?: string;
  readonly members: readonly FolderMember[];
  /**
   * True only when the current user owns the folder; a privilege of "edit" isn't enough.
   */
  readonly canManage: boolean;
  /** Nobody of the workspace is left to invite. */
  readonly allMembers: boolean;
  readonly query: string;
  readonly onQueryChange: (query: string) => void;
  /**
   * People neither in the folder nor chosen yet, narrowed by the query.
   */
  readonly suggestions: readonly WorkspaceEditor[];
  readonly invitees: readonly WorkspaceEditor[];
  /** Of those to be invited. */
  readonly privilege: Privilege;
  readonly onPrivilegeChange: (privilege: Privilege) => void;
  /**
   * Chooses a person and clears the query; nothing is sent before onInvite.
   */
  readonly onAdd: (person: WorkspaceEditor) => void;
  /**
   * Takes the address, not the id, since the invitation field knows the chosen people by address.
   */
  readonly onRemove: (email: string) => void;
  readonly onInvite: () => void;
  readonly onMemberChange: (memberId: EditorId, privilege: Privilege | "remove") => void;
  readonly onLeave: () => void;
  readonly onCopyLink: () => void;
}

interface PanelProps {
  readonly folderId: FolderId;
  readonly folderName: string;
  readonly inModal?: boolean;
  readonly content: View<ShareFolderContentProps>;
}

/** Who is in a folder and whom to invite: keeps what is typed and chosen until it is sent. */
export const ShareFolderPanel: View<PanelProps> = ({ folderId, folderName, inModal, content: Content }) => {
  const [query, setQuery] = useState("");
  const [invitees, setInvitees] = useState<readonly WorkspaceEditor[]>([]);
  const [privilege, setPrivilege] = useState<Privilege>("edit");
  const members = useSub("shared-folder/members", folderId);
  const people = useSub("workspace/members");

  // The owner is the one without a privilege.
  const canManage = members.some((member) => member.self && !member.privilege);
  // Covers chosen people as well as members, so nobody can be suggested twice. With members Anna
  // and Carl and Bram chosen, only Berta of those four remains.
  const taken = new Set([...members, ...invitees].map(({ editorId }) => editorId));
  const others = people.filter(({ editorId }) => !taken.has(editorId));

  function invite() {
    // Keeps an event with an empty memberIds list from being sent.
    if (invitees.length === 0) return;
    dispatch([
      "shared-folder/invite-members",
      { folderId, privilege, memberIds: invitees.map(({ editorId }) => editorId) },
    ]);
    // Query and choice start afresh, but the privilege stays as it was for the next round.
    setQuery("");
    setInvitees([]);
  }

  // A new privilege is sent on only for the owner; for others the call ends without an event.
  function changeMember(memberId: EditorId, change: Privilege | "remove") {
    if (change === "remove") dispatch(["shared-folder/remove-member", { folderId, memberId }]);
    else if (canManage) dispatch(["shared-folder/set-member-privilege", { folderId, memberId, privilege: change }]);
  }

  // The count behind allMembers looks at actual members only, so people who are chosen but not yet
  // invited don't make it true.
  return (
    <Content
      title={inModal ? undefined : folderName}
      members={members}
      canManage={canManage}
      allMembers={people.length === members.length}
      query={query}
      onQueryChange={setQuery}
      suggestions={filterItems(others, ["name", "email"], query)}
      invitees={invitees}
      privilege={privilege}
      onPrivilegeChange={setPrivilege}
      onAdd={(person) => {
        // The updater form matters: the content may add several people in one handler, and each
        // call must extend the result of the one before. Spreading the invitees of this render
        // would keep only the last person.
        setInvitees((chosen) => [...chosen, person]);
        setQuery("");
      }}
      onRemove={(email) => setInvitees(invitees.filter((person) => person.email !== email))}
      onInvite={invite}
      onMemberChange={changeMember}
      onLeave={() => dispatch(["shared-folder/request-leave", folderId])}
      onCopyLink={() => dispatchSync(["dashboard/copy-folder-link", folderId])}
    />
  );
};
