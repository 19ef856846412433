/*
 * Turns an uploaded font into a stored WOFF2 asset and adds the routes for the bundled web fonts
 * to the same feature. The upload's existence, owner and size are checked before the conversion,
 * so a refused one takes no place in its queue.
 */
import type { Feature } from "backend/feature";
import { assetIdOf } from "backend/files/addresses";
import { assetPath, storeBytes, storedAsset } from "backend/files/storage";
import { convertBesideServer } from "backend/fonts/convert";
import { webFontRoutes } from "backend/fonts/web-fonts";
import { megabyte } from "backend/http/body";
import { endpoint } from "backend/http/endpoint";
import { uuidOf } from "backend/objects/ids";
import { forbidden, notFound, tooLarge } from "backend/refusal";
import { sign } from "backend/secrets";
import { z } from "zod";

const processFont = endpoint({
  path: "/process-font",
  params: z.object({ contentType: z.string(), url: z.string() }),
  async handle(backend, { url }, { person: { userId } }) {
    const upload = storedAsset(backend, assetIdOf(backend, url) ?? "");
    if (!upload) throw notFound("No uploaded file has this address.");
    if (upload.userId !== userId) throw forbidden("This file is somebody else's.");
    // This limits the file as uploaded; what it unpacks to has a limit of its own during the
    // conversion.
    if (upload.size > 30 * megabyte) throw tooLarge("A font can have at most 30 MB.");
    const { face, bytes } = await convertBesideServer(backend, assetPath(backend, upload.assetId));
    // The new id is derived from the upload's id, not drawn at random, which ties the converted
    // font to its source.
    const asset = {
      assetId: uuidOf(sign(backend, "font", upload.assetId)),
      userId,
      type: "font/woff2",
      filename: `${upload.filename}.woff2`,
    };
    return { ...face, format: "woff2", url: storeBytes(backend, asset, bytes) };
  },
});

export const fonts: Feature = { endpoints: [processFont], routes: webFontRoutes };
