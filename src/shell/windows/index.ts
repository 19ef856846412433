/*
 * Opens the application window and the sign-in window through the host, and keeps both in `state`,
 * where the rest of the shell finds them. Closing, hiding or destroying the application window
 * writes its bounds to the settings, and the next initAppWindow fits them to the displays of that
 * moment. Handlers reach their window through a closure, as they must exist before it does.
 * Listeners are attached before the page is loaded.
 */
import type { SignInText } from "api/shell";
import type { HostWindow } from "host/types";
import { entry } from "lib/config";
import { logger } from "lib/logging";
import { appendPath, getPath, setQueryParams } from "lib/net/url";
import { getUlpAuthUrl } from "shell/auth";
import { bindToWindow } from "shell/auto-updater";
import { openExternal } from "shell/deep-links";
import { isFromOwnPage, subscribe, unsubscribe } from "shell/ipc";
import { withoutQuery } from "shell/log";
import { attachContextMenu } from "shell/menu";
import { readSetting, writeSetting } from "shell/settings";
import { state } from "shell/state";
import { isOwnPage, pathAndQuery } from "shell/url";
import { auxiliaryWindow, isAuxiliaryRequest } from "shell/windows/auxiliary";
import { linkHandlers, ownWindowOptions } from "shell/windows/common";
import { onScreen } from "shell/windows/displays";
import { tellPageOfWindow } from "shell/windows/notices";

const log = logger("shell/windows");

const APP_WINDOW_SIZE = { width: 1400, height: 840 };

/**
 * Made anew at each call, because ownWindowOptions reads the assets server from `state`; a
 * constant would keep what was there when the module loaded.
 */
const authWindowOptions = () => ({ ...ownWindowOptions(), bounds: { width: 800, height: 600 }, resizable: false });

export const firstWindows = () => [authWindowOptions(), { ...ownWindowOptions(), bounds: APP_WINDOW_SIZE }];

const isPresenting = (url: string) => isOwnPage(url) && getPath(url).startsWith("/app/player/");

/**
 * While presenting nothing is written, so the bounds and path from before stay. On a page that
 * isn't the application's own, the bounds are written but the last path is kept.
 */
function storeWindowSettings({ url, bounds }: HostWindow): void {
  if (isPresenting(url)) return;
  writeSetting("window-bounds", bounds);
  if (isOwnPage(url)) writeSetting("last-viewed-app-url", pathAndQuery(url));
}

async function appWindowBounds() {
  const stored = readSetting("window-bounds");
  return stored ? onScreen(stored, await state.host.displays()) : APP_WINDOW_SIZE;
}

/** Opens the application window and begins to listen to its page. */
export async function initAppWindow(url: string): Promise<void> {
  // `window` is assigned only after createWindow has resolved, so it is read at the time of a
  // click; reading it here would throw.
  const links = linkHandlers(() => window);
  const window: HostWindow = await state.host.createWindow(
    { ...ownWindowOptions(), bounds: await appWindowBounds() },
    {
      navigate: links.navigate,
      // The auxiliary check comes first, since links.open returns undefined for whatever it gets.
      open: (request) => (isAuxiliaryRequest(request) ? auxiliaryWindow(window, request) : links.open(request)),
      close() {
        storeWindowSettings(window);
        return state.quitting || entry("desktop-quit-when-all-windows-closed") ? "close" : "hide";
      },
    },
  );
  log.info("Window url", withoutQuery(url));
  state.appWindow = window;
  window.on("closed", () => {
    state.appWindow = undefined;
    unsubscribe();
  });
  subscribe();
  attachContextMenu(window);
  tellPageOfWindow(window);
  // Started here and awaited last, so that binding the updater doesn't wait for the page. A failed
  // load still rejects the whole call.
  const loaded = window.load(url);
  if (entry("auto-updater").state === "enabled") bindToWindow(window);
  await loaded;
}

/** For the end of a session. The next one opens a window at the same place, but not with the page of this one. */
export async function destroyAppWindow(): Promise<void> {
  const window = state.appWindow;
  if (!window) return;
  if (!isPresenting(window.url)) writeSetting("window-bounds", window.bounds);
  await window.destroy();
  state.appWindow = undefined;
}

const signInActions: ReadonlyMap<string, () => void> = new Map<SignInText, () => void>([
  ["log-in", () => openExternal(getUlpAuthUrl())],
  ["quit", () => state.host.exit(0)],
]);

/**
 * Ends the listening of the previous sign-in window. Without it a second initAuthWindow would
 * leave two listeners that both accept the new window, and each action would run twice.
 */
let stopListeningToSignIn: (() => void) | undefined;

/** Opens the window with the local log-in page. */
export async function initAuthWindow({
  skipRedirect = false,
  accountDeleted = false,
}: {
  readonly skipRedirect?: boolean;
  readonly accountDeleted?: boolean;
} = {}): Promise<void> {
  const { host } = state;
  const window: HostWindow = await host.createWindow(
    authWindowOptions(),
    linkHandlers(() => window),
  );
  state.authWindow = window;
  window.on("closed", () => host.quit());
  stopListeningToSignIn?.();
  stopListeningToSignIn = host.onMessage((message) => {
    if (message.window === state.authWindow && isFromOwnPage(message)) signInActions.get(message.text)?.();
  });
  window.focus();
  const url = appendPath(entry("base-desktop-url"), "/login");
  // Spreading `false` adds nothing, so a flag that is off leaves no parameter in the address.
  const query = { ...(skipRedirect && { "skip-redirect": true }), ...(accountDeleted && { account_deleted: true }) };
  await window.load(setQueryParams(url, query));
}
