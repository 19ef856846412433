import type { PlaybackId } from "api/ids";
import { publicRequest, request } from "app/services/api-client";
import { entry } from "lib/config";
import { mediaAddress } from "lib/media";
import { isStreamUrl } from "lib/media/dom";
import { assetUrl } from "lib/media/image-cdn";
import { setQueryParams } from "lib/net/url";
import { routeParam } from "lib/router";
import { MINUTE } from "lib/time";
import type { VideoSource } from "model/types";
import { getState } from "store/state";

/** Tokens are good for an hour. Browsers that play streams themselves keep the one that they began with. */
const REUSE_FOR = 20 * MINUTE;

const FILES = { animated: "/animated.gif", stream: ".m3u8", thumbnail: "/thumbnail.jpg" };

const signedUrls = new Map<string, { readonly src: string; readonly createdAt: number }>();

/** Address of a video at the video service, with its token. */
export async function signedStreamUrl({
  type,
  playbackId,
  signal,
}: {
  readonly type: "animated" | "stream" | "thumbnail";
  readonly playbackId: PlaybackId;
  readonly signal?: AbortSignal;
}): Promise<string> {
  if (!Object.hasOwn(FILES, type)) throw new Error(`No matching clause: ${type}`);
  const address = entry("video_service_endpoint") + encodeURIComponent(playbackId) + FILES[type];
  const known = signedUrls.get(address);
  if (known && Date.now() - known.createdAt < REUSE_FOR) return known.src;
  const visit = routeParam(getState().route, "visit");
  const call = { path: "/mux/playback-token", params: { type, playbackId, visit }, signal } as const;
  const { token } = await (getState().session.user ? request(call) : publicRequest(call));
  const src = `${address}?token=${encodeURIComponent(token)}`;
  signedUrls.set(address, { src, createdAt: Date.now() });
  return src;
}

/** A slide may stand for longer than a token lives. Without a new one, the video service judges the old one. */
export async function withFreshToken(partUrl: string): Promise<string> {
  const base = entry("video_service_endpoint");
  const [name] = partUrl.startsWith(base) ? partUrl.slice(base.length).split(/\/|\.m3u8/) : [];
  if (!name) return partUrl;
  const signed = await signedStreamUrl({ type: "stream", playbackId: decodeURIComponent(name) }).catch(() => partUrl);
  return setQueryParams(partUrl, { token: new URL(signed).searchParams.get("token") ?? "" });
}

interface HostedMedia {
  readonly playlist?: readonly { readonly image?: string; readonly sources?: readonly { readonly file?: string }[] }[];
}

const hostedMedia = new Map<string, Promise<HostedMedia>>();

async function fetchHostedMedia(mediaId: string): Promise<HostedMedia> {
  const answer = await fetch(`${entry("jwplayer_endpoint")}/v2/media/${encodeURIComponent(mediaId)}`);
  if (!answer.ok) throw new Error(`The video "${mediaId}" couldn't be looked up (${answer.status})`);
  return answer.json();
}

/** Asked once for each id; a failure is forgotten, so the next view asks again. */
function jwplayerMedia(mediaId: string): Promise<HostedMedia> {
  const known = hostedMedia.get(mediaId);
  if (known) return known;
  const asked = fetchHostedMedia(mediaId);
  hostedMedia.set(mediaId, asked);
  asked.catch(() => hostedMedia.delete(mediaId));
  return asked;
}

/** The service may name its files without a scheme or with "http:"; the desktop's page loads them only over HTTPS. */
function hostedAddress(url: string | undefined): string | undefined {
  const isSecured =
    entry("desktop-app") &&
    entry("desktop-app-jwplayer-ensure-https") &&
    entry("jwplayer_endpoint").startsWith("https:");
  return mediaAddress(isSecured ? url?.replace(/^(?:http:)?\/\//, "https://") : url);
}

async function hostedUrl(mediaId: string, poster: boolean): Promise<string | undefined> {
  const [media] = (await jwplayerMedia(mediaId)).playlist ?? [];
  if (poster) return hostedAddress(media?.image);
  const files = media?.sources?.flatMap(({ file }) => hostedAddress(file) ?? []) ?? [];
  return files.find(isStreamUrl) ?? files[0];
}

/** What plays, or the poster; still-poster never moves. */
export async function videoUrl(
  sources: readonly VideoSource[],
  kind?: "poster" | "still-poster",
): Promise<string | undefined> {
  const chosenPoster = mediaAddress(sources.find((source) => source.type === "poster-image")?.posterUrl);
  if (kind && chosenPoster) return assetUrl(chosenPoster, kind === "poster" ? "L" : "L-still");
  const main = sources.find((source) => source.type !== "poster-image");
  if (main?.type === "mux")
    return signedStreamUrl({ type: kind ? "thumbnail" : "stream", playbackId: main.playbackId });
  return main?.type === "jwplayer" ? hostedUrl(main.mediaId, kind !== undefined) : undefined;
}
