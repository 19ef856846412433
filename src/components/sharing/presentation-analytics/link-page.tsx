/*
 * Shows one managed link: its name, a way to copy it, a callout if it is switched off, and its
 * visits. A single request brings the first page of visits together with the data for the slide
 * chart. That page seeds ActivityTable, which asks the same loader for further pages by cursor.
 * Going back means selecting the category without a linkId, which makes LinksPage show the list
 * again.
 */
import type { ManagedLink } from "api/endpoints";
import { IconButton } from "components/kit/controls/button/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { InfoHint } from "components/sharing/dialog/pieces";
import { ActivityTable } from "components/sharing/presentation-analytics/activity";
import { AsyncLoader } from "components/sharing/presentation-analytics/loader";
import type { PageProps } from "components/sharing/presentation-analytics/page-props";
import { OffCallout, Placeholder, StickyHeader } from "components/sharing/presentation-analytics/pieces";
import { SlideViewsChart } from "components/sharing/presentation-analytics/slide-views-chart";
import { t } from "components/sharing/presentation-analytics/texts";
import { useCallback } from "react";
import { dispatch, dispatchSync } from "store/events";
import type { View } from "views";

const SectionTitle: View<{ title: string; hint: string }> = ({ title, hint }) => (
  <h3 className="presentation-analytics-v2--managed-link-details--section-title">
    {title}
    <InfoHint text={hint} />
  </h3>
);

/**
 * The callout for a disabled link stands above the visits and does not replace them, so past
 * visits stay readable. The chart is left out if the answer has no slideViews, though its section
 * title remains.
 */
export const LinkPage: View<PageProps & { link: ManagedLink }> = ({ link, loaders, onSelect }) => {
  const { linkId } = link;
  // Keyed on the linkId, so that another link loads anew while an ordinary re-render keeps the
  // function and with it the answer. No cursor is passed, which asks for the first page.
  const load = useCallback(() => loaders.visits({ linkId }), [loaders, linkId]);
  // Shared by the header's icon and by the button on the empty page, so both report the same
  // source.
  const copy = () => dispatchSync(["managed-link/copy-link", link, { via: "click", source: "managed-links" }]);
  const copyLabel = t("analytics/copy-link");
  return (
    <>
      <StickyHeader
        title={link.name}
        onBack={() => onSelect({ category: "managed-link" })}
        extra={
          <Tooltip label={copyLabel}>
            <IconButton name="link" aria-label={copyLabel} onClick={copy} />
          </Tooltip>
        }
      />
      {link.disabled && (
        <OffCallout
          statement={t("link/is-off")}
          action={t("link/switch-on")}
          onAction={() => dispatch(["managed-link/set-disabled", linkId, false])}
        />
      )}
      <AsyncLoader load={load}>
        {({ visits, slideViews }) =>
          visits.entries.length === 0 ? (
            <Placeholder
              icon="eye"
              title={t("link/no-visits")}
              text={t("link/no-visits-text")}
              action={{ label: copyLabel, icon: "link", onClick: copy }}
            />
          ) : (
            <>
              <SectionTitle title={t("link/slide-views")} hint={t("link/slide-views-hint")} />
              {slideViews && <SlideViewsChart {...slideViews} />}
              <SectionTitle title={t("column/visits")} hint={t("link/visits-hint")} />
              <ActivityTable linkId={linkId} first={visits} loaders={loaders} />
            </>
          )
        }
      </AsyncLoader>
    </>
  );
};
