/*
 * Shared presentational parts for the analytics modals: the sidebar, headers, tables, placeholders
 * and the cells that fill table rows. Most take their data and callbacks as props and keep no
 * state, so the caller decides what a click does; closing the modal and tracking are dispatched
 * from here. The cells build on one two-line row layout. People reach them through a hook that
 * joins raw viewings with the workspace's members, and its result is what the member cell expects.
 */
import type { Timeframe, Viewing, Visit } from "api/endpoints";
import { TIMEFRAMES } from "api/rules/sharing";
import { type AnalyticsCategory, joinPeople, type PersonView } from "app/sharing/presentation-analytics/core";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { Callout } from "components/kit/display/callout/views";
import { Hero } from "components/kit/display/hero/views";
import type { IconName } from "components/kit/icon/types";
import { SvgIcon } from "components/kit/icon/views";
import { Category, walkTiles } from "components/kit/layout/picker/views";
import { Item, NamedPopover } from "components/kit/overlays/popover/views";
import { dateAtTime } from "components/sharing/format";
import { t } from "components/sharing/presentation-analytics/texts";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

/**
 * Puts the common prefix before the name, so callers pass just the last part: "category-changed"
 * is sent as "presentation-analytics/category-changed".
 */
export const track = (name: string, properties: Readonly<Record<string, unknown>>) =>
  dispatch(["analytics/track-event", `presentation-analytics/${name}`, properties]);

interface SidebarProps {
  readonly categories: readonly { readonly id: AnalyticsCategory; readonly label: string; readonly icon: IconName }[];
  readonly selected: AnalyticsCategory;
  readonly onSelect: (category: AnalyticsCategory) => void;
}

/**
 * Key presses bubble up from the focused category to the one handler on the nav, so the entries
 * need none of their own. The selected id sets both the icon's class and the category's selected
 * state.
 */
export const Sidebar: View<SidebarProps> = ({ categories, selected, onSelect }) => (
  <nav className="popover-sidebar presentation-analytics-v2--sidebar--wrapper" onKeyDown={walkTiles}>
    {categories.map(({ id, label, icon }) => (
      <Category
        key={id}
        testId="presentation-analytics-popover-category"
        label={label}
        icon={<SvgIcon name={icon} className={id === selected ? "action" : undefined} />}
        selected={id === selected}
        onClick={() => onSelect(id)}
      />
    ))}
  </nav>
);

interface HeaderProps {
  readonly title: string;
  /**
   * Rendered after the sticky wrapper, not within it, so it isn't part of what the wrapper keeps
   * at the top.
   */
  readonly subtitle?: string;
  /**
   * Placed right after the title, for example a help button.
   */
  readonly extra?: Children;
  /**
   * Its presence alone brings up the back arrow; leave it out where there is nothing to go back
   * to.
   */
  readonly onBack?: () => void;
}

/** Stays at the top, and the heads of tables below it. */
export const StickyHeader: View<HeaderProps> = ({ title, subtitle, extra, onBack }) => (
  <>
    <div className="presentation-analytics-v2--header--sticky-wrapper">
      <div className="presentation-analytics-v2--header--title-wrapper">
        {onBack && <IconButton name="arrow-left" aria-label={t("analytics/back")} onClick={onBack} />}
        <h2 className="presentation-analytics-v2--header--title truncate" title={title}>
          {title}
        </h2>
        {extra}
      </div>
      <IconButton
        name="close"
        className="close-modal"
        aria-label={t("common/close")}
        onClick={() => dispatch(["presentation-analytics/close-modal", { via: "click", source: "page-header" }])}
      />
    </div>
    {subtitle && <p className="presentation-analytics-v2--header--subtitle">{subtitle}</p>}
  </>
);

interface TableProps {
  /** Each with its share of the width, in percent; a column without a title holds buttons. */
  readonly columns: readonly (readonly [title: string, width: number])[];
  readonly className?: string;
  /**
   * Goes below the table element but inside the same box, so it is ordinary content and not a
   * table row.
   */
  readonly footer?: Children;
  readonly children: Children;
}

/**
 * An empty title yields a td in the head instead of a th, so assistive technology isn't given a
 * header without a name. Columns are keyed by position because several may have an empty title. A
 * width of 34 becomes "34%"; nothing here checks that the widths add up to 100.
 */
export const Table: View<TableProps> = ({ columns, className, footer, children }) => (
  <div className="presentation-analytics-v2--rounded-box">
    <table className={className}>
      <thead className="presentation-analytics-v2--table--sticky-header">
        <tr>
          {columns.map(([title, width], index) =>
            title ? (
              <th key={index} style={{ width: `${width}%` }}>
                {title}
              </th>
            ) : (
              <td key={index} style={{ width: `${width}%` }} />
            ),
          )}
        </tr>
      </thead>
      <tbody>{children}</tbody>
    </table>
    {footer}
  </div>
);

/**
 * The value selects both the trigger's text and the highlighted item. Picking the item that is
 * already highlighted still calls onChange, so a caller that fetches on change will fetch again.
 * Each entry of TIMEFRAMES needs a text under "timeframe/".
 */
