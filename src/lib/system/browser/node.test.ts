import fs from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { findBrowser, installedBrowser } from "lib/system/browser/node";
import { afterAll, describe, expect, onTestFinished, test, vi } from "vitest";

describe.skipIf(process.platform === "win32")("the installed browser", () => {
  const bin = fs.mkdtempSync(path.join(tmpdir(), "ostrel-bin-"));
  fs.mkdirSync(path.join(bin, "chromium"));
  fs.writeFileSync(path.join(bin, "chromium-browser"), "", { mode: 0o644 });
  for (const name of ["google-chrome", "microsoft-edge"]) fs.writeFileSync(path.join(bin, name), "", { mode: 0o755 });
  afterAll(() => fs.rmSync(bin, { recursive: true }));

  test.each([
    ["is the first on the PATH that can be started", undefined, "google-chrome"],
    ["is the command that the setting names", "microsoft-edge", "microsoft-edge"],
    ["is the file that the setting names", path.join(bin, "microsoft-edge"), "microsoft-edge"],
    ["is no other than the setting names", "firefox", undefined],
  ])("%s", (_, OSTREL_BROWSER, found) => {
    expect(findBrowser({ PATH: bin, OSTREL_BROWSER })).toBe(found && path.join(bin, found));
  });

  test.each([
    [0, false],
    [1000, true],
  ])("keeps its sandbox for the user %i: %s", (uid, sandboxed) => {
    const getuid = vi.spyOn(process, "getuid").mockReturnValue(uid);
    onTestFinished(() => getuid.mockRestore());
    const { args, chromiumSandbox } = installedBrowser({ PATH: bin });
    expect([!args.includes("--no-sandbox"), chromiumSandbox]).toEqual([sandboxed, sandboxed]);
  });
});
