import { type ChildProcess, spawn } from "node:child_process";
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { ORIGIN } from "host/chromium/origin";
import { type Page, type Pages, watchPages } from "host/chromium/pages";
import { kindOf, listDisplays, placed } from "host/chromium/placement";
import {
  claimProfile,
  forgetVisits,
  knowsPlaces,
  lastWindow,
  rememberPlaces,
  rememberWindow,
} from "host/chromium/profile";
import { connect, type Session } from "host/chromium/protocol";
import type { HostOptions } from "host/types";
import { timeout } from "lib/async/promise";
import { logger } from "lib/logging";
import { installedBrowser } from "lib/system/browser/node";

const log = logger("host/chromium/browser");

/** The installed browser, running on a profile of the application's own. */
export interface Browser {
  readonly pages: Pages;
  /** Speaks to the browser as a whole. */
  readonly session: Session;
  /** Its process is gone, whoever ended it. */
  readonly ended: Promise<unknown>;
  /** An empty window without tabs and address bar. It comes up where the last one of its kind stood. */
  openAppPage(kind: string): Promise<Page>;
  /** Whether it is the address at which a window waits for its first page. */
  isWaitingPage(url: string): boolean;
  end(): Promise<void>;
}

const END_TIMEOUT_MS = 5000;

function flagsFor({ name, sandbox }: HostOptions, profile: string): readonly string[] {
  const { args, chromiumSandbox } = installedBrowser();
  return [
    ...args,
    // "--test-type" keeps the warning about the missing sandbox out of the application's windows.
    ...(sandbox && chromiumSandbox ? [] : ["--no-sandbox", "--test-type"]),
    `--user-data-dir=${profile}`,
    `--class=${name}`,
    // A presentation and its presenter view go on at full speed behind other windows.
    "--disable-background-timer-throttling",
    "--disable-backgrounding-occluded-windows",
    "--disable-renderer-backgrounding",
    "--autoplay-policy=no-user-gesture-required",
    // The third complains in the console about each picture that comes from the backend on this machine. The last keeps
    // a process ready for another site, which no window opens, and starts it while the first page loads.
    "--disable-features=Translate,MediaRouter,AutoupgradeMixedContent,OverscrollHistoryNavigation,SpareRendererForSitePerProcess",
    "--disable-extensions",
    "--disable-breakpad",
    "--hide-crash-restore-bubble",
    // The profile holds no secret of ours, so the browser need not ask for the keychain as well.
    "--password-store=basic",
    "--use-mock-keychain",
  ];
}

async function reach(child: ChildProcess) {
  let complaints = "";
  child.stderr?.on("data", (chunk) => {
    complaints = `${complaints}${chunk}`.slice(-1000);
  });
  const connection = connect(child);
  const pages = await watchPages(connection).catch(() => undefined);
  if (pages) return { pages, session: connection.browser };
  child.kill("SIGKILL");
  const lastWords = complaints.trim().split("\n").at(-1) || "it gave no reason";
  throw new Error(
    `The browser ${child.spawnfile} didn't start (${lastWords}): set OSTREL_BROWSER to another one, or run "npm start -- --web".`,
  );
}

/** Takes connections and never answers; gives its origin. */
async function startSilentServer(): Promise<string> {
  const server = createServer((socket) => socket.resume().on("error", () => {}));
  await once(server.listen(0, "127.0.0.1").unref(), "listening");
  return `${ORIGIN}:${(server.address() as AddressInfo).port}`;
}

/**
 * A window waits for its first page at an address of the application's site that never answers: the page then gets the
 * process that starts with the window. From an empty page it would go on to a second one, a tenth of a second later.
 */
function waitingPage(silentOrigin: string, kind: string) {
  const mark = randomUUID();
  return { mark, address: `${silentOrigin}/${kind}#${mark}` };
}

/** By which the browser remembers where a window stood: its first address without the port. */
const placeName = (kind: string) => `${new URL(ORIGIN).hostname}_/${kind}`;

/**
 * A window of a kind that the browser has never shown comes up large in a corner, and would then jump. The browser reads
 * places only as it starts, and only it knows the display: so the very first time it is started twice.
 */
export async function startBrowser(options: HostOptions): Promise<Browser> {
  const profile = await claimProfile(options.userDataPath, installedBrowser().executablePath);
  const windows = options.firstWindows?.() ?? [];
  const kinds = windows.map(kindOf);
  if (windows.length > 0 && !(await knowsPlaces(profile, kinds.map(placeName)))) {
    const probe = await launch(options, profile);
    const [display] = await listDisplays(probe.session);
    await probe.end();
    const places = windows.map((one) => [placeName(kindOf(one)), placed(one.bounds, display)] as const);
    await rememberPlaces(profile, display ? places : [], display?.bounds);
  }
  return launch(options, profile, options.outlivesWindows ? [] : kinds);
}

/**
 * It ends by itself when this process does, since its only connection is a pipe. Asking a running browser for a window
 * takes as long as starting it, so it starts with one: of these kinds, the one that was opened last.
 */
async function launch(options: HostOptions, profile: string, firstKinds: readonly string[] = []): Promise<Browser> {
  const { executablePath } = installedBrowser();
  const flags = flagsFor(options, profile);
  const firstKind = (await lastWindow(profile)) ?? firstKinds[0];
  const silentOrigin = await startSilentServer();
  const first = firstKinds.length > 0 && firstKind ? waitingPage(silentOrigin, firstKind) : undefined;
  const startFlag = first ? `--app=${first.address}` : "--no-startup-window";
  const child = spawn(executablePath, [...flags, "--remote-debugging-pipe", startFlag], {
    stdio: ["ignore", "ignore", "pipe", "pipe", "pipe"],
    // Ctrl+C in the terminal is for the application, which closes the windows in order.
    detached: process.platform !== "win32",
  });
  const ended = once(child, "exit").catch(() => {});
  const { pages, session } = await reach(child);

  const pageWith = (mark: string) => pages.find(({ url }) => url.endsWith(mark));

  let unused = first && pageWith(first.mark);
  // Whoever closes the window while it is still empty has thought better of the start.
  const endUnlessUsed = () => unused && session.send("Browser.close").catch(() => {});
  unused?.then((page) => page.closed.then(endUnlessUsed)).catch(() => {});

  return {
    pages,
    session,
    ended,
    isWaitingPage: (url) => url.startsWith(`${silentOrigin}/`),

    async openAppPage(kind) {
      // A message may come before the first window, and mustn't take the browser along when it is closed.
      if (firstKinds.includes(kind)) {
        rememberWindow(profile, kind);
        const waiting = unused;
        unused = undefined;
        if (waiting) return waiting;
      }
      // The protocol can't make such a window, but a second start of the browser asks the running one for it.
      const { mark, address } = waitingPage(silentOrigin, kind);
      const opening = pageWith(mark);
      spawn(executablePath, [...flags, `--app=${address}`], { stdio: "ignore" }).on("error", log.error);
      return opening;
    },

    async end() {
      session.send("Browser.close").catch(() => {});
      await timeout(ended, END_TIMEOUT_MS).catch(() => {
        child.kill("SIGKILL");
        return ended;
      });
      await forgetVisits(profile);
    },
  };
}
