/*
 * Connects the feature flags to the flag service and the app state, and registers the events and
 * effects for flags, developer switches and configuration. Values from the service and local
 * overrides both enter flagStore, whose change callback dispatches the merged layers into the
 * state, where isEnabled and the subscriptions read them. The events only describe what is to
 * happen; the effects touch the store, the storage or the clipboard. startFlags has to run before
 * a context update can reach the service.
 */
import type { FlagContext } from "api/flags";
import { storedDevFlags } from "app/services/dev-flags";
import type { FlagName, FlagValue } from "app/services/feature-flags/core";
import { flagNames } from "app/services/feature-flags/names";
import { isEnabledIn } from "app/services/feature-flags/subs";
import type { AppState } from "app/state";
import { delay } from "lib/async/promise";
import { entry, setConfig } from "lib/config";
import { connectFlags, type RemoteFlags } from "lib/flags/remote";
import { createFlagStore } from "lib/flags/store";
import type { FlagClient } from "lib/flags/types";
import { logger } from "lib/logging";
import { domain } from "lib/text/email";
import type { WorkspaceId } from "model/types";
import { regFx } from "store/effects";
import { dispatchSync, regEventDb, regEventFx } from "store/events";
import { getState } from "store/state";
import { watchSub } from "store/subs";

const APP_NAME = "ostrel-app";
const REFRESH_SECONDS = 60;
const log = logger("app/services/feature-flags/fx");

/**
 * The storages are given as functions, which leaves it to the store when to touch them.
 */
export const flagStore = createFlagStore({
  storages: { local: () => localStorage, session: () => sessionStorage },
  onChange(layers) {
    log.debug("Vudo, state updated:", layers);
    // Synchronous, because isEnabled reads the app state and not the store: code that runs right
    // after a change would otherwise still see the old value.
    dispatchSync(["feature-flags/state-changed", layers]);
  },
});

/**
 * Undefined before the start and after the stop. It also resolves to undefined when the client
 * could not be created, so those who await it have to expect no connection.
 */
let remote: Promise<RemoteFlags | undefined> | undefined;

/** False until the flags are there. Handlers read "feature-flags/enabled". */
export function isEnabled(flag: FlagName): boolean {
  return isEnabledIn(getState().featureFlags.merged, flag);
}

/** Nothing waits for the service: every flag is off until its value comes. */
export function startFlags(createClient: () => Promise<FlagClient> = createServiceClient): void {
  const fetchServerFlags = entry("vudo-fetch-server-flags");
  log.debug("Vudo init, static context:", { appName: APP_NAME, stage: entry("release_stage"), fetchServerFlags });
  // Gives each known flag an explicit "off" before the client is even loaded. This is the lowest
  // layer, so stored overrides still win over it, and the first update from the service replaces
  // it.
  flagStore.setRemote(Object.fromEntries(flagNames.map((name) => [name, { enabled: false }])));
  remote = createClient().then(
    (client) => connectFlags({ client, flagNames, fetchServerFlags, onUpdate: flagStore.setRemote, onError: log.warn }),
    (error) => void log.warn("Vudo, error:", error),
  );
}

export async function stopFlags(): Promise<void> {
  const running = remote;
  // Cleared before the await, so that a second stop or a context update during the wait finds no
  // connection to use.
  remote = undefined;
  (await running)?.stop();
}

async function createServiceClient(): Promise<FlagClient> {
  // Loaded on demand, so the library is fetched only once a client is really created.
  const { UnleashClient, InMemoryStorageProvider } = await import("unleash-proxy-client");
  return new UnleashClient({
    url: entry("flags_endpoint"),
    // The client insists on a key; the service asks for none.
    clientKey: APP_NAME,
    appName: APP_NAME,
    environment: entry("release_stage"),
    refreshInterval: REFRESH_SECONDS,
    disableMetrics: true,
    // Embedded in another site, the page may be denied all storage.
    storageProvider: window.parent === window ? undefined : new InMemoryStorageProvider(),
  });
}

/** Asks the flag service again, for the person and workspace of now. A slow answer is not waited for. */
export async function updateContext(
  workspaceId?: WorkspaceId,
  limitMs = entry("vudo-update-context-timeout-ms"),
): Promise<void> {
  const context = flagContext(getState(), workspaceId);
  log.debug("Vudo, update context:", context);
  // Promise.resolve also covers the time before the start, when there is no promise yet. The catch
  // turns a failure into a warning, so callers needn't handle a rejected request.
  const answered = Promise.resolve(remote)
    .then((flags) => (flags ? flags.updateContext(context) : log.debug("Vudo, error:", "No Unleash SDK initialized")))
    .catch((error) => log.warn("Vudo, error:", error));
  // Whichever comes first lets the caller go on. Losing the race doesn't cancel the request; its
  // answer can still change the flags later.
  await Promise.race([answered, delay(limitMs)]);
}

