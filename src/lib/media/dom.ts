import { supportedImageFormats } from "lib/media/image-cdn";
import { type Authorize, playWithStreamingPlayer } from "lib/media/streaming-player";
import { isSafariOrIos } from "lib/navigator";
import { parseUrl } from "lib/net/url";

/** Once, at start. */
export function probeImageFormats(): void {
  for (const format of ["webp", "avif"]) {
    const source = Object.assign(document.createElement("source"), { srcset: "data:,x", type: `image/${format}` });
    const image = document.createElement("img");
    document.createElement("picture").append(source, image);
    // The browser picks among the sources a moment later, and only one whose type it can show.
    setTimeout(() => image.currentSrc && supportedImageFormats.add(format));
  }
}

/** A muted video that can play. */
export function loadVideo(
  url: string,
  attributes: Readonly<Record<string, string>> = {},
): Promise<{ readonly loadedUrl: string; readonly element: HTMLVideoElement }> {
  return new Promise((resolve, reject) => {
    const element = document.createElement("video");
    element.addEventListener("canplay", () => resolve({ loadedUrl: url, element }), { once: true });
    element.addEventListener("error", () => reject(new Error(`Url ${url} couldn't be loaded`)), { once: true });
    element.muted = true;
    for (const [name, value] of Object.entries({ ...attributes, src: url })) element.setAttribute(name, value);
    element.load();
  });
}

/** A still from its middle as an object URL, which the caller revokes. */
export async function videoFrameUrl(video: HTMLVideoElement): Promise<string> {
  await new Promise((resolve, reject) => {
    video.addEventListener("timeupdate", resolve, { once: true });
    video.addEventListener("error", () => reject(new Error("The video can't be read")), { once: true });
    // A recording that was just made doesn't know its length.
    video.currentTime = Number.isFinite(video.duration) ? video.duration / 2 : 0;
  });
  const size = { width: video.videoWidth, height: video.videoHeight };
  const canvas = Object.assign(video.ownerDocument.createElement("canvas"), size);
  canvas.getContext("2d")?.drawImage(video, 0, 0, size.width, size.height);
  const still = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
  if (!still) throw new Error("The video has no picture");
  return URL.createObjectURL(still);
}

export function isStreamUrl(url: string): boolean {
  return parseUrl(url)?.pathname.endsWith(".m3u8") ?? false;
}

/** Plays a stream, natively or through the streaming player; the answer ends it. */
export function attachStream(video: HTMLVideoElement, url: string, authorize?: Authorize): () => void {
  if (isStreamUrl(url) && !isSafariOrIos()) return playWithStreamingPlayer(video, url, authorize);
  video.src = url;
  return () => {
    video.removeAttribute("src");
    video.load();
  };
}

/** Browsers refuse to play before the person has done anything; the video then waits for a click. */
export function play(video: HTMLVideoElement): void {
  video.play().catch((reason) => {
    // A pause or another source came between.
    if (reason?.name !== "AbortError") console.warn("Can't play the video:", reason);
  });
}
