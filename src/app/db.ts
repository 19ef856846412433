/*
 * Builds the complete state the app starts from: empty collections, defaults, and what the config
 * and the stored developer flags supply.
 */
import { initialFrameState } from "app/frame/db";
import { initialPageState } from "app/frame/page/db";
import { storedDevFlags } from "app/services/dev-flags";
import { initialLoggingSettings } from "app/services/logging/db";
import type { AppState } from "app/state";
import { type Config, readConfig } from "lib/config";
import { noLayers } from "lib/flags/store";

/** The state before the first event: `initState(initialState())`. Tests lay what they need over it. */
export function initialState(config: Config = readConfig()): AppState {
  // The frame's state is spread first, so a key named below wins over the same key in it.
  return {
    ...initialFrameState,
    config,
    page: initialPageState,
    online: true,
    session: { newUser: false, freshSignIn: false },
    workspaces: { byId: {}, loaded: false, invitations: {} },
    logging: initialLoggingSettings(config.log_level),
    featureFlags: noLayers,
    devFlags: storedDevFlags.current ?? {},
    sources: {
      // Handlers take time and new ids from the state, as writingIn does for its key, so replacing
      // these two functions makes their results predictable.
      now: () => Date.now(),
      // Gives another id at each call, whereas clientId is drawn once per state.
      newId: () => crypto.randomUUID(),
      clientId: crypto.randomUUID(),
      appVersion: config.version,
    },
    histories: {},
    objects: {},
    liveQueries: {},
    presence: { documents: {}, slides: {} },
    syncErrors: [],
    modals: [],
    popover: {},
    tabs: { documents: {}, order: [] },
    editors: {},
    canvas: { width: 1920, height: 1080 },
  };
}
