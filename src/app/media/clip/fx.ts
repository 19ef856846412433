/*
 * Makes the addresses of a clip's video and of its still picture from the camera's playback id,
 * except where the poster is an image with an address of its own.
 */
import { signedStreamUrl } from "app/slides/media/sources";
import { mediaAddress } from "lib/media";
import { assetUrl } from "lib/media/image-cdn";
import { setQueryParams } from "lib/net/url";
import { SECOND } from "lib/time";
import type { ClipEntity, ClipPoster, SlideId } from "model/types";

export function clipVideoUrl({ camera }: Pick<ClipEntity, "camera">): Promise<string> {
  return signedStreamUrl({ type: "stream", playbackId: camera.playbackId });
}

/** Without a poster: where the slide's part starts. */
export async function clipPosterUrl(
  { camera, segments }: Pick<ClipEntity, "camera" | "segments">,
  {
    poster,
    slideId,
    width,
  }: { readonly poster?: ClipPoster; readonly slideId?: SlideId; readonly width?: number } = {},
): Promise<string | undefined> {
  if (poster?.type === "image") return mediaAddress(poster.url) && assetUrl(poster.url, "L-still");
  // The poster's time comes first, then the start of the slide's first segment, then 0. It is
  // divided into seconds below: a segment that starts at 3 * SECOND asks for time 3.
  const time = poster?.time ?? segments.find((segment) => segment.slideId === slideId)?.time ?? 0;
  const url = await signedStreamUrl({ type: "thumbnail", playbackId: camera.playbackId });
  return setQueryParams(url, { time: time / SECOND, ...(width && { width }) });
}
