/*
 * Lists the links for people without an account: the public one of the document and any number of
 * managed ones. Both are drawn by `ExternalLinkRow`; the components here turn store data into its
 * props and its callbacks into events. `ManagedLinks` asks for links and view counts when it
 * mounts and renders whatever the store then holds. Creating and editing happen in a form opened
 * by an event, and a new link comes back through the same subscription.
 */
import type { ManagedLink } from "api/endpoints";
import { publicUrl } from "api/rules/routes";
import { urlOfLink } from "app/sharing/managed-links/core";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover } from "components/kit/overlays/popover/views";
import { ExternalLinkRow } from "components/sharing/dialog/link-row";
import {
  InfoHint,
  InlineQuestion,
  LoadFailure,
  OfflineNotice,
  type TabProps,
  TabTitle,
} from "components/sharing/dialog/pieces";
import { t } from "components/sharing/texts";
import { entry } from "lib/config";
import type { DocumentId } from "model/types";
import { useEffect, useState } from "react";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** Without `onToggle` for somebody who may not publish. */
export function usePublicSwitch(documentId: DocumentId) {
  // Changes nothing locally: the switch moves when the document's meta in the store does.
  const toggle = (on: boolean) => dispatch([on ? "public-link/enable" : "public-link/disable", documentId]);
  // Until the meta has loaded, the link counts as off and there are no permissions, so the switch
  // is shown disabled.
  const { public: enabled = false, permissions } = useSub("document/meta") ?? {};
  return { enabled, onToggle: permissions?.has("document:publish") ? toggle : undefined };
}

const PublicLinkRow: View<TabProps> = ({ documentId }) => {
  const state = usePublicSwitch(documentId);
  // Worked out even when the link is off, but handed to the row only when it is on. Without it,
  // the row has no address and no copy button.
  const url = publicUrl(entry("base_web_url"), documentId);
  const from = { via: "click", source: "public-link-row" } as const;
  return (
    <ExternalLinkRow
      {...state}
      kind="public"
      testId="share-dialog-public-link"
      title={t("links/public")}
      info={t("links/public-info")}
      url={state.enabled ? url : undefined}
      onCopy={() => dispatchSync(["presentation-analytics/copy-link", url, from])}
      views={useSub("views-modal/state").publicTotal}
      onViewsClick={() => dispatch(["presentation-analytics/open", { category: "public-link" }, from])}
    />
  );
};

/**
 * One managed link with its menu, and the question that comes before deleting it.
 */
const ManagedLinkRow: View<{ link: ManagedLink; isNew: boolean }> = ({ link, isNew }) => {
  // This flag decides about both the code field and the menu item for copying the code, so a code
  // that is switched off shows up in neither.
  const { linkId, name, accessCodeEnabled } = link;
  // The menu closes on a click, so the question can't live inside it and is placed below the row.
  const [isAsking, setAsking] = useState(false);
  const from = { via: "click", source: "managed-link-row" } as const;
  const items = (
    <>
      <Item
        icon={<SvgIcon name="settings" />}
        title={t("links/edit")}
        testId="edit-managed-link"
        onClick={() => dispatch(["managed-link/open-form", { linkId, source: "share-dialog" }])}
      />
      {accessCodeEnabled && (
        <Item
          icon={<SvgIcon name="copy-clipboard" />}
          title={t("links/copy-code")}
          testId="copy-managed-link-access-code"
          onClick={() => dispatchSync(["managed-link/copy-access-code", link, from])}
        />
      )}
      <Item
        icon={<SvgIcon name="trash" />}
        title={t("links/delete")}
        className="action-delete"
        testId="delete-managed-link"
        onClick={() => setAsking(true)}
      />
    </>
  );
  const trigger = <IconButton name="dots" aria-label={t("links/options", { name })} />;
  // The link stores `disabled` while the switch shows enabled, hence the negation both ways:
  // turning it on sends `false`. The address is passed in either state, so unlike the public link
  // a disabled one keeps its address and its menu.
  return (
    <>
      <ExternalLinkRow
        kind="managed"
        isNew={isNew}
        testId={`managed-link-${linkId}`}
        title={name}
        enabled={!link.disabled}
        onToggle={(on) => dispatch(["managed-link/set-disabled", linkId, !on])}
        url={urlOfLink(link)}
        onCopy={() => dispatchSync(["managed-link/copy-link", link, from])}
        views={link.views}
        onViewsClick={() => dispatch(["presentation-analytics/open", { category: "managed-link", linkId }, from])}
        advancedTracking={link.advancedTracking}
        accessCode={accessCodeEnabled ? link.accessCode : undefined}
        menu={
          <NamedPopover name={`share/${linkId}`} nested closeOnClick align="right" trigger={trigger} content={items} />
        }
      />
      {isAsking && (
        <InlineQuestion
          text={t("links/delete-question", { name })}
          confirmLabel={t("links/delete")}
          destroys
          onConfirm={() => dispatch(["managed-link/delete", linkId])}
          onCancel={() => setAsking(false)}
        />
      )}
    </>
  );
};

const ManagedLinks: View<TabProps> = ({ documentId }) => {
  const { state, data } = useSub("managed-link/links", documentId) ?? {};
  // The links as they were on mounting; `useState` ignores later values. If two were there and a
  // third arrives, only the third is new and gets scrolled to. If nothing had loaded by then,
  // `before` stays undefined and no row counts as new, so the first load doesn't make the list
  // jump.
  const [before] = useState(data);
  // Asks on each mount, even if the store has links already; those stay visible meanwhile.
  useEffect(() => {
    dispatch(["managed-links/load", documentId]);
    dispatch(["presentation-analytics/load-views", documentId]);
  }, [documentId]);
  // Rows, failure and spinner are independent of each other: a failed reload shows its message
  // below the old rows, and the spinner appears only without data and without an error.
  return (
    <>
      {data?.map((link) => (
        <ManagedLinkRow
          key={link.linkId}
          link={link}
          isNew={before?.every(({ linkId }) => linkId !== link.linkId) ?? false}
        />
      ))}
      {state === "error" ? (
        <LoadFailure message={t("links/load-failed")} onRetry={() => dispatch(["managed-links/load", documentId])} />
      ) : (
        !data && <Spinner className="share-loading" />
      )}
    </>
  );
};

export const LinksTab: View<TabProps> = ({ documentId }) => {
  // Governs the managed links and the button to create one. The public link has conditions of its
  // own and can be shown to somebody who manages none.
  const mayManage = useSub("document/permissions").has("link:modify");
  const hasPublicLink = useSub("share/public-links-available");
  // Comes after the other hooks to keep their order. It also unmounts the managed links, so they
  // are loaded afresh when the connection is back.
  if (useSub("app/offline")) return <OfflineNotice>{t("offline/external")}</OfflineNotice>;
  return (
    <>
      <TabTitle>{t("tab/external")}</TabTitle>
      <p className="popover-share-text">{t("links/subtitle")}</p>
      <div className="popover-share-content external-link-content">
        {hasPublicLink && <PublicLinkRow documentId={documentId} />}
        {mayManage ? <ManagedLinks documentId={documentId} /> : <p className="secondary">{t("links/not-yours")}</p>}
      </div>
      {mayManage && (
        <div className="popover-share-footer at-start">
          <Button
            className="has-icon"
            testId="create-managed-link-button"
            onClick={() => dispatch(["managed-link/open-form", { source: "share-dialog" }])}
          >
            <SvgIcon name="plus" size="small" />
            {t("links/create")}
          </Button>
          <InfoHint text={t("links/create-info")} />
        </div>
      )}
    </>
  );
};
