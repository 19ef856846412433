/*
 * Tests both directions of a change: building a transaction from wanted entities, and applying its
 * ops to a map of entities. Many cases join the two, comparing the result of the built ops with
 * what was wanted. The lists are the slides of one document, written as bare numbers that `id`
 * turns into ids.
 */
import { makeTransaction, withTransaction } from "app/documents/entities/core";
import { stateWith } from "app/documents/entities/fixtures";
import { setAppender } from "lib/logging";
import {
  applyTransaction,
  applyTransactions,
  buildTransaction,
  entityToOps,
  getInsertTargets,
} from "model/entities/core";
import { deck, documentId, entityMap, id, textBlock, transactionOf } from "model/entities/fixtures";
import type { Entity, EntityMap, ListOp, Op, TransactionInput } from "model/types";
import { describe, expect, it } from "vitest";

// Several cases provoke errors on purpose, and their log output would only clutter the run.
setAppender(() => undefined);

const listed = (numbers: readonly number[]) => entityMap({ id: documentId, kind: "document", slides: numbers.map(id) });
/**
 * Puts the whole document entity, so that the builder has to find the list ops by itself.
 */
const withSlides = (numbers: readonly number[]) => ({ putEntities: Object.values(listed(numbers)) });
const apply = (entities: EntityMap, ...ops: Op[]) => applyTransactions(entities, [transactionOf(ops)]);
/**
 * No change gives no transaction, which counts here as no ops.
 */
const opsFor = (entities: EntityMap, input: TransactionInput) => makeTransaction(stateWith(entities), input)?.ops ?? [];

describe("applying", () => {
  // Anchors are tried in order: with [7, 12, 11], 7 isn't in the list, so 9 goes after 12. An
  // empty array differs from undefined: for "insert-after" the first means the front and the
  // second the end.
  it.each<[string, ListOp["op"], number, number[] | undefined, number[]]>([
    ["after the first anchor that is there", "insert-after", 9, [7, 12, 11], [11, 12, 9, 13]],
    ["before its anchor", "insert-before", 9, [12], [11, 9, 12, 13]],
    ["last, without anchors", "insert-after", 9, undefined, [11, 12, 13, 9]],
    ["first, without anchors", "insert-before", 9, undefined, [9, 11, 12, 13]],
    ["first, when nothing stood before it", "insert-after", 9, [], [9, 11, 12, 13]],
    ["last, when its anchors are gone", "insert-after", 9, [7], [11, 12, 13, 9]],
    ["nowhere, when it is there already", "insert-after", 11, [13], [11, 12, 13]],
    ["out, whatever the anchors", "delete-before", 12, [7], [11, 13]],
    ["nowhere, when it is gone already", "delete-after", 9, [], [11, 12, 13]],
  ])("a list op puts its element %s", (_, op, value, anchors, expected) => {
    const listOp = {
      op,
      entity: documentId,
      attribute: "slides",
      value: id(value),
      anchors: anchors?.map(id),
    } as const;
    expect(apply(listed([11, 12, 13]), listOp)).toEqual(listed(expected));
  });

  // An entity is there for as long as it has an attribute, so setting the only one to undefined
  // removes it.
  it("makes an entity with its first attribute, removes it with its last, and stamps only what exists", () => {
    const set = (value?: number): Op => ({ op: "set", entity: id(5), attribute: "opacity", value });
    const made = applyTransaction({ entities: {} }, transactionOf([set(1)], { createdAt: 7 }));
    expect(made).toEqual({ entities: { [id(5)]: { opacity: 1 } }, entityStamps: { [id(5)]: 7 }, schemaVersion: 2 });
    // The second `set()` meets an entity that has already gone. The stamp stays at 7, since
    // nothing is left to be stamped with 8, and the older schema version 1 doesn't lower the
    // document's 2.
    const removed = applyTransaction(made, transactionOf([set(), set()], { createdAt: 8, schemaVersion: 1 }));
    expect(removed).toEqual({ entities: {}, entityStamps: { [id(5)]: 7 }, schemaVersion: 2 });
  });

  it("refuses a newer schema and passes by ops it doesn't know", () => {
    const entities = deck(1, 1);
    expect(() => applyTransaction({ entities }, transactionOf([], { schemaVersion: 3 }))).toThrow(
      expect.objectContaining({
        message: "Expected schema-version less or equal to 2 but got 3",
        data: { code: "unsupported-schema-version" },
      }),
    );
    // `toBe` asks for the very same map, not an equal copy.
    expect(apply(entities, { op: "swap", entity: id(1001) } as unknown as Op)).toBe(entities);
    expect(() => getInsertTargets("swap" as ListOp["op"], [], 0)).toThrow("No matching clause: swap");
  });

  it("keeps the identity of what didn't change", () => {
    const before = deck(1, 2);
    const after = apply(before, { op: "set", entity: id(1001), attribute: "opacity", value: 0.5 });
    // The untouched block has to be the same object, while the changed one is a copy: the old map
    // must not gain the opacity.
    expect(after[id(1002)]).toBe(before[id(1002)]);
    expect(before[id(1001)]).not.toHaveProperty("opacity");
  });
});

