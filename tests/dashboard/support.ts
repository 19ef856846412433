/*
 * Finds, drags and prepares things on the dashboard for its tests. The small helpers turn a name
 * into a locator or an action in a given window, and the drag helpers build on the mouse state
 * that the step before has left. The last three work on the backend through a Writer, so a test
 * can set up or check entries without a page.
 */
import { randomUUID } from "node:crypto";
import type { Keyspace } from "api/objects";
import type { FolderId } from "model/types";
import type { Locator } from "playwright-core";
import { demoWorkspaces } from "tests/support/backend";
import { type AppWindow, eventually } from "tests/support/browser";
import { type Writer, workspace } from "tests/support/documents";

export const { workspaceId } = demoWorkspaces.vesper;
export const params = { workspaceId };

/**
 * Matches the whole name, so “Untitled” doesn't find “Untitled 2”. Several cards can still share a
 * name, and then the caller has to pick one.
 */
export const card = ({ page }: AppWindow, name: string) =>
  page.getByTestId("presentation-card").filter({ has: page.getByRole("link", { name, exact: true }) });
/**
 * Doesn't wait, and gives an empty array when no card is there yet.
 */
export const titles = ({ page }: AppWindow) => page.locator(".presentation-card .card-title").allTextContents();
export const treeRow = ({ page }: AppWindow, name: string) => page.getByTestId(`dashboard-sidebar-tree-item-${name}`);
export const tile = ({ page }: AppWindow, name: string) => page.getByTestId(`dashboard-child-folder-${name}`);
export const heading = ({ page }: AppWindow) => page.getByTestId("dashboard-title").textContent();
/**
 * A string may be just a part of the notice, and its case doesn't matter.
 */
export const told = ({ page }: AppWindow, text: string | RegExp) =>
  page.locator(".toast-alert", { hasText: text }).waitFor();
export const press = ({ page }: AppWindow, name: string) => page.getByRole("button", { name, exact: true }).click();

/**
 * Leaves the button down for dropOnto, which releases it.
 */
export async function dragOnto(app: AppWindow, dragged: Locator, place: Locator): Promise<void> {
  await dragged.hover();
  await app.page.mouse.down();
  await dropOnto(app, place);
}

/** As a hand does it: let go once the place shows that it takes what is dragged. */
export async function dropOnto({ page }: AppWindow, place: Locator): Promise<void> {
  // Two positions a pixel apart make the pointer move in every attempt, even if it already rests
  // on the place.
  await eventually(async () => {
    // Only a move tells the page of the drag here, where a browser would go on telling it.
    for (const x of [20, 21]) await place.hover({ position: { x, y: 12 } });
    // The mark may sit on the place itself, around it or inside it.
    return place.evaluate((element) => element.matches(".drop-target, .drop-target *, :has(.drop-target)"));
  }).toBe(true);
  await page.mouse.up();
}

export async function openCardMenu(app: AppWindow, name: string): Promise<void> {
  await card(app, name).hover();
  await card(app, name).getByTestId("presentation-card-footer-menu").click();
}

export async function fromCardMenu(app: AppWindow, name: string, item: string): Promise<void> {
  await openCardMenu(app, name);
  await press(app, item);
}

/**
 * Without a parent the folder lies at the top of its keyspace.
 */
export async function addFolder(writer: Writer, name: string, parent?: FolderId, keyspace = workspace) {
  const id = randomUUID();
  await writer.set(keyspace, "dirent", id, { entryType: "folder", name, parent });
  return id;
}

/**
 * The name is written over the entry that createDeck made. The returned dirent carries it too, so
 * a caller can spread it into a later write without losing the name.
 */
export async function addDeck(writer: Writer, name: string, parent?: FolderId, keyspace = workspace) {
  const deck = await writer.createDeck(keyspace, { parent });
  const dirent = { ...deck.dirent, name };
  await writer.set(keyspace, "dirent", deck.direntId, dirent);
  return { ...deck, dirent };
}

/** As the backend has them. */
export async function named(writer: Writer, keyspace: Keyspace, name: string) {
  // Gives an empty array when nothing has the name, and several entries for duplicates.
  return Object.values(await writer.live(keyspace, "dirent")).filter((dirent) => dirent.name.trim() === name);
}
