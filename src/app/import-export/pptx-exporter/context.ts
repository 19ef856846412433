import type { Archive, Part } from "app/import-export/pptx-exporter/archive";
import type { TextWidth } from "model/chart/layout";
import type {
  BlockId,
  Color,
  FontFamilyName,
  ImageBlock,
  MediaAttributes,
  ResolvedTheme,
  SlideId,
  VideoSource,
} from "model/types";

/** A picture, with the changes that the file format can't express worked into it. */
export interface PictureRequest extends Pick<MediaAttributes, "filter" | "overlayColor" | "overlayOpacity"> {
  readonly url: string;
  readonly imageRatio?: number;
  readonly removeBackground?: ImageBlock["removeBackground"];
  /** Of a vector image. */
  readonly fillColor?: Color;
  /** px of the longer side to which a vector image is drawn. */
  readonly vectorSize?: number;
}

export interface LoadedPicture {
  readonly bytes: Uint8Array;
  readonly extension: "png" | "jpeg" | "gif";
  /** Width / height. */
  readonly ratio: number;
}

/** All that the exporter needs from outside the document. */
export interface Loaders {
  picture(request: PictureRequest): Promise<LoadedPicture>;
  posterUrl(sources: readonly VideoSource[]): Promise<string | undefined>;
  /** In a single line, with the letters that the slides have. */
  textWidth(...of: Parameters<TextWidth>): Promise<number>;
  /** Nothing when there is no such file. */
  fontFile(name: string): Promise<Uint8Array | undefined>;
}

/** What the exporter of a block knows. */
export interface ExportContext {
  readonly archive: Archive;
  /** The one being written: links and pictures are its relationships. */
  readonly part: Part;
  readonly theme: ResolvedTheme;
  /** The slide's colour, or where its gradient starts; none under a picture. */
  readonly ground?: Color;
  /** Texts and tables that lie where links and markers in the theme's accent would be lost. */
  readonly accentless: readonly BlockId[];
  /** For links. */
  readonly slidePaths: ReadonlyMap<SlideId, string>;
  /** The name that other programs know a family by. */
  readonly typeface: (family: FontFamilyName) => string;
  /** In the archive once, however often it is used. */
  readonly picture: (request: PictureRequest) => Promise<{ readonly path: string; readonly ratio: number }>;
  readonly posterUrl: Loaders["posterUrl"];
  readonly textWidth: Loaders["textWidth"];
  /** Gathers the blocks in whose place a note stands. */
  readonly unsupported: Set<BlockId>;
  /** Of the element on its slide. */
  readonly shapeId: number;
}
