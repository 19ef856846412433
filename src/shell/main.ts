/*
 * Starts the application, from the command line to the first window. Configuration is loaded three
 * times, each time with more known: first alone, then with the host's values, then with the local
 * backend's addresses; what reads an entry too early gets the older value. While the host becomes
 * ready, the services start and the stored tokens are read, and these decide between the
 * application and sign-in. Links that arrive meanwhile are collected and handled once a window is
 * open. A failed start ends with status 1, unless the application is already quitting.
 */
import { mkdirSync } from "node:fs";
import path from "node:path";
import type { AuthTokens } from "api/shell";
import type { Host, HostOptions } from "host/types";
import { entry, readConfig } from "lib/config";
import { maskedConfig } from "lib/config/log";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { appendPath } from "lib/net/url";
import { ensureUriEncoded } from "lib/text/string";
import { startAssetsServer } from "shell/assets";
import { getFreshTokens } from "shell/auth";
import { initAutoUpdater } from "shell/auto-updater";
import { ensureAutosaveDirectoryExists } from "shell/autosave";
import { startBackend } from "shell/backend";
import { type CommandLine, parseCommandLine } from "shell/command-line";
import { configSources, loadConfig, pageLook } from "shell/config";
import { handleOpenUrl, isLogInLink } from "shell/deep-links";
import { logAndNotify, notify } from "shell/exception-tracker";
import { logTo, withoutQuery } from "shell/log";
import { handlePageMessages } from "shell/messages";
import { defaultUserDataPath, projectRoot, publicFolder } from "shell/paths";
import { logout } from "shell/session";
import { readSetting } from "shell/settings";
import { setHost, state } from "shell/state";
import { answerPageRequest } from "shell/static-server";
import { getTokens, isValidTokens } from "shell/token-store";
import { seedTestTokens } from "shell/ui-tests";
import { isOstrel, toAppPath } from "shell/url";
import { firstWindows, initAppWindow, initAuthWindow } from "shell/windows";

export { type CommandLine, parseCommandLine } from "shell/command-line";
export { logout } from "shell/session";

const log = logger("shell/main");

function hostOptions(userDataPath: string): HostOptions {
  // These values are read after the first load only, before the host's own values count. The
  // sandbox stays on unless its entry is exactly false; an undefined entry keeps it on.
  return {
    userDataPath,
    name: entry("app_name"),
    iconFile: path.join(publicFolder, "favicon.svg"),
    scheme: entry("desktop-app-scheme"),
    sandbox: entry("desktop-app-sandbox") !== false,
    command: [process.execPath, path.join(projectRoot, "scripts", "start.js"), "--user-data-path", userDataPath],
    allowSecretsFile: !entry("stable"),
    look: pageLook(),
    firstWindows,
    outlivesWindows: !entry("desktop-quit-when-all-windows-closed"),
    updates: {
      version: entry("version"),
      // A function, because the configuration is loaded again after the host exists. The first
      // source counts only where it differs from the defaults.
      feedUrl: () => configSources()["auto-updater-base-url-desktop"] ?? entry("auto_updater_base_url"),
      channel: entry("channel_name_desktop_app") || entry("channel_name"),
      publicKeyFile: process.env.OSTREL_UPDATE_KEY,
    },
  };
}

/**
 * Also handed to the updater. Once the flag is set, no first window opens and errors from a start
 * cut short are dropped.
 */
function prepareQuit(): void {
  state.quitting = true;
}

function handleLifecycle(host: Host): void {
  host.on("activate", () => state.appWindow?.show());
  host.on("before-quit", prepareQuit);
  host.on("window-all-closed", () => {
    // The same entry, negated, tells the host at its creation whether it outlives its windows.
    if (entry("desktop-quit-when-all-windows-closed")) host.quit();
  });
}

function listenForLinks(host: Host, onLink: (url: string) => void): void {
  host.on("open-url", (url) => {
    log.info("Received open-url event, url:", withoutQuery(url));
    if (isOstrel(url)) onLink(url);
  });
  host.on("second-instance", (args) => {
    // The other start's arguments are parsed like this one's. Its url may be a file path, hence
    // the check below.
    const { url } = parseCommandLine(args);
    log.info("Received second-instance event, url:", withoutQuery(url));
    if (url && isOstrel(url)) onLink(url);
  });
}

