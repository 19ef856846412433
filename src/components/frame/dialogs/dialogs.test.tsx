// @vitest-environment happy-dom

import { ErrorDialogHost } from "components/frame/dialogs/error-dialog";
import { ConfirmationHost } from "components/frame/dialogs/views";
import { ErrorPageView } from "components/frame/error-page/views";
import { LeaveConfirmationModal } from "components/frame/leave-confirmation/views";
import { InAppUpdateDialog, UpdateBannerHost } from "components/frame/update/views";
import type { AppEvent } from "store/registry";
import { click, find, press, recordEffects, send, show, signedIn, startStore } from "tests/support/frame";
import { expect, test, vi } from "vitest";

/**
 * Both answers dispatch the same event id, with a payload such as "delete: yes" or "delete: no",
 * so one filter reads them in order.
 */
const ask = (name: string): AppEvent => [
  "confirmation-dialog/open",
  { props: { message: name }, event: ["alerts/close", `${name}: yes`], cancelEvent: ["alerts/close", `${name}: no`] },
];
const answers = (events: readonly AppEvent[]) =>
  events.filter(([id]) => id === "alerts/close").map((event) => event[1]);
const message = () => document.querySelector(".confirmation-dialog-message")?.textContent;

/** When it has been there long enough to be read. */
async function pressEnter(init?: KeyboardEventInit): Promise<void> {
  // Enter pressed right after the dialog appears is ignored as a quick second press. Moving the
  // clock on by a second gets past that, and restoring it keeps the other presses quick.
  const clock = vi.spyOn(performance, "now").mockReturnValue(performance.now() + 1000);
  await press("Enter", init);
  clock.mockRestore();
}

// Each case has a name, an action and the answers it must produce; an empty list means that the
// question stays open.
test.each<[string, () => Promise<unknown>, string[]]>([
  ["Enter", pressEnter, ["delete: yes"]],
  ["Escape", () => press("Escape"), ["delete: no"]],
  ["the button", () => click("button", "Confirm"), ["delete: yes"]],
  ["a key that is still down", () => pressEnter({ repeat: true }), []],
  ["the second of two quick presses", () => press("Enter"), []],
  [
    "Enter on Cancel",
    async () => {
      // Enter on a focused Cancel must not count as a yes. No "no" is expected either, since the
      // simulated key makes no click.
      find("button", "Cancel").focus();
      await pressEnter();
    },
    [],
  ],
  ["the next question", () => send(ask("move")), ["delete: no"]],
  ["the way back to another page", () => send(["page/activating", false]), ["delete: no"]],
])("a question answered by %s", async (_, answer, expected) => {
  const events = startStore();
  await show(<ConfirmationHost />);
  await send(["page/shown", { name: "trash", params: { workspaceId: "w" } }], ask("delete"));
  await answer();
  expect(answers(events)).toEqual(expected);
  // Also holds for the next question: "move" is then on the screen, so the message is no longer
  // "delete".
  expect(message() === "delete").toBe(expected.length === 0);
});

test("error dialogs wait for a question and for each other, and none shows twice", async () => {
  startStore();
  await show(
    <>
      <ConfirmationHost />
      <ErrorDialogHost />
    </>,
  );
  const failed: AppEvent = ["dialog/show", "error", "invitation-failed", "trace-7"];
  // The question comes first, the same failure twice in a row, then a different error: four events
  // for three dialogs.
  await send(ask("delete"), failed, failed, ["dialog/show", "error", "role-required"]);
  const seen: unknown[] = [];
  // Each Escape closes the dialog in front and lets the next one show; the loop ends when no
  // message is left.
  while (message()) {
    seen.push(find(".confirmation-dialog-content").textContent.trim());
    await press("Escape");
  }
  expect(seen).toEqual(["delete", expect.stringContaining("Error code: trace-7"), expect.stringContaining("admins")]);
});

