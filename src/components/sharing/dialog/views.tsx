/*
 * Builds the share popover of a presentation: a sidebar of tabs and the view of the active one.
 * The chosen tab is kept in the store, so a click in the sidebar only dispatches and the new state
 * comes back through the subscription. Permissions decide how much is shown: none yet means a
 * placeholder, no right to invite means a single read-only view, otherwise the full set of listed
 * tabs. The invitation draft is held here, above the tabs, and the share links are fetched from
 * here too.
 */
import type { ShareTab } from "app/sharing/links/core";
import { canInvite, canListShareLinks } from "app/sharing/permissions";
import { LoadingView } from "components/kit/display/spinner/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Category, walkTiles } from "components/kit/layout/picker/views";
import { EmbedTab } from "components/sharing/dialog/embed-tab";
import { PdfExportTab, PptExportTab } from "components/sharing/dialog/export-tabs";
import { emptyDraft, InviteDraft } from "components/sharing/dialog/invite-form";
import { InviteTab } from "components/sharing/dialog/invite-tab";
import { LinksTab } from "components/sharing/dialog/links-tab";
import { OfflineNotice, type TabProps } from "components/sharing/dialog/pieces";
import { PublishTab } from "components/sharing/dialog/publish-tab";
import { t } from "components/sharing/texts";
import { classes } from "headless/attributes";
import type { DocumentId } from "model/types";
import { useEffect, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

interface Tab {
  /**
   * Also picks the label, through the text key "tab/" plus the id, and is what the store keeps as
   * the selected tab.
   */
  readonly id: ShareTab;
  /** Between "share-dialog-" and "-tab". */
  readonly testId: string;
  /**
   * The second icon is drawn while the tab is selected; a tab with a single look repeats the same
   * name.
   */
  readonly icons: readonly [resting: IconName, active: IconName];
  readonly view: View<TabProps>;
}

/**
 * The sidebar keeps this order. The test id may differ from the id: "pdf-export" is found as
 * "share-dialog-export-pdf-tab".
 */
const shareTabs: readonly Tab[] = [
  { id: "invite", testId: "invite", icons: ["shared", "shared-active"], view: InviteTab },
  { id: "external", testId: "external", icons: ["link", "link"], view: LinksTab },
  { id: "embed", testId: "embed", icons: ["embed", "embed-filled"], view: EmbedTab },
  { id: "pdf-export", testId: "export-pdf", icons: ["export-pdf", "export-pdf-active"], view: PdfExportTab },
  { id: "ppt-export", testId: "export-ppt", icons: ["ppt-file", "ppt-file-active"], view: PptExportTab },
  { id: "publish-to-platform", testId: "publish-to-platform", icons: ["rocket", "rocket-active"], view: PublishTab },
];

/**
 * This is a hook: both subscriptions run on each render, whichever tabs end up listed.
 */
function useListedTabs(): readonly Tab[] {
  // Only tabs that depend on a condition have an entry. Publishing stays hidden until the
  // workspace is known, because the missing value becomes false here.
  const offered: Partial<Record<ShareTab, boolean>> = {
    embed: useSub("share/public-links-available"),
    "publish-to-platform": useSub("share/workspace")?.publishingAvailable ?? false,
  };
  // A tab without an entry is listed, so "invite" passes as undefined ?? true, while an explicit
  // false removes "embed".
  return shareTabs.filter(({ id }) => offered[id] ?? true);
}

/** In the popover "title-bar/share". */
export const ShareDialog: View<{ documentId: DocumentId }> = ({ documentId }) => {
  const { tab, inviteOnly } = useSub("share-dialog/state");
  const permissions = useSub("document/meta")?.permissions;
  const isTemplate = useSub("document/template");
  const isOffline = useSub("app/offline");
  const tabs = useListedTabs();
  // Kept in this component because the tab views are swapped on selection and would lose their own
  // state. What is typed under "invite" is still there after a look at "embed".
  const draft = useState(emptyDraft);
  // Turns false offline and true again on reconnecting, which makes the effect below fetch the
  // links anew.
  const mayList = permissions !== undefined && canListShareLinks(permissions) && !isOffline;
  const people = useSub("workspace/people");
  // biome-ignore lint/correctness/useExhaustiveDependencies: who was invited here may have joined
  useEffect(() => {
    if (mayList) dispatch(["share-link/fetch", documentId]);
  }, [mayList, documentId, people]);
  // The backend hasn't heard of a new presentation yet.
  if (!permissions) {
    // Hooks all stand above this return, since the permissions may arrive on a later render of the
    // same component.
    return (
      <div className="popover-share-v2">
        {isOffline ? <OfflineNotice>{t("offline/invite")}</OfflineNotice> : <LoadingView />}
      </div>
    );
  }

  const readOnly = isTemplate || !canInvite(permissions);
  // With readOnly nothing is found, and both defaults apply: the id "invite" and InviteTab. The
  // same happens when the stored tab isn't listed, for example "embed" while public links are
  // unavailable, so the sidebar and the content agree.
  const { id: active = "invite", view: Content = InviteTab } = tabs.find(({ id }) => id === tab && !readOnly) ?? {};
  return (
    <div className="share-dialog" data-test-id="share-dialog">
      {!readOnly && !inviteOnly && (
        <nav className="popover-sidebar new-badge-added" onKeyDown={walkTiles}>
          {tabs.map(({ id, testId, icons }) => (
            <Category
              key={id}
              testId={`share-dialog-${testId}-tab`}
              label={t(`tab/${id}`)}
              icon={id === active ? <SvgIcon name={icons[1]} className="action" /> : <SvgIcon name={icons[0]} />}
              selected={id === active}
              onClick={() => dispatch(["share-dialog/select-tab", id])}
            />
          ))}
        </nav>
      )}
      <div
        className={classes("popover-share-v2", readOnly && "popover-readonly-share")}
        data-test-id={`share-dialog-active-tab--${active}`}
      >
        <InviteDraft value={draft}>
          <Content documentId={documentId} readOnly={readOnly} />
        </InviteDraft>
      </div>
    </div>
  );
};
