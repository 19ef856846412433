/*
 * Tests how owners share a resource through its opening and closing. Each opening and each close
 * stops at a gate of its own, which `finish` opens or fails, so a test can act while one is under
 * way. `happened` logs the order in which they began, and `beforeEach` renews the log, the gates
 * and the proxy.
 */
import {
  createProxy,
  entries,
  getResource,
  holdResources,
  InvalidTransitionError,
  type Openers,
} from "lib/resource-proxy";
import { transition } from "lib/resource-proxy/transitions";
import { gate, settle } from "tests/support/sync";
import { beforeEach, expect, test, vi } from "vitest";

const id = ["shared-keyspaces", "w"] as const;
const hold = (owner: string, editorId?: string) => holdResources(owner, [{ id, opts: { editorId } }]);
/**
 * An owner's new list replaces its old one, so an empty list lets go of everything.
 */
const release = (owner: string) => holdResources(owner, []);
const stateOf = () => entries.get()[0]?.state;

let happened: string[];
let openings: ReturnType<typeof gate<void>>[];
let closings: ReturnType<typeof gate<void>>[];

beforeEach(() => {
  [happened, openings, closings] = [[], [], []];
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const open: Openers["shared-keyspaces"] = async (_, { editorId }) => {
    // The number of this opening, counted from 0. Its close logs the same number, so that the two
    // can be paired.
    const n = openings.push(gate()) - 1;
    happened.push(`open ${editorId ?? n}`);
    await openings[n]?.promise;
    return {
      async close() {
        happened.push(`close ${n}`);
        closings.push(gate());
        await closings.at(-1)?.promise;
      },
    };
  };
  // There is just one opener behind the cast, which makes `sync-supervisor` an unknown type in the
  // last test.
  createProxy({ "shared-keyspaces": open } as Openers);
});

async function finish(gates: () => typeof openings, error?: Error): Promise<void> {
  // Pending work has to reach its gate first, as the last gate is picked only after this.
  await settle();
  if (error) gates().at(-1)?.fail(error);
  else gates().at(-1)?.open();
  await settle();
}

test("owners share one resource, opened with the first one's options, until the last lets go", async () => {
  const held = Promise.all([hold("a", "first"), hold("b", "second"), hold("a", "again")]);
  await finish(() => openings);
  expect(new Set((await held).map((resources) => resources.get(id))).size).toBe(1);
  expect(entries.get()).toMatchObject([{ id, state: "open", owners: ["a", "b"] }]);

  await release("a");
  await settle();
  expect(happened).toEqual(["open first"]);
  // Resolves while the close still waits at its gate: letting go doesn't wait for the closing.
  await release("b");
  await finish(() => closings);
  expect(happened).toEqual(["open first", "close 0"]);
  expect(() => getResource(id)).toThrow("Attempted to retrieve a resource from a non-open proxy - in state: :closed");
});

test("asked for again while the first opening is still to be closed, it opens anew afterwards", async () => {
  void hold("a");
  void release("a");
  const again = hold("b");
  await finish(() => openings);
  // The first close is still held at its gate, yet the state is already "opening" because `b` is
  // waiting.
  expect([happened, stateOf()]).toEqual([["open 0", "close 0"], "opening"]);

  await finish(() => closings, new Error("a failed close holds nothing up"));
  await finish(() => openings);
  expect((await again).get(id)).toBe(getResource(id));
  await release("b");
  await settle();
  expect(happened).toEqual(["open 0", "close 0", "open 1", "close 1"]);
});

test("a failed opening stays failed for its holder, and is tried again for the next one", async () => {
  const failure = new Error("no");
  const first = hold("a").catch((error) => error);
  await finish(() => openings, failure);
  expect([await first, stateOf()]).toEqual([failure, "error"]);
  // The same error object comes back without a new attempt, which would hang at a shut gate.
  await expect(hold("a")).rejects.toBe(failure);

  const second = hold("b");
  await finish(() => openings);
  await second;
  // `a` still counts as an owner although its hold failed, so the resource stays open without `b`.
  await release("b");
  expect(stateOf()).toBe("open");
});

test("an opening that fails after everybody has left ends closed", async () => {
  hold("a").catch(() => {});
  await release("a");
  await finish(() => openings, new Error("no"));
  expect([happened, stateOf()]).toEqual([["open 0"], "closed"]);
});

test("an unknown type fails at once and leaves the owner as it was", () => {
  expect(getResource(id)).toBeUndefined();
  // The known id comes first in the list, so opening one by one would already have logged it.
  expect(() => holdResources("a", [{ id }, { id: ["sync-supervisor"] }])).toThrow("Unknown resource type");
  expect(happened).toEqual([]);
  expect(() => transition("error", "opened")).toThrow(InvalidTransitionError);
});
