// Several people edit one presentation and one keyspace over a bad network, with crashes of pages and of the backend.
// OSTREL_RANDOM_SECONDS sets for how long; OSTREL_RANDOM_SEED plays a printed round again. A seed fixes the order of
// edits, crashes and faults; which request a fault meets depends on the machine's timing too.
import type { StoredTransaction } from "api/endpoints";
import { typeCodes, workspaceQuery } from "api/objects";
import { objectsOfKind } from "app/documents/objects/core";
import type { DemoPerson } from "backend/seed/cast";
import { delay, retry } from "lib/async/promise";
import { groupBy } from "lib/collections";
import { typedUuid } from "lib/id";
import { applyTransaction, plainDocument } from "model/entities/apply";
import type { DocumentId, DocumentValue } from "model/types";
import { type Client, demoEditorId, startBackend, type TestBackend } from "tests/support/backend";
import { PATIENCE_MS } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { Disk } from "tests/support/sync";
import { BadNetwork } from "tests/sync/bad-network";
import { faultsOf } from "tests/sync/gestures";
import { type Random, seededRandom } from "tests/sync/random";
import { type Edit, type Seat, SimulatedWindow } from "tests/sync/simulated-window";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

/**
 * Limits when a new round may begin. A round under way is played to its end, for which the test's
 * timeout leaves room.
 */
const SECONDS = Number(process.env.OSTREL_RANDOM_SECONDS ?? 10);
const STEPS_IN_A_ROUND = 600;
/** Mara has two devices, and two windows on the first. */
const DEVICES: readonly (readonly [DemoPerson, windows: number])[] = [
  ["mara", 2],
  ["mara", 1],
  ["tomas", 1],
  ["mira", 1],
];
const editorId = demoEditorId("mara");

let backend: TestBackend;
let clients: readonly Client[];
let mara: Client;
/**
 * Adds up over all rounds and is printed at the end, to show how much really happened.
 */
const counts = new Map<string, number>();
const count = (what: string) => counts.set(what, (counts.get(what) ?? 0) + 1);

beforeAll(async () => {
  backend = await startBackend();
  clients = await Promise.all(DEVICES.map(([person]) => backend.signIn(person)));
  mara = await backend.signIn("mara");
});
// The backend is undefined if starting it failed, and the cleanup must not hide that error behind
// its own.
afterAll(() => backend?.stop());

/** Where a window stands: after a reload another one stands there. */
class Place {
  /**
   * Keeps closed and killed windows too, and those that failed to load, because the final checks
   * ask about the edits of every one.
   */
  readonly windows: SimulatedWindow[] = [];
  /** Absent while it loads. */
  current?: SimulatedWindow;
  loading: Promise<unknown>;

  constructor(private readonly seat: Seat) {
    this.loading = this.load();
  }

  private async load(): Promise<void> {
    // Every try takes a new window. A failed one is closed before the error is passed on, so that
    // two never stand in one place.
    const attempt = async () => {
      const window = new SimulatedWindow(this.seat);
      this.windows.push(window);
      await window.load().catch((error) => window.close().then(() => Promise.reject(error)));
      return window;
    };
    this.current = await retry(attempt, { initialDelay: 50, maxDelay: 200 }).promise;
  }

  reload(how: "close" | "kill"): void {
    // A window that is still loading can't be reloaded. Clearing `current` at once makes the
    // following steps skip this place until the next window is ready.
    const window = this.current;
    if (!window) return;
    this.current = undefined;
    count(how === "kill" ? "killed pages" : "reloads");
    // The next window loads only after the old one has ended, and from the same seat, so it finds
    // the disk that the old one left.
    this.loading = window[how]().then(() => this.load());
  }
}

function setUp(documentId: DocumentId, random: Random) {
  const devices = DEVICES.map(([person, windows], index) => {
    const network = new BadNetwork((clients[index] ?? mara).request, random.fork(), count);
    // Windows of one device share its disk and its network; the random numbers and the list of own
    // folders belong to each place.
    const shared = {
      documentId,
      keyspace: workspace,
      editorId: demoEditorId(person),
      disk: new Disk(),
      request: network.request,
      count,
    };
    return {
      network,
      places: Array.from({ length: windows }, () => new Place({ ...shared, random: random.fork(), ownFolders: [] })),
    };
  });
  return { networks: devices.map(({ network }) => network), places: devices.flatMap(({ places }) => places) };
}

async function play({ networks, places }: ReturnType<typeof setUp>, random: Random): Promise<void> {
  // One folder that all windows rename, so that their names for it compete.
  const contested = typedUuid(typeCodes.dirent);
  const crashAt = random.below(STEPS_IN_A_ROUND);
  let restart: Promise<void> | undefined;
  for (let step = 0; step < STEPS_IN_A_ROUND; step++) {
    await delay(random.below(12));
    // Noted before anything else in the step, so that a crash or reload can't come between an edit
    // being kept and its being noted.
    for (const { current } of places) current?.noteWhatIsOwed();
    // Not awaited here: the editing goes on while the backend is down.
    if (step === crashAt) restart = backend.kill().then(() => backend.restart());
    // All three are drawn whether or not they are used, so a step takes the same numbers from the
    // seed even if its window is still loading.
    const [place, network, roll] = [random.pick(places), random.pick(networks), random.below(100)];
    // Out of 100 rolls 2 kill a page, 1 closes it, 1 cuts a network off, 8 reconnect one, 23
    // rename the contested folder and 65 edit the document.
    if (roll < 2) place?.reload("kill");
    else if (roll < 3) place?.reload("close");
    else if (roll < 4) network?.cutOff();
    else if (roll < 12) network?.reconnect();
    else if (roll < 35) place?.current?.renameFolder(contested);
    else place?.current?.editDocument();
  }
  count("killed backends");
  await restart;
}

