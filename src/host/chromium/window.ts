/*
 * Keeps a window of the application alive over browser pages that come and go. Opening joins a
 * page, its link and its placement into one shared value, which is emptied when the page closes;
 * the window then either counts as hidden or is given up by its owner. Work on the page runs
 * through a single promise chain, and does nothing when its turn comes without a page. In the
 * other direction, page messages go to the owner, and changes of state become events.
 */
import { randomUUID } from "node:crypto";
import type { Browser } from "host/chromium/browser";
import { linkPage, type PageLink, type Sender } from "host/chromium/page-link";
import { deliveryScript, type FromPage } from "host/chromium/page-scripts";
import type { Page } from "host/chromium/pages";
import {
  kindOf,
  listDisplays,
  type Placement,
  placed,
  type WindowState,
  watchPlacement,
} from "host/chromium/placement";
import { roleActions } from "host/chromium/roles";
import type * as Host from "host/types";
import { createEmitter } from "lib/async/emitter";
import { errorMessage } from "lib/error";
import { logger } from "lib/logging";
import { parseUrl } from "lib/net/url";

const log = logger("host/chromium/window");

/** What a window needs of the host that it belongs to. */
export interface WindowOwner {
  readonly browser: Browser;
  readonly origin: string;
  handleMessage(message: Host.BridgeMessage): Promise<string | void>;
  handleOpen(opener: ChromiumWindow, request: Host.OpenRequest): void;
  /**
   * Comes at most once for a window, as both ways to its end set isGone first and respect it.
   */
  forget(window: ChromiumWindow, how: "closed" | "destroyed"): void;
  quit(): void;
  isQuitting(): boolean;
}

type Shown = PageLink & { readonly placement: Placement };

