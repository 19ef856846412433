import type { Feature } from "backend/feature";
import { endpoint } from "backend/http/endpoint";
import { embedMetadata } from "backend/media/embeds";
import { gifRoute, gifSearch } from "backend/media/gifs";
import { iconRoute, iconSearch } from "backend/media/icons";
import { photoRoute, photoSearch, smallPhotoRoute } from "backend/media/photos";
import { z } from "zod";

const reportUse = endpoint({
  path: "/media/report-use",
  params: z.object({
    mediaSource: z.enum(["library-images", "library-videos", "unsplash", "giphy", "icons8", "brandfetch"]),
    reportValue: z.string(),
  }),
  // The pictures are our own, so there is nobody to tell. Above all the address is never called.
  handle: () => undefined,
});

export const media: Feature = {
  endpoints: [photoSearch, gifSearch, iconSearch, reportUse, embedMetadata],
  fileRoutes: [photoRoute, smallPhotoRoute, iconRoute, gifRoute],
};
