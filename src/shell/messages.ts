/*
 * Connects what pages send with the functions that carry it out. Requests, such as those for
 * tokens or a backup, answer with a promise; messages for windows, badges, menus and links expect
 * no answer. Window actions apply to the window that sent them, and menus are tied to it as well,
 * so their events return there.
 */
import type { HostWindow } from "host/types";
import { entry } from "lib/config";
import { expireAccessToken, getFreshTokens, makePkcePair } from "shell/auth";
import { recoverBackup, saveBackup } from "shell/autosave";
import { openExternal } from "shell/deep-links";
import { handleMessage, handleRequest } from "shell/ipc";
import { buildMenu } from "shell/menu";
import { endSession, logout } from "shell/session";
import { state } from "shell/state";
import { isMaximized } from "shell/windows/notices";

function onTitleBarDoubleClick(window: HostWindow): void {
  const action = state.host.titleBarDoubleClick();
  // A second double click undoes the first. Actions other than these two leave the window alone.
  if (action === "maximize") window.setMaximized(!isMaximized(window));
  else if (action === "minimize") window.minimize();
}

function showAbout(): Promise<unknown> {
  const message = `${entry("app_name")}\n\nVersion ${entry("version")}`;
  return state.host.dialogs.showMessage({ message, buttons: ["Close"] });
}

/** What pages may ask of the shell. */
export function handlePageMessages(): void {
  // Read once and kept by the handlers below, so the host has to be set before this runs.
  const { host } = state;

  handleRequest("auth/get-tokens", () => getFreshTokens());
  handleRequest("auth/expire-access-token", () => expireAccessToken());
  handleRequest("auth/shell-logout", (_sender, accountDeleted) => logout(accountDeleted));
  handleRequest("auth/end-session", (_sender, path) => endSession(path));
  // Async only to give the promise a request handler has to return.
  handleRequest("google-auth/pkce-pair", async () => makePkcePair());

  handleMessage("autosave/save", (_sender, backup) => saveBackup(backup));
  handleRequest("autosave/recover", () => recoverBackup());

  handleMessage("badge/set-icon", (_sender, image) => host.setBadge(image));
  // A count of 0 is passed on as undefined, while 3 stays 3.
  handleMessage("badge/set-count", (_sender, count) => host.setBadge(count || undefined));

  // No host draws window buttons into the page's tab bar.
  handleMessage("app-bar/set-visible", () => {});
  handleMessage("app-bar/title-bar-double-click", onTitleBarDoubleClick);
  handleMessage("window/minimize", (sender) => sender.minimize());
  handleMessage("window/set-maximized", (sender, maximized) => sender.setMaximized(maximized));
  handleMessage("window/leave-full-screen", (sender) => sender.leaveFullScreen());
  handleMessage("window/close", (sender) => sender.close());
  // Acts on the auxiliary window rather than the sender, and does nothing while there is none.
  handleMessage("speaker-view/focus", () => state.auxiliaryWindow?.focus());

  handleMessage("menu/set-template", (sender, menu) => host.menus?.setApplicationMenu(buildMenu(menu, sender)));
  handleMessage("context-menu/show", (sender, items) => host.menus?.popUp(sender, buildMenu(items, sender)));
  // The shell shows the about dialog itself; other roles are performed by the sender's window.
  handleMessage("menu/perform-role", (sender, role) => (role === "about" ? showAbout() : sender.perform(role)));
  // Kinds of address that openExternal doesn't accept are logged there and not opened.
  handleMessage("app/open-url", (_sender, url) => openExternal(url));

  // Until the updater starts and takes these over, they lead nowhere.
  handleMessage("auto-updater/check-for-updates", () => {});
  // An empty handler still counts as one; without it, a page asking this early would cause an
  // error report.
  handleMessage("auto-updater/quit-and-install", () => {});
}
