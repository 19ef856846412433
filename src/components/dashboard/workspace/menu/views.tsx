/*
 * Draws the workspace's name in the title bar and the menu behind it. The menu is put together
 * from sections for the workspace, the account and further links, which read the user, flags and
 * config themselves and leave out entries that don't apply. Guests get no workspace section, but
 * an entry for leaving. Beside the name stands the sync status of the current workspace, and below
 * it the user's name.
 */
import { hasRight } from "api/rules/workspace";
import type { ListedWorkspace } from "app/dashboard/workspace";
import { t } from "components/dashboard/texts";
import { WorkspaceAvatar } from "components/dashboard/workspace/avatar";
import { SyncStatusIndicator } from "components/documents/sync/views";
import { Avatar } from "components/kit/display/avatar/views";
import { CountBadge } from "components/kit/display/badge/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Item, LinkItem, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { entry } from "lib/config";
import { appendPath } from "lib/net/url";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

/** From the workspace's name, so that its menu doesn't cut through the person's. */
const BELOW_SECOND_LINE = 22;

/**
 * Without a header the title line is left out, as for the links, or for the account while no user
 * is known.
 */
const Section: View<{ header?: string; children: Children }> = ({ header, children }) => (
  <div className="popover-section">
    {header && <div className="popover-title truncate">{header}</div>}
    {children}
  </div>
);

const WorkspaceSection: View<{ workspace: ListedWorkspace }> = ({ workspace }) => {
  function openMembers(): void {
    dispatch(["router/navigate-to-route", "workspace-editors"]);
    dispatch(["analytics/track-event", "workspace-menu/members-opened"]);
  }
  // Settings need a role with the "manage-workspace" right; the members entry has no such check,
  // so it shows for whoever gets this section.
  return (
    <Section header={workspace.name}>
      {hasRight(workspace.role, "manage-workspace") && (
        <Item
          icon={<WorkspaceAvatar workspace={workspace} size="tiny" />}
          title={t("workspace-menu/settings")}
          onClick={() => dispatch(["router/navigate-to-route", "workspace-settings"])}
        />
      )}
      <Item icon={<SvgIcon name="members" />} title={t("workspace-menu/members")} onClick={openMembers} />
    </Section>
  );
};

const AccountSection: View = () => {
  const user = useSub("user/current");
  // Signing out doesn't depend on the user being known, so it stays within reach when the account
  // entry is missing.
  return (
    <Section header={user?.email}>
      {user && (
        <Item
          icon={<Avatar className="tiny own" name={user.name} picture={user.picture} aria-hidden />}
          title={t("workspace-menu/account")}
          onClick={() => dispatch(["modal/open", "account-settings"])}
        />
      )}
      <Item
        icon={<SvgIcon name="logout" />}
        title={t("frame/sign-out")}
        testId="sign-out"
        onClick={() => dispatch(["auth/logout"])}
      />
    </Section>
  );
};

/**
 * A missing address draws nothing, so callers can pass an optional one without a check of their
 * own.
 */
const OutsideLink: View<{ href?: string; icon: IconName; title: string }> = ({ href, icon, title }) =>
  href && <LinkItem href={href} target="_blank" icon={<SvgIcon name={icon} />} title={title} />;

const ProfileLink: View = () => {
  // Undefined without a user, a profile or a handle; the three cases are treated alike and lead to
  // the page for a new profile.
  const handle = useSub("user/current")?.profile?.handle;
  // The handle is encoded so that its characters can't change the path: "a b" gives /u/a%20b,
  // followed by ?login=true. Without a handle the path is /u/new and has no query. The query is
  // added after appendPath, which is given the path alone.
  return (
    <LinkItem
      href={
        appendPath(entry("base_platform_app_url"), handle ? `/u/${encodeURIComponent(handle)}` : "/u/new") +
        (handle ? "?login=true" : "")
      }
      target="_blank"
      icon={<SvgIcon name="globe" />}
      title={t(handle ? "workspace-menu/profile" : "workspace-menu/new-profile")}
      rightContent={useSub("public-profile/new") && <CountBadge dot />}
      onClick={() => dispatch(["public-profile/link-opened"])}
    />
  );
};

