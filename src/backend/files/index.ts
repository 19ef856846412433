/*
 * Takes people's files and serves them, in three steps: the endpoint claims an id and signs an
 * address, a PUT there brings the bytes, and a GET gives them out. The asset's row links the
 * steps: its `storedAt` stays empty until the bytes have arrived.
 */
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { assetPath, findAsset, prepareStorage } from "backend/files/storage";
import { takeUpload, uploadUrl } from "backend/files/uploads";
import type { Reply, WebRequest } from "backend/http/route";
import { cachedForAYear, fileReply } from "backend/http/send-file";
import { notFound } from "backend/refusal";

function storedFile(backend: Backend, request: WebRequest): Reply {
  const asset = findAsset(backend, request.params.assetId ?? "");
  // A picture shows on the others' slides before it is here, and they ask until it is: to them that is no error.
  if (asset && asset.storedAt === undefined && request.incoming.method === "HEAD") return { status: 204 };
  // An unknown id ends here, and so does a GET for one that is claimed but still empty.
  if (asset?.storedAt === undefined) throw notFound("There is no such file.");
  // A stored id takes no second upload, so a copy kept for a year still matches.
  const headers = { "content-type": asset.type, "cache-control": cachedForAYear };
  return fileReply(request, assetPath(backend, asset.assetId), headers);
}

export const files: Feature = {
  migrations: [
    {
      name: "files",
      sql: `
        CREATE TABLE assets (
          assetId TEXT PRIMARY KEY, userId TEXT, type TEXT NOT NULL, size INTEGER NOT NULL, filename TEXT NOT NULL,
          storedAt INTEGER
        );`,
    },
  ],
  endpoints: [uploadUrl],
  fileRoutes: [
    { method: "GET", path: "/ostrel-assets/:assetId", handle: storedFile },
    { method: "PUT", path: "/ostrel-assets/:assetId", handle: takeUpload },
  ],
  start: prepareStorage,
};
