/*
 * Gives browser tests their routes, the edits they send and ways to look at or disturb an open
 * page. Edits are built as ops on a block's body and go either through a writer or, with `type`,
 * through the page's own `transact`. The database helpers run inside the page, so what they need
 * from the test must be passed as an argument.
 */
import type { Route } from "lib/router";
import { id, transactionOf } from "model/entities/fixtures";
import type { DocumentId, DocumentValue, Op } from "model/types";
import { demoWorkspaces } from "tests/support/backend";
import type { AppWindow } from "tests/support/browser";
import { setOp } from "tests/support/documents";

export const { workspaceId } = demoWorkspaces.vesper;
export const dashboard: Route = { name: "dashboard", params: { workspaceId } };
export const deckRoute = (documentId: DocumentId): Route => ({ name: "document", params: { workspaceId, documentId } });

/** The text blocks of the two slides of a test's deck. */
export const [firstText, secondText] = [id(1001), id(2001)];

export const typing = (text: string, block = firstText): Op => setOp(block, "body", `<p>${text}</p>`);

/**
 * Undoes the wrapping of `typing`: "<p>Hi</p>" gives "Hi". A missing block, or one without a body,
 * gives undefined.
 */
export function textIn({ entities }: DocumentValue, block = firstText): string | undefined {
  const entity = entities[block];
  return entity && "body" in entity ? entity.body?.replace(/<\/?p>/g, "") : undefined;
}

/** In the open document, as the editor would. */
export async function type(app: AppWindow, text: string, block = firstText): Promise<void> {
  const transaction = transactionOf([typing(text, block)], { documentId: await app.sub("document/current-id") });
  await app.page.evaluate((sent) => window.ostrel.dev?.transact(sent), transaction);
}

export const shownText = (app: AppWindow, text: string) => app.page.getByTestId("current-slide").getByText(text);

/** How many records the page's databases hold in stores of that name. */
export function storedCount(app: AppWindow, store: string): Promise<number> {
  return app.page.evaluate(async (name) => {
    const resultOf = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => request.addEventListener("success", () => resolve(request.result)));
    let count = 0;
    for (const database of await indexedDB.databases()) {
      const db = await resultOf(indexedDB.open(database.name ?? ""));
      if (db.objectStoreNames.contains(name)) count += await resultOf(db.transaction(name).objectStore(name).count());
      // A connection left open would hold up a later upgrade or deletion of the database.
      db.close();
    }
    return count;
  }, store);
}

/** As a slow disk would: no write of this page ends from now on. */
export function stallDatabases({ page }: AppWindow): Promise<void> {
  return page.evaluate(async () => {
    for (const { name = "" } of await indexedDB.databases()) {
      const opening = indexedDB.open(name);
      await new Promise((resolve) => opening.addEventListener("success", resolve));
      const stores = [...opening.result.objectStoreNames];
      // IndexedDB runs read-write transactions over the same stores one after another, so this
      // one, spanning every store, makes later writes wait.
      const store = opening.result.transaction(stores, "readwrite").objectStore(stores[0] ?? "");
      // A transaction ends once it has no request left. Each success therefore asks for the next
      // count, which keeps it open for as long as the page lives.
      const keepBusy = () => store.count("").addEventListener("success", keepBusy);
      keepBusy();
    }
  });
}

/** The page gets no chance to do anything more. */
export async function crash({ page, context }: AppWindow): Promise<void> {
  const session = await context.newCDPSession(page);
  // Listening starts before the command is sent, so that the event can't be missed.
  const crashed = page.waitForEvent("crash");
  // The dying page may never answer, so the reply isn't awaited and its failure is ignored.
  session.send("Page.crash").catch(() => {});
  await crashed;
  await page.close();
}
