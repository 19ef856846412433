/*
 * Starts the shell with updates switched on, plays the host updater's events and compares the
 * calls made to the updater with the notices the page gets. The shell's own check at the start is
 * the first "check" in the recorded calls.
 */
import { soon, startShell } from "shell/testing";
import { afterEach, expect, test, vi } from "vitest";

const start = () => startShell({ config: { auto_updating: true, exception_tracking: true } });
const downloaded = (version: string) => ["auto-updater/update-downloaded", { version }];

afterEach(() => void vi.useRealTimers());

test("a new version is downloaded once, announced every minute, and replaced by a newer one", async () => {
  const { host, desktop, notices, tell } = await start();
  vi.useFakeTimers();
  host.emitUpdate("update-available", { version: "1.9.0" });
  await tell("auto-updater/check-for-updates");
  // The one "check" is that of the start: the person's came during the download and wasn't passed
  // on. `splice` empties the record for the second half.
  expect(desktop.updaterCalls.splice(0)).toEqual(["check", "download"]);

  host.emitUpdate("update-downloaded", { version: "1.9.0" });
  // Fires both the first notice, set with no delay, and the check due after a minute.
  vi.advanceTimersByTime(60_000);
  host.emitUpdate("update-available", { version: "1.9.0" });
  // A version already downloaded is announced again after 1000 ms, so at 999 there is still one
  // notice.
  vi.advanceTimersByTime(999);
  expect(notices()).toEqual([downloaded("1.9.0")]);
  vi.advanceTimersByTime(1);
  expect(notices()).toEqual([downloaded("1.9.0"), downloaded("1.9.0")]);

  // Newer by number, though "1.10.0" sorts before "1.9.0" as text.
  host.emitUpdate("update-available", { version: "1.10.0" });
  await tell("auto-updater/quit-and-install");
  expect(desktop.updaterCalls).toEqual(["check", "download", "quitAndInstall"]);
});

test.each([
  ["net::ERR_INTERNET_DISCONNECTED", ["last"]],
  ["The checksum is wrong.", ["The checksum is wrong.", "last"]],
])("after a download failed with %s, updates are looked for again", async (message, reported) => {
  const { host, desktop, server, tell } = await start();
  const download = vi.spyOn(host.updater, "download");
  // "last" is no network error and so is reported in both cases; once it has arrived, a report
  // missing before it was really held back.
  for (const failure of [message, "last"]) {
    download.mockRejectedValue(new Error(failure));
    host.emitUpdate("update-available", { version: "2.0.0" });
    // Lets the rejection be handled first; while the download counts as under way, the next event
    // would be ignored.
    await new Promise((resolve) => setImmediate(resolve));
  }
  await tell("auto-updater/check-for-updates");
  expect(desktop.updaterCalls).toEqual(["check", "check"]);
  const reports = () => server.callsTo("/report-error").map(({ body }) => /"~:message","(.*?)"/.exec(body)?.[1]);
  await soon(() => expect(reports().sort()).toEqual(reported));
});

test("a check that the person asked for says that it failed", async () => {
  const { host, notices, tell } = await start();
  vi.spyOn(host.updater, "check").mockRejectedValue(new Error("net::ERR_INTERNET_DISCONNECTED"));
  await tell("auto-updater/check-for-updates");
  await soon(() =>
    expect(notices()).toEqual([
      ["dialog/show", "error", "error--auto-updater-failed", "The update server can't be reached."],
    ]),
  );
});

test("switched off, nothing is asked of the feed", async () => {
  const { desktop, tell, log } = await startShell();
  await tell("auto-updater/check-for-updates");
  expect(desktop.updaterCalls).toEqual([]);
  expect(log()).not.toContain("no handler");
});
