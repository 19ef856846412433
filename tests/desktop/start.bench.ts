import { installedBrowser } from "lib/system/browser/node";
import { chromium } from "playwright-core";
import { demoPeople } from "tests/support/backend";
import { AppWindow, builtPage } from "tests/support/browser";
import { leadsTo, submitForm } from "tests/support/client";
import { Machine, PAGE_ORIGIN, until } from "tests/support/desktop";
import { startDisplay } from "tests/support/display";
import { expect, onTestFinished, test } from "vitest";

async function timed<Result>(run: () => Promise<Result>): Promise<[ms: number, result: Result]> {
  const began = performance.now();
  const result = await run();
  return [Math.round(performance.now() - began), result];
}

test.skipIf(process.platform !== "linux")("from the start to the first usable page", async () => {
  const display = await startDisplay();
  const machine = new Machine(display, { OSTREL_WEB_DIR: builtPage() });
  onTestFinished(() => machine.remove().then(display.stop));

  const [firstStart, first] = await timed(async () => {
    const running = await machine.start();
    await (await running.window("/login")).getByText("Create an account or sign in").click();
    return running;
  });
  const redirect = await submitForm(await until(() => machine.openedExternally[0]), { demo: demoPeople.mara.email });
  machine.run(leadsTo(redirect));
  await new AppWindow(await first.window("/app/dashboard"), PAGE_ORIGIN).ready();
  await first.quit();

  // The same browser opening one empty window, in turns with Ostrel, so that both meet the same load.
  const [bare, signedIn]: [number[], number[]] = [[], []];
  for (let round = 0; round < 3; round++) {
    const [browserMs, browser] = await timed(async () => {
      const launched = await chromium.launch({ ...installedBrowser(), headless: false, env: machine.env });
      await launched.newPage();
      return launched;
    });
    await browser.close();
    const [ostrelMs, running] = await timed(async () => {
      const started = await machine.start();
      await new AppWindow(await started.window("/app/dashboard"), PAGE_ORIGIN).ready();
      return started;
    });
    await running.quit();
    bare.push(browserMs);
    signedIn.push(ostrelMs);
  }

  const ratio = Math.min(...signedIn) / Math.min(...bare);
  console.log(
    `Desktop: first start to the log-in button ${firstStart} ms; signed in, to the dashboard ${Math.min(...signedIn)} ms,`,
    `${ratio.toFixed(1)} times an empty browser window (${Math.min(...bare)} ms)`,
  );
  expect(ratio).toBeLessThanOrEqual(2.2);
});