function flagContext({ config, session: { user } }: AppState, workspaceId?: WorkspaceId): FlagContext {
  // Without a user this is false, and it is sent as the text "false". An unknown user or workspace
  // is left out of the context altogether.
  const internal = user !== undefined && config["internal-email-domains"].includes(domain(user.email));
  return {
    appName: APP_NAME,
    ...(user && { userId: user.userId }),
    properties: {
      platform: config.platform,
      platform_group: config.platform_group,
      ci_build_number: String(config.ci_build_number),
      "internal-user": `${internal}`,
      ...(workspaceId && { "workspace-id": workspaceId }),
    },
  };
}

/** Shows the flags to the page's scripts, where the configuration allows it. Views follow by their subscriptions. */
export function watchFlags(): void {
  if (!entry("expose_feature_flags")) return;
  const expose = ({ merged }: AppState["featureFlags"]) => {
    window.ostrel_feature_flags = Object.fromEntries(flagNames.map((name) => [name, merged[name]?.enabled === true]));
  };
  // Sets the object at once, without relying on the subscription to report the present value. Each
  // change puts a new object on the window, so a script has to read it from there again.
  expose(getState().featureFlags);
  watchSub("feature-flags/state", [], expose);
}

/** For developers: every flag with its value, and the overrides that gave it. */
export function printFlags(): void {
  const { merged, runtimeOverrides, localOverrides, sessionOverrides } = getState().featureFlags;
  // A variant's value goes before the switch: for a flag with variant "b" the column shows "b",
  // while "enabled?" keeps the plain boolean.
  const shown = (flag?: FlagValue) => (flag?.variant ? flag.variant.value : flag?.enabled);
  const row = (name: FlagName) => ({
    "enabled?": merged[name]?.enabled,
    value: shown(merged[name]),
    ...(runtimeOverrides[name] && { runtime: shown(runtimeOverrides[name]) }),
    ...(localOverrides[name] && { local: shown(localOverrides[name]) }),
    ...(sessionOverrides[name] && { session: shown(sessionOverrides[name]) }),
  });
  console.table(Object.fromEntries(flagNames.map((name) => [name, row(name)])));
}

regEventDb("feature-flags/state-changed", (db, featureFlags) => ({ ...db, featureFlags }));

regEventFx("feature-flags/set-override", (_, flag, override) => ({ "feature-flags/override": [flag, override] }));
regEventFx("feature-flags/reset-override", (_, flag) => ({ "feature-flags/override": [flag] }));
regFx("feature-flags/override", ([flag, override]) => {
  // All three kinds go first, since a runtime or session override outranks a local one and would
  // hide the new value. With no override given, as on a reset, it ends here and the remote value
  // shows again.
  for (const kind of ["runtime", "session", "local"] as const) flagStore.removeOverride(flag, kind);
  if (override !== undefined) flagStore.registerOverride(flag, override, "local");
});

regEventFx("feature-flags/refetch", () => ({ "feature-flags/refetch": true }));
// The workspace is read when the effect runs, so the request is for the one open at that moment.
regFx("feature-flags/refetch", () => updateContext(getState().workspaces.currentId));

regEventFx("feature-flags/copy-state", ({ db }) => ({ "feature-flags/copy": db.featureFlags }));
regFx("feature-flags/copy", (layers) => navigator.clipboard.writeText(JSON.stringify(layers, undefined, 2)));

regEventFx("dev-flags/toggle", ({ db }, flag) => {
  // A switch that was never set is undefined, and its negation turns it on. The same object goes
  // to the state and to the storage, so both hold the full set of switches.
  const devFlags = { ...db.devFlags, [flag]: !db.devFlags[flag] };
  return { db: { ...db, devFlags }, "dev-flags/store": devFlags };
});
regFx("dev-flags/store", (flags) => {
  storedDevFlags.current = flags;
});

regEventFx("config/set", ({ db }, key, value) => {
  const config = { ...db.config, [key]: value };
  // The configuration is held twice: flagContext reads it from the state, while entry reads it
  // from lib/config. Both get the same new object, or the two would disagree after a change.
  return { db: { ...db, config }, "config/replace": config };
});
regFx("config/replace", (config) => void setConfig(config));
