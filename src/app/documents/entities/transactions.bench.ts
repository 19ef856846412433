/*
 * Measures what one small change costs in a small and in a large document, and fails when the cost
 * grows too much with the size. Both paths take the same steps on the same decks, one through the
 * model alone and one through the editor's state.
 */
import { withTransaction } from "app/documents/entities/core";
import { stateWith } from "app/documents/entities/fixtures";
import { applyTransaction } from "model/entities/core";
import { deck, id, textBlock, transactionOf } from "model/entities/fixtures";
import type { DocumentValue, EntityMap } from "model/types";
import { expect, it } from "vitest";

const STEPS = 20_000;
const BLOCKS = 14;

/** Each step changes another block, so that in the end every one has been changed. */
type Path = (entities: EntityMap) => (blockId: string, opacity: number) => void;

const manager: Path = (entities) => {
  let document: DocumentValue = { entities };
  return (entity, value) => {
    document = applyTransaction(document, transactionOf([{ op: "set", entity, attribute: "opacity", value }]));
  };
};

const editor: Path = (entities) => {
  let state = stateWith(entities);
  return (blockId, opacity) => {
    // Dropping the transaction keeps the steps apart; otherwise each would join the one before,
    // and its ops would pile up.
    state = { ...withTransaction(state, { putEntities: [textBlock(blockId, { opacity })] }), transaction: undefined };
  };
};

function microsecondsPerStep(path: Path, slides: number): number {
  const change = path(deck(slides, BLOCKS));
  // With 10 slides, steps 0 to 9 take block 1 of each slide (1001 to 10001), and step 10 goes on
  // with 1002. The ids are made before the clock starts.
  const blocks = Array.from({ length: STEPS }, (_, step) =>
    id((1 + (step % slides)) * 1000 + 1 + (Math.floor(step / slides) % BLOCKS)),
  );
  const start = process.cpuUsage();
  for (const [step, blockId] of blocks.entries()) change(blockId, step / STEPS);
  const { user, system } = process.cpuUsage(start);
  return (user + system) / STEPS;
}

it.each([
  ["applyTransaction", manager],
  ["withTransaction", editor],
])("%s costs at most three times as much with 15,000 entities as with 150", (name, path) => {
  const rounds = Array.from(
    { length: 7 },
    () => [microsecondsPerStep(path, 10), microsecondsPerStep(path, 1000)] as const,
  );
  // Disturbances only add time, so the lowest round is the nearest to the true cost.
  const small = Math.min(...rounds.map(([time]) => time));
  const large = Math.min(...rounds.map(([, time]) => time));
  console.log(
    `${name}: ${small.toFixed(1)} µs with 150 entities, ${large.toFixed(1)} µs with 15,000: × ${(large / small).toFixed(2)}`,
  );
  expect(large / small).toBeLessThanOrEqual(3);
});
