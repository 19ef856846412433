import type { Connection, Session } from "host/chromium/protocol";
import { createEmitter, type Listen } from "lib/async/emitter";
import { timeout } from "lib/async/promise";

/** What one of the browser's windows or tabs shows. */
export interface Page {
  readonly targetId: string;
  readonly url: string;
  /** The page that opened it, and the frame in that. */
  readonly openerId?: string;
  readonly openerFrameId?: string;
  /** Resolves when it is gone. */
  readonly closed: Promise<void>;
  readonly session: () => Promise<Session>;
  /** Without asking the page. */
  close(): Promise<void>;
}

export interface Pages {
  all(): readonly Page[];
  /** The first that fits, now or later. */
  find(fits: (page: Page) => boolean): Promise<Page>;
  /** A page is told once it has an address; one whose first address is refused never has. */
  readonly on: Listen<{ opened: [page: Page] }>;
}

const FIND_TIMEOUT_MS = 60_000;

export async function watchPages({ browser, attach }: Connection): Promise<Pages> {
  const events = createEmitter<{ opened: [page: Page] }>();
  const pages = new Map<string, { readonly page: Page & { url: string }; readonly onClosed: () => void }>();

  function note({ targetInfo }: { targetInfo: Omit<Page, "closed" | "session" | "close"> & { type: string } }): void {
    const { targetId, type, url, openerId, openerFrameId } = targetInfo;
    const known = pages.get(targetId);
    if (known) known.page.url = url;
    if (known || type !== "page" || url === "") return;
    let onClosed = () => {};
    const closed = new Promise<void>((resolve) => {
      onClosed = resolve;
    });
    let attached: Promise<Session> | undefined;
    const session = () => {
      attached ??= attach(targetId);
      return attached;
    };
    const close = async () => {
      await browser.send("Target.closeTarget", { targetId });
      await closed;
    };
    const page = { targetId, url, openerId, openerFrameId, closed, session, close };
    pages.set(targetId, { page, onClosed });
    events.trigger("opened", page);
  }

  browser.on("Target.targetCreated", note);
  browser.on("Target.targetInfoChanged", note);
  browser.on("Target.targetDestroyed", ({ targetId }) => {
    pages.get(targetId)?.onClosed();
    pages.delete(targetId);
  });
  await browser.send("Target.setDiscoverTargets", { discover: true });

  const all = () => [...pages.values()].map(({ page }) => page);
  function find(fits: (page: Page) => boolean): Promise<Page> {
    const open = all().find(fits);
    if (open) return Promise.resolve(open);
    let stop = () => {};
    const found = new Promise<Page>((resolve) => {
      stop = events.listen("opened", (page) => fits(page) && resolve(page));
    });
    return timeout(found, FIND_TIMEOUT_MS).finally(stop);
  }
  return { all, find, on: events.listen };
}