describe("building", () => {
  it("writes only what differs, with the old values, and nothing for no change", () => {
    const entities = entityMap(textBlock(id(5), { opacity: 0.5, rotation: 10 }));
    const state = stateWith(entities);
    const transaction = makeTransaction(state, {
      putEntities: [textBlock(id(5), { opacity: 1 })],
      meta: { moved: true },
    });
    // Putting an entity replaces it whole. The new block has no rotation, so the old 10 is removed
    // by an op without a value.
    expect(transaction?.ops).toEqual([
      { op: "set", entity: id(5), attribute: "opacity", value: 1, oldValue: 0.5 },
      { op: "set", entity: id(5), attribute: "rotation", oldValue: 10 },
    ]);
    // Comparing entries also checks their order: the caller's key has to come first, because the
    // first key names the transaction.
    expect(Object.entries(transaction?.meta ?? {})).toEqual([
      ["moved", true],
      ["appVersion", "1.2.3"],
      ["clientId", id(2)],
    ]);
    // The clone shares no object with the state, so this holds only if values are compared by
    // content.
    expect(makeTransaction(state, { putEntities: structuredClone(Object.values(entities)) })).toBeUndefined();
    expect(apply(entities, ...opsFor(entities, { delete: [id(5)] }))).toEqual({});
    expect(apply({}, ...Object.values(entities).flatMap(entityToOps))).toEqual(entities);
  });

  // Moving an element takes two ops, a delete and an insert. The first two lists move one element
  // each. The third deletes 11 and 13 and inserts 9, 8 and 7, which makes 5. The reversed one can
  // leave a single element in place and moves three, which makes 6.
  it.each([
    [[14, 11, 12, 13], 2],
    [[12, 13, 14, 11], 2],
    [[9, 12, 8, 7, 14], 5],
    [[14, 13, 12, 11], 6],
    [[], 4],
  ])("turns a list into %j with %i list ops", (wanted, count) => {
    const before = listed([11, 12, 13, 14]);
    const ops = opsFor(before, withSlides(wanted));
    expect(ops).toHaveLength(count);
    expect(apply(before, ...ops)).toEqual(listed(wanted));
  });

  // Both start from the same list: she puts 8 between 12 and 13, he deletes 12 and puts 9 in
  // front. When his ops come first, 8 has lost its neighbour 12 and must still land between 11 and
  // 13.
  it("lets two people's changes of one list both survive", () => {
    const before = listed([11, 12, 13]);
    const hers = opsFor(before, withSlides([11, 12, 8, 13]));
    const his = opsFor(before, withSlides([9, 11, 13]));
    expect(apply(before, ...hers, ...his)).toEqual(listed([9, 11, 8, 13]));
    expect(apply(before, ...his, ...hers)).toEqual(listed([9, 11, 8, 13]));
  });

  it("refuses broken entities and ops, but lets a block of an unknown type be moved", () => {
    const broken = textBlock(id(5), { opacity: Number.NaN });
    expect(() => opsFor({}, { putEntities: [broken] })).toThrow("Not a valid transaction");
    // With `textFormatted` in the meta, the same broken block gets through.
    expect(opsFor({}, { putEntities: [broken], meta: { textFormatted: true } })).not.toEqual([]);
    const ops = [{ entity: id(5), attribute: "children", value: "all" }] as const;
    expect(() => buildTransaction(stateWith({}).sources, { documentId, ops })).toThrow("Not a valid transaction");
    // Only the rotation differs, so one op is enough, and the unknown type doesn't stand in its
    // way.
    const foreign = { ...textBlock(id(5)), type: "hologram" } as unknown as Entity;
    expect(opsFor(entityMap(foreign), { putEntities: [{ ...foreign, rotation: 5 } as Entity] })).toHaveLength(1);
  });

  it("joins the changes of one event into one transaction, named by the first", () => {
    const change = (opacity: number, action: string) => ({
      putEntities: [textBlock(id(1001), { opacity })],
      meta: { [action]: true },
    });
    // The second change is given as a function and is built on the state that the first one left.
    const state = withTransaction(withTransaction(stateWith(deck(1, 1)), change(0.2, "first")), () =>
      change(0.4, "second"),
    );
    expect(state.document?.entities[id(1001)]).toMatchObject({ opacity: 0.4 });
    // Both ops stay, in order, and the second has 0.2 as its old value, not what the block had
    // before the event.
    expect(state.transaction?.ops).toMatchObject([{ value: 0.2 }, { value: 0.4, oldValue: 0.2 }]);
    expect(Object.keys(state.transaction?.meta ?? {})[0]).toBe("first");
  });
});
