/*
 * Joins the browser, its windows, the dialogs and the system's services into one host. Whatever
 * needs the browser awaits a shared start, so it is launched once, by the first such call or by
 * listening for "ready". Requests from pages go to the open dialogs first, then to the function
 * given to "serve"; messages go to the registered handlers. Ending runs from "before-quit" through
 * the windows and the browser to the process, with one flag that keeps it from beginning twice.
 */
import { type Browser, startBrowser } from "host/chromium/browser";
import { createDialogs } from "host/chromium/dialogs";
import { ORIGIN } from "host/chromium/origin";
import { showOutsidePage } from "host/chromium/outside-pages";
import { badgeScript } from "host/chromium/page-scripts";
import { listDisplays } from "host/chromium/placement";
import { interceptRequests } from "host/chromium/requests";
import { manageWindows, type Windows } from "host/chromium/windows";
import { openWithSystem, titleBarDoubleClick } from "host/system/desktop";
import { createKeychain } from "host/system/keychain";
import { registerScheme } from "host/system/scheme";
import { claimFolder } from "host/system/single-instance";
import type { BridgeMessage, Host, HostEvents, HostOptions, HostValues } from "host/types";
import { createUpdater } from "host/updater";
import { createEmitter } from "lib/async/emitter";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { parseUrl } from "lib/net/url";

const log = logger("host/chromium");

/**
 * Other systems, FreeBSD for example, count as "linux".
 */
const PLATFORMS: Partial<Record<NodeJS.Platform, HostValues["platform"]>> = { darwin: "mac", win32: "win" };

const values: HostValues = {
  platform: PLATFORMS[process.platform] ?? "linux",
  platform_group: "desktop",
  "base-desktop-url": ORIGIN,
  "desktop-origin": ORIGIN,
  // Updates are installed among the person's data, so it doesn't matter where the application lies.
  in_applications_folder: true,
  "native-context-menus": false,
  "native-menu-bar": false,
  "native-window-frame": true,
};

const PERMISSIONS = [
  // Pages reach the backend on this machine without a question; versions of the browser name that right differently.
  ...["local-network-access", "local-network", "loopback-network"],
  "clipboard-read",
  // The system asks for these. A refusal in the browser's own question couldn't be taken back in a window without its bar.
  ...["camera", "microphone"],
];

function grantPermissions({ session }: Browser): void {
  // One request for each name, so a name the browser doesn't know fails alone and the others still
  // take effect.
  for (const name of PERMISSIONS)
    session.send("Browser.setPermission", { origin: ORIGIN, permission: { name }, setting: "granted" }).catch(() => {});
}

