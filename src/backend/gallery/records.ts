import type { Template } from "api/endpoints";
import type { Backend } from "backend/context";
import { fact } from "backend/database/facts";
import type { Route } from "backend/http/route";
import { folderReply } from "backend/http/send-file";
import { lazily } from "backend/media/words";
import { seedId } from "backend/seed/cast";
import { withPhotoFrom } from "backend/seed/templates/photo-address";
import { makers } from "backend/seed/templates/shelves";
import type { GalleryTemplate } from "backend/seed/templates/template";
import { resourcePath } from "backend/settings";
import { DAY } from "lib/time";
import type { ResolvedSlide } from "model/types";

const PREVIEWS = "/photos/templates";
const NEW_FOR = 30 * DAY;

/** When somebody first asks: composing them would hold up every start. */
const composed = lazily(async () => {
  const { galleryTemplates } = await import("backend/seed/templates/gallery");
  const { slidesOf } = await import("backend/seed/templates/template");
  return galleryTemplates.map((template) => ({ template, slides: slidesOf(template) }));
});

function record(
  backend: Backend,
  template: GalleryTemplate,
  slides: readonly ResolvedSlide[],
  order: number,
): Template {
  const { id, key, name, description, categories, maker, preview = "still", isNew } = template;
  const { files } = backend.addresses;
  const firstStart = Number(fact(backend.db, "first-start"));
  return {
    id,
    documentId: id,
    name,
    description,
    slides: slides.map((slide) => ({ ...slide, children: slide.children.map((child) => withPhotoFrom(files, child)) })),
    slideCount: slides.length,
    previewImage: preview === "none" ? undefined : `${files}${PREVIEWS}/${key}.webp`,
    previewVideo: preview === "video" ? `${files}${PREVIEWS}/${key}.mp4` : undefined,
    badgeUntil: isNew ? firstStart + NEW_FOR : undefined,
    updatedAt: firstStart - (isNew ? 2 : 20 + 6 * order) * DAY,
    order,
    categoryKeys: categories,
    profileId: maker,
    creatorName: makers[maker].name,
    creatorUsername: maker,
    creatorDetails: makers[maker].details,
    creatorUserId: seedId("maker", maker),
  };
}

/** In the gallery's own order. */
export async function offeredTemplates(backend: Backend, { drafts }: { readonly drafts: boolean }) {
  return (await composed()).flatMap(({ template, slides }, order) =>
    template.draft && !drafts ? [] : record(backend, template, slides, order),
  );
}

export const previewRoute: Route = {
  method: "GET",
  path: `${PREVIEWS}/*`,
  handle: (_, request) => folderReply(request, resourcePath("template-previews")),
};
