import { AppError } from "lib/error";
import { mediaKind } from "lib/media";
import { SECOND } from "lib/time";

/** A picture that can be shown but not read, since its server allows no copy. */
export interface LinkedPicture {
  readonly url: string;
  readonly width: number;
  readonly height: number;
}

const PATIENCE = 15 * SECOND;
const DATA_URL = /^data:(image\/[\w.+-]+)((?:;[^,]*)?),(.*)$/is;

function pictureFile(content: BlobPart, mimeType: string): File {
  const type = mimeType.toLowerCase().replace("image/jpg", "image/jpeg");
  const extension = type.replace(/^image\/|\+xml$/g, "").replace("jpeg", "jpg");
  return new File([content], `${crypto.randomUUID()}.${extension}`, { type });
}

/** Nothing when it can't be decoded. */
export function dataUrlFile(url: string): File | undefined {
  const [, type, parameters = "", data = ""] = DATA_URL.exec(url) ?? [];
  if (!type || !data.trim()) return undefined;
  try {
    const isBase64 = /;base64$/i.test(parameters);
    return pictureFile(
      isBase64 ? Uint8Array.from(atob(data), (byte) => byte.charCodeAt(0)) : decodeURIComponent(data),
      type,
    );
  } catch {
    return undefined;
  }
}

async function download(url: string): Promise<File | undefined> {
  const options = {
    credentials: "omit",
    referrerPolicy: "no-referrer",
    signal: AbortSignal.timeout(PATIENCE),
  } as const;
  const answer = await fetch(url, options).catch(() => undefined);
  const blob = answer?.ok ? await answer.blob() : undefined;
  return blob && mediaKind(blob.type) === "image" ? pictureFile(blob, blob.type) : undefined;
}

function link(url: string): Promise<LinkedPicture> {
  return new Promise((resolve, reject) => {
    const image = Object.assign(new Image(), { referrerPolicy: "no-referrer", src: url });
    image.decode().then(() => resolve({ url, width: image.naturalWidth, height: image.naturalHeight }), reject);
    setTimeout(reject, PATIENCE, new AppError("The picture took too long", { reason: "timeout" }));
  });
}

/** Of an address or the markup of a vector image: a file wherever one can be had, so that the deck keeps its own copy. */
export async function loadPicture(source: string): Promise<File | LinkedPicture> {
  if (source.trimStart().startsWith("<")) return pictureFile(source.trim(), "image/svg+xml");
  if (/^https?:\/\//i.test(source)) return (await download(source)) ?? link(source);
  const file = dataUrlFile(source);
  if (!file) throw new AppError("This is no picture", { reason: "unsupported" });
  return file;
}
