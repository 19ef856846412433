/*
 * Builds the records that the gallery sends out from the stored templates, and serves their
 * preview pictures and videos. Slides are resolved anew for each record, with the photos pointed
 * at this backend's file address. Dates are counted from the backend's first start and the
 * template's place, so they don't move with the day of the request.
 */
import type { Template } from "api/endpoints";
import type { Backend } from "backend/context";
import { fact } from "backend/database/facts";
import { type StoredTemplate, storedTemplates, withPhotosFrom } from "backend/gallery/stored";
import type { Route } from "backend/http/route";
import { folderReply } from "backend/http/send-file";
import { seedId } from "backend/seed/cast";
import { makers } from "backend/seed/templates/shelves";
import { resourcePath } from "backend/settings";
import { DAY } from "lib/time";
import { resolveDocument } from "model/entities/read";
import type { EntityMap, ResolvedSlide } from "model/types";

/**
 * Used for the addresses in the records and for the route that answers them.
 */
const PREVIEWS = "/photos/templates";
const NEW_FOR = 30 * DAY;

export function slidesFrom(backend: Backend, { id }: StoredTemplate, entities: EntityMap): readonly ResolvedSlide[] {
  // The photos get their origin before the document is resolved. One that can't be resolved has no
  // slides.
  return resolveDocument(withPhotosFrom(backend.addresses.files, entities), id)?.slides ?? [];
}

/** With all its slides. */
export function templateRecord(backend: Backend, template: StoredTemplate): Template {
  // "still" gives a picture, "video" a picture and a video, "none" neither.
  const { id, key, name, description, categories, maker, preview = "still", isNew } = template;
  const { files } = backend.addresses;
  const slides = slidesFrom(backend, template, template.entities);
  // indexOf compares by identity, so the template must be the very object from storedTemplates; a
  // copy would get place -1.
  const order = storedTemplates().indexOf(template);
  const firstStart = Number(fact(backend.db, "first-start"));
  // A new template counts as updated 2 days before the first start and keeps its badge until 30
  // days after it. Any other gets older with its place: at order 2 it is 20 + 6 * 2 = 32 days
  // before.
  return {
    id,
    documentId: id,
    name,
    description,
    slides,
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

export const previewRoute: Route = {
  method: "GET",
  path: `${PREVIEWS}/*`,
  handle: (_, request) => folderReply(request, resourcePath("templates", "previews")),
};
