import type { HostWindow } from "host/types";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { getPath, parseUrl } from "lib/net/url";
import { getUlpAuthUrl } from "shell/auth";
import { sendToRenderer } from "shell/ipc";
import { withoutQuery } from "shell/log";
import { finishSignIn } from "shell/session";
import { state } from "shell/state";
import { isExternal, isOstrelWeb, isOwnPage, toAppPath } from "shell/url";

const log = logger("shell/deep-links");

/** In the person's browser or mail program; other kinds of address are refused. */
export function openExternal(url: string): void {
  if (!isExternal(url)) {
    log.warn("Refused to open", withoutQuery(url));
    return;
  }
  state.host.openExternal(url).catch((error) => {
    log.error("Could not open", withoutQuery(url), errorMessage(error));
    return state.host.dialogs.showMessage({
      message: `The link could not be opened.\n\n${errorMessage(error)}\n\n${withoutQuery(url)}`,
      buttons: ["Close"],
    });
  });
}

export const isLogInLink = (url: string) => parseUrl(url)?.host === "login";

async function handleLogInLink(query: URLSearchParams): Promise<void> {
  const { authWindow, appWindow } = state;
  // The page that has signed the person in has a button to come here, and its code is spent by then.
  if (!authWindow) return appWindow?.focus();
  const code = query.get("code");
  if (query.get("password_reset") === "true") openExternal(getUlpAuthUrl({ passwordReset: true }));
  else if (query.get("email_verified") === "true") {
    openExternal(getUlpAuthUrl({ emailVerified: true, email: query.get("email") ?? undefined }));
  } else if (code) await finishSignIn(code);
  else authWindow.focus();
}

/** A link of the application's scheme that the system handed over. */
export async function handleOpenUrl(url: string): Promise<void> {
  log.info("Handling URL:", withoutQuery(url));
  if (isLogInLink(url)) return handleLogInLink(new URL(url).searchParams);

  const { appWindow } = state;
  const path = toAppPath(url);
  log.info("Opening path:", withoutQuery(path));
  const skipRedirect = appWindow && parseUrl(appWindow.url)?.searchParams.has("skip-redirect");
  state.originalPath = skipRedirect ? undefined : path;
  // Focused first: a hidden window has to be there again before it can be told anything.
  appWindow?.focus();
  sendToRenderer(["router/navigate-to-path", path]);
}

/** What a page's own navigation or new window leads to; true lets it go on, which only the application's origin may. */
export function routePageLink(window: HostWindow, url: string): boolean {
  if (isOwnPage(url)) return true;
  if (isOstrelWeb(url)) sendToRenderer(["router/navigate-to-path", getPath(url)], window);
  else openExternal(url);
  return false;
}
