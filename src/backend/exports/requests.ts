// What the printing browser may ask for. A slide can name any address, and this browser runs inside the backend's network.
import type { Backend } from "backend/context";
import type { Print } from "backend/exports/printer";
import { mayWatch } from "backend/videos/access";
import { tokenFor } from "backend/videos/playback";
import { findVideo } from "backend/videos/videos";
import { delay } from "lib/async/promise";
import { read, write } from "lib/codec/transit";
import { HOUR } from "lib/time";
import type { UserId } from "model/types";
import type { Page, Route } from "playwright-core";

/** The page has nobody signed in, so the token for a video's still is given here. */
function grantStill(backend: Backend, route: Route, userId: UserId): Promise<void> {
  const { playbackId } = read(route.request().postData() ?? "") as { readonly playbackId?: unknown };
  const video = findVideo(backend, String(playbackId));
  if (!video || !mayWatch(backend, video, userId)) return route.fulfill({ status: 404 });
  const token = tokenFor(backend, video.playbackId, "thumbnail", Date.now() + HOUR, { userId });
  return route.fulfill({ contentType: "application/transit+json", body: write({ token }) });
}

/** A PDF takes a JPEG as it is, and any other picture without loss, at ten times the size. */
async function passPicture(route: Route, quality: number): Promise<void> {
  const response = await route.fetch({ maxRedirects: 0, timeout: 0 });
  if (!response.ok()) return route.abort();
  if (response.headers()["content-type"] !== "image/webp") return route.fulfill({ response });
  const { default: sharp } = await import("sharp");
  const picture = sharp(await response.body());
  if ((await picture.metadata()).hasAlpha) return route.fulfill({ response });
  return route.fulfill({ contentType: "image/jpeg", body: await picture.jpeg({ quality }).toBuffer() });
}

async function answer(backend: Backend, route: Route, { userId, photoQuality }: Print): Promise<void> {
  const { origin, pathname } = new URL(route.request().url());
  const isOwn = origin === backend.addresses.app || origin === backend.addresses.files;
  // The picture of a slide would wait for this very print to end.
  if (!isOwn || pathname.startsWith("/slide-preview/")) return route.abort();
  if (pathname === "/mux/playback-token") return grantStill(backend, route, userId);
  return route.request().resourceType() === "image" ? passPicture(route, photoQuality) : route.continue();
}

const DRAWN =
  "document.fonts.ready.then(() => new Promise((end) => requestAnimationFrame(() => requestAnimationFrame(end))))";

/** `print`: the one under way. Gives a way to wait until the page asks for nothing more: one answer may lead to the next request. */
export async function guardRequests(backend: Backend, page: Page, print: () => Print): Promise<() => Promise<void>> {
  let [begun, ended] = [0, 0];
  page.on("request", () => begun++);
  page.on("requestfinished", () => ended++);
  page.on("requestfailed", () => ended++);
  await page.route("**", (route) => answer(backend, route, print()).catch(() => route.abort().catch(() => undefined)));
  return async () => {
    for (let seen = -1; seen < begun; ) {
      while (ended < begun && !page.isClosed()) await delay(20);
      seen = begun;
      await page.evaluate(DRAWN);
    }
  };
}