/** A window outlives its page: while it is hidden it has none, and showing it makes a new one. */
export class ChromiumWindow implements Host.HostWindow {
  readonly id = randomUUID();
  /**
   * Follows the page's address and outlives the page, so that show can load it again.
   */
  url = "about:blank";
  bounds: Host.WindowBounds;
  private readonly events = createEmitter<Host.WindowEvents>();
  private shown?: Shown;
  private isGone = false;
  private loading?: string;
  /** What is asked of the window happens in order, also while its page is still being made. */
  private turn: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly owner: WindowOwner,
    private readonly options: Host.WindowOptions,
    readonly handlers: Host.WindowHandlers,
    readonly opener?: ChromiumWindow,
  ) {
    // No display is known yet, so a missing place becomes 0, 0 until open has asked for the
    // displays.
    this.bounds = placed(options.bounds, undefined);
  }

  /** Nothing while it is hidden. */
  get targetId(): string | undefined {
    return this.shown?.page.targetId;
  }

  /** Takes the page that the browser made for another page's `window.open`, or makes one. */
  async open(popup?: Page, wanted = this.options.bounds): Promise<void> {
    const { browser, origin } = this.owner;
    const page = popup ?? (await browser.openAppPage(kindOf(this.options)));
    const [link, placement, [display]] = await Promise.all([
      linkPage(
        page,
        { origin, config: this.options.config },
        { onMessage: (message, sender) => this.receive(message, sender), onAddress: (url) => (this.url = url) },
      ),
      watchPlacement(browser.session, page.targetId, this.options, {
        onBounds: (bounds) => (this.bounds = bounds),
        onState: (state, before) => this.tellState(state, before),
      }),
      listDisplays(browser.session),
    ]);
    this.shown = { ...link, placement };
    // Only now, so that pageClosed finds the placement that it has to stop, even if the page has
    // gone in the meantime.
    page.closed.then(() => this.pageClosed());
    // A page's questions are the person's, until quitting.
    link.session.on("Page.javascriptDialogOpening", () => {
      if (this.owner.isQuitting()) link.session.send("Page.handleJavaScriptDialog", { accept: true }).catch(() => {});
    });
    // Without a place, 900x600 on a display of 1600x1000 at 0, 0 lands at 350, 200. A window shown
    // again passes its last bounds, which have a place, and returns there.
    await placement.setBounds(placed(wanted, display));
  }

  /** Nothing may be shown before. */
  async scriptsInstalled(): Promise<void> {
    await this.shown?.installed;
  }

  /** For every request that would replace the top page. */
  mayNavigate(url: string): boolean {
    // What the host itself loads passes without asking the handler. A window without a handler may
    // go anywhere.
    return url === this.loading || (this.handlers.navigate?.(url) ?? true);
  }

  on: Host.HostWindow["on"] = (name, handler) => this.events.listen(name, handler);

  load(url: string): Promise<void> {
    return this.inTurn((shown) => this.navigate(shown, url));
  }

  send(text: string): void {
    this.run(deliveryScript({ kind: "notice", text }));
  }

  run(script: string): void {
    this.ask((shown) => shown.run(script));
  }

  /**
   * A role without an action resolves and does nothing.
   */
  perform(role: Host.MenuRole): Promise<void> {
    const { browser, quit } = this.owner;
    return this.inTurn((shown) =>
      roleActions[role]?.({
        ...shown,
        targetId: shown.page.targetId,
        window: this,
        browserSession: browser.session,
        quit,
      }),
    );
  }

  setBounds(bounds: Host.WindowBounds): Promise<void> {
    return this.inTurn(({ placement }) => placement.setBounds(bounds));
  }

  /**
   * Joins the chain itself, because inTurn would skip the work without a page. Whatever is asked
   * afterwards waits for the new page.
   */
  show(): void {
    const reopening = this.turn.then(async () => {
      if (this.shown || this.isGone) return;
      // Taken before open, during which the new page can report an address of its own.
      const { url } = this;
      await this.open(undefined, this.bounds);
      // The page may have closed again while it was being set up.
      if (this.shown) await this.navigate(this.shown, url);
      this.events.trigger("shown");
    });
    // A failure ends here, or everything later in the chain would be skipped.
    this.turn = reopening.catch((error) => log.error("A window could not be shown again:", error));
  }

  focus(): void {
    this.show();
    this.ask(async ({ placement, session }) => {
      await placement.restore();
      await session.send("Page.bringToFront");
    });
  }

  minimize(): void {
    this.ask(({ placement }) => placement.setState("minimized"));
  }

  setMaximized(maximized: boolean): void {
    this.ask(({ placement }) => placement.setState(maximized ? "maximized" : "normal"));
  }

  leaveFullScreen(): void {
    this.ask(({ placement }) => placement.leaveFullScreen());
  }

  close(): void {
    this.ask(async ({ placement, session }) => {
      // The last regular look may miss a recent move, and these bounds are the ones used when the
      // window is shown again.
      await placement.look();
      // Lets the page's beforeunload handler run, so the person may still keep the window.
      await session.send("Page.close");
    });
  }

  async destroy(): Promise<void> {
    if (this.isGone) return;
    // Set before waiting: pageClosed then neither asks the close handler nor triggers "closed",
    // and a show still in the queue makes no page.
    this.isGone = true;
    await this.inTurn(({ page }) => page.close());
    this.owner.forget(this, "destroyed");
  }

  /**
   * Whether there is a page is checked when the turn comes, not when the action is queued. The
   * caller gets a failure, while the chain goes on without it. An action must not wait for another
   * inTurn of the same window, which could start only after it.
   */
  private inTurn(action: (shown: Shown) => unknown): Promise<void> {
    const done = this.turn.then(async () => {
      if (this.shown) await action(this.shown);
    });
    this.turn = done.catch(() => {});
    return done;
  }

  private ask(action: (shown: Shown) => unknown): void {
    this.inTurn(action).catch((error) => {
      // A page that closes rejects what it was still asked, so failures without a page aren't
      // worth a warning.
      if (this.shown) log.warn("A window didn't do what it was asked:", errorMessage(error));
    });
  }

  private async navigate({ session }: Shown, url: string): Promise<void> {
    // Noted before the request goes out, in normalised form, because mayNavigate compares it with
    // the address of that request.
    this.loading = parseUrl(url)?.href;
    const { errorText } = await session.send("Page.navigate", { url });
    // A failed load comes as an ordinary answer with this text, not as a rejection.
    if (errorText) throw new Error(`${url} could not be loaded: ${errorText}`);
    // Else going back would lead to the empty page with which every window begins.
    await session.send("Page.resetNavigationHistory").catch(() => {});
  }

  private receive(message: FromPage, { origin, isTopPage, reply }: Sender): void {
    if (message.kind === "open") {
      this.owner.handleOpen(this, { url: message.url, frameName: message.frameName, byTopPage: isTopPage });
    } else if (message.kind === "navigate") {
      // Embedded frames can't move the window. The navigation takes its turn behind what was asked
      // earlier.
      if (isTopPage && this.mayNavigate(message.url)) this.ask((shown) => this.navigate(shown, message.url));
    } else if (this.options.config) {
      const { text, requestId } = message;
      // A window that its opener fills has the opener's origin, but no address.
      const url = parseUrl(this.url)?.origin === origin ? this.url : origin;
      // Without a requestId the page expects no reply, so a failure can only be logged.
      const answered = requestId !== undefined;
      this.owner.handleMessage({ window: this, text, answered, url, byTopPage: isTopPage }).then(
        (answer) => answered && reply({ kind: "answer", requestId, text: answer ?? "" }),
        (error) => (answered ? reply({ kind: "failure", requestId, text: errorMessage(error) }) : log.error(error)),
      );
    }
  }

  private tellState(state: WindowState, before: WindowState): void {
    // True on entering and on leaving, so one change can trigger two events: from maximized to
    // fullscreen gives "full-screen" with true and "maximized" with false.
    const changed = (name: WindowState) => state === name || before === name;
    if (changed("minimized")) this.events.trigger(state === "minimized" ? "hidden" : "shown");
    if (changed("fullscreen")) this.events.trigger("full-screen", state === "fullscreen");
    if (changed("maximized")) this.events.trigger("maximized", state === "maximized");
  }

  private pageClosed(): void {
    this.shown?.placement.stop();
    this.shown = undefined;
    if (this.isGone) return;
    // A hidden window keeps its address and bounds for the next show; any other answer, or no
    // handler, ends it for good.
    if (this.handlers.close?.() === "hide") this.events.trigger("hidden");
    else {
      this.isGone = true;
      this.events.trigger("closed");
      this.owner.forget(this, "closed");
    }
  }
}
