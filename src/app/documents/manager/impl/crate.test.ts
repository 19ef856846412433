/*
 * Runs document managers against a fake backend whose connector calls are mocks, with a strategy
 * that the tests trigger by hand. Gates hold back answers, so that a test can fix the order in
 * which a push, its answer and a pull take effect. A disk with several windows stands for local
 * storage: killing a window plays a crash, and opening another shows what was kept. Most tests end
 * by comparing the slides that show with the length of the backend's log or with the events
 * received.
 */
import type { ManagerOptions, SetAside, StartOptions } from "app/documents/manager";
import { createDocumentManager } from "app/documents/manager/impl/crate";
import {
  addSlide,
  creation,
  documentId,
  fakeBackend,
  removeSlide,
  slidesIn,
  slidesOf,
  transaction,
  write,
} from "app/documents/manager/impl/fixtures";
import { applyTransaction } from "model/entities/apply";
import type { DocumentValue } from "model/types";
import { Disk, gate, manualStrategy, networkError, refusal, settle } from "tests/support/sync";
import { seededRandom } from "tests/sync/random";
import { expect, onTestFinished, test, vi } from "vitest";

type Backend = ReturnType<typeof fakeBackend>;

/**
 * The listeners are attached after the start, so updates and setAside hold nothing from the
 * opening itself. A start that fails rejects here, before there is a manager to return. The
 * manager is closed when the test ends, whether it passes or not.
 */
async function started({ connector }: Backend, options: Partial<ManagerOptions> = {}, start?: StartOptions) {
  const strategy = manualStrategy();
  const manager = createDocumentManager({ documentId, editorId: "e", connector, strategy, ...options });
  onTestFinished(manager.close);
  const updates = vi.fn();
  const setAside: SetAside[] = [];
  await manager.start(start);
  manager.listen("update", updates);
  manager.listen("set-aside", (changes) => setAside.push(changes));
  return { manager, strategy, updates, setAside };
}

/** The next push is accepted, and its answer waits for the test. */
function holdAnswer({ connector, accept }: Backend) {
  // The transaction is accepted before the wait, so a pull can bring it while its push is still
  // open. Later pushes are answered as usual.
  const answer = gate();
  connector.push.mockImplementationOnce(async ({ transaction, sessionId, sequence }) => {
    const accepted = accept(transaction, sessionId, sequence);
    return answer.promise.then(() => accepted);
  });
  return answer;
}

test("unsent changes stay on top of those of others, however many pages these take", async () => {
  const backend = fakeBackend();
  const { manager, updates } = await started(backend);
  // This push is never answered, so "mine" stays unsent to the end of the test.
  backend.connector.push.mockReturnValue(gate<never>().promise);
  expect(slidesIn(manager.transact(addSlide("mine")))).toEqual(["mine"]);
  // Three foreign transactions in pages of two make two pulls, hence two updates. The version goes
  // from 1, the creation, to 4.
  backend.state.pageSize = 2;
  for (const slide of ["a", "b", "c"]) backend.accept(addSlide(slide));
  await manager.resync();
  expect([slidesOf(manager), manager.seqId(), manager.isSynced()]).toEqual([["a", "b", "c", "mine"], 4, false]);
  expect(updates).toHaveBeenCalledTimes(2);
});

test("its own transactions come back without an update, and what shows keeps its identity", async () => {
  const backend = fakeBackend();
  const { manager, updates } = await started(backend);
  manager.transact(addSlide("a"));
  const shown = manager.transact(addSlide("b"));
  await manager.flush();
  await manager.resync();
  expect([
    backend.connector.push.mock.calls.length,
    updates.mock.calls,
    manager.crate.data.get().transactions?.size,
  ]).toEqual([2, [], 0]);
  // The same object, not just an equal one: neither the acknowledgement nor the pull may build the
  // document anew when nothing changes.
  expect(manager.document()).toBe(shown);
});

test("a transaction that a pull brings before its push is answered is not applied twice", async () => {
  const backend = fakeBackend();
  const { manager } = await started(backend);
  const answer = holdAnswer(backend);
  manager.transact(addSlide("a"));
  await settle();
  // The log now has the creation, the slide and its removal as versions 1 to 3. The pull brings
  // the last two while the push of the slide still waits.
  backend.accept(removeSlide("a"));
  await manager.resync();
  expect([slidesOf(manager), manager.isSynced()]).toEqual([[], true]);
  // The late answer is for a transaction that the pull has brought already. Applied again it would
  // bring the slide back, and no ack may stay behind for it.
  answer.open();
  await settle();
  expect([slidesOf(manager), manager.crate.data.get().acks?.size]).toEqual([[], 0]);
});

