/*
 * Handles the events by which charts get data from outside services. A handler returns state
 * changes or, under "integrations/run", work that talks to the service and reports back by
 * dispatching further events. That work keeps the `db` of the moment it was asked: `settle`
 * compares its workspace and `deliver` its document with the current state, so that a late answer
 * doesn't land elsewhere. Consent goes through the start functions of the integrations module,
 * whose callbacks lead back to the source's panel or on to the picker.
 */
import type { IntegrationId } from "api/integrations";
import type { ImportTarget } from "app/data/chart/data-import";
import type { BuiltChart } from "app/data/importer/visualizations";
import {
  reportIntegrationError,
  showSource,
  startAuthorization,
  startGoogleAuthorization,
} from "app/data/integrations/fx";
import { revenueChart } from "app/data/sources/chartmogul";
import { chartSources, updateSources, workspaceOf } from "app/data/sources/db";
import { analyticsChart, fetchReport } from "app/data/sources/google-analytics";
import { integrationRequest } from "app/data/sources/requests";
import { t } from "app/data/sources/texts";
import { request } from "app/services/api-client";
import type { AppState } from "app/state";
import { type EffectMap, regFx } from "store/effects";
import { dispatch, regEventDb, regEventFx } from "store/events";
import { getState } from "store/state";
import { regSub } from "store/subs";

/**
 * The popover and the dialog are both closed, since a choice can come from either of them.
 */
const closing: EffectMap = { "dispatch-after": [["popover/close"], ["modal/close", "chart-popover"]] };
const contextOf = (db: AppState) => ({ workspaceId: workspaceOf(db) });

// Nothing is awaited before the call, because `authorize` has to open its window while the click
// still counts.
regFx("integrations/run", (work) => work());

regSub("chart-popover/state", ({ select }) => select(chartSources));
regSub("integrations/connected", ({ select }, id) => select((db) => chartSources(db).connected[id]));

regEventDb("chart-popover/update", updateSources);
regEventDb("chart-popover/select-category", (db, category) => updateSources(db, { category }));
regEventDb("integrations/refused", (db, refused) => updateSources(db, { refused }));

// `updateSources` replaces whole fields, so the other integrations' answers have to be copied into
// the new `connected`.
regEventDb("integrations/set-connected", (db, id, isConnected) =>
  updateSources(db, { connected: { ...chartSources(db).connected, [id]: isConnected } }),
);

/** An answer that comes in another workspace says nothing about that one. */
function settle(asked: AppState, integration: IntegrationId, connected: boolean): void {
  // "integrations/set-connected" writes to whichever workspace is current when it is handled,
  // hence the comparison before it.
  if (workspaceOf(getState()) === workspaceOf(asked)) dispatch(["integrations/set-connected", integration, connected]);
}

regEventFx("integrations/check-connection", ({ db }, integration) => {
  const { connected, asked } = chartSources(db);
  // A known answer, false included, is not asked for again, nor is one that is still on its way.
  if (connected[integration] !== undefined || asked.includes(integration)) return undefined;
  async function check(): Promise<void> {
    try {
      const status = await request({ path: "/integration/status", params: { integration, context: contextOf(db) } });
      settle(db, integration, status.connected);
    } catch (error) {
      settle(db, integration, false);
      reportIntegrationError(integration, error);
    }
    dispatch(["chart-popover/update", { asked: chartSources(getState()).asked.filter((one) => one !== integration) }]);
  }
  // The integration enters `asked` in the same step that starts the request, so a second event
  // before the answer stops at the test above.
  return { db: updateSources(db, { asked: [...asked, integration] }), "integrations/run": check };
});

regEventFx("integrations/connect-chartmogul", ({ db }, credentials) => ({
  async "integrations/run"() {
    const integration = "chartmogul";
    const connected = await request({
      path: "/integration/connect",
      params: { integration, credentials, context: contextOf(db) },
    }).then(
      () => true,
      (error) => void reportIntegrationError(integration, error),
    );
    dispatch(["analytics/track-event", `integration/${integration}`, { state: connected ? "connected" : "failed" }]);
    // After a failure `connected` is undefined, as the error handler returns nothing; the
    // comparison makes that a plain false.
    settle(db, integration, connected === true);
  },
}));

