/*
 * Gives out tokens for watching and serves playlists, media and pictures to those who bring one.
 * The endpoint checks the watcher's access and signs a token for one video and one type, good for
 * an hour. The file routes verify it and check the access of the holder named in it once more, so
 * a withdrawn right ends with the next request that gets here, not with the token.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { PlaybackId } from "api/ids";
import type { Backend } from "backend/context";
import { checked, queryFields } from "backend/http/body";
import { publicEndpoint } from "backend/http/endpoint";
import type { Reply, Route, WebRequest } from "backend/http/route";
import { textual } from "backend/http/schemas";
import { fileReply } from "backend/http/send-file";
import { forbidden, notFound, Refusal } from "backend/refusal";
import { isSameSecret, seal, sign, unseal } from "backend/secrets";
import { isShownTo, type Watcher } from "backend/videos/access";
import { animationFile, narrowed, stillFile } from "backend/videos/pictures";
import { findVideo, Unplayable, type Video, videoFiles, videoFolder } from "backend/videos/videos";
import { contentTypeOf } from "lib/system/files/node";
import { HOUR } from "lib/time";
import { z } from "zod";

/**
 * "stream" opens both the playlist and the media; the other two open one picture route each.
 */
const tokenType = z.enum(["stream", "animated", "thumbnail"]);
type TokenType = z.infer<typeof tokenType>;

/** No longer than a token lives, and in nobody else's cache. */
const cached = { "cache-control": "private, max-age=3600" };

/**
 * The video and the type go into the signature but not into the readable part, so a token fits no
 * other address. `admitted` builds the text again and compares it whole: equal arguments must give
 * an equal token, and `holder` may contain no dot.
 */
function signed(backend: Backend, playbackId: PlaybackId, type: TokenType, expires: number, holder: string): string {
  return `${expires}.${holder}.${sign(backend, "playback", playbackId, type, expires, holder)}`;
}

/** It names its holder, so that it ends with their right; sealed, since a pass opens more than one video. */
export function tokenFor(
  backend: Backend,
  playbackId: PlaybackId,
  type: TokenType,
  expires: number,
  watcher: Watcher,
): string {
  // Fields that are undefined drop out of the JSON: a watcher with neither user nor pass is sealed
  // as "{}".
  return signed(backend, playbackId, type, expires, seal(backend, JSON.stringify(watcher)));
}

export const playbackToken = publicEndpoint({
  path: "/mux/playback-token",
  params: z.object({ type: textual(tokenType), playbackId: textual(z.string()), visit: z.string().optional() }),
  handle(backend, { type, playbackId, visit }, { person }) {
    const video = findVideo(backend, playbackId);
    const watcher = { userId: person?.userId, visit };
    if (video && isShownTo(backend, video, watcher)) {
      return { token: tokenFor(backend, playbackId, type, Date.now() + HOUR, watcher) };
    }
    // Somebody who isn't signed in gets the same answer whether the video exists or not.
    throw video && person ? forbidden("You have no access to this video.") : notFound("There is no such video.");
  },
});

/** The video that a request names, once its token has passed. */
function admitted(
  backend: Backend,
  { url, params }: WebRequest,
  type: TokenType,
  playbackId = params.playbackId ?? "",
) {
  const token = url.searchParams.get("token") ?? "";
  // Reads the digits up to the first dot. A missing token gives NaN, which fails the comparison of
  // time below as well.
  const expires = Number.parseInt(token, 10);
  const [, holder = ""] = token.split(".");
  // Comes before the holder is unsealed and parsed, so that `JSON.parse` sees nothing but what
  // `tokenFor` has written.
  const isGood = isSameSecret(token, signed(backend, playbackId, type, expires, holder)) && expires >= Date.now();
  const video = isGood && findVideo(backend, playbackId);
  if (!video) throw forbidden("This token is not for this address, or has expired.");
  if (!isShownTo(backend, video, JSON.parse(unseal(backend, holder))))
    throw forbidden("You have no access to this video any more.");
  return { video, token };
}

/** Players pass no query on, so the playlist gives its own token to the media that it names. */
async function playlist(backend: Backend, request: WebRequest): Promise<Reply> {
  // "abc.m3u8" gives "abc"; a name with another ending, or with nothing before it, is not found.
  const [, playbackId] = /^(.+)\.m3u8$/.exec(request.params.name ?? "") ?? [];
  if (!playbackId) throw notFound("There is nothing at this address.");
  const { token } = admitted(backend, request, "stream", playbackId);
  const stored = await readFile(join(videoFolder(backend, playbackId), videoFiles.playlist), "utf8");
  // The address is relative to the playlist's own, "/videos/abc.m3u8", so "abc/…" leads to the
  // media route under "/videos/abc/". That route asks for the type "stream" too, so the same token
  // passes there.
  const body = stored.replaceAll(videoFiles.media, `${playbackId}/${videoFiles.media}?token=${token}`);
  return { status: 200, headers: { "content-type": contentTypeOf(videoFiles.playlist) }, body };
}

function media(backend: Backend, request: WebRequest): Reply {
  const { video } = admitted(backend, request, "stream");
  return fileReply(request, join(videoFolder(backend, video.playbackId), videoFiles.media), cached);
}

/**
 * Queries are text, hence the coercion. The range is checked before rounding: 0.6 is refused,
 * 640.4 becomes 640.
 */
const pictureQuery = z.object({
  time: z.coerce.number().min(0).optional(),
  width: z.coerce.number().min(1).max(100_000).transform(Math.round).optional(),
});

/**
 * The handler admits tokens of the one `type` it was made for. `animationFile` takes no time, so a
 * `time` in the query changes nothing for the GIF.
 */
function picture(type: TokenType, fileOf: (backend: Backend, video: Video, time?: number) => Promise<string>) {
  return async (backend: Backend, request: WebRequest): Promise<Reply> => {
    const { video } = admitted(backend, request, type);
    const { time, width } = checked(pictureQuery, queryFields(request));
    // A frame that can't be decoded is the video's fault and is told to the client as 415; other
    // errors pass unchanged.
    const path = await fileOf(backend, video, time).catch((error) => {
      throw error instanceof Unplayable ? new Refusal(415, error.message) : error;
    });
    // The picture in full size comes from its kept file, whereas a narrowed one is made anew for
    // each request that gets here.
    if (width === undefined) return fileReply(request, path, cached);
    return {
      status: 200,
      headers: { ...cached, "content-type": contentTypeOf(path) },
      body: await narrowed(path, width),
    };
  };
}

/**
 * A playlist's address holds the id and the ending in one parameter, which `playlist` takes apart;
 * the others find `playbackId` ready in `params`.
 */
export const playbackRoutes: readonly Route[] = [
  { method: "GET", path: "/videos/:name", handle: playlist },
  { method: "GET", path: `/videos/:playbackId/${videoFiles.media}`, handle: media },
  { method: "GET", path: "/videos/:playbackId/thumbnail.jpg", handle: picture("thumbnail", stillFile) },
  { method: "GET", path: "/videos/:playbackId/animated.gif", handle: picture("animated", animationFile) },
];
