/*
 * Drives the PowerPoint import through the page itself, for the tests and the benchmark. A file
 * gets in either by a synthetic drop on an element or by the file input of the dialog.
 * `importFile` opens the dialog, leaves the choosing to `chooseFile` and throws unless the import
 * succeeds; `openImported` carries on from that success and returns the entities of the opened
 * document.
 */
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { demoWorkspaces } from "backend/seed/cast";
import type { EntityMap } from "model/types";
import type { Locator } from "playwright-core";
import sharp from "sharp";
import { type AppWindow, eventually } from "tests/support/browser";
import { onTestFinished } from "vitest";

export const home = { name: "home", params: { workspaceId: demoWorkspaces.vesper.workspaceId } } as const;

export const importDialog = ({ page }: AppWindow): Locator =>
  page.getByRole("dialog", { name: "Import from PowerPoint" });

/** Different for each number. */
export function photo(number: number, width = 400, height = 200): Promise<Uint8Array> {
  // Red alone varies, so the numbers 0 to 255 give distinct pictures.
  const background = { r: number % 256, g: 120, b: 200 };
  return sharp({ create: { width, height, channels: 3, background } })
    .png()
    .toBuffer();
}

export async function drop(target: Locator, files: Readonly<Record<string, Uint8Array>>): Promise<void> {
  // A DataTransfer has to be made inside the page, so the bytes cross over as plain arrays of
  // numbers and become files there.
  const dataTransfer = await target.page().evaluateHandle(
    (given) => {
      const transfer = new DataTransfer();
      for (const [name, bytes] of given) transfer.items.add(new File([new Uint8Array(bytes)], name));
      return transfer;
    },
    Object.entries(files).map(([name, bytes]) => [name, [...bytes]] as const),
  );
  await target.dispatchEvent("dragover", { dataTransfer });
  // The drop waits until the target has reacted to the dragover.
  await eventually(() => target.getAttribute("class")).toContain("active");
  await target.dispatchEvent("drop", { dataTransfer });
}

export async function chooseFile(app: AppWindow, name: string, bytes: Uint8Array): Promise<void> {
  // From the disk, as a person does: bytes that are handed to the page would hold it.
  const folder = await mkdtemp(join(tmpdir(), "ostrel-import-"));
  // Removed at the end of the test and not right here, as the page may read the file after it was
  // chosen.
  onTestFinished(() => rm(folder, { recursive: true }));
  await writeFile(join(folder, name), bytes);
  await importDialog(app).locator("input[type=file]").setInputFiles(join(folder, name));
}

/** Through the dialog, which stays open with its success. */
export async function importFile(app: AppWindow, name: string, bytes: Uint8Array): Promise<void> {
  await app.dispatch(["modal/open", "pptx-importer"]);
  await chooseFile(app, name, bytes);
  await importDialog(app)
    .getByText(/The presentation is in|couldn’t be imported/)
    // A large file takes its time; the test has a limit of its own.
    .waitFor({ timeout: 0 });
  // The text above matches a failure too, which ends the wait early; the state tells the two
  // apart.
  const status = await app.state((db) => db.pptxImporter?.status);
  if (status !== "success") throw new Error(`${name} wasn't imported.\n${app.errors.join("\n")}`);
}

/** From the dialog's success to the editor. */
export async function openImported(app: AppWindow): Promise<EntityMap> {
  await importDialog(app).getByRole("button", { name: "Open" }).click();
  await app.page.locator("#read-layer .slide").waitFor();
  return app.state((db) => ({ ...db.document?.entities }));
}
