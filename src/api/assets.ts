import type { AssetId, PlaybackId } from "api/ids";

/** Base addresses of the families, all configured and all ending in "/". A URL belongs to the family whose base it begins with; an asset's id is what follows. */
export interface AssetBases {
  /** Stored bytes, unchanged. `user_assets_endpoint` */
  readonly storage: string;
  /** The same ids, sized. `publish_user_assets_endpoint` */
  readonly images: string;
  /** The application's own pictures, sized too. `app_asset_endpoint` */
  readonly application: string;
  /** `photo_service_endpoint` */
  readonly photos: string;
  /** `gif_service_endpoint` */
  readonly gifs: string;
  /** `video_service_endpoint` */
  readonly videos: string;
}

/** Paths below the bases. "ostrel-asset" in the first two tells the person's own pictures from others. */
export type AssetPath =
  | `/ostrel-assets/${AssetId}`
  | `/ostrel-asset-images/${AssetId}`
  | `/app-assets/${string}`
  | `/photos/${string}`
  | `/gifs/${string}/${"giphy" | "giphy_s" | "200w_d"}.${"gif" | "webp"}`
  | `/videos/${PlaybackId}.m3u8`
  | `/videos/${PlaybackId}/${"animated.gif" | "thumbnail.jpg"}`;

/** Query of the image CDN. A URL without any of these gives the stored bytes. */
export interface ImageParams {
  w?: number;
  h?: number;
  /** Only shrinks, keeps proportions. */
  fit?: "max";
  q?: number;
  /** "format": WebP or AVIF where the browser takes it. */
  auto?: "format" | "none";
  /** First picture of an animation. */
  frame?: 1;
  /** Video of an animated GIF: 415 here, and views fall back to the GIF. */
  fm?: "mp4";
  /** x, y, width, height as fractions of the source, cut before sizing. */
  rect?: string;
  /** Clears the colour that touches the edges; a stand-in for the real thing. */
  "bg-remove"?: true;
}

/** Query of the video service's pictures; `token` is of the fitting type. */
export interface VideoParams {
  token: string;
  /** Seconds into the video, for thumbnails. */
  time?: number;
  width?: number;
}

/** Notes in the query of every stored image URL; servers pass them by. */
export interface AssetUrlMetadata {
  "ostrel-bytes": string;
  "ostrel-content-type": string;
  "ostrel-gifm"?: "true";
  "ostrel-transp"?: "true";
}
