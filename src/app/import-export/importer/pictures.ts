/*
 * Uploads the pictures that imported blocks refer to by their path in the package, and puts the
 * resulting addresses into the blocks. A few workers share one queue of distinct paths and gather
 * what arrived in a map. Only when all are done are the slides rebuilt from that map; a path
 * missing there turns its block into a note.
 */
import { type PptxPackage, readMedia } from "app/import-export/importer/pptx/package";
import type { ImportedSlide } from "app/import-export/importer/pptx/slides";
import type { ImportedBlock } from "app/import-export/importer/pptx/types";
import { noteBlock } from "app/import-export/importer/pptx/unsupported";
import { uploadImage } from "app/media/asset/fx";
import { readFiles, readImage } from "app/media/asset/read";
import { reportError } from "app/services/error-reporting";
import type { DocumentId } from "model/types";

interface Uploaded {
  readonly url: string;
  readonly type: string;
  readonly ratio: number;
}

const AT_ONCE = 4;

async function upload(pptx: PptxPackage, path: string, scope: DocumentId): Promise<Uploaded> {
  const named = await readMedia(pptx, path);
  const [file = named] = await readFiles([named]);
  const { width, height, previewUrl } = await readImage(file);
  // Only the measures are needed here; an address that isn't revoked would keep the picture in
  // memory.
  URL.revokeObjectURL(previewUrl);
  const { url, sent } = await uploadImage({ file, scope, silent: true });
  // The address is known before the file has arrived. Waiting here lets a failed transfer count as
  // a failed upload.
  await sent;
  return { url, type: file.type, ratio: width / height };
}

/** Files round their measures. What differs by more has been stretched. */
function drawnRatio(inFrame: number | undefined, ratio: number): number {
  // With a picture of 1.5, a frame of 1.51 is taken for rounding and gives 1.5, while a frame of 2
  // stays 2. A missing or zero ratio gives the picture's own.
  return inFrame && Math.abs(inFrame / ratio - 1) > 0.02 ? inFrame : ratio;
}

function withPicture(imported: ImportedBlock, uploaded: Uploaded | undefined): ImportedBlock {
  const { block } = imported;
  if (!uploaded) return noteBlock(block.id, block, "image");
  const { url, type, ratio } = uploaded;
  if (block.type === "image") return { block: { ...block, url, imageRatio: drawnRatio(block.imageRatio, ratio) } };
  const thumbnail = { href: url, type, media: { height: 0, width: 0 }, rel: ["thumbnails"] };
  return block.type === "embed" ? { block: { ...block, thumbnails: [thumbnail] } } : imported;
}

/** Each picture is sent once, however many slides show it. One that doesn't arrive becomes a note. */
export async function uploadPictures(
  pptx: PptxPackage,
  slides: readonly ImportedSlide[],
  documentId: DocumentId,
): Promise<readonly ImportedSlide[]> {
  // The workers share this one iterator, so that no path is taken twice.
  const waiting = new Set(slides.flatMap(({ blocks }) => blocks.flatMap(({ picture }) => picture ?? []))).values();
  const uploads = new Map<string, Uploaded>();
  async function work(): Promise<void> {
    for (const path of waiting) {
      // Failures are handled per picture; a rejection would end the worker and the whole import.
      await upload(pptx, path, documentId).then(
        (uploaded) => uploads.set(path, uploaded),
        (cause) => reportError("[importer] Image upload failed", { picture: path, source: "pptx-importer" }, cause),
      );
    }
  }
  await Promise.all(Array.from({ length: AT_ONCE }, work));
  return slides.map((slide) => ({
    ...slide,
    blocks: slide.blocks.map((held) =>
      held.picture ? { ...withPicture(held, uploads.get(held.picture)), group: held.group } : held,
    ),
  }));
}
