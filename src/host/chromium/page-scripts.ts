// These functions run inside pages, as text: each may use nothing but its arguments and the page's globals.

import type { ShellToAppConfig } from "lib/config";

/** What a page's scripts tell the host. */
export type FromPage =
  | { readonly kind: "message"; readonly text: string; readonly requestId?: number }
  | { readonly kind: "open"; readonly url: string; readonly frameName: string }
  | { readonly kind: "navigate"; readonly url: string };

export type ToPage =
  | { readonly kind: "notice"; readonly text: string }
  | { readonly kind: "answer" | "failure"; readonly text: string; readonly requestId: number };

type Tell = (message: FromPage) => void;

/** The protocol's way out of a page, and ours into it. */
export const BINDING = "__ostrelToHost";
const RECEIVER = "__ostrelFromHost";

function attachPreload(tell: Tell, receiver: string, config: ShellToAppConfig): void {
  const handlers: ((text: string) => void)[] = [];
  const early: string[] = [];
  const requests = new Map<number, Record<"answer" | "failure", (text: string) => void>>();
  let lastId = 0;

  const bridge = {
    "send-to-shell": (text: string) => tell({ kind: "message", text }),
    "invoke-from-shell": (text: string) =>
      new Promise<string>((answer, reject) => {
        requests.set(++lastId, { answer, failure: (message) => reject(new Error(message)) });
        tell({ kind: "message", text, requestId: lastId });
      }),
    "on-shell-msg": (handler: (text: string) => void) => {
      handlers.push(handler);
      for (const text of early.splice(0)) handler(text);
    },
  };

  function receive(message: ToPage): void {
    if (message.kind === "notice") {
      if (handlers.length === 0) early.push(message.text);
      for (const handler of handlers) handler(message.text);
    } else {
      requests.get(message.requestId)?.[message.kind](message.text);
      requests.delete(message.requestId);
    }
  }

  const isolated = config["desktop-app-context-isolation"];
  Object.defineProperties(window, {
    "ostrel-ipc": { value: isolated ? Object.freeze(bridge) : bridge, writable: !isolated },
    "ostrel-shell-to-app-config": { value: config, writable: !isolated },
    [receiver]: { value: receive },
  });
}

/** Asks the host before the browser has shown a window for a link, and about addresses that make no request. */
function guardLinks(tell: Tell): void {
  const isNewWindow = (target: string) => !["_self", "_top", "_parent"].includes(target);
  const open = window.open.bind(window);
  window.open = (url = "", target = "_blank", features = "") => {
    if (url === "" || url === "about:blank" || !isNewWindow(target)) return open(url, target, features);
    tell({ kind: "open", url: new URL(url, document.baseURI).href, frameName: target });
    return null;
  };

  function onClick(event: MouseEvent): void {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement);
    if (!link?.href || link.hasAttribute("download") || event.defaultPrevented || event.button > 1) return;
    const asked = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey;
    if (!asked && !isNewWindow(link.target || "_self")) return;
    event.preventDefault();
    tell({ kind: "open", url: link.href, frameName: link.target });
  }
  /** Menus keep their clicks to themselves, but their links leave too. The one who stops a click may still prevent it. */
  function hearStopped(event: MouseEvent): void {
    event.stopPropagation = () => {
      Event.prototype.stopPropagation.call(event);
      queueMicrotask(() => onClick(event));
    };
  }
  for (const type of ["click", "auxclick"] as const) {
    window.addEventListener(type, hearStopped, true);
    window.addEventListener(type, onClick);
  }

  window.navigation?.addEventListener("navigate", (event) => {
    const { url, sameDocument } = event.destination;
    if (sameDocument || event.downloadRequest !== null || /^https?:/.test(url)) return;
    event.preventDefault();
    tell({ kind: "navigate", url });
  });
}

