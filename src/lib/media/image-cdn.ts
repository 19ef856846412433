/*
 * Rewrites picture addresses so that the provider's service delivers a fitting size and format. An
 * address passes from the memo to the storage swap, then to a branch for its provider, which
 * merges the parameters of preset, device and provider. Two services get a size computed from the
 * picture's proportions or the screen, Giphy gets another file name, and unknown providers keep
 * their address.
 */
import { entry } from "lib/config";
import type { EdgeRect } from "lib/geometry";
import { rectHeight, rectWidth } from "lib/geometry";
import { isAnimatedGif } from "lib/media";
import { type AssetProvider, atPresentPort, provider } from "lib/media/asset";
import { isPhone, isSafariOrIos } from "lib/navigator";
import { deleteQueryParams, setQueryParams } from "lib/net/url";

type Params = Readonly<Record<string, string | number | boolean>> & { readonly w?: number; readonly h?: number };
type Size = { readonly w: number; readonly h: number };

const square = (side: number) => ({ w: side, h: side });

/**
 * A preset without w and h sends no size, and aspectSize needs both to compute one. The keys are
 * also the source of ImagePreset.
 */
const SIZES = {
  XS: square(100),
  S: square(500),
  M: {},
  L: square(2000),
  "L-still": square(2000),
  card: { w: 1000 },
  "full-size": {},
  "width-670": { w: 670 },
  "square-340": square(340),
  "slide-thumb": { w: 170, h: 96 },
  "background-thumb": { w: 60, h: 40, frame: 1 },
  "avatar-small": square(60),
  "avatar-big": square(108),
  "avatar-large": square(168),
} satisfies Record<string, Params>;

export type ImagePreset = keyof typeof SIZES;
type ByPreset<Value> = Readonly<Partial<Record<ImagePreset, Value>>>;

/**
 * Replaces the entry of SIZES on phones; presets that are absent here keep their usual size.
 */
const PHONE_SIZES: ByPreset<Params> = { S: square(250), M: square(500), L: square(1000) };

const PROVIDER_PARAMS: Partial<Record<AssetProvider, ByPreset<Params> & { readonly all: Params }>> = {
  unsplash: { all: { fit: "max", q: "80", auto: "format" }, S: { q: "60" } },
  imgix: {
    all: { fit: "max", auto: "format", q: "100" },
    S: { frame: 1, q: "60" },
    "L-still": { frame: 1 },
    card: { frame: 1 },
    "full-size": { auto: "none" },
  },
};

const GIF_FILES: ByPreset<string> = { XS: "giphy_s.gif", S: "200w_d.gif", L: "giphy.gif", "L-still": "giphy_s.gif" };
const WEBP_FILES = new Map([
  ["giphy.gif", "giphy.webp"],
  ["200w_d.gif", "200w_d.webp"],
]);

/** "webp", "avif": filled by `probeImageFormats`. */
export const supportedImageFormats = new Set<string>();

export interface ImageUrlOptions {
  /** Width / height of the source. */
  readonly aspectRatio?: number;
  readonly cropRect?: string;
  /** Callers ask only while the feature is on. */
  readonly removeBackground?: boolean;
  /** No larger than this screen needs. */
  readonly presenting?: boolean;
  readonly backgroundImage?: boolean;
  readonly blockFrame?: EdgeRect;
  readonly screenWidth?: number;
  readonly pixelRatio?: number;
  /** An animated GIF as a video. */
  readonly format?: "mp4";
}

/**
 * Lives as long as the module. The key holds only the arguments, so what is read from the browser,
 * such as its formats or screen, counts as fixed once an address was answered.
 */
const rewritten = new Map<string, string>();

/** The address of a picture at a size, by the rules of its provider; equal arguments give the same text. */
export function assetUrl(url: string, preset: ImagePreset, options: ImageUrlOptions = {}): string {
  if (!/^https?:/.test(url)) return url;
  // Without this a block that is dragged would add an entry with every move.
  const relevant = options.presenting ? options : { ...options, blockFrame: undefined };
  // JSON leaves out undefined properties, so options without a blockFrame and those with it
  // blanked share one entry.
  const key = JSON.stringify([url, preset, relevant]);
  const result = rewritten.get(key) ?? rewrite(toImageCdn(atPresentPort(url)), preset, options);
  rewritten.set(key, result);
  return result;
}

