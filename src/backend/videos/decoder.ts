// Node decodes no video, so the installed browser does, in a page that reaches nothing but the file that it is given.
import { appendFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { perBackend } from "backend/context";
import { encodeTracks, grabFrames, judgeTracks, type OpenFile, openChosenFile } from "backend/videos/decoder-page";
import { Unplayable } from "backend/videos/videos";
import { installedBrowser } from "lib/browser/node";
import { timeout } from "lib/promise";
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

/** Its browser starts with the first work and ends a while after the last. */
export class Decoder {
  #browser: Promise<Browser> | undefined;
  #openPages = 0;
  #idle: NodeJS.Timeout | undefined;

  /** Pictures as JPEG, at rising times in seconds. */
  async frames(path: string, times: readonly number[], maxSide: number): Promise<Buffer[]> {
    const frames = await this.#withFile(path, MINUTE, (file) => file.evaluate(grabFrames, { times, maxSide }));
    if (!frames) throw new Unplayable("The picture of this video is damaged.");
    return frames.map((frame) => Buffer.from(frame, "base64"));
  }

  /** The file itself; or, where browsers play its codecs but don't stream them (VP8, Vorbis), `spare` encoded anew. */
  streamable(path: string, spare: string): Promise<string> {
    return this.#withFile(path, encodingLimit, async (file, page) => {
      const tracks = await file.evaluate(judgeTracks);
      if (tracks.every((fitness) => fitness === "streams")) return path;
      await page.exposeFunction("append", (piece: string) => appendFile(spare, piece, "base64"));
      if (!tracks.includes("unplayable") && (await file.evaluate(encodeTracks, tracks))) return spare;
      throw new Unplayable("This video can't be played here. Save it as MP4 (H.264) or WebM, and upload it again.");
    });
  }

  async close(): Promise<void> {
    clearTimeout(this.#idle);
    const starting = this.#browser;
    this.#browser = undefined;
    await starting?.then((browser) => browser.close()).catch(() => undefined);
  }

  async #withFile<Result>(
    path: string,
    limit: number,
    work: (file: JSHandle<OpenFile>, page: Page) => Promise<Result>,
  ): Promise<Result> {
    clearTimeout(this.#idle);
    this.#openPages += 1;
    let page: Page | undefined;
    try {
      page = await (await this.#running()).newPage();
      const library = await loadMediaLibrary(page);
      await page.setInputFiles("input", path);
      return await timeout(work(await library.evaluateHandle(openChosenFile), page), limit);
    } finally {
      this.#openPages -= 1;
      if (this.#openPages === 0) this.#idle = setTimeout(() => this.close(), closesAfter).unref();
      await page?.close().catch(() => undefined);
    }
  }

  /** One that failed to start, or has crashed, is forgotten. */
  #running(): Promise<Browser> {
    if (this.#browser) return this.#browser;
    const starting = launchBrowser();
    const forget = () => {
      if (this.#browser === starting) this.#browser = undefined;
    };
    starting.then((browser) => browser.on("disconnected", forget), forget);
    this.#browser = starting;
    return starting;
  }
}

export const decoderOf = perBackend(() => new Decoder());
