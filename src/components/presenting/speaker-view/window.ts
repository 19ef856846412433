import { schemeCss } from "components/kit/theme/core";

const NAME = "ostrel-studio";
const FEATURES = "width=1000,height=600";
const HIDDEN = "sv-hidden";
const PAGE_ID = "speaker-view-page";

export interface SpeakerWindow {
  readonly popup: Window;
  /** The element to draw into. */
  readonly page: HTMLElement | null;
}

/** The application's own sheets; those of themes and fonts each window gets from the views drawn in it. */
const SHEETS = "link[rel=stylesheet]:not([href*='?family=']), style[data-vite-dev-id]";

/** Copies the page's style sheets, also those of areas that come later; resolves when the first ones are in force. */
function mirrorSheets(popup: Window): Promise<unknown> {
  const copied = new WeakSet<Element>();
  function copy(sheet: Element): Promise<unknown> {
    copied.add(sheet);
    const twin = popup.document.importNode(sheet, true);
    if (!(sheet instanceof HTMLLinkElement)) return Promise.resolve(popup.document.head.append(twin));
    twin.setAttribute("href", sheet.href);
    popup.document.head.append(twin);
    return new Promise((settle) => Object.assign(twin, { onload: settle, onerror: settle }));
  }
  const copyNew = () => [...document.querySelectorAll(SHEETS)].filter((sheet) => !copied.has(sheet)).map(copy);
  const observer = new MutationObserver(() => (popup.closed ? observer.disconnect() : copyNew()));
  observer.observe(document.head, { childList: true });
  return Promise.all(copyNew());
}

/** An empty window that this page draws into; nothing when the browser blocks it. */
export function openSpeakerWindow(): SpeakerWindow | undefined {
  const popup = window.open("", NAME, FEATURES);
  if (!popup) return undefined;
  // Only writing gives it a doctype; without one, slides would be laid out by other rules than in the player.
  popup.document.open();
  popup.document.write(
    `<!doctype html><html lang="en" dir="ltr" data-theme="pro"><head><meta charset="utf-8">` +
      `<style>.${HIDDEN}{display: none;}${schemeCss("pro")}</style></head>` +
      `<body class="${HIDDEN}"><div id="${PAGE_ID}"></div><div id="modals"></div></body></html>`,
  );
  popup.document.close();
  void mirrorSheets(popup).then(() => popup.document?.body?.classList.remove(HIDDEN));
  return { popup, page: popup.document.getElementById(PAGE_ID) };
}