async function calmDown({ networks, places }: ReturnType<typeof setUp>): Promise<readonly SimulatedWindow[]> {
  // The networks come first, as windows that are loading may need them to finish.
  await Promise.all(networks.map((network) => network.heal()));
  await Promise.all(places.map(({ loading }) => loading));
  const open = places.flatMap(({ current }) => current ?? []);
  // Failures are ignored here, since the wait below decides whether everything has arrived.
  for (const window of open)
    await Promise.all([window.documents.flush(), window.objects.sync()].map((run) => run.catch(() => {})));
  const areSynced = () => open.every(({ documents, objects }) => documents.isSynced() && objects.isSynced());
  await vi.waitUntil(areSynced, PATIENCE_MS);
  for (const window of open) window.noteWhatIsOwed();
  return open;
}

async function checkDocument(
  documentId: DocumentId,
  open: readonly SimulatedWindow[],
  all: readonly SimulatedWindow[],
) {
  const log: readonly StoredTransaction[] = (await mara.call("/fetch-document-details", { editorId, documentId }))
    .documentDetails;
  // The first entry and transactions marked as mended are left out, as the comparison is about the
  // edits that windows made.
  const accepted = log.slice(1).flatMap(({ meta }) => (meta.mended ? [] : meta.name));
  expect(new Set(accepted).size, "no edit counts twice").toBe(accepted.length);
  for (const { transactions } of all) {
    // An edit that is owed must be in the log, and another one may be. If a window made e1, e2 and
    // e3, owes e1, and the log has e1 and e3, then exactly e1, e3 is expected; a lost e1 or a
    // changed order makes the lists differ.
    const expected = transactions
      .filter(({ name, isOwed }) => isOwed || accepted.includes(name))
      .map(({ name }) => name);
    const names = new Set<unknown>(transactions.map(({ name }) => name));
    expect(
      accepted.filter((name) => names.has(name)),
      "a window's edits, in its order",
    ).toEqual(expected);
  }
  const { data } = await mara.call("/fetch-document-snapshot", { editorId, documentId });
  // Replaying the log from nothing has to give the same entities as the backend's snapshot.
  expect(plainDocument(log.reduce<DocumentValue>(applyTransaction, { entities: {} })).entities).toEqual(data.entities);
  expect(faultsOf(data.entities, documentId)).toEqual([]);
  for (const { documents } of open) {
    await documents.resync();
    expect(plainDocument(documents.document()).entities).toEqual(data.entities);
  }
}

async function checkObjects(open: readonly SimulatedWindow[], renames: readonly Edit[]) {
  const { objects } = await mara.call("/pull-objects", {
    editorId,
    keyspace: workspace,
    sinceVersion: -2,
    query: workspaceQuery,
  });
  const names = (held: typeof objects) =>
    Object.fromEntries(objectsOfKind(held, "dirent").map(({ id, name }) => [id, name]));
  const stored = names(objects);
  for (const [folder, edits] of groupBy(renames, ({ target }) => target)) {
    const lastOwed = edits.findLastIndex(({ isOwed }) => isOwed);
    // A folder without an owed name isn't checked, since none of its names had to arrive.
    if (lastOwed >= 0)
      expect(
        edits.slice(lastOwed).map(({ name }) => name),
        "the last name owed, or a later one",
      ).toContain(stored[folder]);
  }
  for (const window of open) {
    await window.objects.sync();
    expect(names(window.objects.objects())).toEqual(stored);
  }
}

async function playRound(seed: number): Promise<void> {
  console.log(`Round with OSTREL_RANDOM_SEED=${seed}`);
  const random = seededRandom(seed);
  // Made through a client of its own, past the bad networks, so that each round begins with a
  // stored deck.
  const { documentId } = await new Writer(mara, editorId).createDeck();
  const world = setUp(documentId, random);
  try {
    await play(world, random);
    const open = await calmDown(world);
    const all = world.places.flatMap(({ windows }) => windows);
    // Checked first, as an unexpected event in a window explains more than the differences it may
    // cause later.
    expect(all.flatMap(({ surprises }) => surprises)).toEqual([]);
    await checkDocument(documentId, open, all);
    await checkObjects(
      open,
      all.flatMap(({ renames }) => renames),
    );
  } finally {
    // Also closes the windows after a failed check, so that they don't go on working; a place that
    // is still loading has none to close.
    await Promise.all(world.places.map(({ current }) => current?.close()));
  }
}

test("everybody ends with the backend's state, and nothing that was kept is missing", {
  timeout: (SECONDS + 180) * 1000,
  // A second try would draw other seeds, and hide what the first one found.
  retry: 0,
}, async () => {
  const end = Date.now() + SECONDS * 1000;
  const given = process.env.OSTREL_RANDOM_SEED;
  // At least one round is played however short the time, and exactly one if a seed is given.
  do {
    await playRound(given ? Number(given) : Math.floor(Math.random() * 2 ** 31));
    count("rounds");
  } while (!given && Date.now() < end);
  console.log(Array.from(counts, ([what, n]) => `${n} ${what}`).join(", "));
});
