import { init, makeImpl } from "app/auth/manager2";
import { cleanData, ensureLoggedIn } from "app/page/lifecycle/util";
import type { ModuleDefinition } from "runtime/app";

export interface AuthModule {
  /** Rejects when nobody is signed in afterwards; the person has been told. */
  ensureLoggedIn(): Promise<void>;
}

declare module "runtime/app" {
  interface ModuleApis {
    auth: AuthModule;
  }
}

export const authModule: ModuleDefinition<"auth"> = {
  state: undefined,
  start() {
    init({ impl: makeImpl(), logout: cleanData });
    // Only a log-out clears the storage: the person's other windows must not go on showing their work.
    addEventListener("storage", ({ key, storageArea }) => {
      if (key === null && storageArea === localStorage) location.reload();
    });
    // A page that the browser has kept for the way back may be of a session that is over.
    addEventListener("pageshow", ({ persisted }) => persisted && location.reload());
    return undefined;
  },
  api: () => ({ ensureLoggedIn }),
};
