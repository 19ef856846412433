/*
 * Uploads a font file and reports how it went through events. The file goes to a signed address, a
 * second request has it processed, and the resulting face is declared in the page. An error from
 * any of these steps ends in one catch, which turns it into advice for the user.
 */
import { request } from "app/services/api-client";
import { classifyError } from "app/services/api-client/errors";
import { translator } from "app/services/l10n";
import { customFontFamily, type UploadedVariant } from "app/slides/fonts/core";
import { declareFontFaces } from "app/slides/fonts/faces";
import { logger } from "lib/logging";
import { dispatch } from "store/events";

const log = logger("app/slides/fonts");

const t = translator({
  "font-file/damaged": "It is damaged, or holds no single font.",
  "font-file/too-large": "A font can have up to 30 MB.",
  "font-file/offline": "Add it again when you’re back online.",
  "font-file/failed": "Add it once more.",
});

/** What its sender can do about it. */
function reasonOf(error: unknown): string {
  const kind = classifyError(error);
  if (kind === "too-large") return t("font-file/too-large");
  if (kind === "client-error") return t("font-file/damaged");
  return t(kind === "network" ? "font-file/offline" : "font-file/failed");
}

interface Upload {
  readonly file: File;
  readonly contentType: string;
}

async function storeFont(key: string, { file, contentType }: Upload, signal: AbortSignal): Promise<UploadedVariant> {
  const params = { assetId: key, type: contentType, size: file.size, filename: file.name };
  const { url: signedUrl } = await request({ path: "/asset/upload-url", params, signal });
  const stored = await fetch(signedUrl, {
    method: "PUT",
    headers: { "content-type": contentType },
    body: file,
    signal,
  });
  // `fetch` resolves on a refusal too, so it has to be thrown to be reported.
  if (!stored.ok) throw new Error(`The font file couldn't be stored (${stored.status})`);
  const { origin, pathname } = new URL(signedUrl);
  const face = await request({ path: "/process-font", params: { contentType, url: origin + pathname }, signal });
  return {
    familyOverride: face.fontFamily,
    format: face.format,
    label: face.styleName,
    style: face.italic ? "italic" : "normal",
    url: face.url,
    weight: typeof face.weight === "number" ? face.weight : 400,
  };
}

/** Reports through the three "fonts/upload-..." events; never rejects. */
export async function uploadFontFile(key: string, upload: Upload, signal: AbortSignal): Promise<void> {
  dispatch(["fonts/upload-started", key, upload.file.name]);
  try {
    const variant = await storeFont(key, upload, signal);
    dispatch(["fonts/upload-processed", key, variant]);
    // Under its upload's key the face can be tried before it is saved.
    const family = customFontFamily({
      fontFamily: variant.familyOverride,
      variants: [variant],
      uploadedAt: Date.now(),
    });
    // `customFontFamily` drops the override, so the face goes by the family's CSS name, "font-"
    // and the key, not by the name in the file.
    await declareFontFaces(document, [{ ...family, id: key }]);
  } catch (error) {
    // After a cancellation no closing event follows "fonts/upload-started"; whoever aborts must
    // clear the entry.
    if (signal.aborted) return;
    log.warn("A font couldn't be uploaded", error);
    dispatch(["fonts/upload-failed", key, reasonOf(error)]);
  }
}
