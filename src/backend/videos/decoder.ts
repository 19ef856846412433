// Node decodes no video, so the installed browser does, in a page that reaches nothing but the file that it is given.
import { appendFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { perBackend } from "backend/context";
import {
  encodeTracks,
  type Fitness,
  grabFrames,
  judgeTracks,
  type OpenFile,
  openChosenFile,
} from "backend/videos/decoder-page";
import { Unplayable } from "backend/videos/videos";
import { timeout } from "lib/async/promise";
import { installedBrowser } from "lib/system/browser/node";
import { MINUTE, SECOND } from "lib/time";
import type * as Mediabunny from "mediabunny";
import type { Browser, JSHandle, Page } from "playwright-core";

const closesAfter = 30 * SECOND;
/** Uploaders stop waiting after half an hour. */
const encodingLimit = 25 * MINUTE;

export async function launchBrowser(): Promise<Browser> {
  const { chromium } = await import("playwright-core");
  // The backend sees to its own end.
  return chromium.launch({ ...installedBrowser(), handleSIGINT: false, handleSIGTERM: false, handleSIGHUP: false });
}

/** Codecs are offered to secure pages only, which "localhost" is. No request leaves the browser. */
export async function loadMediaLibrary(page: Page): Promise<JSHandle<typeof Mediabunny>> {
  const bundle = join(dirname(createRequire(import.meta.url).resolve("mediabunny")), "mediabunny.min.mjs");
  await page.route("**", (route) =>
    route.request().isNavigationRequest()
      ? route.fulfill({ contentType: "text/html", body: '<input type="file">' })
      : route.fulfill({ contentType: "text/javascript", path: bundle }),
  );
  await page.goto("http://localhost/");
  return page.evaluateHandle<typeof Mediabunny>('import("/library.js")');
}

interface Desk {
  readonly page: Page;
  readonly library: JSHandle<typeof Mediabunny>;
}

async function openDesk(browser: Browser): Promise<Desk> {
  const page = await browser.newPage();
  return { page, library: await loadMediaLibrary(page) };
}

async function encodeInto(path: string, page: Page, file: JSHandle<OpenFile>, tracks: Fitness[]): Promise<boolean> {
  await page.route("**/pieces", (route) =>
    appendFile(path, route.request().postDataBuffer() ?? "")
      .then(
        () => route.fulfill(),
        () => route.abort(),
      )
      .catch(() => undefined),
  );
  const isComplete = await file.evaluate(encodeTracks, tracks);
  await page.unroute("**/pieces");
  return isComplete;
}

/** Its browser starts with the first work and ends a while after the last. */
export class Decoder {
  #browser: Promise<Browser> | undefined;
  /** Opening a page takes many times as long as decoding a picture. */
  #freeDesks: Desk[] = [];
  #busyDesks = 0;
  #idle: NodeJS.Timeout | undefined;

  /** Pictures as JPEG, at rising times in seconds. */
  async frames(path: string, times: readonly number[], maxSide: number): Promise<Buffer[]> {
    const frames = await this.#withFile(path, MINUTE, (file) => file.evaluate(grabFrames, { times, maxSide }));
    if (!frames) throw new Unplayable("The picture of this video is damaged.");
    return frames.map((frame) => Buffer.from(frame, "base64"));
  }

  /** The file itself; or, where browsers play it but can't stream it as it is (VP8, Vorbis), `spare` encoded anew. */
  async streamable(path: string, spare: string): Promise<string> {
    const result = await this.#withFile(path, encodingLimit, async (file, page) => {
      const tracks = await file.evaluate(judgeTracks);
      if (tracks.every((fitness) => fitness === "streams")) return path;
      return !tracks.includes("unplayable") && (await encodeInto(spare, page, file, tracks)) ? spare : undefined;
    });
    if (result) return result;
    throw new Unplayable("This video can't be played here. Save it as MP4 (H.264) or WebM, and upload it again.");
  }

  async close(): Promise<void> {
    clearTimeout(this.#idle);
    const starting = this.#browser;
    this.#forget(starting);
    await starting?.then((browser) => browser.close()).catch(() => undefined);
  }

  async #withFile<Result>(
    path: string,
    limit: number,
    work: (file: JSHandle<OpenFile>, page: Page) => Promise<Result>,
  ): Promise<Result> {
    clearTimeout(this.#idle);
    this.#busyDesks += 1;
    let desk: Desk | undefined;
    try {
      desk = this.#freeDesks.pop() ?? (await openDesk(await this.#running()));
      await desk.page.setInputFiles("input", path);
      const file = await desk.library.evaluateHandle(openChosenFile);
      const result = await timeout(work(file, desk.page), limit);
      await file.evaluate(({ input }) => input.dispose());
      this.#freeDesks.push(desk);
      return result;
    } catch (error) {
      await desk?.page.close().catch(() => undefined);
      throw error;
    } finally {
      this.#busyDesks -= 1;
      if (this.#busyDesks === 0) this.#idle = setTimeout(() => this.close(), closesAfter).unref();
    }
  }

  /** One that failed to start, or has crashed, is forgotten. */
  #running(): Promise<Browser> {
    if (this.#browser) return this.#browser;
    const starting = launchBrowser();
    const forget = () => this.#forget(starting);
    starting.then((browser) => browser.on("disconnected", forget), forget);
    this.#browser = starting;
    return starting;
  }

  #forget(browser: Promise<Browser> | undefined): void {
    if (this.#browser !== browser) return;
    this.#browser = undefined;
    this.#freeDesks = [];
  }
}

export const decoderOf = perBackend(() => new Decoder());
