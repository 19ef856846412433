// What a file really is, and how large its picture.
import { firstBytes, svgSize } from "lib/dom";
import { AppError } from "lib/error";
import { mediaKind } from "lib/media";

export interface ImageInfo {
  readonly width: number;
  readonly height: number;
  /** Object URL, which the caller revokes. */
  readonly previewUrl: string;
}

type Size = readonly [width: number, height: number];

/** Against the first bytes, each read as one character. */
const SIGNATURES: readonly (readonly [RegExp, string])[] = [
  [/^\xff\xd8\xff/, "image/jpeg"],
  [/^\x89PNG/, "image/png"],
  [/^GIF8[79]a/, "image/gif"],
  [/^RIFF.{4}WEBP/s, "image/webp"],
  [/^BM.{4}\0{4}/s, "image/bmp"],
  [/^(?:II\*\0|MM\0\*)/, "image/tiff"],
  [/^.{4}ftypqt/s, "video/quicktime"],
  [/^.{4}ftyp(?:iso|mp4|avc1|M4V|dash)/s, "video/mp4"],
  [/^.\x45\xdf\xa3.{0,40}webm/s, "video/webm"],
  [/^(?:\xef\xbb\xbf)?\s*(?:<[?!][^>]*>\s*)*<svg[\s>]/, "image/svg+xml"],
];

async function withTrueType(file: File): Promise<File> {
  const start = await firstBytes(file, 1024);
  const type = SIGNATURES.find(([signature]) => signature.test(start))?.[1] ?? file.type;
  return type === file.type ? file : new File([file], file.name, { type, lastModified: file.lastModified });
}

/** The same files, their `type` read from their content. */
export function readFiles(files: Iterable<File>): Promise<readonly File[]> {
  return Promise.all([...files].map(withTrueType));
}

/** Browsers don't draw them: a slide shows one as soon as the picture service has it. */
async function tiffSize(file: File): Promise<Size> {
  const view = new DataView(await file.arrayBuffer());
  const little = view.getUint8(0) === 0x49;
  const directory = view.getUint32(4, little);
  const tags = new Map<number, number>();
  for (let index = 0; index < view.getUint16(directory, little); index++) {
    const at = directory + 2 + 12 * index;
    const isShort = view.getUint16(at + 2, little) === 3;
    tags.set(view.getUint16(at, little), isShort ? view.getUint16(at + 8, little) : view.getUint32(at + 8, little));
  }
  return [tags.get(256) ?? 0, tags.get(257) ?? 0];
}

/** Rejects when it can't be drawn. */
export function loadImage(url: string, options?: { readonly crossOrigin?: "anonymous" }): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = Object.assign(new Image(), options);
    image.onload = () => resolve(image);
    image.onerror = () => reject(new AppError("The picture can't be drawn", { reason: "unreadable" }));
    image.src = url;
  });
}

/** Browsers draw the beginning of such a file, but the picture service makes nothing of it. */
async function isCutWebp(file: File): Promise<boolean> {
  const declared = new DataView(await file.slice(4, 8).arrayBuffer()).getUint32(0, true);
  return declared + 8 > file.size;
}

const LEAST_DRAWING = 200;

/** A drawing is sharp at any size, and an icon made for a button would be a speck on a slide. */
async function drawingSize(file: File): Promise<Size> {
  const [width, height] = svgSize(await file.text());
  const scale = Math.max(1, LEAST_DRAWING / Math.max(width, height));
  return [width * scale, height * scale];
}

async function sizeOf(file: File, url: string): Promise<Size> {
  if (file.type === "image/tiff") return tiffSize(file);
  if (file.type === "image/webp" && (await isCutWebp(file))) return [0, 0];
  const image = await loadImage(url);
  // Of a drawing without a size the browser would make one up.
  return file.type === "image/svg+xml" ? drawingSize(file) : [image.naturalWidth, image.naturalHeight];
}

/** Rejects, with the reason "unreadable", for a picture that can't be read or has no size. */
export async function readImage(file: File): Promise<ImageInfo> {
  const previewUrl = URL.createObjectURL(file);
  const size = mediaKind(file.type) === "image" ? await sizeOf(file, previewUrl).catch(() => []) : [];
  const [width = 0, height = 0] = size.map(Math.round);
  if (width > 0 && height > 0) return { width, height, previewUrl };
  URL.revokeObjectURL(previewUrl);
  throw new AppError("Could not get image dimensions", { reason: "unreadable", contentType: file.type });
}
