// "gallery.json" is written by scripts/templates/build.ts: composing and measuring the slides takes too long for a request.
import { readFileSync } from "node:fs";
import { lazily } from "backend/media/words";
import type { GalleryTemplate } from "backend/seed/templates/template";
import { resourcePath } from "backend/settings";
import type { EntityMap } from "model/types";

export interface StoredTemplate extends Omit<GalleryTemplate, "pages" | "everyday"> {
  readonly entities: EntityMap;
  readonly everyday?: EntityMap;
}

/** In the gallery's own order. */
export const storedTemplates = lazily((): readonly StoredTemplate[] =>
  JSON.parse(readFileSync(resourcePath("templates", "gallery.json"), "utf8")),
);

/** Photos are stored without their origin, which is known only once the backend listens. */
export function withPhotosFrom(origin: string, entities: EntityMap): EntityMap {
  return Object.fromEntries(
    Object.entries(entities).map(([id, entity]) => [
      id,
      "url" in entity && entity.url.startsWith("/") ? { ...entity, url: origin + entity.url } : entity,
    ]),
  );
}
