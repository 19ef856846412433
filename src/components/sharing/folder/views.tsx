/*
 * Puts folder sharing on the screen in its three places: beside the folder's name, in a modal, and
 * in the alert shown after sharing. The popover and the modal wrap the same panel and the same
 * content; only the modal supplies the title itself. Participants and the button's count both come
 * from the "shared-folder/members" subscription, so they change together. The alert is registered
 * as a side effect of importing the module.
 */
import type { FolderMember, FolderNode } from "app/dashboard/core";
import { AvatarsStack } from "components/collaboration/presence/stack";
import { NamesSummary, ToastAlert } from "components/frame/alerts/pieces";
import { registerAlert } from "components/frame/alerts/registry";
import { Button } from "components/kit/controls/button/views";
import { Avatar } from "components/kit/display/avatar/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { ShareFolderContent } from "components/sharing/folder/content";
import { ShareFolderPanel } from "components/sharing/folder/panel";
import { t } from "components/sharing/texts";
import type { FolderId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const MAX_AVATARS = 10;

/**
 * Falls back to the address when the name is null or undefined, but keeps an empty name.
 */
const nameOf = ({ name, email }: FolderMember) => name ?? email;

/**
 * The trigger and its hint sum up the state of the folder, and the popover holds the panel for
 * changing it.
 */
const ShareFolderButton: View<{ folderId: FolderId }> = ({ folderId }) => {
  const folder = useSub("dashboard/folder", folderId);
  // Takes the first member for the owner, so it relies on the subscription putting the owner
  // first. The count leaves that one out: three members give a count of 2, and an empty list gives
  // 0 and no owner.
  const [owner, ...others] = useSub("shared-folder/members", folderId);
  const count = others.length;
  // Meant for folders outside the "shared" space; inside it, the tooltip names the sharer instead.
  const ownHint = count === 0 ? t("folder/not-shared") : t("folder/shared-with", { people: count });
  // Goes from name to address to a general word, as the list may still be empty.
  const sharer = owner?.name ?? owner?.email ?? t("folder/someone");
  return (
    <NamedPopover
      name="share-folder"
      align="left"
      padding={false}
      maxWidth={456}
      showsBehindNested
      className="share-dialog-popover-root folder-share-dialog-popover-root"
      onTriggerClick={({ open }) => dispatch(open ? ["popover/close"] : ["shared-folder/open-invite"])}
      trigger={
        <Tooltip label={folder?.space === "shared" ? t("folder/shared-by", { name: sharer }) : ownHint} maxWidth={200}>
          <Button className="transparent mls" testId="share-folder-dialog-button">
            {count === 0 ? t("folder/share") : t("invite/members", { count })}
          </Button>
        </Tooltip>
      }
      content={<ShareFolderPanel folderId={folderId} folderName={folder?.name ?? ""} content={ShareFolderContent} />}
    />
  );
};

/**
 * Shows up to MAX_AVATARS as the stack's limit. Those left over are passed to restView, which
 * shows their number and lists their names in the tooltip: three left over read as "+3".
 */
const Participants: View<{ members: readonly FolderMember[] }> = ({ members }) => (
  <AvatarsStack
    className="folder-share-participants"
    items={members}
    max={MAX_AVATARS}
    id={({ editorId }) => editorId}
    itemView={(member) => (
      <Tooltip label={nameOf(member)}>
        <Avatar className="small bordered" name={nameOf(member)} picture={member.picture} color={member.color} />
      </Tooltip>
    )}
    restView={(rest) => (
      <Tooltip label={rest.map(nameOf).join(", ")}>
        <span className="img-circle small bordered more">
          <span>+{rest.length}</span>
        </span>
      </Tooltip>
    )}
  />
);

/** Beside the name of a private or shared folder. Only the one at the top can be shared, for all that is in it. */
export const FolderSharing: View<{ folder: FolderNode }> = ({ folder }) => {
  // A folder with one member has only its owner, so avatars appear from the second member on. They
  // are also shown on nested folders, where the button is missing.
  const members = useSub("shared-folder/members", folder.id);
  return (
    <>
      {members.length > 1 && <Participants members={members} />}
      {folder.parent === undefined && <ShareFolderButton folderId={folder.id} />}
    </>
  );
};

export const ShareFolderModal: View = () => {
  // The component's hooks run whether or not the modal has props, so the id and the name need a
  // fallback for when there are none.
  const folderId = useModalProps("share-folder")?.folderId ?? "";
  const name = useSub("dashboard/folder", folderId)?.name ?? "";
  const title = (
    <>
      {t("folder/title")} <em>{name}</em>
    </>
  );
  // The flag inModal makes the panel leave out its own title, which would otherwise repeat the
  // folder name in the header built above.
  return (
    <Modal id="share-folder" width={456} dim="light" title={title} className="share-folder-modal">
      <ShareFolderPanel folderId={folderId} folderName={name} inModal content={ShareFolderContent} />
    </Modal>
  );
};

// Runs once when the module is first imported. Until then the registry has no view from here for
// this kind of alert.
registerAlert("folder/shared", ({ alert: { folderName, names } }) => (
  <ToastAlert
    icon="folder-share"
    title={
      <>
        {t("folder/shared", { folderName })} <NamesSummary names={names} />
      </>
    }
  />
));
