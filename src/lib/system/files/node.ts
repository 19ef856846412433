import { randomUUID } from "node:crypto";
import { mkdir, open, readdir, readFile, rename, rm, stat } from "node:fs/promises";
import path from "node:path";

const UNFINISHED = ".unfinished";

/** What the system called a failure: "ENOENT", "ENOSPC", "ECONNREFUSED". */
export function errorCode(error: unknown): string | undefined {
  return error instanceof Error && "code" in error ? String(error.code) : undefined;
}

/**
 * The file is the old one or the whole new one, also when the process dies or the disk fills on the way. Only its
 * owner can read it. A missing folder is made.
 */
export async function writeFileAtomically(file: string, content: string | Uint8Array): Promise<void> {
  const folder = path.dirname(file);
  const temporary = path.join(folder, `.${randomUUID()}${UNFINISHED}`);
  await mkdir(folder, { recursive: true });
  try {
    const handle = await open(temporary, "wx", 0o600);
    try {
      await handle.writeFile(content);
      await handle.sync();
    } finally {
      await handle.close();
    }
    await rename(temporary, file);
  } catch (error) {
    await rm(temporary, { force: true });
    throw error;
  }
}

/** Removes what `writeFileAtomically` left in and below the folder when its process died. */
export async function removeUnfinishedFiles(folder: string): Promise<void> {
  const names = (await readdir(folder, { recursive: true })).filter((name) => name.endsWith(UNFINISHED));
  await Promise.all(names.map((name) => rm(path.join(folder, name), { force: true })));
}

/** Nothing when there is no such file; every other failure is thrown. */
export async function readTextIfThere(file: string): Promise<string | undefined> {
  try {
    return await readFile(file, "utf8");
  } catch (error) {
    if (errorCode(error) === "ENOENT") return undefined;
    throw error;
  }
}

export async function isFile(file: string): Promise<boolean> {
  return (await stat(file).catch(() => undefined))?.isFile() ?? false;
}

/** The names of these files of a folder, oldest first; files that vanish meanwhile are left out. */
export async function listByAge(folder: string, wanted: (name: string) => boolean): Promise<readonly string[]> {
  const names = (await readdir(folder)).filter(wanted);
  const stats = await Promise.all(names.map((name) => stat(path.join(folder, name)).catch(() => undefined)));
  return names
    .flatMap((name, index) => (stats[index]?.isFile() ? [{ name, time: stats[index].mtimeMs }] : []))
    .sort((a, b) => a.time - b.time)
    .map(({ name }) => name);
}

/** The existing file that a path from a request names below the folder; nothing when it would leave the folder. */
export async function fileBelow(folder: string, encodedPath: string): Promise<string | undefined> {
  let relative: string;
  try {
    relative = decodeURIComponent(encodedPath);
  } catch {
    return undefined;
  }
  const root = path.resolve(folder);
  const file = path.join(root, relative);
  return file.startsWith(root + path.sep) && (await isFile(file)) ? file : undefined;
}

const CONTENT_TYPES: Readonly<Record<string, string>> = {
  ".css": "text/css; charset=utf-8",
  ".gif": "image/gif",
  ".html": "text/html; charset=utf-8",
  ".ico": "image/x-icon",
  ".jpeg": "image/jpeg",
  ".jpg": "image/jpeg",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json",
  ".m3u8": "application/vnd.apple.mpegurl",
  ".map": "application/json",
  ".mp4": "video/mp4",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".txt": "text/plain; charset=utf-8",
  ".wasm": "application/wasm",
  ".webp": "image/webp",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
  ".yml": "text/yaml; charset=utf-8",
};

/** By the file's ending. */
export function contentTypeOf(file: string): string {
  return CONTENT_TYPES[path.extname(file).toLowerCase()] ?? "application/octet-stream";
}

/** First and last byte that a "Range" header asks for; nothing: the whole file. */
export function requestedRange(header: string | undefined, size: number) {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header ?? "") ?? [];
  if (first) return { start: Number(first), end: Math.min(last ? Number(last) : size, size - 1) };
  return last ? { start: Math.max(0, size - Number(last)), end: size - 1 } : undefined;
}
