/*
 * Calls resetPassword directly, without a browser, first against a running backend and then
 * against one that has been killed.
 */
import { resetPassword } from "app/account/auth/password";
import { setConfig } from "lib/config";
import { setAppender } from "lib/logging";
import { startBackend } from "tests/support/backend";
import { expect, it, onTestFinished, vi } from "vitest";

it("has a link for a new password mailed, and tells when that failed", async () => {
  const backend = await startBackend();
  onTestFinished(() => backend.stop());
  setConfig(backend.config);
  // The second call fails on purpose; this drops what is logged.
  setAppender(() => undefined);
  const asked = { email: "ada@kiln.example", onSent: vi.fn(), onError: vi.fn() };
  await backend.signUp(asked.email);

  await resetPassword(asked);
  expect((await backend.mails(asked.email))[0]?.link).toContain("/new-password/");
  await backend.kill();
  await resetPassword(asked);
  // The same spies serve both calls, so these are totals: one success, then one failure.
  expect([asked.onSent.mock.calls.length, asked.onError.mock.calls.length]).toEqual([1, 1]);
});
