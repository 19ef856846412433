import type { AppState } from "app/state";
import type { DemoPerson } from "backend/seed/cast";
import { decodeJwt } from "jose";
import { buildPath, type Route, type RouteName } from "lib/router";
import { installedBrowser } from "lib/system/browser/node";
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Page,
  selectors,
} from "playwright-core";
import type { AppEvent } from "store/registry";
import type { SubArgs, SubId, SubValue } from "store/subs";
import { demoPeople, startBackend, type TestBackend, type TestBackendOptions } from "tests/support/backend";
import { signIn, webClient } from "tests/support/client";
import { shareInTests } from "tests/support/tries";
import { expect, inject, onTestFinished } from "vitest";

/** Long enough for a busy machine, where a page alone takes a minute to open; nothing waits for it to pass. */
export const PATIENCE_MS = Number(process.env.OSTREL_TEST_PATIENCE_MS ?? 120_000);

selectors.setTestIdAttribute("data-test-id");

/** The folder of the page that was built for this run. */
export function builtPage(): string {
  const { webDir, buildError } = inject("page");
  if (buildError) throw new Error(`The page could not be built.\n${buildError}`);
  return webDir;
}

/**
 * For each window the browser keeps two pages ready behind its address bar, which take a third of a short test's time.
 * Only the last such flag counts, so the others are those that the test tool sets itself.
 */
const DISABLED_FEATURES = [
  "WebUIOmniboxPopup",
  "WebUIOmniboxAimPopup",
  "AimEnabled",
  "AvoidCorsURLLoaderRestartOnRedirect",
  "AvoidUnnecessaryBeforeUnloadCheckSync",
  "DestroyProfileOnBrowserClose",
  "HttpsFirstBalancedModeAutoEnable",
  "HttpsUpgrades",
  "LensOverlay",
  "MediaRouter",
  "NetworkTimeServiceQuerying",
  "OptimizationHints",
  "PaintHolding",
  "PreconnectToSearch",
  "SuppressFullscreenFromUnfocusedView",
  "ThirdPartyStoragePartitioning",
];

export function launchBrowser(flags: readonly string[] = []): Promise<Browser> {
  const installed = installedBrowser();
  const lean = `--disable-features=${DISABLED_FEATURES.join()}`;
  return chromium.launch({ ...installed, args: [...installed.args, lean, ...flags] });
}

/** `expect.poll`, with the patience that a browser needs. */
export function eventually<Value>(read: () => Value | Promise<Value>) {
  return expect.poll(read, { timeout: PATIENCE_MS });
}

export interface OpenOptions extends BrowserContextOptions {
  /** Who is signed in. */
  readonly as?: DemoPerson;
  /** "/app" */
  readonly at?: Route | string;
}

export interface SetUpOptions extends TestBackendOptions {
  readonly browserFlags?: readonly string[];
  /** Makes on the backend what the tests share. */
  readonly prepare?: (backend: TestBackend) => Promise<unknown>;
}

/** One backend and one browser for the tests of a file. */
export function setUpOstrel({ browserFlags, prepare, ...options }: SetUpOptions = {}) {
  let backend: TestBackend;
  let browser: Browser;
  shareInTests(
    async () => {
      [backend, browser] = await Promise.all([
        startBackend({ webDir: builtPage(), ...options }),
        launchBrowser(browserFlags),
      ]);
      await prepare?.(backend);
    },
    () => Promise.all([browser?.close(), backend?.stop()]),
  );
  return {
    get backend() {
      return backend;
    },
    /** A window with storage of its own, closed when the test ends. */
    async open(openOptions?: OpenOptions): Promise<AppWindow> {
      const opened = await openWindow(browser, backend.url, openOptions);
      onTestFinished(() => opened.context.close());
      return opened;
    },
  };
}

export async function openWindow(browser: Browser, url: string, options: OpenOptions = {}): Promise<AppWindow> {
  const { as: person, at, ...contextOptions } = options;
  const storageState = person && (await signedInState(url, person));
  const context = await browser.newContext({
    viewport: { width: 1280, height: 800 },
    storageState,
    ...contextOptions,
  });
  context.setDefaultTimeout(PATIENCE_MS);
  const opened = new AppWindow(await context.newPage(), url);
  if (person) {
    await opened.goto("/app");
    await opened.ready();
  }
  if (at || !person) await opened.goto(at ?? "/app");
  if (at && person) await opened.ready();
  return opened;
}

