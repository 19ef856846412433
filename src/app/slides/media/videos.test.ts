/*
 * Checks that a hosted file named with "http:" is moved to "https:" only on the desktop with the
 * setting on. All cases ask for media "a", so later ones reuse the first answer, while the scheme
 * is chosen anew.
 */
import { videoUrl } from "app/slides/media/videos";
import { setConfig } from "lib/config";
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ["linux", true, "https:"],
  ["linux", false, "http:"],
  ["web", true, "http:"],
] as const)("on %s, with HTTPS ensured: %s, a hosted video is loaded by %s", async (platform, ensured, scheme) => {
  setConfig({ platform, "desktop-app-jwplayer-ensure-https": ensured, jwplayer_endpoint: "https://videos.example" });
  vi.stubGlobal("fetch", async () =>
    Response.json({ playlist: [{ sources: [{ file: "http://videos.example/a.mp4" }] }] }),
  );
  expect(await videoUrl([{ type: "jwplayer", mediaId: "a" }])).toBe(`${scheme}//videos.example/a.mp4`);
});
