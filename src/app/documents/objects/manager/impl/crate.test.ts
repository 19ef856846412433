/*
 * Checks how an object manager settles versions, unsent writes, restarts and failures with its
 * backend. `started` wraps a connector's `pull` and `push` in spies: a test either scripts single
 * answers or lets two managers share one connector in memory. A `Disk` plays the storage that
 * windows have in common, and killing a window's persister plays a crash. A scripted answer must
 * be queued before the sync that is to meet it.
 */
import type { KeyspaceObject, ObjectMap } from "api/objects";
import { createObjectManager, type ObjectManagerOptions } from "app/documents/objects/manager/impl/crate";
import { classifyObjectFailure } from "app/documents/sync/failures";
import { AppError } from "lib/error";
import { memoryConnector } from "sync/connector/memory";
import type { PulledObjects } from "sync/protocols";
import { Disk, gate, manualStrategy, networkError, refusal, settle } from "tests/support/sync";
import { expect, onTestFinished, test, vi } from "vitest";

const keyspace = ["workspace", "w"] as const;
const folder = (name: string): KeyspaceObject => ({ data: { entryType: "folder", name }, meta: { type: "dirent" } });
/**
 * The same data under another type, for the tests on what a person writes in two windows.
 */
const draft = (name: string): KeyspaceObject => ({ ...folder(name), meta: { type: "preference" } });
const names = (objects: ObjectMap) =>
  Object.fromEntries(Object.entries(objects).map(([id, { data }]) => [id, "name" in data && data.name]));

/**
 * The spies come after `...options`, so they also stand in for a connector that was passed and
 * hand on to it what isn't scripted. The `reserved` set is new for each manager unless a test
 * passes one; otherwise two managers for this one keyspace would exclude each other.
 */
async function started(options: Partial<ObjectManagerOptions> = {}) {
  const connector = options.connector ?? memoryConnector({ keyspace });
  const [pull, push] = [vi.fn(connector.pull), vi.fn(connector.push)];
  const manager = createObjectManager({
    keyspace,
    strategy: manualStrategy(),
    reserved: new Set(),
    ...options,
    connector: { keyspace, pull, push },
  });
  const events: unknown[] = [];
  // Listens before `init`, so that nothing told during the start is missed.
  for (const name of ["change", "reset"] as const)
    manager.listen(name, (objects) => events.push([name, names(objects)]));
  await manager.init();
  manager.start();
  onTestFinished(manager.close);
  // Scripts the next pull and syncs. Further pulls go to the connector again.
  const answer = (pulled: Partial<PulledObjects>) => {
    pull.mockResolvedValueOnce({ version: 0, objects: {}, full: false, checkpoint: "", ...pulled });
    return manager.sync();
  };
  return { manager, pull, push, events, answer };
}

test("of two writes from the same version the first holds, and the second writer comes to see it", async () => {
  const connector = memoryConnector({ keyspace, objects: { a: folder("initial") } });
  const [ann, bob] = [await started({ connector }), await started({ connector })];
  // Both must know "initial" before they write, or the writes wouldn't start from the same
  // version.
  await Promise.all([ann.manager.sync(), bob.manager.sync()]);
  ann.manager.write({ a: folder("Ann's") });
  bob.manager.write({ a: folder("Bob's"), b: folder("new") });
  // Bob sees his own writes at once, though nothing has been sent.
  expect([names(bob.manager.objects()), bob.manager.isSynced()]).toEqual([{ a: "Bob's", b: "new" }, false]);
  // Ann's push comes first and holds. Bob's is late for `a`, but his `b` is accepted. Ann's second
  // turn is there to fetch `b`, and must not push again.
  for (const { manager } of [ann, bob, ann]) await manager.sync();
  for (const { manager } of [ann, bob]) expect(names(manager.objects())).toEqual({ a: "Ann's", b: "new" });
  expect(ann.push).toHaveBeenCalledOnce();
});

