/*
 * Shared helpers for the library and member tests: addresses, paths of sample files, locators and
 * the two clicks that recur.
 */
import { type LibraryFolder, libraryRoute } from "app/dashboard/library/core";
import { workspaceId } from "tests/dashboard/support";
import type { AppWindow } from "tests/support/browser";

export const folderRoute = (folder: LibraryFolder) => libraryRoute(workspaceId, folder);

export const photo = (name: string) => `src/backend/resources/pictures/small/${name}.webp`;
export const fontFile = (face: string) => `node_modules/@fontsource/lato/files/lato-latin-${face}.woff2`;

export const itemCard = ({ page }: AppWindow, kind: string, text: string) =>
  page.getByTestId(`${kind}-card`).filter({ hasText: text });

/**
 * Matches only the text in the member's details, not the rest of the row, and accepts a part of
 * it.
 */
export const row = ({ page }: AppWindow, text: string) =>
  page.getByTestId("editor-or-invitation").filter({ has: page.locator(".member-details", { hasText: text }) });

export const confirm = ({ page }: AppWindow) => page.getByTestId("confirmation-dialog-button-confirm").click();

export async function upload({ page }: AppWindow, folder: "images" | "videos", files: string[]): Promise<void> {
  // Not awaited yet: the listener must be in place before the click that opens the chooser.
  const chooser = page.waitForEvent("filechooser");
  await page.getByTestId(`titlebar-upload-${folder}-btn`).click();
  await (await chooser).setFiles(files);
}
