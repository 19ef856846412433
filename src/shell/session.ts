import { entry } from "lib/config";
import { errorData, errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { appendPath } from "lib/net/url";
import { startUploadRunner } from "shell/assets";
import * as auth from "shell/auth";
import { sendToRenderer, unsubscribe } from "shell/ipc";
import { withoutQuery } from "shell/log";
import { state } from "shell/state";
import { clearTokens } from "shell/token-store";
import { destroyAppWindow, initAppWindow, initAuthWindow } from "shell/windows";

const log = logger("shell/session");

let signingIn = false;
let leaving: Promise<void> | undefined;

async function sayExchangeFailed(error: unknown): Promise<void> {
  log.warn("The sign-in failed:", errorMessage(error), errorData(error));
  const cause = errorData(error).requestFailure
    ? "Ostrel can't reach the server. Check your connection and sign in again."
    : "The sign-in has expired or was started somewhere else. Please sign in again.";
  await state.host.dialogs.showMessage({ message: `You aren't signed in yet.\n\n${cause}`, buttons: ["Close"] });
}

async function openApplication(): Promise<void> {
  const url = appendPath(entry("base-desktop-url"), state.originalPath);
  state.originalPath = undefined;
  log.info("Trying to open URL after auth:", withoutQuery(url));
  await initAppWindow(url);
  await state.authWindow?.destroy();
  state.authWindow = undefined;
  // What waited for a token can go now.
  startUploadRunner();
}

/** Exchanges the code, and puts the application window in the sign-in window's place. */
export async function finishSignIn(code: string): Promise<void> {
  log.info("Got an auth callback; the sign-in window is", state.authWindow ? "present" : "absent");
  // Browsers hand a link over twice at times, and a code counts once.
  if (!state.authWindow || signingIn) return;
  signingIn = true;
  try {
    await auth.getAuthTokens(code).then(openApplication, (error) => void sayExchangeFailed(error));
  } finally {
    signingIn = false;
  }
}

interface Leaving {
  readonly pageData: "clear" | "keep";
  readonly nextPath?: string;
  readonly accountDeleted?: boolean;
}

async function leave({ pageData, nextPath, accountDeleted }: Leaving): Promise<void> {
  try {
    await auth.logout();
  } catch (error) {
    if (!errorData(error).requestFailure) throw error;
    if (state.appWindow) return sendToRenderer(["dialog/show", "error", "error--trying-to-logout-when-offline"]);
    // At start, with tokens that are of no use: there is no session to keep.
    await clearTokens();
  }
  unsubscribe();
  await initAuthWindow({ skipRedirect: true, accountDeleted });
  // The page goes first, or it would write to its stores again after they are cleared.
  await destroyAppWindow();
  state.originalPath = nextPath;
  if (pageData === "clear") await state.host.clearPageData();
}

function leaveOnce(how: Leaving): Promise<void> {
  leaving ??= leave(how).finally(() => {
    leaving = undefined;
  });
  return leaving;
}

/** Only a network failure keeps the session. */
export const logout = (accountDeleted?: boolean) => leaveOnce({ pageData: "clear", accountDeleted });

/**
 * To the sign-in window with the page's data kept, and from there to the path. The page deletes the data itself when
 * somebody else signs in.
 */
export const endSession = (path: string | undefined) =>
  leaveOnce({ pageData: "keep", nextPath: path?.startsWith("/app/") ? path : undefined });
