import { readFileSync } from "node:fs";
import { join } from "node:path";
import { brotliCompressSync, gzipSync } from "node:zlib";
import { demoWorkspaces } from "tests/support/backend";
import { AppWindow, builtPage, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import type { Manifest } from "vite";
import { expect, it } from "vitest";

const LIMIT_KB = 300;
const ostrel = setUpOstrel();

const read = (path: string) => readFileSync(join(builtPage(), path));
const kilobytes = (paths: Iterable<string>, compress: (bytes: Buffer) => Buffer = gzipSync) =>
  Math.round([...paths].reduce((sum, path) => sum + compress(read(path)).length, 0) / 1000);

/** The scripts of the page and of the dashboard, with all that they import before they run. */
function entryScripts(): ReadonlySet<string> {
  const manifest: Manifest = JSON.parse(read(".vite/manifest.json").toString());
  const keys = new Set(["index.html", "src/modules/areas/dashboard.ts"]);
  for (const key of keys) for (const imported of manifest[key]?.imports ?? []) keys.add(imported);
  return new Set([...keys].flatMap((key) => manifest[key]?.file ?? []));
}

it("the signed-in page's first load stays under 300 kB of compressed script", async () => {
  const first = entryScripts();
  const later = new Set<string>();
  await (await Writer.signIn(ostrel.backend, "mara")).createDeck();
  const { context } = await ostrel.open({ as: "mara" });
  const app = new AppWindow(await context.newPage(), ostrel.backend.url);

  // Every other script is held back: what is counted has to be enough for a page that can be used.
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  await app.page.route(/\/assets\/.*\.js$/, async (call) => {
    const path = new URL(call.request().url()).pathname.replace(/.*\/(?=assets\/)/, "");
    if (!first.has(path)) later.add(path);
    await (first.has(path) || released);
    await call.continue();
  });
  await app.goto({ name: "dashboard", params: { workspaceId: demoWorkspaces.vesper.workspaceId } });
  await app.page.getByTestId("presentation-card").first().waitFor();
  release();
  await app.page.getByTestId("presentation-card").locator(".slide").first().waitFor();
  await app.page.waitForLoadState("networkidle");

  const all = [...first, ...later];
  const parts = [...later].filter((path) => kilobytes([path]) > 1).map((path) => `${path} ${kilobytes([path])}`);
  console.log(
    [
      "Script that a signed-in person's dashboard fetches, before any click or key:",
      `  until the presentations are listed and can be opened: ${kilobytes(first)} kB gzipped (limit ${LIMIT_KB})`,
      `  afterwards, for thumbnails, realtime and flags: ${kilobytes(later)} kB gzipped (${parts.join(", ")})`,
      `  together: ${kilobytes(all)} kB gzipped, ${kilobytes(all, brotliCompressSync)} kB with Brotli`,
    ].join("\n"),
  );
  expect(kilobytes(first)).toBeLessThan(LIMIT_KB);
  expect(all.filter((path) => /segment|braze|bugsnag|hls|export-page|playbook/.test(path))).toEqual([]);
});
