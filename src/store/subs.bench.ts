/*
 * Checks that a changed state value costs only the subscriptions that read it: 10,001 are watched,
 * one document is replaced, and the computations and notifications that follow are counted.
 */
import type { AppState } from "app/state";
import { getState, initState, setState } from "store/state";
import { regSub, watchSub } from "store/subs";
import { expect, it } from "vitest";

const LIVE = 10_000;

it("one changed value among 10,000 live subscriptions recomputes only its own readers", () => {
  const ids = Array.from({ length: LIVE }, (_, index) => `document-${index}`);
  const documents = Object.fromEntries(ids.map((id) => [id, { slideId: "first" }]));
  initState({ tabs: { documents } } as unknown as AppState);
  let [recomputed, told] = [0, 0];
  regSub("document/link", ({ select }, id, slideId) => {
    recomputed += 1;
    return `${select((db) => db.tabs.documents[id]?.slideId)} ${slideId}`;
  });
  for (const id of ids) watchSub("document/link", [id], () => told++);
  watchSub("document/link", ["document-7", "a second reader"], () => told++);

  // Subscribing has computed each cell once already, so the count starts afresh.
  recomputed = 0;
  // The other 9,999 entries keep their identity, so their selects still see "first" and nothing
  // recomputes.
  const changed = { ...documents, "document-7": { slideId: "second" } };
  setState({ ...getState(), tabs: { documents: changed } } as unknown as AppState);

  console.info(`Subscriptions: ${recomputed} of ${LIVE + 1} recomputed for a value with 2 readers`);
  expect({ recomputed, told }).toEqual({ recomputed: 2, told: 2 });
});
