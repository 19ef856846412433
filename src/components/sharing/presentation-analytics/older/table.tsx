/*
 * Renders a paged list of viewings from the shared modal state, with the viewer, the link, the
 * device and the time in each row. The list's name selects the entries and is passed on to the
 * footer button, which dispatches a request for more; the added entries then arrive through the
 * subscription. Viewers are joined in from the workspace's people and link names from the
 * document's managed links, so rows can render before those names are known.
 */
import type { ManagedLink, Viewing } from "api/endpoints";
import type { PersonView, ViewsListName } from "app/sharing/presentation-analytics/core";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Spinner } from "components/kit/display/spinner/views";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { dateAtTime } from "components/sharing/format";
import {
  DeviceCell,
  MemberCell,
  RowMainSection,
  Table,
  usePeople,
} from "components/sharing/presentation-analytics/pieces";
import { t } from "components/sharing/presentation-analytics/texts";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The dashes alone don't say why a value is missing, so each use has to pass the reason for the
 * tooltip.
 */
const Nothing: View<{ why: string }> = ({ why }) => (
  <Tooltip label={why} placement="top" maxWidth={228}>
    <span className="secondary unknown">––</span>
  </Tooltip>
);

/**
 * Without a known person the cell falls back on how the viewer came: a linkId gives the link icon
 * and text, and its absence the anonymous one.
 */
const ViewerCell: View<{ view: PersonView }> = ({ view }) =>
  view.person ? (
    <MemberCell view={view} />
  ) : (
    <RowMainSection
      before={<SvgIcon name={view.linkId ? "link" : "globe"} />}
      title={t(view.linkId ? "views/by-link" : "views/anonymous")}
    />
  );

const LinkCell: View<{ view: Viewing; links?: readonly ManagedLink[] }> = ({
  view: { linkId, viaPublicLink },
  links,
}) => {
  if (!linkId && !viaPublicLink) return <Nothing why={t("views/no-link")} />;
  // A linkId wins over viaPublicLink. The name stays undefined while the links are not loaded or
  // when none has this id; the cell then shows just the icon, with nothing to click.
  const name = linkId ? links?.find((link) => link.linkId === linkId)?.name : t("category/public-link");
  // Follows the same choice as the name: a managed link opens its own view, the public link its
  // category.
  const show = () =>
    dispatch(linkId ? ["views-modal/show-managed-link", linkId] : ["views-modal/select-category", "public-link"]);
  return (
    <div className="activity-table--link-wrapper">
      <SvgIcon name="link-locked" size="small" className="action" />
      {name && (
        <Link className="truncate" onClick={show}>
          {name}
        </Link>
      )}
    </div>
  );
};

const LoadMoreButton: View<{ name: ViewsListName }> = ({ name }) => {
  const { more, status } = useSub("views-modal/state")[name] ?? {};
  // Comes before the status check, so the spinner and the retry appear only while there is more to
  // load. A list that isn't in the state yet also ends up here.
  if (!more) return <span className="secondary">{t("analytics/all-loaded")}</span>;
  if (status === "loading") return <Spinner />;
  // After a failure the same event is sent again; just the button's class and text change, and the
  // alert appears.
  return (
    <>
      <Button
        className={["transparent", status === "error" ? "load-more--try-again" : "load-more--button"]}
        onClick={() => dispatch(["views-modal/load-more-views", name])}
      >
        {t(status === "error" ? "common/try-again" : "analytics/load-more")}
      </Button>
      {status === "error" && <span role="alert">{t("analytics/more-failed")}</span>}
    </>
  );
};

/** One row for each viewing. A link's own list needn't name the link. */
export const ViewsTable: View<{ name: ViewsListName }> = ({ name }) => {
  const views = usePeople(useSub("views-modal/state")[name]?.entries ?? []);
  const links = useSub("managed-link/links", useSub("document/current-id") ?? "")?.data;
  // Decides both the column's head and its cell in each row, which must stay in step or the cells
  // shift under the wrong heads. With the link column the widths add up to 100.
  const namesLinks = name !== "link";
  return (
    <Table
      className="presentation-analytics-table"
      columns={[
        [t("column/viewer"), 34],
        ...(namesLinks ? [[t("column/link"), 22] as const] : []),
        [t("column/device"), 19],
        [t("column/time"), 25],
      ]}
      footer={
        <div className="presentation-analytics-v2--table--footer">
          <LoadMoreButton name={name} />
        </div>
      }
    >
      {views.map((view) => (
        <tr key={view.id}>
          <td>
            <ViewerCell view={view} />
          </td>
          {namesLinks && (
            <td>
              <LinkCell view={view} links={links} />
            </td>
          )}
          <td>{view.device === "Unknown" ? <Nothing why={t("views/no-device")} /> : <DeviceCell view={view} />}</td>
          <td>{dateAtTime(view.viewedAt)}</td>
        </tr>
      ))}
    </Table>
  );
};
