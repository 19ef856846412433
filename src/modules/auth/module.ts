import { reloadOnce, storePreAuthRoute } from "app/account/auth/dom";
import { hasSomebodyElseSignedIn } from "app/account/auth/impl/web";
import { init, makeImpl } from "app/account/auth/manager";
import { cleanData, ensureLoggedIn } from "app/frame/page/lifecycle/util";
import type { ModuleDefinition } from "runtime/app";
import { runEffects } from "store/effects";
import { dispatch } from "store/events";
import { getState } from "store/state";

export interface AuthModule {
  /** Rejects when nobody is signed in afterwards; the person has been told. */
  ensureLoggedIn(): Promise<void>;
}

declare module "runtime/app" {
  interface ModuleApis {
    auth: AuthModule;
  }
}

/** The other window deletes this one's data, of which the page may have heard first: then its error has the address. */
function loadAnew(): void {
  runEffects({ "analytics/reset": true });
  if (getState().route?.name === "app-error") dispatch(["error-page/reload"]);
  else reloadOnce();
}

export const authModule: ModuleDefinition<"auth"> = {
  state: undefined,
  start() {
    init({ impl: makeImpl(), logout: cleanData });
    // No window may go on showing the work of somebody who has left. Only a log-out clears the storage.
    addEventListener("storage", ({ key, storageArea }) => {
      if (storageArea !== localStorage) return;
      const { user } = getState().session;
      if (key === null && user) storePreAuthRoute(user.userId);
      if (key === null || hasSomebodyElseSignedIn()) loadAnew();
    });
    // A page that the browser has kept for the way back may be of a session that is over.
    addEventListener("pageshow", ({ persisted }) => persisted && location.reload());
    return undefined;
  },
  api: () => ({ ensureLoggedIn }),
};
