import { once } from "node:events";
import { createWriteStream } from "node:fs";
import { rm } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { pipeline } from "node:stream/promises";
import { maxUploadBytes } from "api/rules/uploads";
import type { UploadRequest } from "api/uploads";
import type { Backend } from "backend/context";
import { storedFileUrl } from "backend/files/addresses";
import { type Asset, findAsset, saveAsset, storedAsset, takeIntoStorage, temporaryPath } from "backend/files/storage";
import { limitedBody } from "backend/http/body";
import { endpoint } from "backend/http/endpoint";
import { type Reply, textReply, type WebRequest } from "backend/http/route";
import { textual, uuid } from "backend/http/schemas";
import { conflict, forbidden, malformed, Refusal, tooLarge } from "backend/refusal";
import { isSameSecret, sign } from "backend/secrets";
import { setQueryParams } from "lib/net/url";
import { MINUTE } from "lib/time";
import type { UserId } from "model/types";
import { z } from "zod";

type SignedParts = readonly (string | number)[];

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

/** Gives the address that takes the file: the stored one with a signature. */
function offerUpload(backend: Backend, userId: UserId, request: UploadRequest): string {
  refuseIfStored(backend, request);
  const asset = claimAsset(backend, userId, request);
  return signUpload(backend, storedFileUrl(backend, asset.assetId), signedParts(asset));
}

/** Takes the id for the person, and gives the file as it is announced. One that is stored stays as it is. */
export function claimAsset(backend: Backend, userId: UserId, request: UploadRequest): Asset {
  const known = findAsset(backend, request.assetId);
  if (known && known.userId !== userId) throw forbidden("This asset id is somebody else's.");
  const { assetId, size, filename } = request;
  const asset: Asset = { assetId, userId, size, filename, type: mediaType(request.type) };
  if (size > maxUploadBytes(request))
    throw tooLarge(`A file of this kind can have at most ${maxUploadBytes(request)} bytes.`);
  if (known?.storedAt === undefined) saveAsset(backend, asset);
  return asset;
}

/** Without parameters such as codecs, which browsers add and respell. */
function mediaType(contentType = ""): string {
  return contentType.replace(/;.*/, "").trim().toLowerCase() || unknownType;
}

function signedParts({ assetId, userId = "", type, size }: Asset): SignedParts {
  return [assetId, userId, type, size];
}

/** An address for a PUT, good for a quarter of an hour and for nothing but what `parts` say. */
export function signUpload(backend: Backend, address: string, parts: SignedParts): string {
  const expires = Date.now() + 15 * MINUTE;
  return setQueryParams(address, { expires, signature: sign(backend, "upload", ...parts, expires) });
}

export function isSignedUpload(backend: Backend, { searchParams }: URL, parts: SignedParts): boolean {
  const expires = Number(searchParams.get("expires"));
  const signature = sign(backend, "upload", ...parts, expires);
  return isSameSecret(searchParams.get("signature") ?? "", signature) && expires >= Date.now();
}

export const notSigned = () => forbidden("This address is not signed, or has expired.");

export async function takeUpload(backend: Backend, request: WebRequest): Promise<Reply> {
  const asset = findAsset(backend, request.params.assetId ?? "");
  if (!asset || !isSignedUpload(backend, request.url, signedParts(asset))) throw notSigned();
  refuseIfStored(backend, asset);
  return receiveFile(backend, request, asset, (path) => {
    // Another PUT may have been faster.
    refuseIfStored(backend, asset);
    takeIntoStorage(backend, asset, path);
  });
}

/** Hands the complete file to `take`, which moves it away. Nothing else stays of a PUT. */
export async function receiveFile(
  backend: Backend,
  { incoming }: WebRequest,
  { type, size }: Pick<Asset, "type" | "size">,
  take: (path: string) => void,
): Promise<Reply> {
  if (mediaType(incoming.headers["content-type"]) !== type) throw new Refusal(415, `This address takes ${type} only.`);
  const path = temporaryPath(backend);
  try {
    await receive(incoming, path, size);
    take(path);
  } finally {
    await rm(path, { force: true });
  }
  return textReply("");
}

function refuseIfStored(backend: Backend, { assetId }: Pick<Asset, "assetId">): void {
  if (storedAsset(backend, assetId)) throw conflict("This file is stored already.");
}

async function receive(incoming: IncomingMessage, path: string, size: number): Promise<void> {
  const file = createWriteStream(path, { flush: true });
  // A refusal can come at once, and a file that opened after its removal would stay.
  await once(file, "open");
  await pipeline(limitedBody(incoming, size), file);
  if (file.bytesWritten < size) throw malformed("The file is shorter than was announced.");
}
