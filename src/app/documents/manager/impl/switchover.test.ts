/*
 * Runs the switchover with both real managers against the fake backend, with strategies that sync
 * only when a test says so. A test changes the backend's meta or replaces one answer of the
 * connector, calls `sync`, and then checks what is shown, what was heard and which manager runs.
 * Tests that open the document twice pass the same `Disk` to `started`, which is how the second
 * manager finds the first one's copy.
 */
import { createDocumentManager } from "app/documents/manager/impl/crate";
import {
  addSlide,
  creation,
  documentId,
  fakeBackend,
  metaOf,
  slidesIn,
  slidesOf,
} from "app/documents/manager/impl/fixtures";
import { createSnapshotManager } from "app/documents/manager/impl/snapshot";
import { createSwitchover } from "app/documents/manager/impl/switchover";
import { delay } from "lib/async/promise";
import { Disk, gate, manualStrategy, networkError, refusal, settle } from "tests/support/sync";
import { expect, onTestFinished, test, vi } from "vitest";

/**
 * Lacks "document:transaction-read", without which the fake backend's `pull` gives no
 * transactions.
 */
const READER = metaOf("document:read");
const EDITOR = metaOf("document:read", "document:transaction-read", "document:write");

async function started({ connector }: ReturnType<typeof fakeBackend>, disk = new Disk()) {
  // One strategy for each manager, so that `running` can tell them apart: [true, false] means that
  // the document manager syncs, [false, true] the snapshot manager.
  const strategies = [manualStrategy(), manualStrategy()] as const;
  const options = { documentId, editorId: "e", connector, persister: disk.window() };
  const manager = createSwitchover({
    "document-manager": createDocumentManager({ ...options, strategy: strategies[0] }),
    "snapshot-manager": createSnapshotManager({ ...options, strategy: strategies[1] }),
  });
  onTestFinished(manager.close);
  await manager.start();
  // Listened to only after the start, so the counts in the tests leave out what the start itself
  // triggers.
  const heard = {
    update: vi.fn(),
    "meta-changed": vi.fn(),
    switchover: vi.fn(),
    "set-aside": vi.fn(),
    "switchover-interrupted": vi.fn(),
  };
  for (const [name, listener] of Object.entries(heard)) manager.listen(name as keyof typeof heard, listener);
  async function sync(): Promise<void> {
    for (const strategy of strategies) strategy.sync();
    await settle();
  }
  return { manager, heard, sync, running: () => strategies.map(({ isRunning }) => isRunning) };
}

test("it follows the person's rights both ways, and gives up unsent changes only into a backup", async () => {
  const backend = fakeBackend([creation, addSlide("a")]);
  const { manager, heard, sync, running } = await started(backend);
  // The first push is never answered, so "unsent" is still waiting when the rights go. Later
  // pushes reach the backend as usual.
  backend.connector.push.mockReturnValueOnce(gate<never>().promise);
  manager.transact(addSlide("unsent"));
  backend.state.meta = READER;
  await sync();
  // The backup has the local slide, while the document shown afterwards is the backend's alone.
  expect([slidesIn(heard["set-aside"].mock.lastCall?.[0].document), slidesIn(heard.update.mock.lastCall?.[0])]).toEqual(
    [["a", "unsent"], ["a"]],
  );
  expect([running(), manager.isSynced()]).toEqual([[false, true], true]);
  expect(() => manager.transact(addSlide("b"))).toThrow("This document can only be read");

  backend.state.meta = EDITOR;
  // Whoever hears of the right may use it at once.
  const edit = vi.fn(() => manager.transact(addSlide("b")));
  manager.listen("meta-changed", edit);
  await sync();
  await manager.flush();
  // One call, and it returned. Had "meta-changed" been passed on while the snapshot manager was
  // still active, `transact` would have thrown and the type would be "throw".
  expect(edit.mock.results.map(({ type }) => type)).toEqual(["return"]);
  // "unsent" doesn't come back with the document manager: its store was cleared when the rights
  // went.
  expect([running(), slidesOf(manager), manager.meta()]).toEqual([[true, false], ["a", "b"], EDITOR]);
  expect(heard.switchover.mock.calls.flat()).toEqual([
    { from: "document-manager", to: "snapshot-manager" },
    { from: "snapshot-manager", to: "document-manager" },
  ]);
});

