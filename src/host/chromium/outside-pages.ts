import type { Browser } from "host/chromium/browser";
import type { Page } from "host/chromium/pages";

/**
 * Shows the address in an ordinary window of the host's browser, for systems that have no browser of their own or
 * wouldn't hand the application's links back. Such a link, the end of a sign-in above all, goes to `onLink`.
 */
export async function showOutsidePage(
  { pages, session: browserSession }: Browser,
  url: string,
  { scheme, onLink }: { readonly scheme: string; onLink(url: string): void },
): Promise<void> {
  async function watch(page: Page) {
    const stop = pages.on("opened", (popup) => {
      // One that is closed at once needs no watching.
      if (popup.openerId === page.targetId) watch(popup).catch(() => {});
    });
    page.closed.then(stop);
    const session = await page.session();
    session.on("Network.requestWillBeSent", ({ request }) => {
      if (!request.url.startsWith(`${scheme}:`)) return;
      onLink(request.url);
      page.close().catch(() => {});
    });
    await session.send("Network.enable");
    return session;
  }
  const { targetId } = await browserSession.send("Target.createTarget", { url: "about:blank" });
  const session = await watch(await pages.find((page) => page.targetId === targetId));
  // An address that can't be reached shows the browser's own page about it.
  await session.send("Page.navigate", { url });
}
