import { toCss } from "lib/color";
import { entitiesOfKind, findEntity } from "model/entities/read";
import { blockColors, distinctColors } from "model/presentation/colors";
import type { Color, DocumentId, EntityMap, ResolvedTheme } from "model/types";

/** Three rows of the picker, with its button for a new one. */
const MOST_CUSTOM_COLORS = 20;

const isVisible = (color: unknown): color is Color => typeof color === "object" && Number((color as Color)?.a) > 0;

export function themeColors(theme: ResolvedTheme): readonly Color[] {
  const parts = [...Object.values(theme.styles), theme.link, theme.bullet];
  const own = [theme.textColor, theme.primaryColor, ...parts.map(({ color }) => color), theme.backgroundColor];
  return distinctColors([...own, theme.backgroundGradient?.start, theme.backgroundGradient?.stop].filter(isVisible));
}

/** Those that the document keeps, then those that its slides use, the latest first. None of `known`. */
export function customColors(entities: EntityMap, documentId: DocumentId, known: readonly Color[]): readonly Color[] {
  const document = findEntity(entities, documentId);
  const kept = (document?.kind === "document" && document.customColors) || [];
  const backgrounds = entitiesOfKind(entities, "slide").map((slide) => slide.backgroundColor);
  const used = [...backgrounds, ...entitiesOfKind(entities, "block").flatMap(blockColors)].reverse();
  const taken = new Set(known.map(toCss));
  return distinctColors([...kept, ...used].filter(isVisible))
    .filter((color) => !taken.has(toCss(color)))
    .slice(0, MOST_CUSTOM_COLORS);
}
