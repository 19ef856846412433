/*
 * Keeps a cycle going with the host's updater: a check finds a version, the version is downloaded,
 * and a minute later the next check follows. Module variables carry the cycle from event to event,
 * so there is one for the whole process. Progress goes to the bound window as notices, while
 * failures go to the error report, to a dialog or to both, depending on who asked.
 */
import type { ShellNotice } from "api/shell";
import type { HostUpdater, HostWindow } from "host/types";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { MINUTE, SECOND } from "lib/time";
import { isNewerVersion } from "lib/version";
import { notify } from "shell/exception-tracker";
import { handleMessage, sendToRenderer } from "shell/ipc";
import { state } from "shell/state";

const log = logger("shell/auto-updater");

/**
 * Compared with the whole message, so one with any further text counts as a real fault and is
 * reported.
 */
const NETWORK_ERRORS = [
  "net::ERR_INTERNET_DISCONNECTED",
  "net::ERR_TIMED_OUT",
  "net::ERR_CONNECTION_RESET",
  "net::ERR_CONNECTION_CLOSED",
  "net::ERR_NAME_NOT_RESOLVED",
  "net::ERR_ADDRESS_UNREACHABLE",
  "net::ERR_NETWORK_CHANGED",
];

let boundWindow: HostWindow | undefined;
let nextCheck: NodeJS.Timeout | undefined;
let downloading = false;
/**
 * Outlives the check itself, since a download that fails later looks here whether to show a
 * dialog. The next check by the timer sets it back.
 */
let personAsked = false;
/** The last one downloaded in this run. */
let latestVersion: string | undefined;

function tell(notice: ShellNotice): void {
  if (boundWindow) sendToRenderer(notice, boundWindow);
}

function report(error: unknown): void {
  if (!NETWORK_ERRORS.includes(errorMessage(error))) notify(error);
}

function showFailure(error: unknown): void {
  const isOffline = NETWORK_ERRORS.includes(errorMessage(error));
  const detail = isOffline ? "The update server can't be reached." : errorMessage(error);
  tell(["dialog/show", "error", "error--auto-updater-failed", detail]);
}

function check(updater: HostUpdater, by: "shell" | "person"): void {
  clearTimeout(nextCheck);
  personAsked = by === "person";
  // During a download only the asker is noted, so a person who asks then still hears if that
  // download fails.
  if (!downloading) updater.check().catch(personAsked ? showFailure : report);
}

function onDownloaded(updater: HostUpdater, version: string, delay: number): void {
  downloading = false;
  latestVersion = version;
  setTimeout(tell, delay, ["auto-updater/update-downloaded", { version }]);
  // Leaves at most one check pending, however often the same version is announced.
  clearTimeout(nextCheck);
  nextCheck = setTimeout(check, MINUTE, updater, "shell");
}

async function onAvailable(updater: HostUpdater, version: string): Promise<void> {
  // With 1.9.0 downloaded, an offer of 1.9.0 or older is just announced again as 1.9.0, which also
  // sets the next check; 1.10.0 goes on to a download.
  if (latestVersion && !isNewerVersion(version, latestVersion)) return onDownloaded(updater, latestVersion, SECOND);
  if (downloading) return;
  // Set before the `await`, so that a second offer meanwhile starts no other download. After
  // success it is `onDownloaded` that clears it.
  downloading = true;
  try {
    await updater.download();
  } catch (error) {
    downloading = false;
    report(error);
    if (personAsked) showFailure(error);
  }
}

/** Checks at once, and from then on when the page asks and a minute after each download. */
export function initAutoUpdater(prepareQuit: () => void): void {
  const { updater } = state.host;
  if (!updater) return;

  updater.on("checking-for-update", () => tell(["auto-updater/checking-for-update"]));
  updater.on("update-available", ({ version }) => onAvailable(updater, version));
  updater.on("update-not-available", ({ version }) => tell(["auto-updater/update-not-available", { version }]));
  updater.on("download-progress", ({ percent }) => tell(["auto-updater/download-progress", { percent }]));
  updater.on("update-downloaded", ({ version }) => onDownloaded(updater, version, 0));
  updater.on("error", (error) => {
    downloading = false;
    log.warn("The updater failed:", errorMessage(error));
    // The page shows a check or a download under way, and would for ever.
    tell(["update-dialog/close"]);
  });

  handleMessage("auto-updater/check-for-updates", () => check(updater, "person"));
  handleMessage("auto-updater/quit-and-install", () => {
    try {
      prepareQuit();
      updater.quitAndInstall();
    } catch (error) {
      notify(error);
      showFailure(error);
    }
  });

  // Comes last, when the listeners for the events it causes are in place.
  check(updater, "shell");
}

/** The window that gets the notices; it hears at once of an update that waits already. */
export function bindToWindow(window: HostWindow): void {
  boundWindow = window;
  if (latestVersion) tell(["auto-updater/update-downloaded", { version: latestVersion }]);
}
