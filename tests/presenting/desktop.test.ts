import { buildPath } from "lib/router";
import { button, makeTalk, playerAt, shows } from "tests/presenting/support";
import { startBackend } from "tests/support/backend";
import { AppWindow, builtPage, eventually } from "tests/support/browser";
import { Machine, PAGE_ORIGIN, until } from "tests/support/desktop";
import { startDisplay } from "tests/support/display";
import { Writer } from "tests/support/documents";
import { expect, onTestFinished, test } from "vitest";

test.skipIf(process.platform !== "linux")(
  "the desktop application shows the speaker view in a window of its own",
  async () => {
    const [display, backend] = await Promise.all([
      startDisplay(),
      startBackend({ webDir: builtPage(), args: ["--page-origin", PAGE_ORIGIN] }),
    ]);
    const machine = new Machine(display, { OSTREL_WEB_DIR: builtPage() });
    onTestFinished(async () => {
      // The machine was handed the display, so it is removed before the display and the backend
      // are stopped.
      await machine.remove();
      await Promise.all([display.stop(), backend.stop()]);
    });
    machine.configure(backend.config);
    const documentId = await makeTalk(await Writer.signIn(backend, "mara"));
    const { tokens } = await backend.signIn("mara");
    const file = machine.file("tokens.json", JSON.stringify({ api_test: { test_user_tokens: tokens } }));
    const running = await machine.start("--ui-tests-tokens-path", file, `ostrel://-${buildPath(playerAt(documentId))}`);
    const app = new AppWindow(await running.window("/app/player"), PAGE_ORIGIN);
    await app.page.getByTestId("current-slide").waitFor();

    // The wait for the new window is set up before the click takes effect, otherwise its event
    // could pass unheard.
    const [popup] = await Promise.all([running.context.waitForEvent("page"), button(app.page, "speaker view").click()]);
    await popup.getByText("Plans — Speaker view").waitFor();
    await popup.getByText("Breathe first").waitFor();
    // Reads the computed style, since the texts above would be found without any stylesheet too.
    await eventually(() => popup.locator(".speaker-view").evaluate((view) => getComputedStyle(view).display)).toBe(
      "flex",
    );
    await button(popup, "Next slide").click();
    await shows(app.page, "Stop 2");

    await app.page.keyboard.press("Escape");
    await eventually(() => app.address).toContain("/app/presentation/");
    await until(() => popup.isClosed());
    expect(app.errors).toEqual([]);
  },
);
