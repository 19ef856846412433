/*
 * Forms the links tab of the older analytics modal: a list of managed links, or the visits of a
 * chosen one. Both the links and the choice live in the store, so rows and the back button
 * dispatch views-modal/show-managed-link, and ManagedLinksTab picks the view from the result.
 * Links are taken from the store's list without a request per row, while a chosen link's views go
 * through WhenLoaded.
 */
import type { ManagedLink } from "api/endpoints";
import { Button, IconButton } from "components/kit/controls/button/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { compactNumber, timeOfDay } from "components/sharing/format";
import { NoLinks, OffPill } from "components/sharing/presentation-analytics/links-page";
import { LoadError } from "components/sharing/presentation-analytics/loader";
import {
  ChartSection,
  HelpTooltip,
  openLinks,
  WhenLoaded,
} from "components/sharing/presentation-analytics/older/pieces";
import { ViewsTable } from "components/sharing/presentation-analytics/older/table";
import {
  CopyButton,
  OffCallout,
  Placeholder,
  RowMainSection,
  StickyHeader,
  Table,
} from "components/sharing/presentation-analytics/pieces";
import { t } from "components/sharing/presentation-analytics/texts";
import { formatDate } from "lib/time";
import { dispatch, dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * Says where a click came from. The copy events take it whole, and the chart section takes its
 * source, so the two stay consistent.
 */
const from = { via: "click", source: "managed-links" } as const;

/**
 * A click anywhere in the row dispatches the choice; the arrow button has no handler and lets its
 * click bubble up.
 */
const LinkRow: View<{ link: ManagedLink }> = ({ link }) => {
  const { linkId, name, createdAt } = link;
  const date = formatDate(createdAt);
  // Evaluates to false for a link without an access code, which React renders as nothing.
  const lock = link.accessCodeEnabled && (
    <Tooltip label={t("links/has-code")} placement="right" maxWidth={180}>
      <SvgIcon name="lock-locked" size="small" />
    </Tooltip>
  );
  // The cell shows the date alone; the tooltip adds the time of day, taken from the same
  // createdAt.
  const made = (
    <Tooltip label={t("links/created", { date, time: timeOfDay(createdAt) })} placement="right" maxWidth={230}>
      <span>{date}</span>
    </Tooltip>
  );
  return (
    <tr className="is-hoverable" onClick={() => dispatch(["views-modal/show-managed-link", linkId])}>
      <td>
        <RowMainSection
          before={null}
          title={name}
          subtitle={made}
          label={
            <>
              {lock}
              {link.disabled && <OffPill />}
            </>
          }
        />
      </td>
      <td>
        <div className="activity-table--link-wrapper">
          <SvgIcon name="eye" />
          {compactNumber(link.views)}
        </div>
      </td>
      <td className="has-button">
        <IconButton name="arrow-right" aria-label={t("links/open", { name })} />
      </td>
    </tr>
  );
};

/**
 * NoLinks brings its own button for creating a link, so the one at the top appears just when there
 * are links to list. Links keep the order in which the store holds them.
 */
const LinkList: View<{ links: readonly ManagedLink[] }> = ({ links }) =>
  links.length === 0 ? (
    <NoLinks />
  ) : (
    <>
      <div className="presentation-analytics-v2--top-buttons">
        <Button
          className="has-icon"
          onClick={() => dispatch(["managed-link/open-form", { source: "analytics-modal" }])}
        >
          <SvgIcon name="plus" size="small" />
          {t("links/create")}
        </Button>
      </div>
      <Table
        columns={[
          [t("column/link"), 72],
          [t("column/visits"), 20],
          ["", 8],
        ]}
      >
        {links.map((link) => (
          <LinkRow key={link.linkId} link={link} />
        ))}
      </Table>
    </>
  );

/**
 * Takes the link itself, not its id, so a change in the store's list, such as a new name or
 * switching it off, reaches this view through ManagedLinksTab.
 */
const LinkViews: View<{ link: ManagedLink }> = ({ link }) => {
  const { linkId, disabled } = link;
  // The id is passed twice: linkId is also what the list's edit button sends, while shownLinkId is
  // added here, where the link's own view is on display.
  const edit = () => dispatch(["managed-link/open-form", { linkId, shownLinkId: linkId, source: "analytics-modal" }]);
  // Built once and placed in either the empty view or the chart section, so the link can be copied
  // whether or not it has visits. The second button depends on the access code being enabled.
  const copying = (
    <>
      <CopyButton
        label={t("analytics/copy-link")}
        onClick={() => dispatchSync(["managed-link/copy-link", link, from])}
      />
      {link.accessCodeEnabled && (
        <CopyButton
          icon="lock-locked"
          label={t("analytics/copy-code")}
          onClick={() => dispatchSync(["managed-link/copy-access-code", link, from])}
        />
      )}
    </>
  );
  // A disabled link gets a different text, because the one about having no visits yet would not
  // tell the reader that the link is off.
  const empty = (
    <>
      <div className="presentation-analytics-v2--top-buttons">{copying}</div>
      <Placeholder
        icon="eye"
        title={t("link/no-visits")}
        text={t(disabled ? "link/off-text" : "link/no-visits-text")}
      />
    </>
  );
  return (
    <>
      <StickyHeader
        title={link.name}
        onBack={() => dispatch(["views-modal/show-managed-link"])}
        extra={<IconButton name="edit" aria-label={t("links/edit")} onClick={edit} />}
      />
      {disabled && (
        <OffCallout statement={t("link/is-off")} action={t("link/switch-on")} onAction={() => openLinks(from.source)} />
      )}
      <WhenLoaded list="link" empty={empty}>
        <ChartSection source={from.source}>{copying}</ChartSection>
        <ViewsTable name="link" />
      </WhenLoaded>
    </>
  );
};

/**
 * A chosen link is looked for before the load state is considered, so it stays on show even if a
 * later load of the list ends in an error, provided the data is still there.
 */
export const ManagedLinksTab: View = () => {
  const documentId = useSub("document/current-id") ?? "";
  const { linkId } = useSub("views-modal/state");
  // The store may have no entry for the document yet; the empty object then leaves state and data
  // undefined, which ends in the spinner below.
  const { state, data } = useSub("managed-link/links", documentId) ?? {};
  // With no linkId chosen, or one that the list does not contain, nothing is found and the tab
  // falls back to the list. Dispatching show-managed-link without an id uses this to go back.
  const link = data?.find((one) => one.linkId === linkId);
  if (link) return <LinkViews link={link} />;
  return (
    <>
      <StickyHeader title={t("links/title")} extra={<HelpTooltip text={t("links/subtitle")} />} />
      {state === "error" && <LoadError onRetry={() => dispatch(["managed-links/load", documentId])} />}
      {state !== "error" && (data ? <LinkList links={data} /> : <LoadingView />)}
    </>
  );
};