test("what is written during a push is sent after it, and a displaced sync settles with its successor", async () => {
  const { manager, push } = await started();
  const slow = gate<{ version: number }>();
  // Keeps the first push open, so that "two" and "three" are written while it is under way.
  push.mockReturnValueOnce(slow.promise);
  const syncs = [];
  for (const name of ["one", "two", "three"]) {
    manager.write({ a: folder(name) });
    syncs.push(manager.sync());
    // Lets the sync get as far as it can: without this, "one" might be overwritten before its push
    // begins.
    await settle();
  }
  slow.open({ version: -1 });
  await Promise.all(syncs);
  // "two" is never sent: "three" had replaced it by the time the first push ended.
  expect(push.mock.calls.map(([{ objects }]) => names(objects))).toEqual([{ a: "one" }, { a: "three" }]);
  expect([names(manager.objects()), manager.isSynced()]).toEqual([{ a: "three" }, true]);
});

// Each row starts from version 5 with `a` and `b`, and lists the events that a second answer may
// cause. A plain step forward tells of the changed objects alone; another checkpoint or a full set
// replaces everything, so `a` is gone afterwards.
test.each<[string, Partial<PulledObjects>, unknown[]]>([
  ["the same version", { version: 5 }, []],
  ["a lower version", { version: 4 }, []],
  ["a higher version", { version: 6, objects: { b: folder("B2") } }, [["change", { b: "B2" }]]],
  ["another checkpoint", { version: 5, checkpoint: "new", objects: { b: folder("B") } }, [["reset", { b: "B" }]]],
  ["the full set", { version: 6, full: true, objects: { c: folder("A") } }, [["reset", { c: "A" }]]],
])("a pull that answers %s", async (_, pulled, expected) => {
  const { manager, events, answer } = await started();
  await answer({ version: 5, objects: { a: folder("A"), b: folder("B") } });
  await answer(pulled);
  // The first event belongs to the answer that set up version 5. The manager's version follows the
  // backend's downwards too: after an answer of 4 it is 4.
  expect([events.slice(1), manager.version()]).toEqual([expected, pulled.version]);
});

test("a pushed write shows until a pull has caught up with it, also when the version has not moved", async () => {
  const { manager, push, events, answer } = await started();
  await answer({ version: 5, objects: { a: folder("stored") } });
  manager.write({ a: folder("refused") });
  push.mockResolvedValueOnce({ version: 6 });
  // The push was answered with 6 and this pull is still at 5, so it can't tell yet whether the
  // write was kept.
  await answer({ version: 5 });
  expect(names(manager.objects())).toEqual({ a: "refused" });
  // At 6 the pull has caught up without bringing `a`, so the write is given up and "stored" shows
  // again.
  await answer({ version: 6 });
  manager.write({ a: folder("ignored") });
  // Here push and pull both answer the version the manager already has. The write must still be
  // withdrawn, and listeners told, although no version has moved.
  push.mockResolvedValueOnce({ version: 6 });
  await answer({ version: 6 });
  expect([events.at(-1), names(manager.objects())]).toEqual([["change", { a: "stored" }], { a: "stored" }]);
});

test.each([
  ["an entry", folder],
  ["a person's draft", draft],
])(
  "a write that waited behind another push doesn't undo what was done to %s elsewhere meanwhile",
  async (_, folder) => {
    const { manager, push, answer } = await started();
    await answer({ version: 1, objects: { a: folder("A"), b: folder("B") } });
    const told = vi.fn();
    manager.listen("overruled", told);
    const slow = gate<{ version: number }>();
    push.mockReturnValueOnce(slow.promise);
    manager.write({ a: folder("A1") });
    // Queued while the push is still held. Its `a` is what this manager itself is sending; its `b`
    // comes from elsewhere.
    const synced = answer({ version: 3, objects: { a: folder("A1"), b: folder("theirs") } });
    await settle();
    // Both writes wait behind the open push, with A1 and B as what they started from.
    manager.write({ a: folder("A2"), b: folder("mine") });
    slow.open({ version: 3 });
    await synced;
    await manager.sync();
    // "A2" follows on from this manager's own "A1" and is sent. "mine" started from "B", which has
    // become "theirs" meanwhile, so it is dropped and reported with its base.
    expect(push.mock.calls.map(([{ objects }]) => names(objects))).toEqual([{ a: "A1" }, { a: "A2" }]);
    expect(told.mock.calls[0]).toEqual([[{ id: "b", written: folder("mine"), base: folder("B") }]]);
  },
);

