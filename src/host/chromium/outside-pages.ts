import type { Browser } from "host/chromium/browser";
import type { Page } from "playwright-core";

/**
 * Shows the address in an ordinary window of the host's browser, for systems that have no browser of their own or
 * wouldn't hand the application's links back. Such a link, the end of a sign-in above all, goes to `onLink`.
 */
export async function showOutsidePage(
  { context }: Browser,
  url: string,
  { scheme, onLink }: { readonly scheme: string; onLink(url: string): void },
): Promise<void> {
  function watch(page: Page): void {
    page.on("popup", watch);
    page.on("request", (request) => {
      if (!request.isNavigationRequest() || !request.url().startsWith(`${scheme}:`)) return;
      onLink(request.url());
      page.close().catch(() => {});
    });
  }
  const page = await context.newPage();
  watch(page);
  // An address that can't be reached shows the browser's own page about it.
  await page.goto(url, { waitUntil: "commit" }).catch(() => {});
}
