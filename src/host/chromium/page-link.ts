import { BINDING, deliveryScript, type FromPage, startScript, type ToPage } from "host/chromium/page-scripts";
import type { Page } from "host/chromium/pages";
import type { Session } from "host/chromium/protocol";
import type { ShellToAppConfig } from "lib/config";

/** The document from which something came. */
export interface Sender {
  readonly origin: string;
  readonly isTopPage: boolean;
  /** Reaches this very document, never one that has taken its place since. */
  reply(message: ToPage): void;
}

export interface PageListener {
  onMessage(message: FromPage, sender: Sender): void;
  onAddress(url: string): void;
}

/** The host's connection to one page. */
export interface PageLink {
  readonly page: Page;
  readonly session: Session;
  /** The page's scripts are in place. It takes until the page has a process: time enough to look for its first address. */
  readonly installed: Promise<unknown>;
  /** Runs in the top page, as soon as that is at the application's origin. */
  run(script: string): void;
}

function parse(payload: string): FromPage | undefined {
  try {
    return JSON.parse(payload) ?? undefined;
  } catch {
    return undefined;
  }
}

/** Installs the page's scripts. Who sent a message is taken from the browser, never from the message. */
export async function linkPage(
  page: Page,
  { origin, config }: { readonly origin: string; readonly config?: ShellToAppConfig },
  listener: PageListener,
): Promise<PageLink> {
  // Also the id of its top frame.
  const { targetId } = page;
  const session = await page.session();
  const senders = new Map<number, Sender>();
  const waiting: string[] = [];
  let ownTopContext: string | undefined;

  function evaluate(uniqueContextId: string, expression: string): void {
    // A document that has gone meanwhile needs nothing any more.
    session.send("Runtime.evaluate", { uniqueContextId, expression }).catch(() => {});
  }

  function run(script: string): void {
    if (ownTopContext) evaluate(ownTopContext, script);
    else waiting.push(script);
  }

  session.on("Runtime.executionContextCreated", ({ context }) => {
    if (!context.auxData?.isDefault) return;
    const isTopPage = context.auxData.frameId === targetId;
    if (isTopPage) ownTopContext = context.origin === origin ? context.uniqueId : undefined;
    // Whatever the protocol is asked now runs after the start script.
    if (ownTopContext) waiting.splice(0).forEach(run);
    senders.set(context.id, {
      origin: context.origin,
      isTopPage,
      reply: (message) => evaluate(context.uniqueId, deliveryScript(message)),
    });
  });
  session.on("Runtime.executionContextDestroyed", ({ executionContextId }) => senders.delete(executionContextId));
  session.on("Runtime.executionContextsCleared", () => {
    senders.clear();
    ownTopContext = undefined;
  });
  session.on("Runtime.bindingCalled", ({ executionContextId, payload }) => {
    const sender = senders.get(executionContextId);
    const message = parse(payload);
    if (sender && message) listener.onMessage(message, sender);
  });
  session.on("Page.frameNavigated", ({ frame }) => {
    if (frame.id === targetId) listener.onAddress(frame.url + (frame.urlFragment ?? ""));
  });
  session.on("Page.navigatedWithinDocument", ({ frameId, url }) => {
    if (frameId === targetId) listener.onAddress(url);
  });

  const source = startScript(origin, config);
  const installed = Promise.all([
    session.send("Page.enable"),
    session.send("Runtime.enable"),
    // That makes the browser note, for us alone, where each error was made. React makes some as it is read, and to find
    // their places the browser would read it a second time. Browsers that don't know this request work without it.
    session.send("Runtime.setMaxCallStackSizeToCapture", { size: 0 }).catch(() => {}),
    session.send("Runtime.addBinding", { name: BINDING }),
    session.send("Page.addScriptToEvaluateOnNewDocument", { source, runImmediately: true }),
  ]);
  // A page that is closed meanwhile needs none.
  installed.catch(() => {});
  return { page, session, installed, run };
}
