/*
 * Runs the program where no display can be found and judges it by its output, its exit code and
 * the processes left behind. Each test gets a machine of its own, which is removed when the test
 * finishes.
 */
import { builtPage } from "tests/support/browser";
import { Machine, until } from "tests/support/desktop";
import { describe, expect, onTestFinished, test } from "vitest";

function machineWithoutDisplay(): Machine {
  const noDisplay = { env: { DISPLAY: "", WAYLAND_DISPLAY: "" }, stop() {} };
  const machine = new Machine(noDisplay, { OSTREL_WEB_DIR: builtPage() });
  onTestFinished(() => machine.remove());
  return machine;
}

describe.skipIf(process.platform !== "linux")("npm start", () => {
  test("without a display says so, serves the web build, and ends with its backend", async () => {
    const machine = machineWithoutDisplay();
    const { child, output, ended } = machine.run();
    // Matches only once the full stop and the space after the address are printed, so dots within
    // the address don't cut it short.
    const address = await until(() => /Ostrel is at (\S+)\. /.exec(output())?.[1]);
    expect(output()).toContain("There is no display");
    expect(await (await fetch(address)).text()).toContain("<title>Ostrel</title>");
    child.kill("SIGINT");
    await ended;
    await until(() => machine.processes.length === 0);
  });

  test("with a data folder that can't be written says the way out", async () => {
    const machine = machineWithoutDisplay();
    const { output, ended } = machine.run("--web", "--user-data-path", "/sys/ostrel");
    expect(await ended).toBe(1);
    // One line and no more: a stack trace beside the message would fail here.
    expect(output().trim().split("\n")).toEqual([expect.stringContaining("--user-data-path")]);
  });
});
