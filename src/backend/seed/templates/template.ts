import { deckEntities, slideIds } from "backend/seed/compose/deck";
import type { ListedAnnotation, Page } from "backend/seed/templates/kit";
import type { CategoryKey, MakerKey } from "backend/seed/templates/shelves";
import { resolveDocument } from "model/entities/read";
import type { DocumentId, EntityMap, ResolvedSlide, SlideId } from "model/types";

export interface GalleryTemplate {
  /** Names it for good: the ids of its slides and the files of its preview follow from it. */
  readonly key: string;
  readonly id: DocumentId;
  readonly name: string;
  readonly description: string;
  readonly categories: readonly CategoryKey[];
  readonly maker: MakerKey;
  /** "still" */
  readonly preview?: "still" | "video" | "none";
  readonly isNew?: boolean;
  readonly draft?: boolean;
  readonly pages: readonly Page[];
  /** Plain slides that nobody is shown: layout ideas take from them as they do from `pages`. Without them it gives none. */
  readonly everyday?: readonly Page[];
}

type Composed = Pick<GalleryTemplate, "key" | "id" | "pages">;

export function everydayDeck({ key, id, everyday }: GalleryTemplate): Composed | undefined {
  return everyday && { key: `${key}-everyday`, id, pages: everyday };
}

export function entitiesOf({ key, id, pages }: Composed): EntityMap {
  return deckEntities(
    key,
    { id, template: true },
    pages.map(({ draft }) => draft),
  );
}

export function slidesOf(template: Composed): readonly ResolvedSlide[] {
  return resolveDocument(entitiesOf(template), template.id)?.slides ?? [];
}

export function annotationsOf({ key, pages }: Composed): Readonly<Record<SlideId, ListedAnnotation>> {
  const slideId = slideIds(key);
  return Object.fromEntries(pages.map((page, index) => [slideId(index + 1), page.annotation(slideId(index + 1))]));
}
