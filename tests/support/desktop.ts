import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import fs from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import type { WindowBounds } from "host/types";
import { type Config, configFileOf } from "lib/config";
import { installedBrowser } from "lib/system/browser/node";
import { type BrowserContext, chromium, type Locator, type Page } from "playwright-core";
import { PATIENCE_MS } from "tests/support/browser";
import type { Display } from "tests/support/display";
import { vi } from "vitest";

export const PAGE_ORIGIN = "https://app.ostrel.localhost";

const startScript = path.join(import.meta.dirname, "../../scripts/start.js");

/** Until `find` gives something. */
export function until<Value>(find: () => Value | Promise<Value>) {
  return vi.waitUntil(find, { timeout: PATIENCE_MS, interval: 25 });
}

const readLines = (file: string) => (fs.existsSync(file) ? fs.readFileSync(file, "utf8").split("\n").slice(0, -1) : []);

/** As the browser itself tells them. */
async function addressesAt(port: string): Promise<readonly string[]> {
  const windows: { url: string }[] = await (await fetch(`http://127.0.0.1:${port}/json/list`)).json();
  return windows.map(({ url }) => url);
}

export async function attach(port: string): Promise<BrowserContext> {
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true });
  const context = browser.contexts()[0] as BrowserContext;
  context.setDefaultTimeout(PATIENCE_MS);
  return context;
}

/**
 * Somebody's Linux machine with Ostrel on it, in a temporary folder. It has no keychain; its browser lets the test look
 * into the windows, and its xdg-open notes what it is asked to open.
 */
export class Machine {
  readonly home = fs.mkdtempSync(path.join(tmpdir(), "ostrel-desktop-"));
  readonly userData = path.join(this.home, "data");
  /** On a new profile the browser runs once without a window; the one to attach to is asked for one. */
  private readonly windowAsked = path.join(this.home, "window-asked");
  private readonly portFile = path.join(this.userData, "browser", "DevToolsActivePort");
  /** The installed one, which lets itself be attached to. */
  readonly browser: string;
  readonly env: NodeJS.ProcessEnv;
  private readonly started: ChildProcess[] = [];

  constructor(display: Display, env: NodeJS.ProcessEnv = {}) {
    this.browser = this.program(
      "browser",
      `case "$*" in *--remote-debugging-pipe*--app=*) rm -f "${this.portFile}" ;; esac\ncase "$*" in *--app=*) : > "${this.windowAsked}" ;; esac\nexec "${installedBrowser().executablePath}" --remote-debugging-port=0 "$@"`,
    );
    this.env = {
      ...process.env,
      ...display.env,
      HOME: this.home,
      XDG_CONFIG_HOME: this.home,
      XDG_DATA_HOME: this.home,
      DBUS_SESSION_BUS_ADDRESS: "disabled:",
      PATH: `${path.join(this.home, "bin")}:${process.env.PATH}`,
      OSTREL_PORT: "0",
      OSTREL_BROWSER: this.browser,
      ...env,
    };
    this.program("xdg-open", `echo "$1" >> "${this.home}/opened"`);
    this.program("xdg-mime", "true");
  }

  program(name: string, line: string): string {
    return this.file(path.join("bin", name), `#!/bin/sh\n${line}\n`, 0o755);
  }

  file(name: string, content: string | Uint8Array, mode?: number): string {
    const file = path.join(this.home, name);
    fs.mkdirSync(path.dirname(file), { recursive: true });
    fs.writeFileSync(file, content, { mode });
    return file;
  }

  /** With a backend's addresses among these values, the shell starts no backend of its own. */
  configure(values: Partial<Config>): void {
    this.env.CONFIG_PATH = this.file("config.json", JSON.stringify(configFileOf(values)));
  }

  get openedExternally(): readonly string[] {
    return readLines(path.join(this.home, "opened"));
  }

  get log(): string {
    return readLines(path.join(this.userData, "shell.log")).join("\n");
  }

  /** Shells, backends and every process of the browser: all name the data folder on their command line. */
  get processes(): readonly string[] {
    const commandOf = (id: string) => {
      try {
        return fs.readFileSync(`/proc/${id}/cmdline`, "utf8");
      } catch {
        return "";
      }
    };
    return fs.readdirSync("/proc").filter((id) => /^\d+$/.test(id) && commandOf(id).includes(this.userData));
  }