test("what two windows write at once is joined, but not what one has gone on with", async () => {
  const connector = memoryConnector({ keyspace, objects: { a: draft("") } });
  const nameOf = (object?: KeyspaceObject) => names(object ? { object } : {}).object;
  // Appends what was written to what the backend kept, and gives undefined where the write changed
  // nothing. The order of the parts shows who came second.
  const loadJoin: ObjectManagerOptions["loadJoin"] = async () => (write, kept) =>
    nameOf(write.written) === nameOf(write.base) ? undefined : draft(`${nameOf(kept)}${nameOf(write.written)}`);
  const [ann, bob] = [await started({ connector, loadJoin }), await started({ connector, loadJoin })];
  await Promise.all([ann.manager.sync(), bob.manager.sync()]);
  ann.manager.write({ a: draft("A") });
  bob.manager.write({ a: draft("B") });
  // Ann's "A" arrives first. Bob's "B", written from the same empty name, is joined to it as "AB";
  // his second turn lets that reach the backend before Ann looks again.
  for (const { manager } of [ann, bob, bob, ann]) await manager.sync();
  expect(names(ann.manager.objects())).toEqual({ a: "AB" });

  // Its write arrives, and then the connection breaks.
  ann.pull.mockRejectedValueOnce(networkError());
  ann.manager.write({ a: draft("ABC") });
  // The pull fails after the push went through, so Ann can't know that "ABC" was kept.
  await expect(ann.manager.sync()).rejects.toThrow();
  await bob.manager.sync();
  bob.manager.write({ a: draft("ABCD") });
  await bob.manager.sync();
  // Ann now finds "ABCD", which Bob built on her "ABC". Joining once more would give "ABCDABC";
  // her write is already contained and must be let go.
  await ann.manager.sync();
  for (const { manager } of [ann, bob]) expect(names(manager.objects())).toEqual({ a: "ABCD" });
});

test("unsent writes survive a restart; a second window shows them and leaves the sending to the first", async () => {
  const disk = new Disk();
  const persister = disk.window();
  (await started({ persister })).manager.write({ a: folder("offline") });
  // Gives the write time to reach the disk before another window reads it.
  await settle();
  const second = await started({ persister: disk.window() });
  // Counts as synced, because the unsent write isn't this window's to send.
  expect([names(second.manager.objects()), second.manager.isSynced()]).toEqual([{ a: "offline" }, true]);
  // With the first window gone, the next one to start takes over its unsent write.
  persister.kill();
  const restarted = await started({ persister: disk.window() });
  await restarted.manager.sync();
  expect(restarted.push).toHaveBeenCalledOnce();
});

test("what the backend has not kept is told, after a restart too, and never by a window that hasn't written it", async () => {
  const disk = new Disk();
  const persister = disk.window();
  (await started({ persister })).manager.write({ a: folder("mine"), b: folder("kept") });
  await settle();
  const told: unknown[] = [];
  const listen = ({ manager }: Awaited<ReturnType<typeof started>>) =>
    manager.listen("overruled", (writes) => told.push(...writes.map(({ id, written, base }) => [id, written, base])));
  const onlooker = await started({ persister: disk.window() });
  listen(onlooker);
  // The onlooker shows the first window's writes but didn't make them, so their being overruled
  // isn't its to report.
  await onlooker.answer({ version: 1, objects: { a: folder("theirs") } });
  expect(told).toEqual([]);

  persister.kill();
  const restarted = await started({ persister: disk.window() });
  listen(restarted);
  restarted.push.mockResolvedValueOnce({ version: 2 });
  // `b` comes back as it was written, so `a` alone is reported. Its base is undefined: nothing had
  // been pulled when it was written.
  await restarted.answer({ version: 2, objects: { a: folder("theirs"), b: folder("kept") } });
  restarted.manager.write({ a: folder("lost") });
  await restarted.manager.stop();
  // Clearing drops "lost" unsent, and that is reported as well. The manager is stopped first.
  await restarted.manager.clear();
  expect(told).toEqual([
    ["a", folder("mine"), undefined],
    ["a", folder("lost"), folder("theirs")],
  ]);
});

