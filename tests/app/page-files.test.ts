/*
 * Fetches the app's page from a backend that serves the built files, finds the script's address in
 * it and checks how both may be cached and whether the script arrives whole, with and without
 * gzip.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { startBackend } from "tests/support/backend";
import { builtPage } from "tests/support/browser";
import { expect, it, onTestFinished } from "vitest";

it("serves the page's script compressed and for good, and the page itself always anew", async () => {
  const backend = await startBackend({ webDir: builtPage() });
  onTestFinished(() => backend.stop());
  const page = await fetch(`${backend.url}/app`);
  const [path = "", file = ""] = /\/static\/app\/local\/(assets\/index-[\w-]+\.js)/.exec(await page.text()) ?? [];
  const script = readFileSync(join(builtPage(), file), "utf8");
  expect(page.headers.get("cache-control")).not.toContain("immutable");

  for (const [accepted, encoding] of [
    ["gzip", "gzip"],
    ["identity", null],
  ] as const) {
    const answer = await fetch(backend.url + path, { headers: { "accept-encoding": accepted } });
    expect(answer.headers.get("content-encoding")).toBe(encoding);
    expect(answer.headers.get("cache-control")).toContain("immutable");
    // fetch unpacks gzip itself, so both rounds compare plain text. Comparing to true keeps a
    // failure from printing the whole script.
    expect((await answer.text()) === script).toBe(true);
  }
});
