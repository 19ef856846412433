/*
 * Lets a person pick a Google Analytics account, property, span of days and metric, then
 * dispatches the query. The accounts are fetched first, and the properties follow from the account
 * chosen. The picks are held in the popover's state as ids, and chosen resolves them against the
 * fetched lists. The same panel runs with a token of the person's own or without one.
 */
import type { ImportTarget } from "app/data/chart/data-import";
import {
  analyticsDays,
  analyticsMetrics,
  fetchAccounts,
  fetchProperties,
  type Named,
} from "app/data/sources/google-analytics";
import { t } from "app/data/sources/texts";
import { ConnectedPanel, Failed, Metrics } from "components/data/chart-popover/pieces";
import { Select } from "components/kit/controls/list/views";
import { LoadingView } from "components/kit/display/spinner/views";
import { useAnswer } from "components/kit/hooks/answer";
import { useCallback } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

type Props = ImportTarget & { readonly token?: string };

/**
 * Falls back to the first entry when the id is missing or not in the list, and to undefined while
 * the list is loading or empty. So after a switch of account, a property id kept from the old one
 * gives way to the first property of the new.
 */
const chosen = (all: readonly Named[] | undefined, id: string | undefined) =>
  all?.find((one) => one.id === id) ?? all?.[0];

const NamedSelect: View<{ kind: "account" | "property"; options: readonly Named[]; selected?: Named }> = ({
  kind,
  options,
  selected,
}) => {
  // Stands in as the one option, with an empty id, when nothing can be selected.
  const none = { id: "", name: t(`sources/no-${kind}`) };
  return (
    <Select
      name={`chart-data/${kind}`}
      nested
      triggerTestId={`analytics-${kind}`}
      disabled={options.length === 0}
      options={selected ? options : [none]}
      selected={selected ?? none}
      id={({ id }) => id}
      label={({ name }) => name}
      optionProps={({ id }) => ({ testId: `chart-popover-${id}` })}
      onChange={({ id }) => dispatch(["chart-popover/update", { [`${kind}Id`]: id }])}
    />
  );
};

const Choices: View<Props> = ({ token, chartId }) => {
  const { accountId, propertyId, days } = useSub("chart-popover/state");
  // The function keeps its identity until the token changes, so a mere render does not hand
  // useAnswer a new request.
  const accounts = useAnswer(useCallback(() => fetchAccounts(token), [token]));
  const account = chosen(accounts.answer, accountId);
  // Hooks must run on every render, so with no account yet this answers with an empty list instead
  // of being skipped. The account comes straight out of the fetched list, which keeps it the same
  // object between renders.
  const properties = useAnswer(
    useCallback(async () => (account ? fetchProperties(account.id, token) : []), [account, token]),
  );
  const property = chosen(properties.answer, propertyId);
  // Failure is tested before the missing answer, or failed accounts would look like loading. The
  // retry belongs to the request that failed, accounts first.
  if (accounts.failed || properties.failed) return <Failed onRetry={(accounts.failed ? accounts : properties).retry} />;
  // Properties are not waited for: until they arrive their list is empty and disabled, and no
  // metrics show.
  if (!accounts.answer) return <LoadingView />;
  return (
    <>
      <div className="source-choices">
        <NamedSelect kind="account" options={accounts.answer} selected={account} />
        <NamedSelect kind="property" options={properties.answer ?? []} selected={property} />
        <Select
          name="chart-data/days"
          nested
          triggerTestId="analytics-days"
          options={analyticsDays}
          selected={days}
          label={(count) => t("sources/last-days", { count })}
          optionProps={(count) => ({ testId: `chart-popover-${count}daysAgo` })}
          onChange={(count) => dispatch(["chart-popover/update", { days: count }])}
        />
      </div>
      {property && (
        <Metrics
          metrics={analyticsMetrics}
          showsType={!chartId}
          testIdPrefix="analytics-add-chart"
          onChoose={(option) =>
            dispatch(["google-analytics/query", { option, viewId: property.id, days, token, chartId }])
          }
        />
      )}
    </>
  );
};

/** With the person's own token, else by the workspace's connection. */
export const GoogleAnalyticsPanel: View<Props> = (props) => {
  function disconnect(): void {
    // Dropping the token from the popover's state leaves the workspace's connection alone.
    if (props.token) dispatch(["chart-popover/update", { analyticsToken: undefined }]);
    else dispatch(["integrations/disconnect", "google-analytics-integration"]);
  }
  return (
    <ConnectedPanel title={t("sources/google-analytics")} onDisconnect={disconnect}>
      <Choices {...props} />
    </ConnectedPanel>
  );
};
