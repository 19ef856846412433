// Slides that travel without their document, as those of templates do: each holds its blocks, style and fonts itself.
import { indexBy, without } from "lib/collections";
import { isEqual } from "lib/equal";
import { fontsUsedBy, withoutAttributes } from "model/entities/copy";
import { entitiesOfKind, reachableEntities, resolveDocument } from "model/entities/read";
import { buildTheme, builtInThemes } from "model/theme/core";
import type { DocumentId, Entity, EntityMap, ResolvedSlide, ResolvedTheme } from "model/types";

export function travellingSlides(entities: EntityMap, documentId: DocumentId): readonly ResolvedSlide[] {
  return (resolveDocument(entities, documentId)?.slides ?? []).map(({ assignee: _, status: __, ...slide }) => {
    const used = entitiesOfKind(fontsUsedBy(entities, reachableEntities(entities, [slide.id])), "font");
    const fonts = used.map((font) => without(font, "kind"));
    return fonts.length > 0 ? { ...slide, theme: { ...slide.theme, fonts } } : slide;
  });
}

function differences(own: object, derived: object): object {
  return Object.fromEntries(Object.entries(own).filter(([key, value]) => !isEqual(value, Reflect.get(derived, key))));
}

/** What follows from the style's colours and font isn't stored, so that it goes on following them. */
function styleEntities({ fonts = [], ...theme }: ResolvedTheme): readonly Entity[] {
  const families = fonts.map((font): Entity => ({ ...font, kind: "font" }));
  if (Object.hasOwn(builtInThemes, theme.id)) return families;
  const derived = buildTheme(theme);
  const styles = Object.entries(theme.styles).map(([name, style]) => [
    name,
    differences(style, Reflect.get(derived.styles, name) ?? {}),
  ]);
  const link = differences(theme.link, derived.link);
  const bullet = differences(theme.bullet, derived.bullet);
  return [...families, { ...theme, kind: "style", link, bullet, styles: Object.fromEntries(styles) }];
}

function childEntities(child: ResolvedSlide["children"][number]): readonly Entity[] {
  if (child.kind === "block") return [withoutAttributes(child, ["clip"])];
  return [{ ...child, children: child.children.map(({ id }) => id) }, ...child.children.flatMap(childEntities)];
}

/** The slides as a document stores them, with all that they need; ids unchanged. */
export function slideEntities(slides: readonly ResolvedSlide[]): EntityMap {
  const entities = slides.flatMap(({ index: _, clip, children, theme, ...slide }): readonly Entity[] => [
    { ...slide, children: children.map(({ id }) => id), theme: theme.id },
    ...children.flatMap(childEntities),
    ...styleEntities(theme),
    ...(clip ? [clip] : []),
  ]);
  return indexBy(entities, ({ id }) => id);
}
