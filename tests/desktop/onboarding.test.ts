/*
 * Takes the desktop application on Linux through a first sign-up, onboarding with a picture, and
 * the deletion of the account. The address that the first run opened externally is answered by
 * submitting a form, and the redirect goes to a second run of the program. After that the first
 * run is asked for its onboarding window.
 */
import { demoPeople } from "tests/support/backend";
import { AppWindow, builtPage, eventually } from "tests/support/browser";
import { leadsTo, submitForm } from "tests/support/client";
import { Machine, PAGE_ORIGIN, until } from "tests/support/desktop";
import { startDisplay } from "tests/support/display";
import { onTestFinished, test } from "vitest";

const logo = '<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>';

test.skipIf(process.platform !== "linux")("the desktop welcomes somebody new, and lets them go", async () => {
  const display = await startDisplay();
  const machine = new Machine(display, { OSTREL_WEB_DIR: builtPage() });
  // Registered before the start, so that a failed start is cleared up too. The display stops last,
  // once the machine is gone.
  onTestFinished(() => machine.remove().then(() => display.stop()));
  const running = await machine.start();
  await (await running.window("/login")).getByText("Create an account or sign in").click();
  const redirect = await submitForm(await until(() => machine.openedExternally[0]), { demo: demoPeople.noor.email });
  await machine.run(leadsTo(redirect)).ended;

  const app = new AppWindow(await running.window("/app/onboarding"), PAGE_ORIGIN);
  const { page } = app;
  const click = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await click("Get started");
  await page.getByLabel("Your name").fill("Noor");
  await click("Continue");
  await click("open a room of your own");
  await click("Personal");
  await page
    .locator("#upload-image")
    .setInputFiles({ name: "logo.svg", mimeType: "image/svg+xml", buffer: Buffer.from(logo) });
  await click("Create workspace");

  // Until the workspace has a picture the callback gives undefined, which isn't the logo, so the
  // check is tried again.
  await eventually(async () => {
    const picture = (await app.sub("workspaces/list"))[0]?.picture;
    return picture && (await fetch(picture)).text();
  }).toBe(logo);

  await app.dispatch(["account-settings/delete-account"]);
  await (await running.window("/login")).getByText("Your account is deleted.").waitFor();
});