function toImageCdn(url: string): string {
  const storage = entry("user_assets_endpoint");
  return storage && url.startsWith(storage) ? entry("publish_user_assets_endpoint") + url.slice(storage.length) : url;
}

function rewrite(url: string, preset: ImagePreset, options: ImageUrlOptions): string {
  const service = provider(url);
  // Later spreads win: "S" at imgix takes its size from the preset, then q 100 from "all", then q
  // 60 and frame 1 from its own entry.
  const params: Params = {
    ...((isPhone() && PHONE_SIZES[preset]) || SIZES[preset]),
    ...PROVIDER_PARAMS[service]?.all,
    ...PROVIDER_PARAMS[service]?.[preset],
    ...(options.format && { fm: options.format }),
  };
  switch (service) {
    case "giphy":
      return gifUrl(url, GIF_FILES[preset]);
    case "unsplash":
      return deleteQueryParams(sizedUrl(url, preset, params, options), ["fm"]);
    case "imgix-app-asset":
      return setQueryParams(url, params.w ? { ...params, fit: "max" } : params);
    case "imgix":
      // Sizing would keep the first picture only: the stored animation is served as it is.
      if (isAnimatedGif(url) && params.frame !== 1 && !params.fm) return url.replace(/\?.*/, "");
      return sizedUrl(url, preset, params, options);
    default:
      return url;
  }
}

function gifUrl(url: string, file: string | undefined): string {
  if (!file) return url;
  // The WebP name is used only once the probe has found the format, and stills have no WebP entry,
  // so they stay GIFs.
  const name = (supportedImageFormats.has("webp") && WEBP_FILES.get(file)) || file;
  return url.slice(0, url.lastIndexOf("/") + 1) + name;
}

function sizedUrl(url: string, preset: ImagePreset, params: Params, options: ImageUrlOptions): string {
  const byAspect = aspectSize(params, options.aspectRatio);
  const byScreen = options.presenting && preset === "L" ? screenSize(options) : undefined;
  // The screen's size wins if it is no wider than the one by ratio, or if no ratio is known. With
  // neither, the preset's own w and h from params remain.
  const sized = setQueryParams(url, {
    ...params,
    ...(byScreen && (!byAspect || byScreen.w <= byAspect.w) ? byScreen : byAspect),
    ...(options.cropRect && { rect: options.cropRect }),
    ...(options.removeBackground && { "bg-remove": true }),
  });
  // Without a ratio the picture's proportions are unknown, so only the longer side of the block is
  // sent: 1920 by 1080 leaves w=1920. The removal also takes out the preset's own value for that
  // side.
  const shorterSide = byScreen && !byAspect ? [byScreen.w > byScreen.h ? "h" : "w"] : [];
  return deleteQueryParams(sized, isSafariOrIos() ? [...shorterSide, "auto"] : shorterSide);
}

/** As many pixels as the preset has, in the picture's own proportions. */
function aspectSize({ w, h }: Params, ratio: number | undefined): Size | undefined {
  // A ratio of 0, NaN or below 0 would give no usable size, so it counts as unknown.
  if (!w || !h || !ratio || ratio < 0) return undefined;
  // The area stays that of the preset: 500 by 500 at a ratio of 4 becomes 1000 by 250.
  return { w: Math.floor(Math.sqrt(w * h * ratio)), h: Math.floor(Math.sqrt((w * h) / ratio)) };
}

function screenSize({ backgroundImage, blockFrame, screenWidth, pixelRatio }: ImageUrlOptions): Size | undefined {
  const width = (screenWidth ?? widthOfScreen()) * (pixelRatio ?? globalThis.devicePixelRatio ?? 1);
  const [across, down] = backgroundImage || !blockFrame ? [1, 1] : [rectWidth(blockFrame), rectHeight(blockFrame)];
  // A very thin block still asks for one pixel, never for 0.
  const pixels = (length: number) => Math.max(1, Math.round(length));
  // The height follows from a 16 to 9 screen, whatever the real one is. An unknown width of 0
  // gives no size, and the preset decides.
  return width ? { w: pixels(width * across), h: pixels((width / (16 / 9)) * down) } : undefined;
}

/** The mobile application presents with the device on its side. */
function widthOfScreen(): number {
  const { width = 0, height = 0 } = globalThis.screen ?? {};
  return "ostrel_webview_platform" in globalThis ? Math.max(width, height) : width;
}
