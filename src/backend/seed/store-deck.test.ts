/*
 * Stores one deck with a full story in a database in memory, then checks its dates, its log and
 * the notifications that came of it. A second test changes the threads alone, to see a comment
 * refused. Each test seeds a backend of its own, so neither sees what the other wrote.
 */
import { getDocument } from "backend/documents/documents";
import { transactionsAfter } from "backend/documents/log";
import { features } from "backend/features";
import { allLiveData } from "backend/objects/store";
import { demoEditorId, demoPeople } from "backend/seed/cast";
import { demoFolder, seedFolders } from "backend/seed/folders";
import { seedInboxes } from "backend/seed/inboxes";
import { seedPeople } from "backend/seed/people";
import { type DeckStory, mention, storeDeck } from "backend/seed/store-deck";
import { daysAgo } from "backend/seed/time";
import { seedWorkspaces } from "backend/seed/workspaces";
import { backendInMemory } from "backend/testing";
import { deck, documentId, id, textBlock } from "model/entities/fixtures";
import { expect, it, vi } from "vitest";

// Replaces only `storeBytes`, so that seeding people writes no portrait files; the rest of the
// module stays real.
vi.mock("backend/files/storage", async (original) => ({ ...(await original()), storeBytes: () => undefined }));

const slideId = id(1000);
/**
 * The deeds run from nine days ago to one day ago, on both sides of the two days that
 * `seedInboxes` leaves unread.
 */
const story: DeckStory = {
  documentId,
  name: "Spring",
  entities: deck(1, 1),
  made: { by: "mara", at: daysAgo(9) },
  place: demoFolder("boardPapers"),
  shares: [{ by: "mara", at: daysAgo(8), with: "petra", privilege: "comment" }],
  history: [{ by: "tomas", at: daysAgo(7), change: () => ({ putEntities: [textBlock(id(1001), { opacity: 0.5 })] }) }],
  threads: [
    {
      by: "petra",
      at: daysAgo(6),
      slideId,
      message: `<p>${mention("mara")}?</p>`,
      replies: [{ by: "mara", at: daysAgo(5), message: "<p>Yes.</p>" }],
      resolved: { by: "mara", at: daysAgo(5) },
    },
  ],
  reactions: [{ by: "tomas", at: daysAgo(1), slideId, type: "heart" }],
  trashed: { by: "mara", at: daysAgo(1) },
};

function seeded() {
  const backend = backendInMemory(features);
  for (const part of [seedPeople, seedWorkspaces, seedFolders]) part(backend);
  return backend;
}

it("stores a deck's story with its own times, and all that follows from it", () => {
  const backend = seeded();
  storeDeck(backend, story);
  seedInboxes(backend);
  // The last edit, seven days ago, sets `updatedAt`. The later comments, the reaction and the move
  // to the trash leave it alone.
  expect(getDocument(backend, documentId)).toMatchObject({
    createdAt: story.made.at,
    updatedAt: story.history?.[0]?.at,
  });
  // The first transaction holds the deck as it was made, so asking for those after 1 leaves just
  // the change by tomas.
  expect(transactionsAfter(backend, documentId, 1, 9)).toMatchObject([
    { editorId: demoEditorId("tomas"), ops: [{ value: 0.5 }] },
  ]);
  const inbox = (person: "mara" | "petra") =>
    [...allLiveData(backend, ["user-vspace", demoPeople[person].userId], "notification").values()]
      .map(({ customAttributes, readAt }) => `${customAttributes.type}${readAt ? "" : " (unread)"}`)
      .sort();
  // The mention is six days old and so has been read. The reaction came a day ago and is still
  // unread.
  expect(inbox("mara")).toEqual(["comment-mention", "slide-reactions (unread)"]);
  expect(inbox("petra")).toEqual(["comment-reply", "comment-resolved", "document-share"]);
});

it("says so when a story lets somebody do what they may not", () => {
  // mira was given no more than "view" on the folder "boardPapers", in which the deck lies.
  const threads = [{ by: "mira", at: daysAgo(1), slideId, message: "<p>I may only view.</p>" }] as const;
  expect(() => storeDeck(seeded(), { ...story, threads })).toThrow("mira may not write this comment");
});