  /** As `npm start` does. */
  run(...args: readonly string[]) {
    const child = spawn(process.execPath, [startScript, "--user-data-path", this.userData, ...args], { env: this.env });
    this.started.push(child);
    let output = "";
    for (const stream of [child.stdout, child.stderr]) stream.on("data", (chunk) => (output += chunk));
    return { child, output: () => output, ended: once(child, "close").then(([status]) => status as number | null) };
  }

  async start(...args: readonly string[]): Promise<Running> {
    for (const file of [this.portFile, this.windowAsked]) fs.rmSync(file, { force: true });
    const shell = this.run(...args);
    const port = await until(async () => {
      if (shell.child.exitCode !== null) throw new Error(`Ostrel ended while it started:\n${shell.output()}`);
      const [port] = fs.existsSync(this.windowAsked) ? readLines(this.portFile) : [];
      // While a window goes to its first page, attaching to it can fail for good.
      const addresses = port ? await addressesAt(port).catch(() => []) : [];
      return addresses.some((url) => url.startsWith(`${PAGE_ORIGIN}/`)) && port;
    });
    return new Running(shell, port, await attach(port));
  }

  async remove(): Promise<void> {
    for (const child of this.started) child.kill("SIGKILL");
    await until(() => this.processes.length === 0);
    fs.rmSync(this.home, { recursive: true, force: true, maxRetries: 5 });
  }
}

export class Running {
  constructor(
    readonly shell: ReturnType<Machine["run"]>,
    private readonly port: string,
    public context: BrowserContext,
  ) {}

  /** The window whose path begins so, once it has loaded. */
  async window(pathStart: string): Promise<Page> {
    const isMeant = (url: string) => url.startsWith(PAGE_ORIGIN + pathStart);
    const find = () => this.context.pages().find((open) => isMeant(open.url()));
    const addresses = () => addressesAt(this.port);
    const attachAnew = async () => {
      await until(async () => (await addresses()).some(isMeant));
      this.context = await attach(this.port);
      return until(find);
    };
    const isAttached = this.context.browser()?.isConnected();
    // On a busy machine the test tool overlooks a new window now and then.
    const found = isAttached ? vi.waitUntil(find, { timeout: PATIENCE_MS / 4 }).catch(attachAnew) : attachAnew();
    const page = await found.catch(async (cause) => {
      const open = await addresses().catch(String);
      throw new Error(`No window at "${pathStart}" among "${open}":\n${this.shell.output()}`, { cause });
    });
    await page.waitForLoadState();
    return page;
  }

  /** Attached, the test tool holds each new window back until it has looked into it, and on a busy machine for good. */
  async letGo(): Promise<void> {
    await this.context.browser()?.close();
  }

  /** As Ctrl+C or the system's shutdown does; gives the exit status. */
  quit(signal: NodeJS.Signals = "SIGTERM"): Promise<number | null> {
    this.shell.child.kill(signal);
    return this.shell.ended;
  }
}

/** Where the page's window stands; with `moveTo`, after it has been moved as a person would. */
export async function windowBounds(page: Page, moveTo?: WindowBounds): Promise<WindowBounds> {
  const session = await page.context().newCDPSession(page);
  if (moveTo) {
    const { windowId } = await session.send("Browser.getWindowForTarget");
    const { x: left, y: top, width, height } = moveTo;
    await session.send("Browser.setWindowBounds", { windowId, bounds: { left, top, width, height } });
  }
  const { left: x = 0, top: y = 0, width = 0, height = 0 } = (await session.send("Browser.getWindowForTarget")).bounds;
  await session.detach();
  return { x, y, width, height };
}

/** As the page's own code talks to the shell. */
export function tellShell(page: Page, ...message: readonly unknown[]): Promise<void> {
  return page.evaluate((text) => window["ostrel-ipc"]?.["send-to-shell"](text), JSON.stringify(message));
}

export function askShell(page: Page, kind: string): Promise<string | undefined> {
  return page.evaluate((text) => window["ostrel-ipc"]?.["invoke-from-shell"](text), JSON.stringify([kind]));
}

/** For a button that closes its window, which may be gone before the browser has confirmed the click. */
export async function clickToClose(button: Locator): Promise<void> {
  await button.waitFor();
  await button.click({ noWaitAfter: true }).catch((error) => {
    if (!/has been closed/.test(String(error))) throw error;
  });
}
