/*
 * Stands in for a real window by keeping its state in plain fields. Calls from the shell change
 * those fields or add to `sent` and `performed`, and some trigger window events; the page's
 * methods go through the handlers or the owner, as a real page's acts would. The owner keeps the
 * list of windows, so closing, destroying and opening from a page all end there.
 */
import { randomUUID } from "node:crypto";
import type * as Host from "host/types";
import { createEmitter } from "lib/async/emitter";

export interface MemoryOwner {
  add(options: Host.WindowOptions, handlers: Host.WindowHandlers): MemoryWindow;
  forget(window: MemoryWindow, how: "closed" | "destroyed"): void;
  handleMessage(message: Host.BridgeMessage): Promise<string> | undefined;
}

/** A window that only notes what is done to it. The methods named "page…" act as its page. */
export class MemoryWindow implements Host.HostWindow {
  readonly id = randomUUID();
  readonly events = createEmitter<Host.WindowEvents>();
  /** What the shell has sent to the page, and the roles that it had performed. */
  readonly sent: string[] = [];
  readonly performed: Host.MenuRole[] = [];
  url = "about:blank";
  bounds: Host.WindowBounds;
  state: "normal" | "focused" | "minimized" | "maximized" | "hidden" = "normal";
  hasTextFocus = false;
  rightClickItems?: (target: Host.RightClickTarget) => readonly Host.HostMenuItem[];

  constructor(
    private readonly owner: MemoryOwner,
    readonly options: Host.WindowOptions,
    private readonly handlers: Host.WindowHandlers,
  ) {
    // Bounds without a position start at the corner: 800 by 600 becomes x 0, y 0, width 800,
    // height 600.
    this.bounds = { x: 0, y: 0, ...options.bounds };
  }

  on: Host.HostWindow["on"] = (name, handler) => this.events.listen(name, handler);

  /**
   * Unlike `pageNavigates`, this doesn't ask the `navigate` handler.
   */
  async load(url: string): Promise<void> {
    this.url = url;
  }

  send(text: string): void {
    this.sent.push(text);
  }

  async perform(role: Host.MenuRole): Promise<void> {
    this.performed.push(role);
  }

  async setBounds(bounds: Host.WindowBounds): Promise<void> {
    this.bounds = bounds;
  }

  show(): void {
    // A minimized window stays minimized here, and "shown" isn't triggered; `focus` is what brings
    // it back.
    if (this.state !== "hidden") return;
    this.state = "normal";
    this.events.trigger("shown");
  }

  focus(): void {
    this.show();
    this.state = "focused";
  }

  minimize(): void {
    this.state = "minimized";
  }

  setMaximized(maximized: boolean): void {
    this.state = maximized ? "maximized" : "normal";
    this.events.trigger("maximized", maximized);
  }

  leaveFullScreen(): void {
    this.events.trigger("full-screen", false);
  }

  close(): void {
    // Without a handler the window closes. Listeners of "closed" run before the owner forgets the
    // window, so they still find it in the list, and "window-all-closed" comes after them.
    if (this.handlers.close?.() === "hide") {
      this.state = "hidden";
      this.events.trigger("hidden");
    } else {
      this.events.trigger("closed");
      this.owner.forget(this, "closed");
    }
  }

  /**
   * Asks no handler and triggers no "closed".
   */
  async destroy(): Promise<void> {
    this.owner.forget(this, "destroyed");
  }

  /** As its top page, unless `from` says otherwise. Gives the answer to a request. */
  async pageSends(text: string, from: Partial<Host.BridgeMessage> = {}): Promise<string | undefined> {
    // `from` comes last and so overrides any default. With `answered: true` a missing answer is an
    // error; otherwise it is just undefined.
    const message = { window: this, text, answered: false, url: this.url, byTopPage: true, ...from };
    const answer = this.owner.handleMessage(message);
    if (message.answered && !answer) throw new Error("The shell doesn't answer this page.");
    return answer;
  }

  pageNavigates(url: string): void {
    // Without a handler the page may go anywhere; a refusal leaves the address as it was.
    if (this.handlers.navigate?.(url) ?? true) this.url = url;
  }

  /** The new window, if it was allowed. */
  pageOpens(request: Partial<Host.OpenRequest>): MemoryWindow | undefined {
    // Here a missing handler refuses, unlike in `pageNavigates`.
    const granted = this.handlers.open?.({ url: "", frameName: "", byTopPage: true, ...request });
    if (!granted) return undefined;
    const window = this.owner.add(granted.options, granted.handlers);
    // Set before `opened` runs, so that callback sees the new address. A request without one
    // leaves "about:blank".
    window.url = request.url || window.url;
    granted.opened?.(window);
    return window;
  }
}
