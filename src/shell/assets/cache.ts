/*
 * Keeps each asset on disk as two files side by side, the bytes and an EDN file beside them that
 * holds the MIME type. Both paths come from storagePath, which throws until the storage is opened
 * and for names that aren't plain.
 */
import { readFile } from "node:fs/promises";
import * as edn from "lib/codec/edn";
import { isPlainObject } from "lib/equal";
import { isFile, readTextIfThere, writeFileAtomically } from "lib/system/files/node";
import { storagePath } from "shell/assets/folders";

export const assetPath = (ns: string, localId: string) => storagePath("assets", ns, localId);
const metaPath = (ns: string, localId: string) => `${assetPath(ns, localId)}-meta.edn`;

export function isCached(ns: string, localId: string): Promise<boolean> {
  return isFile(assetPath(ns, localId));
}

export function readAssetFile(ns: string, localId: string): Promise<Uint8Array> {
  return readFile(assetPath(ns, localId));
}

/** The bytes come last: an asset counts as cached as soon as they are there. */
export async function putAsset(ns: string, localId: string, body: Uint8Array, mimeType: string): Promise<void> {
  // Checked before either file is written, so an empty body leaves nothing behind.
  if (body.length === 0) throw new Error("Invalid body of length 0.");
  await writeFileAtomically(metaPath(ns, localId), `${edn.write({ mimeType })}\n`);
  await writeFileAtomically(assetPath(ns, localId), body);
}

/** Nothing for an asset without its meta file. */
export async function readMimeType(ns: string, localId: string): Promise<string | undefined> {
  const text = await readTextIfThere(metaPath(ns, localId));
  const meta = text && edn.read(text);
  // A missing, empty or oddly shaped meta file gives undefined here rather than an error.
  return isPlainObject(meta) && typeof meta.mimeType === "string" ? meta.mimeType : undefined;
}