/** What signing in leaves in a browser. By the log-in page it would take each test three pages more. */
async function signedInState(url: string, person: DemoPerson): Promise<BrowserContextOptions["storageState"]> {
  const { tokens, cookie } = await signIn(url, { demo: demoPeople[person].email }, webClient(url));
  const record = {
    accessToken: tokens.access_token,
    refreshToken: tokens.refresh_token,
    expiresAt: Date.now() + tokens.expires_in * 1000,
    sub: decodeJwt(tokens.id_token).sub,
  };
  const { origin, hostname } = new URL(url);
  const [name = "", value = ""] = cookie.split("=");
  const lasting = { path: "/identity", expires: -1, httpOnly: true, secure: false, sameSite: "Lax" } as const;
  return {
    cookies: [{ name, value, domain: hostname, ...lasting }],
    origins: [{ origin, localStorage: [{ name: "ostrel/auth", value: JSON.stringify(record) }] }],
  };
}

/** A window of the application on a development stage, where the page lets tests at its store. */
export class AppWindow {
  readonly page: Page;
  readonly context: BrowserContext;
  /** Of the console, and those that nothing caught. */
  readonly errors: string[] = [];
  readonly warnings: string[] = [];
  /** Texts of the browser's own message boxes, which are accepted. */
  readonly alerts: string[] = [];
  readonly #url: string;

  constructor(page: Page, url: string) {
    this.page = page;
    this.context = page.context();
    this.#url = url;
    page.on("pageerror", (error) => this.errors.push(String(error)));
    page.on("console", (message) => {
      if (message.type() === "error") this.errors.push(`${message.text()} (${message.location().url})`);
      if (message.type() === "warning") this.warnings.push(message.text());
    });
    page.on("dialog", (dialog) => {
      this.alerts.push(dialog.message());
      void dialog.accept();
    });
  }

  /** Path and query. */
  get address(): string {
    const { pathname, search } = new URL(this.page.url());
    return pathname + search;
  }

  /** Loads the page anew. */
  async goto(target: Route | string): Promise<void> {
    const path = typeof target === "string" ? target : buildPath(target);
    await this.page.goto(new URL(path, this.#url).href, { waitUntil: "commit" });
  }

  /** From the hosted page, until a page of the application shows. */
  async signIn(person: DemoPerson): Promise<void> {
    await this.page.locator(`[data-email="${demoPeople[person].email}"]`).click();
    await this.ready();
  }

  /** Until the page of the address shows: its own, or one that tells why not. Gives the route's name. */
  async ready(): Promise<RouteName> {
    const shown = await this.page.waitForFunction(() => {
      const { route, page } = window.ostrel?.dev?.getState() ?? {};
      return route && (page?.shownRoute === route || page?.failure) && route.name;
    });
    return (await shown.jsonValue()) as RouteName;
  }

  /** Inside the running page; resolves when the page that it ends on shows. */
  async navigate(route: Route): Promise<RouteName> {
    const before = await this.page.evaluateHandle(() => window.ostrel.dev?.getState().route);
    await this.dispatch(["router/navigate-to-path", buildPath(route)]);
    await this.page.waitForFunction((left) => window.ostrel.dev?.getState().route !== left, before);
    return this.ready();
  }

  async dispatch(event: AppEvent): Promise<void> {
    await this.page.evaluate((sent) => window.ostrel.dev?.dispatch(sent as AppEvent), event as unknown);
  }

  /** `pick` runs in the page: it can use nothing from around it. */
  async state<Part>(pick: (db: AppState) => Part): Promise<Part> {
    const db = await this.page.evaluateHandle(() => window.ostrel.dev?.getState());
    return db.evaluate(pick as (db: unknown) => Part);
  }

  sub<Id extends SubId>(id: Id, ...args: SubArgs<Id>): Promise<SubValue<Id>> {
    const read = (query: unknown[]) => Reflect.apply(window.ostrel.dev?.readSub ?? Error, undefined, query);
    return this.page.evaluate(read, [id, ...args] as unknown[]);
  }

  /** Another window of the same browser profile. */
  async openSecond(at: Route | string = "/app"): Promise<AppWindow> {
    const second = new AppWindow(await this.context.newPage(), this.#url);
    await second.goto(at);
    await second.ready();
    return second;
  }
}
