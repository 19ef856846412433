/*
 * Prepares decks, folders and token states for the app tests, and reads back what the window or
 * the backend's database holds. Decks are written through a `Writer`, so no window has to be open
 * for them; the other helpers act on an open `AppWindow`, on the `TestBackend`, or on both. The
 * slide ids that come with a deck are the same for each deck, so only `documentId` tells two of
 * them apart.
 */
import type { Keyspace } from "api/objects";
import { deck, id } from "model/entities/fixtures";
import { demoWorkspaces, type TestBackend } from "tests/support/backend";
import { type AppWindow, eventually } from "tests/support/browser";
import { setOp, type Writer } from "tests/support/documents";

/** Of three slides, the last one skipped. */
export async function makeDeck(writer: Writer, keyspace?: Keyspace) {
  const { documentId } = await writer.createDeck(keyspace, { entities: (deckId) => deck(3, 1, deckId) });
  await writer.push(documentId, [setOp(id(3000), "visibility", "hidden")]);
  return { documentId, firstSlide: id(1000), secondSlide: id(2000), skippedSlide: id(3000) };
}

export type Deck = Awaited<ReturnType<typeof makeDeck>>;

export const signedInAs = (app: AppWindow) => app.state((db) => db.session.user?.email);
export const atHostedPage = (app: AppWindow) => app.page.locator("[data-email]").first().waitFor();

/**
 * Merges into the stored record, so keys that `changes` doesn't name stay as they are. It goes in
 * as an argument because the function runs in the page and can't see the test's variables.
 */
export function changeTokens(app: AppWindow, changes: object): Promise<void> {
  return app.page.evaluate((changed) => {
    const record = JSON.parse(localStorage.getItem("ostrel/auth") ?? "{}");
    localStorage.setItem("ostrel/auth", JSON.stringify({ ...record, ...changed }));
  }, changes);
}

/** A folder that only this device has, for as long as the backend refuses pushes. */
export async function makeUnsentFolder(backend: TestBackend, app: AppWindow, name: string): Promise<void> {
  // Set before the folder is made, or its push could get through. The fault is still in force on
  // return: the caller lifts it.
  await backend.setFaults([{ path: "/push-objects", status: 503 }]);
  const folder = ["dirent", crypto.randomUUID(), { entryType: "folder", name }] as const;
  await app.dispatch(["objects/set", ["workspace", demoWorkspaces.vesper.workspaceId], folder]);
  // A recorded error shows that the push has been tried and refused.
  await eventually(() => app.state((db) => db.syncErrors.length)).toBeGreaterThan(0);
}

/**
 * `%` and `_` in `text` act as wildcards of LIKE.
 */
export function backendHas(backend: TestBackend, text: string): boolean {
  return backend.sql("SELECT 1 FROM objects WHERE body LIKE ?", `%${text}%`).length > 0;
}
