import { createWriteStream } from "node:fs";
import { rm } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { pipeline } from "node:stream/promises";
import type { UploadRequest } from "api/uploads";
import type { UserId } from "app/entities/types";
import type { Backend } from "backend/context";
import { storedFileUrl } from "backend/files/addresses";
import { type Asset, findAsset, saveAsset, storedAsset, takeIntoStorage, temporaryPath } from "backend/files/storage";
import { limitedBody, megabyte } from "backend/http/body";
import { endpoint } from "backend/http/endpoint";
import { type Reply, textReply, type WebRequest } from "backend/http/route";
import { textual, uuid } from "backend/http/schemas";
import { conflict, forbidden, malformed, Refusal, tooLarge } from "backend/refusal";
import { isSameSecret, sign } from "backend/secrets";
import { MINUTE } from "lib/time";
import { setQueryParams } from "lib/url";
import { z } from "zod";

const unknownType = "application/octet-stream";

export const uploadRequest = z.object({
  assetId: uuid,
  type: z
    .string()
    .max(255)
    .regex(/^([\w.+-]+\/[\w.+-]+(;[ -~]*)?)?$/),
  size: z.int().min(0),
  filename: z.string().max(1000),
  mediaKind: textual(z.literal("video")).optional(),
});

export const uploadUrl = endpoint({
  path: "/asset/upload-url",
  params: uploadRequest,
  handle: (backend, request, { person }) => ({ url: offerUpload(backend, person.userId, request) }),
});

/** Gives the address that takes the file: the stored one with a signature, good for a quarter of an hour. */
export function offerUpload(backend: Backend, userId: UserId, request: UploadRequest): string {
  const known = findAsset(backend, request.assetId);
  if (known?.storedAt !== undefined) throw conflict("This file is stored already.");
  if (known && known.userId !== userId) throw forbidden("This asset id is somebody else's.");
  const { assetId, size, filename } = request;
  const asset: Asset = { assetId, userId, size, filename, type: mediaType(request.type) };
  if (size > maxBytes(request)) throw tooLarge(`A file of this kind can have at most ${maxBytes(request)} bytes.`);
  saveAsset(backend, asset);
  const expires = Date.now() + 15 * MINUTE;
  return setQueryParams(storedFileUrl(backend, assetId), { expires, signature: signature(backend, asset, expires) });
}

function maxBytes({ type, filename, mediaKind }: UploadRequest): number {
  if (mediaKind === "video" || type.startsWith("video/")) return 2048 * megabyte;
  const isFont = type.includes("font") || /\.(otf|ttf|woff2?)$/i.test(filename);
  return isFont ? 30 * megabyte : 100_000_000;
}

/** Without parameters such as codecs, which browsers add and respell. */
function mediaType(contentType = ""): string {
  return contentType.replace(/;.*/, "").trim().toLowerCase() || unknownType;
}

function signature(backend: Backend, { assetId, userId = "", type, size }: Asset, expires: number): string {
  return sign(backend, "upload", assetId, userId, type, size, expires);
}

export async function takeUpload(backend: Backend, request: WebRequest): Promise<Reply> {
  const asset = signedAsset(backend, request);
  refuseIfStored(backend, asset);
  if (mediaType(request.incoming.headers["content-type"]) !== asset.type) {
    throw new Refusal(415, `This address takes ${asset.type} only.`);
  }
  const path = temporaryPath(backend);
  try {
    await receive(request.incoming, path, asset.size);
    // Another PUT may have been faster.
    refuseIfStored(backend, asset);
    takeIntoStorage(backend, asset, path);
  } finally {
    await rm(path, { force: true });
  }
  return textReply("");
}

function signedAsset(backend: Backend, { params, url }: WebRequest): Asset {
  const asset = findAsset(backend, params.assetId ?? "");
  const expires = Number(url.searchParams.get("expires"));
  const isSigned = asset && isSameSecret(url.searchParams.get("signature") ?? "", signature(backend, asset, expires));
  if (!isSigned || expires < Date.now()) throw forbidden("This address is not signed, or has expired.");
  return asset;
}

function refuseIfStored(backend: Backend, { assetId }: Asset): void {
  if (storedAsset(backend, assetId)) throw conflict("This file is stored already.");
}

async function receive(incoming: IncomingMessage, path: string, size: number): Promise<void> {
  const file = createWriteStream(path, { flush: true });
  await pipeline(limitedBody(incoming, size), file);
  if (file.bytesWritten < size) throw malformed("The file is shorter than was announced.");
}
