import { readFileSync } from "node:fs";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { demoWorkspaces } from "tests/support/backend";
import { builtPage, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import type { Manifest } from "vite";
import { expect, it } from "vitest";

const LIMIT_KB = 300;
const ostrel = setUpOstrel();

const read = (path: string) => readFileSync(join(builtPage(), path));
const kilobytes = (paths: Iterable<string>) =>
  Math.round([...paths].reduce((sum, path) => sum + gzipSync(read(path)).length, 0) / 1000);

/** The page's script, with all that it imports before it runs. */
function entryScripts(): ReadonlySet<string> {
  const manifest: Manifest = JSON.parse(read(".vite/manifest.json").toString());
  const keys = new Set(["index.html"]);
  for (const key of keys) for (const imported of manifest[key]?.imports ?? []) keys.add(imported);
  return new Set([...keys].flatMap((key) => manifest[key]?.file ?? []));
}

it("the signed-in page's first load stays under 300 kB of compressed script", async () => {
  const first = entryScripts();
  const later = new Set<string>();
  await (await Writer.signIn(ostrel.backend, "mara")).createDeck();
  const app = await ostrel.open({ as: "mara" });

  // Every other script is held back: what is counted has to be enough for a page that can be used.
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  await app.page.route(/\/assets\/.*\.js$/, async (call) => {
    const path = call
      .request()
      .url()
      .replace(/.*\/(?=assets\/)/, "");
    if (!first.has(path)) later.add(path);
    await (first.has(path) || released);
    await call.continue();
  });
  await app.goto({ name: "dashboard", params: { workspaceId: demoWorkspaces.vesper.workspaceId } });
  await app.page.locator('[data-test-id="presentation-card"]').first().waitFor();
  release();
  await app.page.waitForLoadState("networkidle");

  console.log(`First load, until the presentations are listed: ${kilobytes(first)} kB of script, gzipped.`);
  console.log(`Afterwards, for thumbnails, realtime, flags and usage: ${kilobytes(later)} kB in ${later.size} files.`);
  expect(kilobytes(first)).toBeLessThan(LIMIT_KB);
});
