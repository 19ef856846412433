import { schemeCss } from "components/kit/theme/core";

const NAME = "ostrel-studio";
const FEATURES = "width=1000,height=600";
const PAGE_ID = "speaker-view-page";

export interface SpeakerWindow {
  readonly popup: Window;
  /** The element to draw into. */
  readonly page: HTMLElement | null;
}

/** The application's own sheets; those of themes and fonts each window gets from the views drawn in it. */
const SHEETS = "link[rel=stylesheet]:not([href*='?family=']), style[data-vite-dev-id]";

/** Until its file has come, which without network is never, a sheet's rules as this page holds them stand in for it. */
function copyLink(link: HTMLLinkElement, into: Document): readonly Element[] {
  const twin = Object.assign(into.importNode(link), { href: link.href });
  const standIn = into.createElement("style");
  standIn.textContent = [...(link.sheet?.cssRules ?? [])].map(({ cssText }) => cssText).join("");
  twin.addEventListener("load", () => standIn.remove());
  return [standIn, twin];
}

/** Copies the page's style sheets, also those of areas that come later. */
function mirrorSheets(popup: Window): void {
  const copied = new WeakSet<Element>();
  function copyNew(): void {
    for (const sheet of document.querySelectorAll(SHEETS)) {
      if (copied.has(sheet)) continue;
      copied.add(sheet);
      const into = popup.document;
      into.head.append(...(sheet instanceof HTMLLinkElement ? copyLink(sheet, into) : [into.importNode(sheet, true)]));
    }
  }
  const observer = new MutationObserver(copyNew);
  observer.observe(document.head, { childList: true });
  // It would hold on to all that the closed window showed.
  popup.addEventListener("pagehide", () => observer.disconnect());
  copyNew();
}

/** An empty window that this page draws into; nothing when the browser blocks it. */
export function openSpeakerWindow(): SpeakerWindow | undefined {
  const popup = window.open("", NAME, FEATURES);
  if (!popup) return undefined;
  // Only writing gives it a doctype; without one, slides would be laid out by other rules than in the player.
  popup.document.open();
  popup.document.write(
    `<!doctype html><html lang="en" dir="ltr" data-theme="pro"><head><meta charset="utf-8">` +
      `<style>${schemeCss("pro")}</style></head>` +
      `<body><div id="${PAGE_ID}"></div><div id="modals"></div></body></html>`,
  );
  popup.document.close();
  mirrorSheets(popup);
  return { popup, page: popup.document.getElementById(PAGE_ID) };
}
