/*
 * Lists a document's managed links with their visit counts, or shows the page of the selected one.
 * The rows come from loaders.managedLinks, whereas the selected link is looked up in the store, so
 * opening a row first writes the loaded list to the store and then changes the selection.
 * Searching and ordering happen in the browser on the loaded entries. NoLinks and OffPill also
 * serve the older links tab.
 */
import type { ManagedLink } from "api/endpoints";
import type { Time } from "api/ids";
import { IconButton } from "components/kit/controls/button/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { dateAtTime } from "components/sharing/format";
import { LinkPage } from "components/sharing/presentation-analytics/link-page";
import { AsyncLoader } from "components/sharing/presentation-analytics/loader";
import type { PageProps } from "components/sharing/presentation-analytics/page-props";
import { Placeholder, StickyHeader, Table, track } from "components/sharing/presentation-analytics/pieces";
import { t } from "components/sharing/presentation-analytics/texts";
import { classes } from "headless/attributes";
import { useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The last visit is optional: a link without one gets an empty cell in the list.
 */
type VisitedLink = ManagedLink & { readonly lastVisitedAt?: Time };

/**
 * The comparison is strict, so 20 links show no search row and 21 do. It looks at the count of all
 * loaded links, not of the matches, so the input does not vanish while typing narrows the list.
 */
const SEARCH_ABOVE = 20;

export const NoLinks: View = () => (
  <Placeholder
    icon="link"
    title={t("links/none")}
    text={t("links/none-text")}
    action={{
      label: t("links/create"),
      onClick: () => dispatch(["managed-link/open-form", { source: "analytics-modal" }]),
    }}
  />
);

export const OffPill: View = () => <span className="presentation-analytics-v2--pill">{t("links/off")}</span>;

/**
 * The whole row opens the link, and the arrow button at its end has no handler because its click
 * bubbles up here. A disabled link shows the pill instead of the tracking icon, even if advanced
 * tracking is on for it.
 */
const LinkRow: View<{ link: VisitedLink; onOpen: () => void }> = ({ link, onOpen }) => {
  const { linkId, name, disabled, views, lastVisitedAt } = link;
  return (
    <tr className={classes("is-hoverable", disabled && "is-inactive")} onClick={onOpen}>
      <td>
        <div className="activity-table--link-wrapper">
          <b className="truncate" title={name}>
            {name}
          </b>
          {disabled && <OffPill />}
          {!disabled && link.advancedTracking && (
            <Tooltip label={t("links/tracked")} placement="top">
              <SvgIcon name="analytics-pill" size="small" />
            </Tooltip>
          )}
        </div>
      </td>
      <td className="has-button">
        <Tooltip label={t("links/edit")} placement="top">
          <IconButton
            name="edit"
            className="on-row-hover"
            aria-label={t("links/edit")}
            onClick={(event) => {
              // Without this the click would reach the row as well and open the link's page along
              // with the form.
              event.stopPropagation();
              dispatch(["managed-link/open-form", { linkId, source: "analytics-modal" }]);
            }}
          />
        </Tooltip>
      </td>
      <td>
        <div className={classes("activity-table--link-wrapper", views === 0 && "secondary")}>
          <SvgIcon name={views === 0 ? "eye-closed" : "eye-open-outline-small"} size="small" />
          {views === 0 ? t("links/no-visits") : views.toLocaleString()}
        </div>
      </td>
      <td>{lastVisitedAt !== undefined && dateAtTime(lastVisitedAt)}</td>
      <td className="has-button">
        <IconButton name="arrow-right" aria-label={t("links/open", { name })} />
      </td>
    </tr>
  );
};

/**
 * Sits in the table as a row of its own, so its colSpan must match the five columns that
 * LinksTable declares.
 */
const SearchRow: View<{ text: string; onChange: (text: string) => void }> = ({ text, onChange }) => (
  <tr className="presentation-analytics-v2--search--row-wrapper">
    <td colSpan={5}>
      <div className="activity-table--link-wrapper">
        <SvgIcon name="search" />
        <input
          className="presentation-analytics-v2--search--input"
          placeholder={t("links/search")}
          aria-label={t("links/search")}
          autoComplete="off"
          value={text}
          onChange={({ target }) => onChange(target.value)}
        />
        {text && <IconButton name="close" aria-label={t("kit/clear-search")} onClick={() => onChange("")} />}
      </div>
    </td>
  </tr>
);

const LinksTable: View<{ links: readonly VisitedLink[]; onOpen: (link: VisitedLink) => void }> = ({
  links,
  onOpen,
}) => {
  const [search, setSearch] = useState("");
  // filter returns a new array, so the sort leaves the readonly links untouched. Case is ignored
  // in the match. The sort turns disabled into 0 or 1 and is stable: A (off), B, C becomes B, C,
  // A, with the given order kept within both groups.
  const matching = links
    .filter(({ name }) => name.toLowerCase().includes(search.toLowerCase()))
    .sort((a, b) => Number(a.disabled) - Number(b.disabled));
  return (
    <Table
      className="presentation-analytics-v2--managed-link--links-table"
      columns={[
        [t("column/name"), 42],
        ["", 6],
        [t("column/visits"), 17],
        [t("column/last-visit"), 28],
        ["", 7],
      ]}
      footer={
        matching.length === 0 && (
          <Placeholder icon="search" title={t("links/no-match")} text={t("links/no-match-text")} />
        )
      }
    >
      {links.length > SEARCH_ABOVE && <SearchRow text={search} onChange={setSearch} />}
      {matching.map((link) => (
        <LinkRow key={link.linkId} link={link} onOpen={() => onOpen(link)} />
      ))}
    </Table>
  );
};

/** The list of the links, or the page of the one that is selected. */
export const LinksPage: View<PageProps> = (props) => {
  const { selection, onSelect, loaders } = props;
  const documentId = useSub("document/current-id") ?? "";
  const known = useSub("managed-link/links", documentId);
  // Without a selected linkId nothing matches and the list is shown. The same happens when the
  // store has finished loading and does not hold the link.
  const link = known?.data?.find(({ linkId }) => linkId === selection.linkId);
  if (link) return <LinkPage {...props} link={link} />;
  // A selected link may still be on its way to the store; the spinner keeps the list from flashing
  // up before the link's page.
  if (selection.linkId && known?.state === "pending") return <LoadingView />;

  function open({ linkId, views }: VisitedLink, all: readonly VisitedLink[]): void {
    track("managed-link-opened", { linkId, viewsCount: views, linkIds: all.map((one) => one.linkId) });
    // This list is the newer one: a colleague may have made the link meanwhile.
    dispatch(["managed-links/loaded", documentId, all]);
    // Has to come after the dispatch: the next render looks the linkId up in the store, and a link
    // missing there would lead back to the list.
    onSelect({ category: "managed-link", linkId });
  }

  return (
    <>
      <StickyHeader title={t("links/title")} />
      <AsyncLoader load={loaders.managedLinks}>
        {({ entries }) =>
          entries.length === 0 ? (
            <NoLinks />
          ) : (
            <>
              <p className="presentation-analytics-v2--header--subtitle">{t("links/subtitle")}</p>
              <LinksTable links={entries} onOpen={(chosen) => open(chosen, entries)} />
            </>
          )
        }
      </AsyncLoader>
    </>
  );
};
