/*
 * Runs one backend through crashes, restarts and a reset, and checks what its data folder holds
 * afterwards. The tests share that backend and run in order. The workspace name set in the first
 * test must still be there at the end of the third, until the reset brings back the seeded one. A
 * test that stops the backend or starts it with other settings therefore leaves it running as
 * usual for the next.
 */
import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { demoEditorId, demoPeople, startBackend, statusOf, type TestBackend } from "tests/support/backend";
import { authorization, submitForm } from "tests/support/client";
import { afterAll, beforeAll, expect, onTestFinished, test } from "vitest";

let backend: TestBackend;

beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.stop());

const editorId = demoEditorId("mara");
/**
 * Reads the folder anew on each call, so files written during a restart are found.
 */
const dataFiles = (prefix: string) => readdirSync(backend.dataDir).filter((name) => name.startsWith(prefix));

/**
 * Signs in each time, so the answer doesn't depend on a session from before a restart or reset.
 */
async function workspaceName(): Promise<string | undefined> {
  const { call, userId } = await backend.signIn();
  return (await call("/fetch-workspaces", { userId }))[0]?.name;
}

test("what was answered is there after a crash, and the token still counts", async () => {
  const mara = await backend.signIn();
  await mara.call("/set-workspace-name", { editorId, name: "Before the crash" });
  await backend.kill();
  await backend.restart();
  expect((await mara.call("/fetch-workspaces", { userId: mara.userId }))[0]?.name).toBe("Before the crash");
});

test("taken ports lead to the next free pair, but two backends never share their data", async () => {
  const port = Number(new URL(backend.url).port);
  const second = await startBackend({ args: ["--port", String(port)] });
  // Registered before the expectations, so the second backend stops even if one of them fails.
  onTestFinished(() => second.stop());
  const [app, files] = [second.addresses.app, second.addresses.files].map((address) => Number(new URL(address).port));
  expect(app).toBeGreaterThan(port);
  expect(files).toBe(Number(app) + 1);
  await expect(backend.command("serve")).rejects.toThrow("Another backend");
});

test("an older database is copied before it is changed, and a newer one is left alone", async () => {
  await backend.kill();
  // Without these tables and the row that records their migration, the database looks as if that
  // update had never run.
  for (const table of ["errorReports", "trackedEvents"]) backend.sql(`DROP TABLE ${table}`);
  backend.sql("DELETE FROM migrations WHERE name = 'reports'");
  await backend.restart();
  expect(dataFiles("before-update-")).toHaveLength(1);

  // A migration name the backend doesn't know marks the database as newer. The row has to go
  // again, or the next restart would be refused too.
  backend.sql("INSERT INTO migrations VALUES ('of tomorrow', 0)");
  await expect(backend.restart()).rejects.toThrow("newer version");
  backend.sql("DELETE FROM migrations WHERE name = 'of tomorrow'");
  await backend.restart();
  expect(await workspaceName()).toBe("Before the crash");
});

test("a backend that others can reach refuses its demonstration people, and has no test control unless asked", async () => {
  const mara = await backend.signIn();
  const url = backend.url;
  const args = ["--public-url", "https://slides.example", "--public-files-url", "https://files.example"];
  await backend.restart({ args, env: { OSTREL_TEST_FAULTS: "" } });
  expect(await statusOf(mara.call("/fetch-editors", { editorId }))).toBe(401);
  expect((await submitForm(authorization(url).page(), { demo: demoPeople.mara.email })).status).toBe(403);
  expect(await (await fetch(authorization(url).page())).text()).not.toContain("Mara");
  expect((await fetch(`${url}/test/faults`, { method: "POST", body: "[]" })).status).toBe(404);
  // Back to the usual settings, which the tests below count on.
  await backend.restart();
});

test("reset leads back to the first start, but not under a running backend", async () => {
  await expect(backend.command("reset")).rejects.toThrow("Ostrel is running");
  await backend.kill();
  await backend.command("reset");
  await backend.restart();
  expect(await workspaceName()).toBe("Vesper Line");
});

test("a database that can't be read is set aside, and the person is told", async () => {
  await backend.kill("SIGTERM");
  // 21 characters times 100 give 2,100 bytes, without the header that begins a SQLite file.
  const garbage = "This is no database. ".repeat(100);
  writeFileSync(join(backend.dataDir, "ostrel.sqlite"), garbage);
  await backend.restart();
  // If nothing was set aside, this is the folder itself, and reading it as a file fails the test.
  const kept = join(backend.dataDir, dataFiles("unreadable-")[0] ?? "");
  expect(readFileSync(kept, "utf8")).toBe(garbage);
  expect(backend.notices).toEqual([expect.stringContaining(kept)]);
  expect(await workspaceName()).toBe("Vesper Line");
});