test("a transaction whose answer was lost counts once after a crash", async () => {
  const [backend, disk] = [fakeBackend(), new Disk()];
  const persister = disk.window();
  // Nobody opens this gate: the backend has the transaction, but the window is killed before it
  // learns so.
  holdAnswer(backend);
  (await started(backend, { persister })).manager.transact(addSlide("a"));
  await settle();
  persister.kill();
  // With localFirst the copy opens without a pull, so the transaction still counts as unsent and
  // is pushed a second time. The log must stay at two, the creation and the slide.
  const { manager } = await started(backend, { persister: disk.window() }, { localFirst: true });
  await manager.flush();
  expect([slidesOf(manager), backend.log.length]).toEqual([["a"], 2]);
});

test("only texts that somebody else has written too are told of as merged, not those of an earlier session", async () => {
  const [backend, disk] = [fakeBackend(), new Disk()];
  const persister = disk.window();
  const first = await started(backend, { persister });
  for (const text of ["alone", "together"]) first.manager.transact(write(text, "<p>Mine</p>"));
  await first.manager.flush();
  persister.kill();
  // Only "together" gets a second author. The pull also brings back both texts of the first
  // session, which must be known as this device's own by session and sequence.
  backend.accept(write("together", "<p>Theirs</p>"));
  const { manager, updates } = await started(backend, { persister: disk.window() }, { localFirst: true });
  await manager.resync();
  expect(updates.mock.calls.map(([, merged]) => merged)).toEqual([["together"]]);
});

test("a text that the backend has mended after two people wrote in it is told of as merged", async () => {
  const backend = fakeBackend();
  const { manager, updates } = await started(backend);
  const answer = holdAnswer(backend);
  manager.transact(write("headline", "<p>Mine</p>"));
  await settle();
  const frame = { xStart: 0, xEnd: 1, yStart: 0, yEnd: 0.3 };
  const mending = transaction({ op: "set", entity: "headline", attribute: "frame", value: frame });
  // The change is to a frame, which alone would not count as writing in a text. The mark in meta
  // makes it count, and the person's own text still stands because its push is unanswered.
  backend.accept({ ...mending, meta: { mended: true } });
  await manager.resync();
  answer.open();
  expect(updates.mock.calls.map(([, merged]) => merged)).toEqual([["headline"]]);
});

test("what a second window has not sent is kept too, beside the first one's", async () => {
  const [backend, disk] = [fakeBackend(), new Disk()];
  const windows = [disk.window(), disk.window()];
  const managers = [];
  // Neither window syncs, so what they add can outlast them only on the disk.
  for (const persister of windows) managers.push((await started(backend, { persister }, { autoStart: false })).manager);
  for (const [index, manager] of managers.entries()) manager.transact(addSlide(`of window ${index}`));
  await settle();
  for (const window of windows) window.kill();
  const { manager } = await started(backend, { persister: disk.window() });
  // Sorted, because the order between the two windows is not what is tested.
  expect(slidesOf(manager).toSorted()).toEqual(["of window 0", "of window 1"]);
});

test.each([400, 413])("a transaction refused with %i is set aside, and the next ones are sent", async (status) => {
  const backend = fakeBackend();
  const { manager, setAside, updates } = await started(backend);
  backend.connector.push.mockRejectedValueOnce(refusal(status));
  manager.transact(addSlide("refused"));
  manager.transact(addSlide("fine"));
  await manager.flush();
  // What is set aside shows the document with the refused slide still in it; the update that
  // follows shows it without. The log has the creation and "fine".
  expect(setAside.map(({ cause, document }) => [cause, slidesIn(document)])).toEqual([
    ["refused", ["refused", "fine"]],
  ]);
  expect([slidesIn(updates.mock.lastCall?.[0]), backend.log.length]).toEqual([["fine"], 2]);
});

test("what was taken back goes with its undo, and alone where the two are refused", async () => {
  const backend = fakeBackend([creation, addSlide("a")]);
  // Syncing starts later, so that the removal and its undo are both waiting when the first push
  // goes out.
  const { manager, setAside } = await started(backend, {}, { autoStart: false });
  manager.transact(removeSlide("a"));
  manager.transact({ ...addSlide("a"), meta: { undo: true } });
  manager.transact(addSlide("b"));
  backend.connector.push.mockRejectedValueOnce(refusal(400));
  const sent = () => backend.connector.push.mock.calls.map(([{ following = [] }]) => 1 + following.length);
  manager.startSync();
  await manager.flush();
  // The first push carries the removal with its undo and is refused. The removal then goes alone,
  // the undo after it, and "b" last: sizes 2, 1, 1, 1. With the creation and the first slide the
  // log comes to five, and as the second tries succeed, nothing is set aside.
  expect([sent(), backend.log.length, setAside, manager.isSynced()]).toEqual([[2, 1, 1, 1], 5, [], true]);
});