export const TimeframeSelect: View<{ value: Timeframe; onChange: (timeframe: Timeframe) => void }> = (props) => (
  <NamedPopover
    name="share/timeframe"
    targetClassName="timeframe-dropdown"
    align="right"
    closeOnClick
    trigger={
      <Button aria-description={t("timeframe/label")}>
        <span className="timeframe-dropdown--trigger">{t(`timeframe/${props.value}`)}</span>
        <SvgIcon name="arrow-down-small" size="small" />
      </Button>
    }
    content={TIMEFRAMES.map((timeframe) => (
      <Item
        key={timeframe}
        title={t(`timeframe/${timeframe}`)}
        highlight={timeframe === props.value}
        onClick={() => props.onChange(timeframe)}
      />
    ))}
  />
);

interface PlaceholderProps {
  readonly icon: IconName;
  readonly title: string;
  readonly text?: string;
  /**
   * Accepts false so that a caller can write a condition followed by && and the action; it is
   * turned into undefined before it reaches Hero.
   */
  readonly action?: { readonly label: string; readonly icon?: IconName; readonly onClick: () => void } | false;
}

/** In place of an empty list. */
export const Placeholder: View<PlaceholderProps> = ({ icon, title, text, action }) => (
  <Hero
    className="presentation-analytics-v2--placeholder"
    testId="presentation-analytics-modal-empty-content"
    illustration={<SvgIcon name={icon} size="big" />}
    title={title}
    description={text}
    action={action || undefined}
  />
);

/** Says that a link is off, with the way to switch it on for those who may. */
export const OffCallout: View<{ statement: string; action: string; onAction?: () => void }> = (props) => (
  <Callout variant="action" icon="info-filled">
    <p>
      <strong>{props.statement}</strong> {props.onAction && <Link onClick={props.onAction}>{props.action}</Link>}
    </p>
  </Callout>
);

export const CopyButton: View<{ label: string; icon?: IconName; onClick: () => void }> = (props) => (
  <Button className="has-icon copy-link-btn" onClick={props.onClick}>
    <SvgIcon name={props.icon ?? "link"} />
    {props.label}
  </Button>
);

/** What stands in a row's first cell: a picture or an icon, and two lines. */
export const RowMainSection: View<{ before: Children; title: Children; label?: Children; subtitle?: Children }> = (
  props,
) => (
  <div className="activity-table--link-wrapper">
    {props.before}
    <div className="activity-table--link">
      <div>
        <b className="truncate">{props.title}</b>
        {props.label}
      </div>
      {props.subtitle && <span className="truncate">{props.subtitle}</span>}
    </div>
  </div>
);

/**
 * Only "mobile" gets the phone; any other value, an unknown device included, falls to the desktop
 * icon.
 */
const DeviceIcon: View<{ device: Viewing["device"] }> = ({ device }) => (
  <SvgIcon name={device === "mobile" ? "phone" : "desktop"} />
);

/**
 * The device value is part of the text key, so each value that gets this far needs a text under
 * "device/".
 */
export const DeviceCell: View<{ view: Viewing }> = ({ view: { device, deviceDetail } }) => (
  <RowMainSection before={<DeviceIcon device={device} />} title={t(`device/${device}`)} subtitle={deviceDetail} />
);

/**
 * Joins device and browser into one title, with the time on the second line, since a visit carries
 * no person to name.
 */
export const VisitorCell: View<{ visit: Visit }> = ({ visit: { device, browser, time } }) => (
  <RowMainSection
    before={<DeviceIcon device={device} />}
    title={`${t(`device/${device}`)}, ${browser}`}
    subtitle={dateAtTime(time)}
  />
);

/**
 * Falls from name to email to the text for a deleted account. The ?? passes over null and
 * undefined only, so an empty name would be kept as it is.
 */
export const nameOf = ({ person }: PersonView<unknown>): string =>
  person?.name ?? person?.email ?? t("common/deleted-account");

export const MemberCell: View<{ view: PersonView<unknown> }> = ({ view }) => {
  // The empty object lets the destructuring work without a person; all four values are then
  // undefined and the name comes from the fallback text.
  const { editorId, email, picture, color } = view.person ?? {};
  const name = nameOf(view);
  // The avatar is hidden from assistive technology because the name follows as text. An empty
  // color becomes undefined, so it counts as not given. When the name has fallen back to the
  // email, the subtitle is left out, which keeps the email from showing twice.
  return (
    <RowMainSection
      before={<Avatar {...{ name, picture }} id={editorId} color={color || undefined} aria-hidden />}
      title={<span title={name}>{name}</span>}
      label={view.you && <span className="presentation-analytics-v2--pill">{t("analytics/you")}</span>}
      subtitle={email !== name && email}
    />
  );
};

/** The views, each with its viewer. */
export function usePeople<Entry extends Pick<Viewing, "editorId" | "name" | "email">>(views: readonly Entry[]) {
  // Just the keys of the emails object are used. Until the current user is there the set is empty,
  // so no entry can be matched to the user by email.
  const ownEmails = new Set(Object.keys(useSub("user/current")?.emails ?? {}));
  // Reads subscriptions, so callers must call this unconditionally while rendering, even for an
  // empty list.
  return joinPeople(views, useSub("workspace/people"), ownEmails);
}
