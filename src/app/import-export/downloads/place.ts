import { saveFile } from "app/import-export/downloads/fx";
import { entry } from "lib/config";

/** What only some browsers have. */
export interface ChosenFile extends FileSystemFileHandle {
  requestPermission(options: { mode: "readwrite" }): Promise<PermissionState>;
  remove?(): Promise<void>;
}
type SaveDialog = (options: object) => Promise<ChosenFile>;

/** Asks before the file is made, while the click still counts. Nothing: it goes to the browser's downloads. */
export async function chooseFile(suggestedName: string, mimeType: string): Promise<ChosenFile | undefined> {
  const dialog: SaveDialog | undefined = Reflect.get(window, "showSaveFilePicker");
  // Nobody answers the dialog in a window that tests drive.
  if (!dialog || entry("release_stage") === "ui-tests") return undefined;
  const extension = suggestedName.slice(suggestedName.lastIndexOf("."));
  const types = [{ description: extension.slice(1).toUpperCase(), accept: { [mimeType]: [extension] } }];
  try {
    const file = await dialog.call(window, { suggestedName, types, id: "export", startIn: "downloads" });
    return (await file.requestPermission({ mode: "readwrite" })) === "granted" ? file : undefined;
  } catch {
    return undefined;
  }
}

export async function storeIn(
  file: ChosenFile | undefined,
  content: Blob,
  name: string,
  signal?: AbortSignal,
): Promise<void> {
  if (file) await content.stream().pipeTo(await file.createWritable(), { signal });
  else saveFile(content, name, content.type);
}

/** The dialog makes an empty file as soon as its name is chosen, and that would pass for the export. */
export async function removeIfEmpty(file: ChosenFile | undefined): Promise<void> {
  if ((await file?.getFile())?.size === 0) await file?.remove?.();
}