const LinksSection: View<{ workspace?: ListedWorkspace }> = ({ workspace }) => {
  const stores = useSub("app/store-urls");
  // Set just inside the desktop app; in a browser it is undefined and the link to the web version
  // disappears.
  const web = entry("desktop-app") ? appendPath(entry("base_web_url"), "/app") : undefined;
  // The flag and config checks decide entry by entry, so the section can be short. `workspace` is
  // optional, and the entry for leaving appears just for a guest, with the id of the workspace to
  // leave.
  return (
    <Section>
      {useSub("public-profile/link-enabled") && <ProfileLink />}
      {entry("auto_updating") && (
        <Item
          icon={<SvgIcon name="check-for-updates" />}
          title={t("workspace-menu/updates")}
          onClick={() => dispatch(["update-dialog/check"])}
        />
      )}
      <OutsideLink href={web} icon="arrow-next" title={t("workspace-menu/web")} />
      <OutsideLink href={stores.ios} icon="download-ios" title={t("workspace-menu/ios")} />
      <OutsideLink href={stores.android} icon="download-android" title={t("workspace-menu/android")} />
      <OutsideLink href={entry("ostrel_download_uri")} icon="download-mobile" title={t("workspace-menu/devices")} />
      {workspace?.guest && (
        <Item
          className="action-delete"
          icon={<SvgIcon name="leave-workspace" />}
          title={t("workspace-menu/leave")}
          onClick={() => dispatch(["modal/open", "workspace/leave", { workspaceId: workspace.workspaceId }])}
        />
      )}
    </Section>
  );
};

/** The workspace's name in the title bar, with its menu. */
export const WorkspaceHeadline: View = () => {
  const workspace = useSub("workspace/current");
  // With no current workspace the app's name stands in, so the button, and with it the way to sign
  // out, is still there.
  const name = workspace?.name ?? entry("app_name");
  // The account and the links don't need a workspace; the first section needs one in which the
  // user isn't a guest.
  const content = (
    <>
      {workspace && !workspace.guest && <WorkspaceSection workspace={workspace} />}
      <AccountSection />
      <LinksSection workspace={workspace} />
    </>
  );
  // The dot repeats the one on the profile link, so that the news can be noticed with the menu
  // closed. The title gives the full name when the label is cut off.
  const trigger = (
    <Tooltip label={t("workspace-menu/label")} placement="right">
      <button type="button" className="workspace-headline-button" data-test-id="workspace-menu">
        <span className="title-bar-headline-label truncate" data-test-id="workspace-name" title={name}>
          {name}
        </span>
        {useSub("public-profile/new") && <CountBadge dot />}
        <SvgIcon name="arrow-down-small" size="small" />
      </button>
    </Tooltip>
  );
  // minWidth 0 lets the trigger get narrower than a long name, which a flex item by default
  // doesn't, so the label can be truncated. The sync status covers two keyspaces, the workspace
  // under its own id and the private space under the editor's id, and is left out without a
  // workspace.
  return (
    <div className="title-bar-headline workspace-headline">
      <div className="title-bar-headline-primary">
        <NamedPopover
          name="workspace/menu"
          closeOnClick
          width={264}
          offsetY={BELOW_SECOND_LINE}
          targetStyle={{ minWidth: 0 }}
          trigger={trigger}
          content={content}
        />
        {workspace && (
          <SyncStatusIndicator
            keyspaces={[
              ["workspace", workspace.workspaceId],
              ["private-space", workspace.editorId],
            ]}
          />
        )}
      </div>
      <div className="title-bar-headline-secondary truncate">{useSub("user/current")?.name}</div>
    </div>
  );
};
