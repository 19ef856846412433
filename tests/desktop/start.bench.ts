import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import fs from "node:fs";
import path from "node:path";
import { delay } from "lib/async/promise";
import { installedBrowser } from "lib/system/browser/node";
import type { Page } from "playwright-core";
import { demoPeople } from "tests/support/backend";
import { AppWindow, builtPage } from "tests/support/browser";
import { leadsTo, submitForm } from "tests/support/client";
import { attach, Machine, PAGE_ORIGIN, until } from "tests/support/desktop";
import { startDisplay } from "tests/support/display";
import { median, timesAsLong } from "tests/support/measures";
import { expect, onTestFinished, test } from "vitest";

/** A page that the test tool is attached to takes a tenth of a second longer to load, for which nobody else waits. */
const HANDS_OFF_MS = 1500;
/** One start takes a fifth longer than the next. */
const ROUNDS = 12;

/** When its first letters stood there, by the browser's clock; the application's once it has shown its first page. */
function drawnAt(page: Page): Promise<number> {
  return page.evaluate(() => {
    const shown = performance.getEntriesByName("Event handler - :page/shown").at(-1)?.startTime ?? 0;
    return new Promise<number>((resolve) => {
      new PerformanceObserver((drawings) => {
        const first = drawings.getEntries().find(({ startTime }) => startTime >= shown);
        if (first) resolve(performance.timeOrigin + first.startTime);
      }).observe({ type: "largest-contentful-paint", buffered: true });
    });
  });
}

/** From the program's start until its window shows the page, in milliseconds; then the program is ended. */
async function timeToWindow(start: () => ChildProcess, profile: string, address: string): Promise<number> {
  const began = Date.now();
  const ended = once(start(), "exit");
  await delay(HANDS_OFF_MS);
  const [port = ""] = fs.readFileSync(path.join(profile, "DevToolsActivePort"), "utf8").split("\n");
  const context = await attach(port);
  const drawn = await drawnAt(await until(() => context.pages().find((page) => page.url().startsWith(address))));
  const session = await context.browser()?.newBrowserCDPSession();
  await Promise.all([ended, session?.send("Browser.close").catch(() => {})]);
  return Math.round(drawn - began);
}

test.skipIf(process.platform !== "linux")("from the start to the first usable page", async () => {
  const display = await startDisplay();
  const machine = new Machine(display, { OSTREL_WEB_DIR: builtPage() });
  onTestFinished(() => machine.remove().then(display.stop));
  machine.configure({ performance_marks: true });

  const firstBegan = Date.now();
  const first = await machine.start();
  await (await first.window("/login")).getByText("Create an account or sign in").click();
  const firstStart = Date.now() - firstBegan;
  const redirect = await submitForm(await until(() => machine.openedExternally[0]), { demo: demoPeople.mara.email });
  machine.run(leadsTo(redirect));
  await new AppWindow(await first.window("/app/dashboard"), PAGE_ORIGIN).ready();
  await first.quit();

  const { args } = installedBrowser();
  const emptyProfile = path.join(machine.home, "empty");
  const emptyPage = "data:text/html,Empty";
  const flags = [...args, `--user-data-dir=${emptyProfile}`, emptyPage];
  // By the same program as the application's, which takes some time itself.
  const openBrowser = () => spawn(machine.browser, flags, { env: machine.env, stdio: "ignore" });
  // A new profile takes longer once, as the application's did.
  await timeToWindow(openBrowser, emptyProfile, emptyPage);

  // In turns, so that both meet the same load.
  const [empty, signedIn]: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    empty.push(await timeToWindow(openBrowser, emptyProfile, emptyPage));
    const profile = path.join(machine.userData, "browser");
    signedIn.push(await timeToWindow(() => machine.run().child, profile, `${PAGE_ORIGIN}/app/dashboard`));
  }

  const ratio = timesAsLong(signedIn, empty);
  console.log(
    `Desktop: first start to the log-in button ${firstStart} ms; signed in, to the dashboard ${median(signedIn)} ms,`,
    `${ratio.toFixed(2)} times a browser window with one word (${median(empty)} ms)`,
  );
  expect(ratio).toBeLessThanOrEqual(2.2);
});