test("what was taken back before it was sent leaves what others have done there", async () => {
  const lower = (yStart: number, from: number) => {
    const [value, oldValue] = [yStart, from].map((edge) => ({ xStart: 0, xEnd: 1, yStart: edge, yEnd: 1 }));
    return transaction({ op: "set", entity: "headline", attribute: "frame", oldValue, value });
  };
  const backend = fakeBackend([creation, addSlide("a"), lower(0.3, 0)]);
  const { manager } = await started(backend, {}, { autoStart: false });
  // These six steps add up to nothing: the slide "a" and the frame end as they began. 0.1 + 0.2 is
  // not exactly 0.3 in floating point, so the frame must count as put back in spite of the
  // rounding.
  const steps = [
    lower(0.2, 0.3),
    removeSlide("a"),
    addSlide("b"),
    removeSlide("b"),
    addSlide("a"),
    lower(0.1 + 0.2, 0.2),
  ];
  for (const step of [...steps, addSlide("c")]) manager.transact(step);
  // Others have removed "a" and moved the edge to 0.5 in the meantime. Sent as they are, the steps
  // above would bring the slide back and the edge to 0.3; only "c" may have an effect.
  for (const change of [removeSlide("a"), lower(0.5, 0.3)]) backend.accept(change);
  manager.startSync();
  await manager.flush();
  await manager.resync();
  expect([slidesOf(manager), manager.document().entities.headline]).toMatchObject([["c"], { frame: { yStart: 0.5 } }]);
});

test("steps that are undone and redone while they are on their way end as they show", async () => {
  // The seed decides each roll and wait, and it is named when the expectation fails, so that a
  // failing round can be run again alone.
  for (let seed = 0; seed < 300; seed++) {
    const random = seededRandom(seed);
    const backend = fakeBackend([creation, write("note", "<p>0</p>")]);
    const wait = async () => {
      for (let turns = random.below(6); turns > 0; turns--) await settle();
    };
    // Taken before the mock is replaced, as the new one calls it. Waits of zero to five turns
    // before and after let steps fall both ahead of the backend's acceptance and between that and
    // the answer.
    const accept = backend.connector.push.getMockImplementation() as typeof backend.connector.push;
    backend.connector.push.mockImplementation(async (push) => {
      await wait();
      const answer = await accept(push);
      await wait();
      return answer;
    });
    const { manager, strategy } = await started(backend);
    // The history of the note, with shown as the place in it. Undoing and redoing move the place
    // and leave the list as it is.
    const texts = ["<p>0</p>"];
    let shown = 0;
    const show = (place: number) => {
      const [oldValue, value] = [texts[shown], texts[place]];
      shown = place;
      manager.transact(transaction({ op: "set", entity: "note", attribute: "body", oldValue, value }));
    };
    for (let step = 1; step < 25; step++) {
      const roll = random.below(10);
      // Of ten rolls, 0 to 2 write a new text, 3 to 5 undo and 6 to 8 redo. An undo at the start
      // becomes a redo if there is one, and whatever can't be done becomes somebody else's change
      // to another entity.
      if (roll < 3 || texts.length === 1) {
        // A new text drops what could have been redone: with three texts and shown at 1, the third
        // is replaced.
        texts.splice(shown + 1, texts.length, `<p>${step}</p>`);
        show(shown + 1);
      } else if (roll < 6 && shown > 0) show(shown - 1);
      else if (roll < 9 && shown < texts.length - 1) show(shown + 1);
      else backend.accept(write("other", String(step)));
      if (random.chance(0.3)) strategy.sync();
      await wait();
    }
    await manager.flush();
    // The log replayed from nothing is what a new reader would get. It must agree with what the
    // manager shows and with the place in the history.
    const stored = backend.log.reduce<DocumentValue>(applyTransaction, { entities: {} });
    const bodies = [stored, manager.document()].map(({ entities }) => entities.note);
    expect(bodies, `seed ${seed}`).toEqual([{ body: texts[shown] }, { body: texts[shown] }]);
    // Closed in each round, or the managers of 300 rounds would stay open until the test ends.
    await manager.close();
  }
});

