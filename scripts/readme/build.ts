// Takes the README's pictures of the running application; they are kept in the repository.
// Run after "npm run build": npx tsx scripts/readme/build.ts
import { join, resolve } from "node:path";
import { demoWorkspaces } from "backend/seed/cast";
import { deckId } from "backend/seed/compose";
import type { Route } from "lib/router";
import sharp from "sharp";
import { startBackend } from "tests/support/backend";
import { launchBrowser, openWindow } from "tests/support/browser";
import { buildBackend } from "tests/support/build-backend";

const { workspaceId } = demoWorkspaces.vesper;
const documentId = deckId("season-two");
const pages: Readonly<Record<string, Route>> = {
  presentations: { name: "dashboard", params: { workspaceId } },
  editor: { name: "document", params: { workspaceId, documentId } },
};
/** Late fonts and pictures have come by then. */
const SETTLED_MS = 3000;

const { built, remove } = await buildBackend(resolve());
const backend = await startBackend({ built, webDir: resolve(process.env.OSTREL_WEB_DIR || "dist/web") });
const browser = await launchBrowser();
try {
  const app = await openWindow(browser, backend.url, { as: "mara", viewport: { width: 1440, height: 900 } });
  for (const [name, route] of Object.entries(pages)) {
    await app.navigate(route);
    await app.page.waitForLoadState("networkidle");
    await app.page.waitForTimeout(SETTLED_MS);
    await sharp(await app.page.screenshot())
      .webp({ quality: 88 })
      .toFile(join(import.meta.dirname, `${name}.webp`));
  }
} finally {
  await Promise.all([browser.close(), backend.stop()]);
  remove();
}