/** The desktop, played by an installed Chromium, Chrome or Edge. The browser starts when somebody awaits "ready". */
export function createChromiumHost(options: HostOptions): Host {
  const events = createEmitter<HostEvents>();
  const messageHandlers = new Set<(message: BridgeMessage) => Promise<string> | void>();
  // Windows are passed as a function because no browser runs yet. Showing a dialog starts it if
  // need be.
  const dialogs = createDialogs(ORIGIN, options, async () => (await running()).windows);
  // Read anew for each request, so it can be set or replaced while the browser runs.
  let answerPage: Parameters<Host["serve"]>[0] | undefined;
  let starting: Promise<{ readonly browser: Browser; readonly windows: Windows }> | undefined;
  // True until a scheme is registered, so web addresses go to the system first by default.
  let linksComeBack = Promise.resolve(true);
  let quitting = false;

  async function start() {
    const browser = await startBrowser(options);
    const windows = manageWindows({
      browser,
      origin: ORIGIN,
      quit,
      isQuitting: () => quitting,
      handleMessage,
      onAllClosed: () => events.trigger("window-all-closed"),
      onActivate: () => events.trigger("activate"),
    });
    // Covers a browser that ends by itself. When "exit" has ended it, the flag is already set and
    // this call does nothing.
    browser.ended.then(quit);
    // The browser takes messages in their order, so both are done before the first page comes.
    grantPermissions(browser);
    interceptRequests(browser.session, {
      origin: ORIGIN,
      // Dialogs give undefined for a path that none of the open ones has, and the request passes
      // on to the application.
      answer: async (request) => (await dialogs.answer(request)) ?? answerPage?.(request),
      mayLoad: windows.mayLoad,
      isOwnFrame: windows.isOwnFrame,
    });
    return { browser, windows };
  }

  function running() {
    if (!starting) {
      // Stored before anything is awaited, so calls that come during the start share it instead of
      // launching a second browser. The handlers below are attached before a caller can wait, so
      // "ready" goes out before callers continue.
      starting = start();
      starting.then(
        () => events.trigger("ready"),
        (error) => {
          log.error(errorMessage(error));
          exit(1);
        },
      );
    }
    return starting;
  }

  async function handleMessage(message: BridgeMessage): Promise<string | void> {
    // Each handler is called, even after one has answered. The first to return something wins, in
    // order of registration; those that return nothing are passed over.
    const answer = [...messageHandlers].map((handler) => handler(message)).find(Boolean);
    if (message.answered && !answer) throw new Error("The shell doesn't answer this page.");
    return answer;
  }

  async function onSecondStart(args: readonly string[]): Promise<void> {
    events.trigger("second-instance", args);
    // Without a dock, starting it again is the only way back to an application whose window is hidden.
    if ((await running()).windows.shown().length === 0) events.trigger("activate");
  }

  // Ends without "before-quit" and without closing the windows one by one. The flag is set here
  // too, so that a signal or the browser's end can't begin a quit meanwhile.
  async function exit(status: number): Promise<void> {
    quitting = true;
    // Waits for a start still under way, or its browser would outlive this process. A failed
    // start, or none, leaves nothing to end.
    const started = await starting?.catch(() => undefined);
    await started?.browser.end();
    process.exit(status);
  }

  async function quit(): Promise<void> {
    if (quitting) return;
    quitting = true;
    events.trigger("before-quit");
    const started = await starting?.catch(() => undefined);
    await started?.windows.closeAll();
    await exit(0);
  }

  // With a listener Node no longer ends the process at these signals, which leaves time to close
  // the windows and the browser.
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, quit);

  return {
    values,
    userDataPath: options.userDataPath,
    dialogs,
    keychain: createKeychain(options),
    updater: options.updates && createUpdater({ ...options, ...options.updates, quit }),
    createWindow: async (windowOptions, handlers) => (await running()).windows.create(windowOptions, handlers),
    titleBarDoubleClick,
    quit,
    exit,

    on(name, handler) {
      // The listener is added in the same turn, before a start that begins here can finish.
      if (name === "ready") running();
      return events.listen(name, handler);
    },

    requestSingleInstance: () => claimFolder(options.userDataPath, process.argv.slice(2), onSecondStart),

    registerScheme(scheme) {
      // Keeps the promise, not its result, so opening an address waits for a registration still
      // under way. A failure becomes false and never rejects.
      linksComeBack = registerScheme(scheme, options).then(
        () => true,
        (error) => {
          log.warn(`The system won't open ${scheme}: links with this application:`, errorMessage(error));
          return false;
        },
      );
    },

    serve(answer) {
      answerPage = answer;
    },

    onMessage(handler) {
      messageHandlers.add(handler);
      return () => messageHandlers.delete(handler);
    },

    displays: async () => listDisplays((await running()).browser.session),

    async openExternal(address) {
      const url = parseUrl(address);
      if (!url || !["http:", "https:", "mailto:"].includes(url.protocol)) {
        throw new Error("Only http, https and mailto addresses are opened.");
      }
      const isMail = url.protocol === "mailto:";
      // Mail goes to the system in any case. A web address goes there only if links come back:
      // after a failed registration, "https:" skips the system and opens in the host's own
      // browser, as it also does when the system can't open it.
      if ((isMail || (await linksComeBack)) && (await openWithSystem(url.href))) return;
      if (isMail) throw new Error("This system has no mail program.");
      const onLink = (link: string) => events.trigger("open-url", link);
      await showOutsidePage((await running()).browser, url.href, { scheme: options.scheme, onLink });
    },

    async setBadge(badge) {
      // The plain icon goes along because the badge is drawn onto it; no badge, or 0, puts it
      // back.
      for (const window of (await running()).windows.shown()) window.run(badgeScript(badge, options.look.icon));
    },

    async clearPageData() {
      const { browser } = await running();
      // Only a page's connection can clear storage; for "*" it clears that of every origin.
      const page = browser.pages.all()[0];
      if (!page) throw new Error("Stored data can be cleared only while a window is open.");
      const session = await page.session();
      // These run in turn, and the first failure rejects the call and leaves the rest undone.
      await session.send("Storage.clearDataForOrigin", { origin: "*", storageTypes: "all" });
      await session.send("Network.clearBrowserCookies");
      await session.send("Network.clearBrowserCache");
    },
  };
}
