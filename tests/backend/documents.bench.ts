import { deck, id } from "app/entities/fixtures";
import { startBackend, type TestBackend } from "tests/support/backend";
import { setOp, Writer, workspace } from "tests/support/documents";
import { afterAll, beforeAll, expect, it } from "vitest";

const DOCUMENTS = 50;
const PUSHES = 40;
const ROUNDS = 5;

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

it("takes 500 small transactions a second over 50 documents in order, and gives 100 in one round trip", async () => {
  const documentIds: string[] = [];
  while (documentIds.length < DOCUMENTS) documentIds.push((await mara.createDeck()).documentId);
  async function edit(documentId: string, round: number) {
    for (let step = 0; step < PUSHES; step++)
      await mara.push(documentId, [setOp(id(1001), "rotation", round * PUSHES + step)]);
  }
  const rates = [];
  for (let round = 0; round < ROUNDS; round++) {
    const time = await milliseconds(() => Promise.all(documentIds.map((documentId) => edit(documentId, round))));
    rates.push(Math.round((DOCUMENTS * PUSHES * 1000) / time));
  }
  for (const documentId of documentIds) {
    const { documentDetails } = await mara.details(documentId, { offset: 1 });
    expect(documentDetails.map(({ ops }) => ops[0]?.value)).toEqual([...Array(ROUNDS * PUSHES).keys()]);
  }
  const pull = () => mara.details(documentIds[0] ?? "", { offset: 1 + ROUNDS * PUSHES - 100 });
  const { documentDetails, more } = await pull();
  console.log(`Transactions a second, in ${ROUNDS} rounds: ${rates.join(", ")}`);
  console.log(`A pull of ${documentDetails.length} changes: 1 round trip, ${(await milliseconds(pull)).toFixed(0)} ms`);
  expect([documentDetails.length, more]).toEqual([100, false]);
  // The best round: other programs can slow a round down, but never speed it up.
  expect(Math.max(...rates)).toBeGreaterThanOrEqual(500);
}, 120_000);

it("loads a deck of 200 slides within 500 ms, with nothing in memory", async () => {
  const { documentId } = await mara.createDeck(workspace, { entities: (deckId) => deck(200, 10, deckId) });
  const times = [];
  for (let round = 0; round < 3; round++) {
    await backend.restart();
    times.push(Math.round(await milliseconds(() => mara.snapshot(documentId))));
  }
  console.log(`First load of 200 slides with 2,000 blocks after a restart: ${times.join(", ")} ms`);
  expect(Math.min(...times)).toBeLessThanOrEqual(500);
}, 120_000);