test("a push that a crash left open is repeated unchanged, and what came later goes under another id", async () => {
  const [disk, connector] = [new Disk(), memoryConnector({ keyspace })];
  const persister = disk.window();
  const crashed = await started({ persister, connector });
  // The push neither ends nor reaches the shared connector. "one" therefore stays open, and "two"
  // has to wait behind it.
  crashed.push.mockReturnValue(gate<never>().promise);
  for (const name of ["one", "two"]) {
    crashed.manager.write({ a: folder(name) });
    void crashed.manager.sync();
    await settle();
  }
  persister.kill();
  const { manager, push } = await started({ persister: disk.window(), connector });
  await manager.sync();
  // Each push has one argument, so flattening the calls gives the pushes themselves. `lastCall` is
  // a list of arguments, hence the brackets around `repeated`.
  const [repeated, later] = push.mock.calls.flat();
  expect([repeated]).toEqual(crashed.push.mock.lastCall);
  // "two" mustn't travel under the id of the repeated push, whose content has to stay what it was.
  expect([later?.writerId === repeated?.writerId, names(manager.objects())]).toEqual([false, { a: "two" }]);
});

test("a copy that was pulled with another query is pulled anew", async () => {
  const disk = new Disk();
  const first = await started({ persister: disk.window(), query: ["dirent"] });
  await first.answer({ version: 5 });
  await first.manager.close();
  const second = await started({ persister: disk.window(), query: ["dirent", "font"] });
  await second.manager.sync();
  // Starts from -1 and without a checkpoint, although version 5 is stored. Going on from 5 could
  // leave out fonts that were there before, since the first query didn't ask for them.
  expect(second.pull.mock.calls).toEqual([[-1, { checkpoint: undefined, query: ["dirent", "font"] }]]);
});

test("whoever waits hears of the first failure, while the manager tries on", async () => {
  const { manager, push } = await started();
  push.mockRejectedValueOnce(networkError());
  manager.write({ a: folder("A") });
  await expect(manager.waitForPull()).rejects.toMatchObject({ data: { step: "push", source: "connector" } });
  // The test asks for no further sync: the second push, which the connector answers, is the
  // manager's own doing.
  await vi.waitFor(() => expect(manager.isSynced()).toBe(true));
});

test("one manager for a keyspace, until it closes; closing ends the waiting", async () => {
  const reserved = new Set<string>();
  const { manager, pull } = await started({ reserved });
  await expect(started({ reserved })).rejects.toThrow("Cannot init - Object Manager already exists for keyspace");
  // This pull never answers, so closing is the one thing that can end the wait.
  pull.mockReturnValue(gate<PulledObjects>().promise);
  // The expectation is attached before `close`, so that the rejection finds a handler when it
  // comes.
  const waiting = expect(manager.waitForPull()).rejects.toThrow(
    "Object Manager closed while waiting in wait-for-pull+",
  );
  await manager.close();
  await waiting;
  // Starts with the same `reserved` set, which works just because closing has given the keyspace
  // back.
  await started({ reserved });
});

test.each([
  [new AppError("Request", {}, networkError()), "network"],
  [new AppError("Slow", { reason: "timeout" }), "timed-out"],
  [refusal(400), "bad-request"],
  [refusal(401), "invalid-session"],
  [refusal(403), "forbidden"],
  [refusal(413), "client-error"],
  [refusal(503), "server-error"],
  [new AppError("Disk", { reason: "storage-failed" }, new TypeError("not the network")), "storage-failed"],
  [new Error("Bug"), "unknown"],
])("%s counts as %s", (cause, reason) => {
  // The extra wrapper shows that the cause is looked for further down. In the "storage-failed" row
  // the stated reason must win over the `TypeError` beneath it, which could pass for a network
  // fault.
  expect(classifyObjectFailure(new AppError("Tagged", {}, cause))).toBe(reason);
});