async function startServices(host: Host): Promise<void> {
  const { userDataPath } = host;
  host.registerScheme(entry("desktop-app-scheme"));
  // Has to be read before the load below, which adds the local backend's addresses to these same
  // sources.
  const usesOtherBackend = configSources().document_sync_api_endpoint !== undefined;
  const tell = (message: string) => host.dialogs.showMessage({ message, buttons: ["Close"] });
  // With another backend configured the addresses are undefined, and the load below then adds
  // nothing to the sources.
  const [addresses] = await Promise.all([
    usesOtherBackend ? undefined : startBackend(path.join(userDataPath, "backend"), entry("desktop-origin"), tell),
    ensureAutosaveDirectoryExists(),
  ]);
  loadConfig(host.values, addresses);
  log.info("Configuration:", maskedConfig(readConfig()));
  state.assetsServer = await startAssetsServer(path.join(userDataPath, "user-assets"));
  // Comes before the updater, which replaces two of the handlers registered here.
  handlePageMessages();
  if (entry("auto-updater").state === "enabled") initAutoUpdater(prepareQuit);
}

async function openFirstWindow(tokens: AuthTokens | undefined, link: string | undefined): Promise<void> {
  log.info("Authenticated?", tokens !== undefined);
  // The application may have been told to quit while services and tokens were awaited.
  if (state.quitting) return;
  // A log-in link names no page, so the window opens as if no link had come.
  const linkedPath = link && !isLogInLink(link) ? toAppPath(link) : undefined;
  if (isValidTokens(tokens)) {
    const lastPath = readSetting("last-viewed-app-url");
    // A link's path wins over the last page viewed. Only the stored page is encoded here:
    // "/app/dashboard/x home" becomes "/app/dashboard/x%20home".
    return initAppWindow(appendPath(entry("base-desktop-url"), linkedPath ?? (lastPath && ensureUriEncoded(lastPath))));
  }
  // Tokens that exist but aren't valid are logged out; without tokens there is nothing to end.
  await (tokens ? logout() : initAuthWindow());
  // Kept in the field that handleOpenUrl fills for later links.
  if (linkedPath) state.originalPath = linkedPath;
}

async function start(host: Host, { url, uiTestsTokensPath }: CommandLine): Promise<void> {
  // Links wait for the first window. The last that comes before it is opened decides what it shows.
  const waiting = url && isOstrel(url) ? [url] : [];
  let onLink = (link: string): unknown => waiting.push(link);
  // The wrapper looks up onLink at each call, so the reassignment below reaches the listeners
  // already registered.
  listenForLinks(host, (link) => onLink(link));
  handleLifecycle(host);
  host.serve(answerPageRequest);

  // The browser takes longest: it starts first.
  const ready = new Promise<void>((resolve) => host.on("ready", resolve));
  // Runs alongside the host's own start. Test tokens are seeded before the stored ones are read,
  // so that this start finds them. A failed early renewal is ignored, since the page's own request
  // tries again.
  const signIn = startServices(host).then(async () => {
    await seedTestTokens(uiTestsTokensPath);
    const tokens = await getTokens();
    // The page asks for them before anything else. The id token isn't stored, so each start renews them.
    if (isValidTokens(tokens)) getFreshTokens().catch(() => {});
    return tokens;
  });
  const [tokens] = await Promise.all([signIn, ready]);
  // Emptying the list before the window opens separates two groups: of links a and b waiting now,
  // b is shown and a is dropped, while those arriving during the opening collect anew.
  await openFirstWindow(tokens, waiting.splice(0).at(-1));
  // No await stands between this and the next line, so no link can slip in between: collected ones
  // are handled below, later ones directly.
  onLink = (link) => handleOpenUrl(link).catch(logAndNotify);
  waiting.forEach(onLink);
}

/** Resolves when the first window is open, or when the application has given up starting. */
export async function main(args: readonly string[], createHost: (options: HostOptions) => Host): Promise<void> {
  const commandLine = parseCommandLine(args);
  // Needed before the log and the host options, which both read entries.
  loadConfig();
  const userDataPath = commandLine.userDataPath ?? defaultUserDataPath();
  // Only the owner may enter a newly created folder. It has to exist before the log is placed in
  // it.
  mkdirSync(userDataPath, { recursive: true, mode: 0o700 });
  logTo(commandLine.logPath ?? path.join(userDataPath, "shell.log"));

  const host = createHost(hostOptions(userDataPath));
  setHost(host);
  loadConfig(host.values);
  // Asked after the host's values are loaded, so that they can decide this entry too.
  if (entry("desktop-request-single-instance") && !(await host.requestSingleInstance())) {
    log.info("Another app instance is already running. Quitting...");
    return host.quit();
  }
  try {
    await start(host, commandLine);
  } catch (error) {
    // Quitting in the middle of the start makes its steps fail.
    if (state.quitting) return;
    log.error(errorMessage(error));
    notify(error);
    host.exit(1);
  }
}