/** Keys and right clicks that the page leaves alone don't reach the browser's tabs, history, "Save as" and the like. */
function hideBrowserFeatures(isMac: boolean): void {
  function preventUnless<Type extends "keydown" | "contextmenu">(
    type: Type,
    isWanted: (event: WindowEventMap[Type], isInField: boolean) => boolean,
  ): void {
    const decide = (event: WindowEventMap[Type]) => {
      const [target] = event.composedPath();
      if (!isWanted(event, target instanceof Element && target.matches(":read-write"))) event.preventDefault();
    };
    // Added anew for each event, to come after the page's own listeners: they pass over what has been prevented.
    const goLast = () => {
      window.removeEventListener(type, decide);
      window.addEventListener(type, decide);
    };
    window.addEventListener(type, goLast, { capture: true });
  }

  preventUnless("keydown", ({ key, ctrlKey, metaKey, altKey, shiftKey }, isInField) => {
    if (/^F[137]$/.test(key)) return false;
    // It would open the browser's task manager.
    if (key === "Escape") return !shiftKey;
    if (altKey || !(isMac ? metaKey : ctrlKey)) return true;
    // Only macOS has an item in a menu that closes the window; elsewhere the key for a tab would end Ostrel. In the
    // field for finding, all the browser's keys would work again.
    const ofBrowser = shiftKey ? /^[abdgmnoptw]$/i : isMac ? /^[dfgnopsty]$/i : /^([dfghjnopstw]|F4)$/i;
    return !ofBrowser.test(key) && (isInField || !/^(u|Delete|Backspace)$/i.test(key));
  });
  // For text the browser's menu has the spelling and edit items.
  preventUnless("contextmenu", (_, isInField) => isInField || String(getSelection()).trim() !== "");
}

/** The window's icon is its page's, so the badge is drawn onto a copy of that. */
async function showBadge(badge: number | string | null, iconUrl: string): Promise<void> {
  const link = document.querySelector<HTMLLinkElement>("link[rel~=icon]");
  const canvas = Object.assign(document.createElement("canvas"), { width: 64, height: 64 });
  const pen = canvas.getContext("2d");
  if (!link || !pen) return;
  const draw = async (src: string, start: number) => {
    const image = Object.assign(new Image(), { src });
    await image.decode();
    pen.drawImage(image, start, start, 64 - start, 64 - start);
  };
  await draw(iconUrl, 0);
  if (typeof badge === "string") await draw(badge, 24);
  else if (badge) {
    pen.fillStyle = "#e84a40";
    pen.arc(44, 44, 20, 0, 2 * Math.PI);
    pen.fill();
    Object.assign(pen, { fillStyle: "white", font: "bold 26px sans-serif", textAlign: "center" });
    pen.fillText(badge > 9 ? "9+" : String(badge), 44, 53);
  }
  link.href = badge ? canvas.toDataURL() : iconUrl;
}

/** The TypeScript loader wraps named functions in `__name`, which pages don't have. */
const inPage = (body: string) => `(() => { const __name = (value) => value; ${body} })()`;
const json = JSON.stringify;

/** Runs before a page's own scripts. Only the top page at the application's origin gets anything. */
export function startScript(origin: string, config: ShellToAppConfig | undefined): string {
  return inPage(`
    const binding = window.${BINDING};
    delete window.${BINDING};
    if (window !== window.top || window.origin !== ${json(origin)}) return;
    const tell = (message) => binding(JSON.stringify(message));
    (${guardLinks})(tell);
    (${hideBrowserFeatures})(${process.platform === "darwin"});
    ${config ? `(${attachPreload})(tell, ${json(RECEIVER)}, ${json(config)});` : ""}`);
}

export function deliveryScript(message: ToPage): string {
  return `window.${RECEIVER}?.(${json(message)})`;
}

export function badgeScript(badge: number | string | undefined, iconUrl: string): string {
  return inPage(`return (${showBadge})(${json(badge ?? null)}, ${json(iconUrl)});`);
}
