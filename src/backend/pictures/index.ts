/*
 * Answers requests for pictures, sized and converted as the address asks. Both routes find a file
 * and its type and hand them to pictureReply, which sends the file untouched when there is nothing
 * to change, or else picks a format and has sizedFile make the variant. Variants stay in the
 * "sized" folder under a hash of what they were made from, so a repeated request only reads the
 * disk. New ones go through one queue per backend, two at a time.
 */
import { createHash } from "node:crypto";
import { existsSync, mkdirSync } from "node:fs";
import { rename, rm, stat } from "node:fs/promises";
import { join } from "node:path";
import { type Backend, perBackend } from "backend/context";
import type { Feature } from "backend/feature";
import { assetPath, filesFolder, storedAsset, temporaryPath } from "backend/files/storage";
import type { Reply, WebRequest } from "backend/http/route";
import { cachedForAYear, fileReply } from "backend/http/send-file";
import { readSizing, type Sizing } from "backend/pictures/params";
import { type PictureFormat, writeCleared, writeSized } from "backend/pictures/resize";
import { notFound, Refusal } from "backend/refusal";
import { createQueue } from "lib/async/task-queue";
import { contentTypeOf, fileBelow } from "lib/system/files/node";

interface Source {
  readonly path: string;
  readonly type: string;
}

/** A slide list asks for dozens at once; pushes and pulls have to be answered meanwhile. */
const sizer = perBackend(() => createQueue({ concurrency: 2 }));

/**
 * The order matters: a browser that takes WebP gets it when auto=format, even for a cleared
 * picture. Otherwise clearing forces PNG, since JPEG has no transparency. For the rest, a GIF
 * stays a GIF and a type outside the list, such as image/avif, becomes PNG.
 */
function formatFor({ type }: Source, sizing: Sizing, accept = ""): PictureFormat {
  if (sizing.auto === "format" && accept.includes("image/webp")) return "webp";
  if (sizing["bg-remove"]) return "png";
  return (["jpeg", "webp", "gif"] as const).find((format) => type === `image/${format}`) ?? "png";
}

/** Makes a file on the first request, and keeps it. */
async function keptFile(
  backend: Backend,
  source: string,
  variant: unknown,
  format: PictureFormat,
  write: (target: string) => Promise<void>,
): Promise<string> {
  // The modification time is part of the name, so a source that was replaced gets new variants
  // instead of the old ones.
  const version = [source, (await stat(source)).mtimeMs, variant];
  const path = join(
    filesFolder(backend, "sized"),
    `${createHash("sha256").update(JSON.stringify(version)).digest("hex")}.${format}`,
  );
  async function make(): Promise<void> {
    // Looked at again inside the queue: several requests for the same variant may have been
    // waiting, and the first has made it by now.
    if (existsSync(path)) return;
    const temporary = temporaryPath(backend);
    try {
      // A full disk or a missing permission is our own trouble and passes through as it is; other
      // failures are blamed on the picture, with a 415.
      await write(temporary).catch((error) => {
        throw /space|permission/i.test(error.message)
          ? error
          : new Refusal(415, "This file is no picture that can be sized.");
      });
      // The final name appears only when the file is complete, so the existence checks never see a
      // half-written picture.
      await rename(temporary, path);
    } finally {
      await rm(temporary, { force: true });
    }
  }
  if (!existsSync(path)) await sizer(backend).enqueue(make);
  return path;
}

/** Every size is made from one cleared picture: clearing takes longer than sizing. */
async function sizedFile(backend: Backend, path: string, sizing: Sizing, format: PictureFormat): Promise<string> {
  const { "bg-remove": clears, ...size } = sizing;
  // The cleared picture is finished before the sized one is queued. Waiting for it from inside a
  // queued job could fill both places with jobs that wait for each other.
  const source = clears ? await keptFile(backend, path, "cleared", "png", (to) => writeCleared(path, to)) : path;
  return keptFile(backend, source, size, format, (target) => writeSized(source, size, format, target));
}

export async function pictureReply(
  backend: Backend,
  request: WebRequest,
  source: Source,
  cache: string,
): Promise<Reply> {
  const sizing = readSizing(request.url);
  if (sizing.fm === "mp4") throw new Refusal(415, "Animations are not made into videos here: use the GIF.");
  const headers = { "cache-control": cache, vary: "Accept" };
  // Drawings go out as they are, whatever size was asked for, because writeSized refuses them.
  if (Object.keys(sizing).length === 0 || source.type === "image/svg+xml") {
    return fileReply(request, source.path, { ...headers, "content-type": source.type });
  }
  const format = formatFor(source, sizing, request.incoming.headers.accept);
  return fileReply(request, await sizedFile(backend, source.path, sizing, format), {
    ...headers,
    "content-type": `image/${format}`,
  });
}

function storedPicture(backend: Backend, request: WebRequest): Promise<Reply> {
  const asset = storedAsset(backend, request.params.assetId ?? "");
  if (!asset) throw notFound("There is no such picture.");
  return pictureReply(backend, request, { path: assetPath(backend, asset.assetId), type: asset.type }, cachedForAYear);
}

async function applicationPicture(backend: Backend, request: WebRequest): Promise<Reply> {
  const path = await fileBelow(join(backend.options.webDir, "images"), encodeURI(request.params.rest ?? ""));
  if (!path) throw notFound("There is no such picture.");
  // They change with a new version of the application.
  return pictureReply(backend, request, { path, type: contentTypeOf(path) }, "no-cache");
}

export const pictures: Feature = {
  fileRoutes: [
    { method: "GET", path: "/ostrel-asset-images/:assetId", handle: storedPicture },
    { method: "GET", path: "/app-assets/*", handle: applicationPicture },
  ],
  // Made at the start, as the rename in keptFile needs the folder to exist.
  start: (backend) => void mkdirSync(filesFolder(backend, "sized"), { recursive: true }),
};
