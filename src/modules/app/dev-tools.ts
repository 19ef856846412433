import { transact } from "app/documents/entities/fx";
import { createDocument } from "app/documents/opening";
import { flagStore, printFlags } from "app/services/feature-flags/fx";
import { runEffects } from "store/effects";
import { dispatchSync } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

const devTools = {
  dispatch: dispatchSync,
  /** Runs effects that no event asks for yet. */
  runEffects,
  getState,
  readSub,
  printFlags,
  /** Changes a document that is open, as an edit would. */
  transact,
  createDocument,
  /** Has `compareKeyspaces` and `keyspaceDigests`. */
  syncDebug: () => import("app/documents/sync/debug"),
  overrideFlag: flagStore.registerOverride,
  removeFlagOverride: flagStore.removeOverride,
};

declare global {
  interface Window {
    ostrel: {
      readonly app: { readonly init: () => Promise<void> };
      /** For the console and for tests, on every stage but "stable". */
      dev?: typeof devTools;
    };
  }
}

export function installDevTools(): void {
  window.ostrel.dev = devTools;
}
