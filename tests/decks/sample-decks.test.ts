/*
 * Walks through the seeded decks in a browser and checks that the sample data is varied enough to
 * try features on. `lookThrough` does the walking for two tests: one takes its decks from the
 * database, the other picks two by key after the backend has moved. In both, the window's errors
 * and warnings are checked once at the end, so they cover all the decks visited.
 */
import { deckId } from "backend/seed/compose";
import { chartTypes } from "model/chart/core";
import type { DocumentId, WorkspaceId } from "model/types";
import { slideFaults } from "tests/decks/slide-faults";
import { demoWorkspaces } from "tests/support/backend";
import { type AppWindow, builtPage, eventually, setUpOstrel } from "tests/support/browser";
import { Writer, workspace } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

/**
 * Also the row type of the SQL query below, so the field names must match the column names.
 */
interface Deck {
  readonly workspaceId: WorkspaceId;
  readonly documentId: DocumentId;
}

const inVesper = (key: string): Deck => ({ workspaceId: demoWorkspaces.vesper.workspaceId, documentId: deckId(key) });

/**
 * Opens the deck and waits until it is the loaded one, since the slide ids read before that could
 * belong to the deck shown previously. The walk relies on starting at the first slide: each later
 * one is reached by a single press of the arrow key.
 */
async function lookThrough(app: AppWindow, deck: Deck): Promise<void> {
  await app.navigate({ name: "document", params: { ...deck } });
  await eventually(() => app.sub("document/loaded-id")).toBe(deck.documentId);
  const numbered = await app.sub("slides/numbered-ids");
  for (const [index, id] of (await app.sub("document/slide-ids")).entries()) {
    if (index > 0) await app.page.keyboard.press("ArrowDown");
    // Skipped ones have no number.
    const number = numbered.indexOf(id);
    // For slides a, b, c with b skipped, `numbered` is [a, c] and the indexes sought are 0, -1 and
    // 1. The document id in the class keeps a slide of another deck from matching.
    const shown = `[data-test-id="current-slide"] .slide[data-slide-index="${number}"][class*="${deck.documentId}"]`;
    // `slideFaults` runs inside the page, so it can use nothing from outside its own body except
    // the selector passed in. The number in front counts skipped slides as well.
    const faults = async () => (await app.page.evaluate(slideFaults, shown)).map((fault) => `${index + 1}: ${fault}`);
    await eventually(faults).toEqual([]);
  }
}

test("every slide of every deck is drawn whole, and the console stays silent", { timeout: 600_000 }, async () => {
  const decks = ostrel.backend.sql<Deck>("SELECT workspaceId, documentId FROM documents WHERE deletedAt IS NULL");
  // Guards against a query that finds few decks or none, which would let the loop pass too easily.
  expect(decks.length).toBeGreaterThan(40);
  const app = await ostrel.open({ as: "mara" });
  for (const deck of decks) await lookThrough(app, deck);
  expect([...app.errors, ...app.warnings]).toEqual([]);
});

test("there is something of every kind to try things on", async () => {
  const mara = await Writer.signIn(ostrel.backend, "mara");
  // `?? []` drops items for which `pick` gives undefined or null, but keeps false: picks of true,
  // undefined, false and true become [false, true]. Sorting makes the result independent of the
  // order of the records.
  const distinct = <Item>(items: Readonly<Record<string, Item>>, pick: (item: Item) => unknown) =>
    [...new Set(Object.values(items).flatMap((item) => pick(item) ?? []))].sort();

  const { entities } = (await mara.snapshot(deckId("numbers"))).data;
  expect(distinct(entities, (entity) => (entity.kind === "block" ? entity.type : undefined))).toEqual([
    "chart",
    "clip",
    "embed",
    "image",
    "shape",
    "sticker",
    "table",
    "text",
    "video",
  ]);
  // The expected list comes from the model, so a new chart type fails here until the deck has an
  // example of it.
  expect(distinct(entities, (entity) => ("chartType" in entity ? entity.chartType : undefined))).toEqual(
    [...chartTypes.keys()].sort(),
  );

  const inbox = await mara.live(mara.vspace, "notification");
  expect(distinct(inbox, ({ customAttributes }) => customAttributes.type)).toEqual([
    "comment-mention",
    "comment-reply",
    "comment-resolved",
    "comment-root",
    "document-deleted",
    "document-share",
    "marked-as-done",
    "slide-assignment",
    "slide-reactions",
    "subscription-comments",
  ]);
  // The inbox must hold both read and unread notifications.
  expect(distinct(inbox, ({ readAt }) => readAt === undefined)).toEqual([false, true]);
  expect(distinct(await mara.live(mara.vspace, "subscription"), ({ justification }) => justification)).toEqual([
    "comment",
    "document-create",
    "document-edit",
    "manual-subscription",
    "slide-assignment",
  ]);
  expect(distinct(await mara.live(workspace, "library-asset"), ({ mediaKind }) => mediaKind)).toEqual([
    "image",
    "video",
  ]);
});

test.for([
  [
    "mara",
    ["A shelf in every carriage", "Platform nine: our offer to the harbour", "Three liveries for the new carriages"],
  ],
  ["petra", ["Platform nine: our offer to the harbour"]],
] as const)("%s finds what others have shared, by itself or in a folder", async ([person, names]) => {
  const app = await ostrel.open({ as: person });
  // Only entries of the shared space count, and they are compared in the order in which the
  // dashboard sorts them.
  const listed = async () =>
    (await app.sub("dashboard/sorted-entries", "dashboard")).flatMap(({ name, space }) =>
      space === "shared" ? name : [],
    );
  await eventually(listed).toEqual(names);
});

test("pictures, fonts, videos and embedded pages still show when the backend has moved to other ports", async () => {
  const before = ostrel.backend.addresses.files;
  // Port 0 lets the system choose a free port.
  await ostrel.backend.restart({ webDir: builtPage(), args: ["--port", "0", "--files-port", "0"] });
  const app = await ostrel.open({ as: "mara" });
  for (const key of ["numbers", "breakfast"]) await lookThrough(app, inVesper(key));
  // Shows that the files' address did change; had it stayed the same, the walk above would prove
  // nothing about a move.
  expect(ostrel.backend.addresses.files).not.toBe(before);
  expect([...app.errors, ...app.warnings]).toEqual([]);
});
