import { t } from "app/services/l10n";
import sets from "app/slides/block/sticker/catalogue.json";
import { entry } from "lib/config";

export interface StickerCategory {
  readonly title: string;
  /** File name of the cover. */
  readonly thumbnail: string;
  /** Credit. */
  readonly author?: string;
  /** File names; ".apng" moves. */
  readonly stickers: readonly string[];
}

/** In the order shown, by stickerCategory. */
export const stickerCatalogue: ReadonlyMap<string, StickerCategory> = new Map(
  (Object.keys(sets) as (keyof typeof sets)[]).map((category) => [
    category,
    { title: t(`stickers/${category}`), ...sets[category] },
  ]),
);

export function isKnownSticker(category: string, name: string): boolean {
  return stickerCatalogue.get(category)?.stickers.includes(name) ?? false;
}

/** Whatever their names say, the drawings are vector images: sharp at every size. The preview form stands still. */
export function stickerUrl(category: string, name: string, options?: { readonly preview?: boolean }): string {
  const file = `${encodeURIComponent(category)}/${encodeURIComponent(name.replace(/\.a?png$/, ""))}.svg`;
  return `${entry("resources-url")}images/stickers/${file}${options?.preview && name.endsWith(".apng") ? "#still" : ""}`;
}

/** A category's cover shows its first sticker. */
export function stickerCategoryUrl(category: string): string {
  return stickerUrl(category, stickerCatalogue.get(category)?.stickers[0] ?? "", { preview: true });
}
