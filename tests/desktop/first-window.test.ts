/*
 * Starts the browser host by itself on a fresh profile and asks the browser over its debugging
 * session where the first window is, so no remembered position can play a part.
 */
import fs from "node:fs";
import os from "node:os";
import path from "node:path";
import { startBrowser } from "host/chromium/browser";
import type { HostOptions } from "host/types";
import { startDisplay } from "tests/support/display";
import { expect, onTestFinished, test, vi } from "vitest";

test.skipIf(process.platform !== "linux")(
  "the very first window comes up at its place, before anybody has moved it",
  async () => {
    const display = await startDisplay();
    // The browser starts from this process, so the display's variables must be set here
    // beforehand.
    for (const [name, value] of Object.entries(display.env)) vi.stubEnv(name, value);
    const userDataPath = fs.mkdtempSync(path.join(os.tmpdir(), "ostrel-window-"));
    const options: Partial<HostOptions> = {
      userDataPath,
      name: "Ostrel",
      // Only a size is given. The position checked below is therefore the host's choice.
      firstWindows: () => [{ bounds: { width: 800, height: 600 } }],
    };
    const browser = await startBrowser(options as HostOptions);
    onTestFinished(async () => {
      // The browser goes first, as it uses both the display and the folder.
      await browser.end();
      await display.stop();
      fs.rmSync(userDataPath, { recursive: true, force: true, maxRetries: 5 });
    });
    const session = await (await browser.openAppPage("800x600")).session();
    expect((await session.send("Browser.getWindowForTarget")).bounds).toMatchObject({
      left: 400,
      top: 200,
      width: 800,
      height: 600,
    });
  },
);
