import { randomUUID } from "node:crypto";
import { readdir, stat } from "node:fs/promises";
import path from "node:path";
import { type FileDialog, type FolderListing, filePage, messagePage } from "host/chromium/dialog-pages";
import type { Windows } from "host/chromium/windows";
import type { HostDialogs, HostOptions, HostWindow, PageAnswer, PageRequest, Size } from "host/types";
import { sum } from "lib/number";
import { isFile } from "lib/system/files/node";

interface Dialog {
  readonly size: Size;
  onOpen?(window: HostWindow): void;
  render(query: URLSearchParams): Promise<string> | string;
}

/** About what the text needs, and a title bar. A text that turns out longer scrolls. */
function messageSize(message: string): Size {
  const paragraphHeights = message.split("\n\n").map((text) => 24 * Math.ceil(text.length / 62) + 12);
  return { width: 480, height: Math.min(120 + sum(paragraphHeights), 600) };
}

async function listFolder(folder: string, { filter }: FileDialog): Promise<FolderListing> {
  const parent = path.dirname(folder) === folder ? undefined : path.dirname(folder);
  const names = await readdir(folder).catch(() => undefined);
  if (!names) return { folder, parent };
  const found = await Promise.all(
    names.map(async (name) => {
      const file = path.join(folder, name);
      const stats = await stat(file).catch(() => undefined);
      const fits = stats?.isDirectory() || filter.extensions.includes(path.extname(name).slice(1));
      return stats && fits && !name.startsWith(".")
        ? [{ name, path: file, isFolder: stats.isDirectory(), time: stats.mtimeMs }]
        : [];
    }),
  );
  const entries = found.flat();
  const folders = entries.filter(({ isFolder }) => isFolder).sort((a, b) => a.name.localeCompare(b.name));
  const files = entries.filter(({ isFolder }) => !isFolder).sort((a, b) => b.time - a.time);
  return { folder, parent, entries: [...folders, ...files] };
}

/**
 * The browser's own file chooser tells no path and begins in no given folder, so dialogs are pages in small windows
 * of their own. Each has an address that no other page can guess, and answers by navigating.
 */
export function createDialogs(
  origin: string,
  { name, look }: HostOptions,
  getWindows: () => Promise<Windows>,
): HostDialogs & { answer(request: PageRequest): Promise<PageAnswer | undefined> } {
  const open = new Map<string, Dialog>();
  let fileDialog: { readonly window?: HostWindow } | undefined;

  /** The query with which its page answered; empty when the window was closed. */
  async function show(dialog: Dialog): Promise<URLSearchParams> {
    const address = `/dialog/${randomUUID()}`;
    let settle: (answer: URLSearchParams) => void;
    const answer = new Promise<URLSearchParams>((resolve) => {
      settle = resolve;
    });
    const navigate = (url: string) => {
      const { searchParams } = new URL(url);
      if (searchParams.size === 0 || searchParams.has("folder")) return url.startsWith(origin + address);
      settle(searchParams);
      return false;
    };
    const windows = await getWindows();
    // It is about what the open window does, and closes with that.
    const opener = windows.shown().find(({ url }) => !url.startsWith(`${origin}/dialog/`));
    const window = await windows.create({ bounds: dialog.size, minimumSize: dialog.size }, { navigate }, opener);
    dialog.onOpen?.(window);
    window.on("closed", () => settle(new URLSearchParams()));
    open.set(address, dialog);
    try {
      await window.load(origin + address);
      return await answer;
    } finally {
      open.delete(address);
      await window.destroy();
    }
  }

  return {
    async showMessage(dialog) {
      const answer = await show({ size: messageSize(dialog.message), render: () => messagePage(dialog, name, look) });
      return Number(answer.get("button") ?? dialog.buttons.length - 1);
    },

    async openFile(dialog) {
      // The page can be used meanwhile; asking again brings the open dialog back to the front.
      if (fileDialog) return void fileDialog.window?.focus();
      fileDialog = {};
      const answer = await show({
        size: { width: 840, height: 520 },
        onOpen: (window) => (fileDialog = { window }),
        render: async (query) => filePage(dialog, await listFolder(query.get("folder") ?? dialog.folder, dialog), look),
      }).finally(() => (fileDialog = undefined));
      const file = answer.get("file");
      return file && (await isFile(file)) ? file : undefined;
    },

    async answer({ url }) {
      const { pathname, searchParams } = new URL(url);
      const dialog = open.get(pathname);
      return dialog && { text: await dialog.render(searchParams), contentType: "text/html; charset=utf-8" };
    },
  };
}
