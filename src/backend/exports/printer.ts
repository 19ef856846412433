// Slides are drawn by the application's own page, in the installed browser.
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { PreloadData } from "api/exports";
import { type Backend, perBackend } from "backend/context";
import { guardRequests } from "backend/exports/requests";
import type { Route } from "backend/http/route";
import { notFound, Refusal } from "backend/refusal";
import { randomToken } from "backend/secrets";
import { launchBrowser } from "backend/videos/decoder";
import { timeout } from "lib/async/promise";
import { createQueue } from "lib/async/task-queue";
import { write } from "lib/codec/transit";
import { REFERENCE_HEIGHT, REFERENCE_WIDTH } from "lib/geometry";
import { MINUTE, SECOND } from "lib/time";
import type { EntityMap, SlideId, UserId } from "model/types";
import type { Browser, Page } from "playwright-core";

const longestPrint = 5 * MINUTE;
const closesAfter = 30 * SECOND;
const slideSize = { width: REFERENCE_WIDTH, height: REFERENCE_HEIGHT };

export interface Print {
  readonly entities: EntityMap;
  /** Only this one. */
  readonly slideId?: SlideId;
  /** Who it is for: their rights decide about the stills of videos. */
  readonly userId: UserId;
  /** Of photos, as for JPEG. */
  readonly photoQuality: number;
  /** Makes the file of the finished page. */
  readonly take: (page: Page) => Promise<Buffer>;
}

export const asPicture: Print["take"] = (page) => page.screenshot({ type: "png" });

/** Drawn smaller by the browser, which takes a fraction of the time of making the whole picture smaller. */
export function asPreview(width: number): Print["take"] {
  return async (page) => {
    const session = await page.context().newCDPSession(page);
    try {
      const clip = { x: 0, y: 0, ...slideSize, scale: width / REFERENCE_WIDTH };
      const { data } = await session.send("Page.captureScreenshot", { format: "webp", quality: 80, clip });
      return Buffer.from(data, "base64");
    } finally {
      await session.detach();
    }
  };
}

export function asPdf(title: string): Print["take"] {
  return async (page) => {
    await page.evaluate((text) => {
      document.title = text;
    }, title);
    return page.pdf({ ...slideSize, printBackground: true });
  };
}

/** In a page that was just made the browser would first have to get ready and to compile the application. */
interface Desk {
  readonly page: Page;
  readonly requestsEnded: () => Promise<void>;
  /** Whom the page has drawn for. It is loaded anew for others, since it keeps what it was allowed to fetch. */
  userId?: UserId;
}

/** One print at a time. Its browser starts with the first and ends a while after the last: an inbox asks for one picture after the other. */
class Printer {
  /** What is being printed, by the token in its address. */
  readonly pages = new Map<string, PreloadData>();
  readonly #queue = createQueue();
  #browser: Promise<Browser> | undefined;
  #desk: Desk | undefined;
  #current: Print | undefined;
  #unfinished = 0;
  #idle: NodeJS.Timeout | undefined;
  #stopped = false;

  constructor(readonly backend: Backend) {}

  /** `prepare` runs when its turn has come, so it sees the slides and the rights of that moment. */
  async print(prepare: () => Print): Promise<Buffer> {
    clearTimeout(this.#idle);
    this.#unfinished += 1;
    try {
      return await this.#queue.enqueue(() => this.#run(prepare()));
    } finally {
      this.#unfinished -= 1;
      if (this.#unfinished === 0) this.#idle = setTimeout(() => this.#closeBrowser(), closesAfter).unref();
    }
  }

  stop(): Promise<void> {
    this.#stopped = true;
    return this.#closeBrowser();
  }

  async #run(print: Print): Promise<Buffer> {
    const token = randomToken();
    this.pages.set(token, { entities: print.entities, canvasWidth: REFERENCE_WIDTH, slideId: print.slideId ?? null });
    try {
      if (this.#stopped) throw new Error("No browser is started any more.");
      return await timeout(this.#draw(token, print), longestPrint);
    } catch (error) {
      if (this.#stopped) throw new Refusal(503, "The backend was stopped.");
      // It may hang or have crashed; the next print gets a new one.
      await this.#closeBrowser();
      throw error;
    } finally {
      this.pages.delete(token);
    }
  }

  async #running(): Promise<Browser> {
    const browser = await this.#browser;
    if (browser?.isConnected()) return browser;
    this.#desk = undefined;
    this.#browser = launchBrowser();
    return this.#browser;
  }

  async #openDesk(browser: Browser): Promise<Desk> {
    const page = await browser.newPage({ viewport: slideSize, serviceWorkers: "block" });
    page.setDefaultTimeout(0);
    return { page, requestsEnded: await guardRequests(this.backend, page, () => this.#current as Print) };
  }

  async #draw(token: string, print: Print): Promise<Buffer> {
    const browser = await this.#running();
    this.#current = print;
    this.#desk ??= await this.#openDesk(browser);
    const desk = this.#desk;
    const { page, requestsEnded } = desk;
    const data = this.pages.get(token);
    let fail: (error: Error) => void = () => {};
    const failed = new Promise<never>((_, reject) => {
      fail = reject;
    });
    async function load(address: string): Promise<void> {
      const answer = await page.goto(address);
      if (!answer?.ok()) throw new Error(`The export page answered ${answer?.status()}.`);
      await page.waitForFunction("window.__ostrel_ready__");
    }
    async function drawn(address: string): Promise<void> {
      if (print.slideId && desk.userId === print.userId)
        await page.evaluate((next) => window.__ostrel_draw__?.(next), write(data));
      else await load(address);
      desk.userId = print.userId;
      await requestsEnded();
    }
    page.on("pageerror", fail);
    try {
      await Promise.race([failed, drawn(`${this.backend.addresses.app}/export/${token}`)]);
      return await print.take(page);
    } finally {
      page.off("pageerror", fail);
    }
  }

  async #closeBrowser(): Promise<void> {
    clearTimeout(this.#idle);
    const starting = this.#browser;
    this.#browser = undefined;
    this.#desk = undefined;
    await starting?.then((browser) => browser.close()).catch(() => undefined);
  }
}

export const printerOf = perBackend((backend) => new Printer(backend));

export const exportPage: Route = {
  method: "GET",
  path: "/export/:token",
  async handle(backend, { params }) {
    const data = printerOf(backend).pages.get(params.token ?? "");
    if (!data) throw notFound("Nothing is being exported at this address.");
    const template = await readFile(join(backend.options.webDir, "index.html"), "utf8");
    const element = `<script id="preload-data" type="text/plain">${write(data).replaceAll("<", "\\u003c")}</script>`;
    const body = template.replace("<!-- PRELOAD DATA -->", () => element);
    return { status: 200, headers: { "content-type": "text/html; charset=utf-8" }, body };
  },
};
