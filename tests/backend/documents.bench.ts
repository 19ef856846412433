/*
 * Measures a running backend under load and fails when it gets too slow: many documents at once,
 * one large deck, and a first load after a restart. One backend and one signed-in writer serve the
 * three benchmarks, which create their own decks so that none depends on another's data. The two
 * throughput benchmarks scale their limits by how busy the machine is, while the loading benchmark
 * compares two timings from the same machine. The figures are printed before their limits are
 * checked, so a run that misses a limit still shows them.
 */
import { availableParallelism, loadavg } from "node:os";
import { read, write } from "lib/codec/transit";
import { sum } from "lib/number";
import { deck, id } from "model/entities/fixtures";
import { startBackend, type TestBackend } from "tests/support/backend";
import { setOp, Writer, workspace } from "tests/support/documents";
import { afterAll, beforeAll, expect, it } from "vitest";

const DOCUMENTS = 50;
const PUSHES = 25;
const ROUNDS = 4;

let backend: TestBackend;
let mara: Writer;

beforeAll(async () => {
  backend = await startBackend();
  mara = await Writer.signIn(backend, "mara");
});
afterAll(() => backend.stop());

async function milliseconds(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/** 1 while every process finds a free processor: there the limits hold as they stand. A busier machine gets its share. */
function processorShare(): number {
  // With 8 processors and a load of 16 the share is 0.5, so 500 wanted transactions become 250. A
  // load of 0 divides to Infinity, which the minimum turns into 1.
  const [load = 0] = loadavg();
  return Math.min(1, availableParallelism() / load);
}

it("takes 500 small transactions a second over 50 documents in order, and gives 100 in one round trip", async () => {
  const documentIds: string[] = [];
  while (documentIds.length < DOCUMENTS) documentIds.push((await mara.createDeck()).documentId);
  const rates: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    // Awaiting each push keeps a document's values in order, while the documents run side by side.
    // Round 2, step 3 writes 53, so the values keep rising across rounds.
    async function oneAfterAnother(documentId: string) {
      for (let step = 0; step < PUSHES; step++)
        await mara.push(documentId, [setOp(id(1001), "rotation", round * PUSHES + step)]);
    }
    const time = await milliseconds(() => Promise.all(documentIds.map(oneAfterAnother)));
    rates.push(Math.round((DOCUMENTS * PUSHES * 1000) / time));
  }
  const wanted = Math.round(500 * processorShare());
  for (const documentId of documentIds) {
    // Creating the deck took version 1, so offset 1 leaves exactly the 100 pushes, whose values
    // must read 0 to 99.
    const { documentDetails } = await mara.details(documentId, { offset: 1 });
    expect(documentDetails.map(({ ops }) => ops[0]?.value)).toEqual([...Array(ROUNDS * PUSHES).keys()]);
  }
  const pull = () => mara.details(documentIds[0] ?? "", { offset: 1 + ROUNDS * PUSHES - 100 });
  const { documentDetails, more } = await pull();
  console.log(
    `Transactions a second, in ${ROUNDS} rounds: ${rates.join(", ")}; wanted with this machine's load: ${wanted}`,
  );
  console.log(`A pull of ${documentDetails.length} changes: 1 round trip, ${(await milliseconds(pull)).toFixed(0)} ms`);
  expect([documentDetails.length, more]).toEqual([100, false]);
  expect(Math.max(...rates)).toBeGreaterThanOrEqual(wanted);
}, 120_000);

it("takes 60 pushes a second from one client to 15,000 entities, and answers in 100 ms beside a snapshot", async () => {
  const { documentId } = await mara.createDeck(workspace, { entities: (deckId) => deck(1000, 14, deckId) });
  const hundreds: number[][] = [];
  while (hundreds.length < ROUNDS) {
    const times: number[] = [];
    while (times.length < 100)
      times.push(await milliseconds(() => mara.push(documentId, [setOp(id(1001), "rotation", times.length)])));
    hundreds.push(times);
  }
  const share = processorShare();
  const rate = (100 * ROUNDS * 1000) / sum(hundreds.flat());
  // A snapshot falls into every hundred, a hiccup of the machine doesn't.
  const slowest = hundreds.map((times) => Math.round(Math.max(...times)));
  console.log(
    `One client, 15,000 entities: ${rate.toFixed(0)} pushes a second; the slowest of each hundred: ${slowest.join(", ")} ms`,
  );
  expect(rate).toBeGreaterThanOrEqual(60 * share);
  // At a share of 0.5 this allows 200 ms, and the line above asks for 30 pushes a second.
  expect(Math.min(...slowest)).toBeLessThanOrEqual(100 / share);
}, 120_000);

it("loads a deck of 200 slides, with nothing in memory, in little more than writing and reading it takes", async () => {
  const { documentId } = await mara.createDeck(workspace, { entities: (deckId) => deck(200, 10, deckId) });
  const answer = await mara.snapshot(documentId);
  const [loads, codings]: [number[], number[]] = [[], []];
  // The restart empties the memory before each load, and the answer fetched earlier gives the
  // codec the same deck to work on. Taking the best of three rounds keeps a single hiccup out of
  // the ratio.
  for (let round = 0; round < 3; round++) {
    await backend.restart();
    loads.push(await milliseconds(() => mara.snapshot(documentId)));
    codings.push(await milliseconds(async () => read(write(answer))));
  }
  const [load, coding] = [Math.min(...loads), Math.min(...codings)];
  console.log(
    `First load of 200 slides after a restart: ${load.toFixed(0)} ms, ${(load / coding).toFixed(1)} times the codec's time`,
  );
  expect(load / coding).toBeLessThanOrEqual(8);
}, 120_000);
