import type { EmbedThumbnail } from "model/types";

/** The photo service's own JSON, as far as it is read. An empty query gives the browse list. */
export interface PhotoPage {
  readonly total: number;
  readonly total_pages: number;
  readonly results: readonly {
    readonly id: string;
    readonly width: number;
    readonly height: number;
    readonly alt_description: string | null;
    readonly urls: {
      readonly raw: string;
      readonly full: string;
      readonly regular: string;
      readonly small: string;
      readonly thumb: string;
    };
    /** `download_location` is what "/media/report-use" takes. */
    readonly links: { readonly download_location: string };
    readonly user: { readonly name: string; readonly links: { readonly html: string } };
  }[];
}

/** The GIF service's own JSON; sizes are texts. The main rendition is `original`, the smaller ones follow in the order tried. */
export interface GifPage {
  readonly data: readonly {
    readonly id: string;
    readonly title: string;
    readonly images: Readonly<
      Partial<Record<"original" | "fixed_width_downsampled" | "fixed_width" | "preview_gif", GifRendition>>
    >;
  }[];
  readonly pagination: { readonly offset: number; readonly count: number; readonly total_count: number };
}

export interface GifRendition {
  readonly url: string;
  readonly width: string;
  readonly height: string;
}

export interface IconPage {
  readonly icons: readonly {
    readonly id: string;
    readonly name: string;
    readonly category: string;
    readonly url: string;
    readonly thumbnailUrl: string;
    readonly width: number;
    readonly height: number;
  }[];
  readonly total: number;
}

/** The brand service's own JSON. */
export interface Brand {
  readonly name: string;
  readonly domain: string;
  /** Type "symbol", "icon", "logo" and others; format "svg", "png", "jpeg" and others. */
  readonly logos: readonly {
    readonly type: string;
    readonly formats: readonly { readonly format: string; readonly src: string }[];
  }[];
  readonly colors: readonly { readonly hex: string; readonly type: string }[];
  readonly fonts: readonly { readonly name: string; readonly type: string }[];
  /** The name is the kind of link. */
  readonly links: readonly { readonly name: string; readonly url: string }[];
}

/** `links` by relation, such as "thumbnail" and "icon". */
export interface EmbedMetadata {
  readonly rel: readonly string[];
  readonly forbidsFraming?: boolean;
  readonly links: Readonly<Record<string, readonly EmbedThumbnail[]>>;
  readonly meta: { readonly site?: string; readonly title?: string };
}
