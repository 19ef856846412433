import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { DrawnSlide, SlideOptions } from "components/slides/slide/views";
import { isFile } from "lib/system/files/node";
import type { Browser, Page, Route } from "playwright-core";
import sharp from "sharp";
import { launchBrowser, PATIENCE_MS } from "tests/support/browser";
import { build } from "vite";
import { afterAll, beforeAll, beforeEach } from "vitest";

export const stageOrigin = "http://localhost:7001";

export type Rgb = readonly [red: number, green: number, blue: number];

async function buildStage(outDir: string): Promise<void> {
  await build({
    configFile: false,
    root: import.meta.dirname,
    publicDir: join(process.cwd(), "resources/public"),
    logLevel: "silent",
    resolve: { tsconfigPaths: true },
    define: { "process.env.NODE_ENV": '"production"' },
    oxc: { jsx: { development: false } },
    build: { outDir, emptyOutDir: true, minify: false, assetsInlineLimit: 0, reportCompressedSize: false },
  });
}

/** A page that draws slides, in a browser without network: every address that it asks for is noted. */
export class Stage {
  /** Of everything but the page's own files. */
  readonly requests: string[] = [];
  readonly consoleErrors: string[] = [];
  readonly page: Page;

  constructor(page: Page) {
    this.page = page;
    page.on("pageerror", (error) => this.consoleErrors.push(String(error)));
    page.on(
      "console",
      (message) => ["error", "warning"].includes(message.type()) && this.consoleErrors.push(message.text()),
    );
  }

  /** Answers in place of the missing network. */
  async serve(
    url: string | RegExp,
    answer: Parameters<Route["fulfill"]>[0] | ((route: Route) => unknown),
  ): Promise<void> {
    await this.page.route(url, async (route) => {
      this.requests.push(route.request().url());
      await (typeof answer === "function"
        ? answer(route)
        : route.fulfill({ headers: { "access-control-allow-origin": "*" }, ...answer }));
    });
  }

  async show(slide: DrawnSlide, options: Partial<SlideOptions> & { editable?: boolean } = {}): Promise<void> {
    const draw = (given: unknown) => window.stage.show(...(given as Parameters<typeof window.stage.show>));
    await this.page.evaluate(draw, [slide, { width: 1920, ...options }] as unknown);
    await this.page.evaluate(async () => {
      document.body.getBoundingClientRect();
      await document.fonts.ready;
    });
  }

  /** Until its pictures are there, those that style sheets name too. */
  async settled(): Promise<void> {
    await this.page.evaluate(async () => {
      const named = [...document.querySelectorAll<HTMLElement>(".sticker")].map(({ style }) =>
        Object.assign(new Image(), { src: style.backgroundImage.slice(5, -2) }),
      );
      await Promise.allSettled([...document.images, ...named].map((image) => image.decode()));
      await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));
    });
  }

  async screenshot(): Promise<Buffer> {
    await this.settled();
    return this.page.locator(".slide-preview").screenshot();
  }

  /** The colours at points of the slide, in px as it is drawn. */
  async colorsAt(...points: readonly (readonly [x: number, y: number])[]): Promise<Rgb[]> {
    const { data, info } = await sharp(await this.screenshot())
      .removeAlpha()
      .raw()
      .toBuffer({ resolveWithObject: true });
    return points.map(([x, y]) => {
      const at = (y * info.width + x) * 3;
      return [data.readUInt8(at), data.readUInt8(at + 1), data.readUInt8(at + 2)];
    });
  }

  seen(): Promise<typeof window.stage.seen> {
    return this.page.evaluate(() => window.stage.seen);
  }
}

async function openPage(browser: Browser, folder: string, onRefused: (url: string) => void): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 1920, height: 1080 } });
  context.setDefaultTimeout(PATIENCE_MS);
  await context.route("**/*", async (route) => {
    const { origin, pathname, href } = new URL(route.request().url());
    const path = join(folder, pathname);
    if (origin === stageOrigin && (await isFile(path))) return route.fulfill({ path });
    onRefused(href);
    // What the last test was still answering when it ended comes here, too, and may have its answer by now.
    return route.abort().catch(() => undefined);
  });
  const page = await context.newPage();
  await page.goto(`${stageOrigin}/index.html`);
  await page.waitForFunction(() => window.stage);
  return page;
}

/** One page for the tests of a file, cleared between them. It remembers what it has loaded: each test takes addresses of its own. */
export function sharedStage(): () => Promise<Stage> {
  const folder = mkdtempSync(join(tmpdir(), "ostrel-stage-"));
  let browser: Browser;
  let stage: Stage;
  async function openStage(): Promise<void> {
    stage = new Stage(await openPage(browser, folder, (url) => stage.requests.push(url)));
  }
  beforeAll(async () => {
    [browser] = await Promise.all([launchBrowser(), buildStage(folder)]);
    await openStage();
  });
  // To a second try the addresses of the first would be known.
  beforeEach(async ({ task }) => {
    if (!task.result?.retryCount) return;
    await stage.page.context().close();
    await openStage();
  });
  afterAll(async () => {
    await browser?.close();
    rmSync(folder, { recursive: true, force: true });
  });
  return async () => {
    await stage.page.evaluate(() => window.stage.clear());
    await stage.page.unrouteAll({ behavior: "ignoreErrors" });
    stage.requests.length = 0;
    stage.consoleErrors.length = 0;
    return stage;
  };
}
