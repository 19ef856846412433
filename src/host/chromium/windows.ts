import type { Browser } from "host/chromium/browser";
import type { Page } from "host/chromium/pages";
import type { Session } from "host/chromium/protocol";
import { ChromiumWindow, type WindowOwner } from "host/chromium/window";
import type { OpenRequest, WindowHandlers, WindowOptions } from "host/types";
import { timeout } from "lib/async/promise";
import { logger } from "lib/logging";

const log = logger("host/chromium/windows");

export interface WindowsOptions extends Omit<WindowOwner, "handleOpen" | "forget"> {
  onAllClosed(): void;
  /** The browser opened a window of its own while the application shows none: its icon was clicked. */
  onActivate(): void;
}

/** The application's windows. Every other window of the browser is left alone, and has no bridge. */
export interface Windows {
  /** It closes with its opener. */
  create(options: WindowOptions, handlers: WindowHandlers, opener?: ChromiumWindow): Promise<ChromiumWindow>;
  shown(): readonly ChromiumWindow[];
  /** For every request that would fill a frame. */
  mayLoad(frameId: string, url: string): Promise<boolean>;
  isOwnFrame(frameId: string): boolean;
  /** Each as if the person closed it, so that pages save what they hold. */
  closeAll(): Promise<void>;
}

/** A page that hangs doesn't keep the application from quitting. */
const CLOSE_TIMEOUT_MS = 5000;

/** Nothing for a frame inside a page. */
async function windowInfo(session: Session, targetId: string) {
  const answer = await session.send("Target.getTargetInfo", { targetId }).catch(() => undefined);
  return answer?.targetInfo.type === "page" ? answer.targetInfo : undefined;
}

async function askedFrame(page: Page): Promise<{ frameName: string; width: number; height: number }> {
  const expression = "({ frameName: name, width: outerWidth, height: outerHeight })";
  const session = await page.session();
  return (await session.send("Runtime.evaluate", { expression, returnByValue: true })).result.value;
}

export function manageWindows(options: WindowsOptions): Windows {
  const { session, pages }: Browser = options.browser;
  const all = new Set<ChromiumWindow>();
  const shown = () => [...all].filter((window) => window.targetId);
  const byTarget = (targetId?: string) => shown().find((window) => window.targetId === targetId);
  const complain = (error: unknown) => log.error("A page's window could not be opened:", error);

  const owner: WindowOwner = {
    ...options,
    handleOpen: (opener, request) => void openFor(opener, request).catch(complain),
    forget(window, how) {
      all.delete(window);
      // A window that its opener fills, or that asks something for it, is dead without it.
      for (const other of all) if (other.opener === window) other.close();
      if (how === "closed" && all.size === 0) options.onAllClosed();
    },
  };

  async function add(window: ChromiumWindow, popup?: Page): Promise<ChromiumWindow> {
    all.add(window);
    try {
      await window.open(popup);
      return window;
    } catch (error) {
      all.delete(window);
      throw error;
    }
  }

  async function openFor(opener: ChromiumWindow, request: OpenRequest, popup?: Page): Promise<void> {
    const granted = opener.handlers.open?.(request);
    if (!granted) return popup?.close();
    const window = await add(new ChromiumWindow(owner, granted.options, granted.handlers, popup && opener), popup);
    granted.opened?.(window);
    if (!popup) await window.load(request.url);
  }

  /** `mayLoad` stops every window that is opened with an address, so this is its opener's: that has filled it already. */
  const addressAskedFor = (page: Page) => (page.url.startsWith(`${options.origin}/`) ? "" : page.url);

  /** The browser has made these already: empty windows that their opener fills. */
  async function adopt(page: Page): Promise<void> {
    const { url, openerId, openerFrameId } = page;
    const opener = byTarget(openerId);
    if (opener) {
      const byTopPage = openerFrameId === openerId;
      await openFor(opener, { ...(await askedFrame(page)), url: addressAskedFor(page), byTopPage }, page);
    } else if (shown().length === 0 && /^(chrome|edge):\/\/new-?tab/.test(url)) {
      options.onActivate();
      await page.close();
    }
  }

  pages.on("opened", (page) => adopt(page).catch((error) => pages.all().includes(page) && complain(error)));

  return {
    create: (...args) => add(new ChromiumWindow(owner, ...args)),
    shown,
    isOwnFrame: (frameId) => byTarget(frameId) !== undefined,

    async mayLoad(frameId, url) {
      if (options.browser.isWaitingPage(url)) return true;
      const window = byTarget(frameId);
      if (window) {
        await window.scriptsInstalled();
        return window.mayNavigate(url);
      }
      const info = await windowInfo(session, frameId);
      const opener = byTarget(info?.openerId);
      if (!info || !opener) return true;
      session.send("Target.closeTarget", { targetId: frameId }).catch(() => {});
      owner.handleOpen(opener, { url, frameName: "", byTopPage: info.openerFrameId === info.openerId });
      return false;
    },

    async closeAll() {
      const closing = shown().map((window) => {
        const closed = new Promise<void>((resolve) => window.on("closed", resolve));
        window.close();
        return timeout(closed, CLOSE_TIMEOUT_MS).catch(() => log.error("A window didn't close in time."));
      });
      await Promise.all(closing);
    },
  };
}
