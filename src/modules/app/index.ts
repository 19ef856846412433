import "modules/features";
import type { PreloadData } from "api/exports";
import { type KnownPerson, knownPerson } from "app/account/auth/known-person";
import { initialState } from "app/db";
import { readAhead } from "app/documents/objects/ahead";
import { globalInterceptors } from "app/services/interceptors";
import { listenToShell } from "app/services/shell-ipc";
import { bindShutdown } from "app/services/shutdown";
import * as transit from "lib/codec/transit";
import { entry, logConfig, readConfig } from "lib/config";
import { matchPath } from "lib/router";
import { installDevTools } from "modules/app/dev-tools";
import { moduleTable } from "modules/app/table";
import { pages } from "modules/pages/table";
import { type AppContainer, createContainer } from "runtime/app";
import { loadAreas } from "store/areas";
import { regInterceptor } from "store/events";
import { getState, initState } from "store/state";

/** So many lines in the console take longer than drawing the first page, which goes first. */
const LOG_CONFIG_AFTER_MS = 2000;

export const app: AppContainer = createContainer(moduleTable(readConfig()));

/** Called by the page's last script. In a page that holds "preload-data" it starts the export page and nothing else. */
export async function init(): Promise<void> {
  initState(initialState());
  const preloaded = document.getElementById("preload-data")?.textContent;
  if (preloaded) return startExportPage(transit.read(preloaded) as PreloadData);

  if (entry("release_stage") !== "stable") installDevTools();
  prepareFirstPage();
  for (const interceptor of await globalInterceptors(getState())) regInterceptor(interceptor);
  bindShutdown(app.stop);
  await app.start(["router", "marketing-trackers", "feature-flags"]);
  listenToShell();
  setTimeout(() => logConfig(readConfig()), LOG_CONFIG_AFTER_MS);
}

/**
 * Its areas, and who is signed in, come while the modules start. The page asks for both again, and a failure is said
 * there.
 */
function prepareFirstPage(): void {
  const route = matchPath(app.routeIndex().keys(), location.pathname);
  const page = route && pages[route.name];
  const known = knownPerson.current;
  if (page && !page.public && known) readStored(known);
  if (page?.areas) loadAreas(page.areas).catch(() => {});
}

function readStored({ personalEditorId, userId }: KnownPerson): void {
  readAhead(["editor", personalEditorId]);
  if (userId) readAhead(["user-vspace", userId]);
}

/** Draws the document's slides into the element "app"; sets `window.__ostrel_ready__` when they can be printed. */
export async function startExportPage(data: PreloadData): Promise<void> {
  await (await import("modules/app/export-page")).drawExportPage(data);
}
