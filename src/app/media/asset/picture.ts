import { checkSize } from "app/media/asset/failures";
import { readFiles, readImage } from "app/media/asset/read";
import { uploadAsset } from "app/media/asset/send";

/** A logo or a person's picture; gives its address once it is stored. Rejects for what is no image. */
export async function uploadPicture(chosen: File): Promise<string> {
  const [file = chosen] = await readFiles([chosen]);
  checkSize(file);
  URL.revokeObjectURL((await readImage(file)).previewUrl);
  return uploadAsset({ assetId: crypto.randomUUID(), file });
}