// The pairs count the calls of `onConfirm` and `onCancel`, so a second call or an answer of both
// kinds fails as well.
test.each([
  ["Escape", () => press("Escape"), [0, 1]],
  ["Enter", pressEnter, [1, 0]],
  ["its button", () => click("button", "Leave and present"), [1, 0]],
])("the leave confirmation gives exactly one answer to %s", async (_, answer, counts) => {
  startStore();
  const [onConfirm, onCancel] = [vi.fn(), vi.fn()];
  await show(<LeaveConfirmationModal />);
  await send(["modal/open", "leave-confirmation", { target: "player-slide", onConfirm, onCancel }]);
  await answer();
  expect([onConfirm.mock.calls.length, onCancel.mock.calls.length]).toEqual(counts);
  expect(document.querySelector(".modal")).toBeNull();
});

test("the update banner follows the download, stays away once closed, and is back to install", async () => {
  startStore();
  const sent = recordEffects("shell/send");
  const { element } = await show(
    <>
      <UpdateBannerHost />
      <InAppUpdateDialog />
    </>,
  );
  await send(["auto-updater/download-progress", { percent: 37.6 }]);
  // 37.6 is shown rounded, as 38.
  expect(element.textContent.trim()).toBe("Downloading the update: 38 %");
  await click("[aria-label=Close]");
  // More progress must not bring back a banner that was closed; only the finished download below
  // does.
  await send(["auto-updater/download-progress", { percent: 100 }]);
  expect(element.textContent.trim()).toBe("");
  await send(["auto-updater/update-downloaded", { version: "2.0.0" }]);
  await click("button", "install");
  expect(sent).toEqual([["shell/send", ["auto-updater/quit-and-install"]]]);
});

test("an update that was put off is told of again when a newer one is ready, or somebody asks", async () => {
  startStore();
  recordEffects("shell/send");
  const { element } = await show(<UpdateBannerHost />);
  // One full round of the updater: a check begins, then this version is ready.
  const nextCheck = (version: string) =>
    send(["auto-updater/checking-for-update"], ["auto-updater/update-downloaded", { version }]);
  await nextCheck("2.0.0");
  await click("[aria-label=Close]");
  // The same version that was just put off, so the banner stays away; 2.1.0 below is new and
  // shows.
  await nextCheck("2.0.0");
  expect(element.textContent.trim()).toBe("");
  await nextCheck("2.1.0");
  expect(element.textContent).toContain("ready");
  await click("[aria-label=Close]");
  // After an explicit request even 2.1.0, closed a moment ago, is announced again.
  await send(["update-dialog/check"]);
  await nextCheck("2.1.0");
  expect(element.textContent).toContain("ready");
});

test("an error page names the owner, offers another account, and reports once for each kind", async () => {
  const events = startStore(signedIn);
  const owner = { name: "Petra", email: "petra@harbour.example" };
  const { render } = await show(<ErrorPageView code="access-error" action="dashboard" owner={owner} />);
  expect(find(".error-page-owner-email").getAttribute("href")).toBe("mailto:petra@harbour.example");
  expect(find(".content-footer b").textContent).toBe("anna@vesper.example");
  // Same code with another action, so no second report; the next render changes the code and adds
  // one. Three renders make two reports.
  await render(<ErrorPageView code="access-error" action="home" />);
  await render(<ErrorPageView code="offline" action="home" />);
  expect(document.querySelector(".content-footer")).toBeNull();
  expect(events.filter(([id]) => id === "app/report-error").map((event) => event[1])).toEqual([
    { source: "editor", message: "access-error" },
    { source: "editor", message: "offline" },
  ]);
});

test("reloading from the error route loads the page that failed, also after a second failure", async () => {
  // The page that fails is this document, and its ids must turn up in the address at the end.
  startStore({ route: { name: "document", params: { workspaceId: "w", documentId: "d" } } });
  const effects = recordEffects("router/navigate-replace", "window/reload", "analytics/page-view");
  const failure: AppEvent = ["error-page/show", { code: "storage-failed", action: "reload" }];
  // The second failure arrives while the error route is current. Were that route remembered as the
  // failed one, the reload would lead back to the error page.
  await send(failure, ["router/route-changed", { name: "app-error", params: {} }], failure, ["error-page/reload"]);
  // Only the last effect counts, whatever navigation was recorded before it.
  expect(effects.at(-1)).toEqual(["window/reload", { href: "/app/presentation/w/d" }]);
});
