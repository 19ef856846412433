/*
 * Runs both readers of release manifests against a stubbed fetch, with dispatch and error
 * reporting mocked, so that an outcome shows as a return value or as a number of calls. Each test
 * calls serve first, because the stub is removed after every test.
 */
import { checkUpdateManifest, fetchDownloadUrls } from "app/frame/app-download/fx";
import { reportError } from "app/services/error-reporting";
import { setConfig } from "lib/config";
import { dispatch } from "store/events";
import { afterEach, expect, test, vi } from "vitest";

vi.mock("app/services/error-reporting", () => ({ reportError: vi.fn() }));
vi.mock("store/events", () => ({ dispatch: vi.fn() }));
afterEach(() => {
  vi.unstubAllGlobals();
  // The rows of the table below count calls, so each has to start from zero.
  vi.clearAllMocks();
});

const FEED = "https://feed.example";

function serve(files: Record<string, string>): void {
  vi.stubGlobal("fetch", async (url: string) => {
    const body = files[url.slice(FEED.length + 1)];
    return new Response(body, { status: body ? 200 : 404 });
  });
}

test("a manifest that is missing or unreadable costs only its own link", async () => {
  setConfig({ auto_updater_base_url: FEED });
  // "web" asks for three manifests. The first is complete, the second has no file in its list, and
  // the third isn't served, so a single link is left.
  serve({ "latest.yml": "files:\n  - url: Ostrel.exe\n", "latest-mac.yml": "files: []" });
  expect(await fetchDownloadUrls("web")).toEqual({ "latest.yml": `${FEED}/Ostrel.exe` });
});

// Each row holds a manifest, then how often it is dispatched and how often reported. The second
// row fails by its link, the third by its missing version.
test.each([
  [{ link: "https://feed.example/app.apk", version: "2.0.0" }, 1, 0],
  [{ link: "javascript:alert(1)", version: "2.0.0" }, 0, 1],
  [{ link: "https://feed.example/app.apk" }, 0, 1],
])("the update manifest %j is passed on %i times and reported %i times", async (manifest, passed, reported) => {
  serve({ "update.json": JSON.stringify(manifest) });
  await checkUpdateManifest("android", FEED);
  expect(dispatch).toHaveBeenCalledTimes(passed);
  expect(reportError).toHaveBeenCalledTimes(reported);
});
