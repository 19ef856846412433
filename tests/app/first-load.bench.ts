import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import type { Route } from "lib/router";
import { text } from "playground/stories/slides/samples";
import type { Page } from "playwright-core";
import { createDeck } from "tests/editor/support";
import { seasonTwo } from "tests/presenting/support";
import { demoWorkspaces } from "tests/support/backend";
import { AppWindow, builtPage, setUpOstrel } from "tests/support/browser";
import type { Manifest } from "vite";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

const read = (path: string) => readFileSync(join(builtPage(), path));
const kilobytes = (paths: Iterable<string>) =>
  Math.round([...paths].reduce((sum, path) => sum + gzipSync(read(path)).length, 0) / 1000);

/** A script that only passes on what others export has no map. */
const sourcesOf = (path: string): readonly string[] =>
  existsSync(join(builtPage(), `${path}.map`)) ? JSON.parse(read(`${path}.map`).toString()).sources : [];

/** The scripts of the page and of an area, with all that they import before they run. */
function scriptsOf(area: string): ReadonlySet<string> {
  const manifest: Manifest = JSON.parse(read(".vite/manifest.json").toString());
  // The script of an area that others import too is listed under its own name, not under its source.
  const source = `src/modules/areas/${area}.ts`;
  const own = source in manifest ? [source] : Object.keys(manifest).filter((key) => manifest[key]?.name === area);
  const keys = new Set(["index.html", ...own]);
  for (const key of keys) for (const imported of manifest[key]?.imports ?? []) keys.add(imported);
  return new Set([...keys].flatMap((key) => manifest[key]?.file ?? []));
}

/** Every other script is held back: what is counted has to be enough for a page that can be used. */
async function openWithOnly(scripts: ReadonlySet<string>, route: Route, as?: "mira"): Promise<Page> {
  const { context } = await ostrel.open({ as });
  const app = new AppWindow(await context.newPage(), ostrel.backend.url);
  await app.page.route(/\/assets\/.*\.js$/, async (call) => {
    if (scripts.has(new URL(call.request().url()).pathname.replace(/.*\/(?=assets\/)/, ""))) await call.continue();
  });
  await app.goto(route);
  return app.page;
}

async function check(page: Page, what: string, scripts: ReadonlySet<string>, limit: number): Promise<void> {
  // Their drawings come in two parts, of which this page has one.
  expect(
    await page.locator(".svg-icon:has(svg:empty)").evaluateAll((icons) => icons.map((icon) => icon.className)),
  ).toEqual([]);
  console.log(`Script for ${what}: ${kilobytes(scripts)} kB gzipped in ${scripts.size} files (limit ${limit})`);
  expect(kilobytes(scripts)).toBeLessThanOrEqual(limit);
}

it("the dashboard lists its presentations with 300 kB of script", async () => {
  const scripts = scriptsOf("dashboard");
  const { workspaceId } = demoWorkspaces.vesper;
  const page = await openWithOnly(scripts, { name: "dashboard", params: { workspaceId } }, "mira");
  await page.getByTestId("presentation-card").first().waitFor();
  await check(page, "the dashboard", scripts, 300);
});

it("a slide can be edited with 500 kB of script", async () => {
  const scripts = scriptsOf("editor");
  const { route } = await createDeck(ostrel, [text("paragraph", [200, 200, 600, 100], "Hello")]);
  const page = await openWithOnly(scripts, route, "mira");
  const block = page.locator("#read-layer").getByText("Hello");
  await block.waitFor();
  await page.keyboard.press("Control+a");
  await page.keyboard.press("Delete");
  await block.waitFor({ state: "detached" });
  await check(page, "the editor", scripts, 500);
});

it.for(["public-document", "public-player"] as const)(
  "a link to the %s shows its first slide with 350 kB of script, and nothing of editor or dashboard",
  async (name) => {
    const scripts = scriptsOf("presenting");
    const page = await openWithOnly(scripts, { name, params: { documentId: seasonTwo } });
    await page.getByTestId("current-slide").waitFor();
    const sources = [...scripts].flatMap(sourcesOf);
    expect(sources.filter((source) => /components\/(editor|dashboard)\/|prosemirror/.test(source))).toEqual([]);
    await check(page, name, scripts, 350);
  },
);