test("clearing hands over what is unsent, and only then", async () => {
  const [backend, disk] = [fakeBackend(), new Disk()];
  const { manager, setAside } = await started(backend, { persister: disk.window() }, { autoStart: false });
  manager.transact(addSlide("unsent"));
  await manager.clear();
  // A change after clearing is ignored, so the second clear finds nothing unsent and hands nothing
  // over.
  manager.transact(addSlide("of a page that is about to go"));
  await manager.clear();
  expect(setAside.map(({ cause, document }) => [cause, slidesIn(document)])).toEqual([["cleared", ["unsent"]]]);
  expect(slidesOf((await started(backend, { persister: disk.window() })).manager)).toEqual([]);
});

test("a new document asks nothing of the backend before its first push, which waits for its listing", async () => {
  const backend = fakeBackend([]);
  const listed = gate();
  const { manager, strategy } = await started(
    backend,
    { beforeFirstPush: () => listed.promise },
    { transaction: creation },
  );
  manager.transact(addSlide("a"));
  // Ends without a request, since a new document has nothing to pull. The three zeros below are
  // the calls of the connector's methods.
  await manager.resync();
  expect([strategy.isRunning, ...Object.values(backend.connector).map((call) => call.mock.calls.length)]).toEqual([
    false,
    0,
    0,
    0,
  ]);
  listed.open();
  // The flush gets past the creation only now that the listing is there. The strategy starts after
  // that first push, not before.
  await manager.flush();
  await settle();
  expect([strategy.isRunning, backend.log.length]).toEqual([true, 2]);
});

// A network error is transient, and a pull that hangs is given up after a short patience, so in
// both cases the copy opens. A 403 is a refusal and fails the start.
test.each([
  ["fails", () => Promise.reject(networkError()), "opens"],
  ["hangs", () => gate<never>().promise, "opens"],
  ["refuses", () => Promise.reject(refusal(403)), "fails"],
])("a local copy, when the backend %s", async (_, pull, outcome) => {
  const [backend, disk] = [fakeBackend([creation, addSlide("a")]), new Disk()];
  // The first opening, with a backend that answers, leaves the local copy that the second one
  // finds.
  await (await started(backend, { persister: disk.window() })).manager.close();
  backend.connector.pull.mockImplementation(pull);
  const opening = started(backend, { persister: disk.window() });
  expect(
    await opening.then(
      ({ manager }) => slidesOf(manager).length === 1 && "opens",
      () => "fails",
    ),
  ).toBe(outcome);
});

test("a document of a newer application neither opens nor is changed", async () => {
  const backend = fakeBackend();
  const { manager } = await started(backend);
  const interrupted = vi.fn();
  manager.listen("interrupted", interrupted);
  backend.accept({ ...addSlide("new"), schemaVersion: 3 });
  await expect(manager.resync()).rejects.toThrow("Expected schema-version less or equal to 2 but got 3");
  // The version stays at 1, so nothing of the pulled transaction was taken in.
  expect([interrupted.mock.lastCall?.[0].reason, manager.seqId()]).toEqual(["unsupported-schema-version", 1]);

  // The same must hold on the other way in, where the newer version comes with a snapshot rather
  // than a transaction.
  backend.connector.pullSnapshot.mockResolvedValue({
    version: 2,
    data: { entities: {}, schemaVersion: 3 },
    meta: backend.state.meta,
  });
  await expect(started(backend)).rejects.toMatchObject({ data: { code: "unsupported-schema-version" } });
});

test("requests during a pull share one more; an answer that comes after the stop leaves no trace", async () => {
  const backend = fakeBackend();
  const { manager, strategy } = await started(backend);
  const { pull } = backend.connector;
  const answerNow = pull.getMockImplementation() as typeof pull;
  const answers = [gate(), gate()];
  // The number of calls so far picks the gate, so the count is cleared of the pull made by the
  // start.
  pull
    .mockClear()
    .mockImplementation((asked) => answers[pull.mock.calls.length - 1]?.promise.then(() => answerNow(asked)) as never);
  // The first request starts a pull that waits at its gate; the other two, made meanwhile, share
  // the second.
  for (let i = 0; i < 3; i++) {
    strategy.sync();
    await settle();
  }
  answers[0]?.open();
  await settle();
  await manager.stop();
  backend.accept(addSlide("late"));
  // The slide was accepted before this gate opens, so the second answer does contain it. It comes
  // after the stop and must not show.
  answers[1]?.open();
  await settle();
  expect([pull.mock.calls.length, slidesOf(manager)]).toEqual([2, []]);
});