test("a change of mode that fails is tried again after the next pull", async () => {
  const backend = fakeBackend([creation, addSlide("a")]);
  const { manager, heard, sync } = await started(backend);
  backend.state.meta = READER;
  // Only the first snapshot fails, and with it the start of the new manager. The old one stays
  // active and goes on showing "a".
  backend.connector.pullSnapshot.mockRejectedValueOnce(networkError());
  await sync();
  expect([heard["switchover-interrupted"].mock.lastCall?.[0].manager, slidesOf(manager)]).toEqual([
    "snapshot-manager",
    ["a"],
  ]);
  await sync();
  // Once, although there were two attempts: the event comes at the end of a switch that succeeded.
  expect(heard.switchover).toHaveBeenCalledOnce();
});

test("a reader follows by snapshots, hears only of what differs, and has the last one offline", async () => {
  const [backend, disk] = [fakeBackend([creation]), new Disk()];
  backend.state.meta = READER;
  const { manager, heard, sync } = await started(backend, disk);
  // A new object that differs only in its title: the meta counts as changed, the entities don't.
  backend.state.meta = { ...READER, title: "Renamed" };
  await sync();
  expect([heard["meta-changed"].mock.calls.length, heard.update.mock.calls.length]).toEqual([1, 0]);
  backend.accept(addSlide("a"));
  await sync();
  expect([heard["meta-changed"].mock.calls.length, heard.update.mock.calls.length]).toEqual([1, 1]);

  await manager.close();
  // Each snapshot from here on fails and a reader's pull has no transactions, so the slide can
  // only come from the disk.
  backend.connector.pullSnapshot.mockRejectedValue(networkError());
  expect(slidesOf((await started(backend, disk)).manager)).toEqual(["a"]);
});

test("on a network that hangs a reader's copy opens, and the answer that comes late leaves no trace", async () => {
  const [backend, disk] = [fakeBackend([creation, addSlide("a")]), new Disk()];
  backend.state.meta = READER;
  await (await started(backend, disk)).manager.close();
  // Taken before "b" is added: version 2, with the reader's meta.
  const outdated = await backend.connector.pullSnapshot({ documentId });
  const hanging = gate<typeof outdated>();
  backend.connector.pullSnapshot.mockReturnValueOnce(hanging.promise);
  const { manager, heard, sync, running } = await started(backend, disk);
  // The start has ended although the snapshot request that hangs is still open.
  expect([slidesOf(manager), running()]).toEqual([["a"], [false, true]]);

  backend.accept(addSlide("b"));
  backend.state.meta = EDITOR;
  await sync();
  // The old answer arrives after the switch to the document manager. If it were still taken, the
  // version would fall from 3 to 2 and the meta would be the reader's again.
  hanging.open(outdated);
  await settle();
  expect([manager.seqId(), manager.meta(), running()]).toEqual([3, EDITOR, [true, false]]);
  expect(heard["switchover-interrupted"]).not.toHaveBeenCalled();
});

test("a reader's copy stays shut when the backend refuses at once", async () => {
  const [backend, disk] = [fakeBackend([creation]), new Disk()];
  backend.state.meta = READER;
  await (await started(backend, disk)).manager.close();
  const forbidden = refusal(403);
  backend.connector.pullSnapshot.mockRejectedValueOnce(forbidden);
  // There is a copy on the disk here as well, but a refusal that arrives at once ends the start,
  // unlike an answer that is merely late. `toBe` asks for the very same error object.
  await expect(started(backend, disk)).rejects.toBe(forbidden);
});

test("without a copy a slow backend is waited for, and asked only once", async () => {
  const backend = fakeBackend([creation, addSlide("a")]);
  const snapshot = await backend.connector.pullSnapshot({ documentId });
  // `mockClear` drops the call made just above, so that the count at the end is that of the start
  // alone.
  backend.connector.pullSnapshot.mockClear().mockReturnValueOnce(delay(400).then(() => snapshot));
  const { manager, running } = await started(backend);
  expect([slidesOf(manager), running()]).toEqual([["a"], [true, false]]);
  expect(backend.connector.pullSnapshot).toHaveBeenCalledOnce();
});