// A failed request leaves the connection as it was, unless the backend answers "not-connected":
// then `reportIntegrationError` marks it so.
regEventFx("integrations/disconnect", ({ db }, integration) => ({
  "integrations/run": () =>
    request({ path: "/integration/disconnect", params: { integration, context: contextOf(db) } }).then(
      () => settle(db, integration, false),
      (error) => reportIntegrationError(integration, error),
    ),
}));

/** The dialog or the popover may have closed while the person was on the service's page. */
function backTo(source: Parameters<typeof showSource>[0], { chartId }: ImportTarget): void {
  if (chartId) dispatch(["modal/open", "chart-popover", { chartId }]);
  // `showSource` opens the title bar's popover unless `isAsking` holds. The microtask lets it look
  // at the state after the dispatch above.
  queueMicrotask(() => showSource(source));
}

/**
 * An earlier refusal or lack of permission is forgotten before a new attempt, so that it isn't
 * taken for the result of this one.
 */
const startingAnew = (db: AppState) => updateSources(db, { refused: undefined, lacksPermission: false });

// The callback runs after a refusal as well as after success; the panel tells them apart by
// `refused` and `connected` in the state.
regEventFx("integrations/authorize", ({ db }, integration, target) => ({
  db: startingAnew(db),
  "integrations/run": () => startAuthorization(integration, () => backTo(integration, target)),
}));

regEventFx("chart-popover/choose-google-sheets", ({ db }, target = {}) => ({
  ...closing,
  db: startingAnew(db),
  "integrations/run": () =>
    startGoogleAuthorization("google-sheets", (token) => {
      // No token means that the person refused. When the exchange of the code fails, this callback
      // isn't run at all, and an alert says so.
      if (!token) return backTo("google-sheets", target);
      dispatch(["modal/close", "spreadsheet-importer"]);
      dispatch(["modal/open", "google/picker", { ...target, token }]);
    }),
}));

regEventFx("chart-popover/choose-google-analytics", ({ db }, target = {}) => ({
  db: startingAnew(db),
  "integrations/run": () =>
    startGoogleAuthorization("google-analytics", (analyticsToken) => {
      // After a refusal `analyticsToken` is undefined, and the update then clears an earlier token
      // too.
      dispatch(["chart-popover/update", { analyticsToken }]);
      backTo("google-analytics", target);
    }),
}));

/** Not into another presentation than the one that it was asked for. */
function deliver(asked: AppState, chart: BuiltChart, { chartId }: ImportTarget): void {
  const { data, seriesNames, formats } = chart;
  if (getState().document?.id !== asked.document?.id) return;
  // This comes before the replacement, so an empty answer leaves the target chart with the data it
  // had.
  if (data.length === 0) dispatch(["alerts/show", { type: "error", message: t("sources/no-rows"), timeout: 8000 }]);
  else if (chartId) dispatch(["charts/replace-data", chartId, { data, seriesNames, formats }]);
  else dispatch(["charts/insert-chart", chart, { title: seriesNames?.[0] }]);
}

regEventFx("google-analytics/query", ({ db }, query) => {
  const { option, days, token } = query;
  // Only queries with the person's own token are tracked; those through the workspace's connection
  // pass without an event.
  const track = (step: string, details?: object) =>
    token && dispatch(["analytics/track-event", "integration/used", { source: "google-analytics", step, ...details }]);
  async function ask(): Promise<void> {
    track("select", { metric: option.metric, dimension: option.dimension, dateRange: `${days}daysAgo` });
    // The failure has been said.
    const rows = await fetchReport(query).catch(() => undefined);
    // Undefined stands for the failure caught above. An empty list is truthy and goes on to
    // `deliver`, which says that there are no rows.
    if (!rows) return;
    track("fetched");
    deliver(db, analyticsChart(option, rows), query);
  }
  return { ...closing, "integrations/run": ask };
});

regEventFx("chartmogul/add-chart", ({ db }, metric, target) => {
  // Read once, when the metric is chosen: the request and the date labels then use the same
  // interval, even if the panel changes during the wait.
  const { period, interval } = chartSources(db);
  return {
    ...closing,
    "integrations/run": () =>
      integrationRequest("metric", { metric: metric.id, period, interval }).then(
        (rows) => deliver(db, revenueChart(metric, interval, rows), target),
        (error) => reportIntegrationError("chartmogul", error),
      ),
  };
});
