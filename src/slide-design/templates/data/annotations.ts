// "annotations.json" is written by scripts/templates/build.ts from the gallery's own source, so that the ids agree.
import type { BlockId, DocumentId, SlideId, TemplateAnnotation, TemplateAnnotationTable } from "model/types";
import shipped from "slide-design/templates/data/annotations.json";

/**
 * One slide's roles as JSON can hold them, in lists. `groups` nests three deep: the groupings, the
 * items of a grouping, the block ids of an item.
 */
type Listed = Readonly<Record<"slideType" | "decorative" | "headers" | "footer", readonly string[]>> & {
  readonly groups: readonly (readonly (readonly BlockId[])[])[];
};

interface AnnotatedTemplate {
  readonly name: string;
  readonly slides: Readonly<Record<SlideId, Listed>>;
}

const templates = Object.entries<AnnotatedTemplate>(shipped);

/**
 * Turns the lists into sets, the groups on all three levels: [[["a"], ["b", "c"]]] becomes one
 * grouping of two items. Sets inside a set count by identity, so look a grouping up by the object
 * itself, not by an equal copy.
 */
function annotation({ slideType, decorative, headers, footer, groups }: Listed): TemplateAnnotation {
  return {
    slideType: new Set(slideType),
    decorative: new Set(decorative),
    headers: new Set(headers),
    footer: new Set(footer),
    groups: new Set(groups.map((grouping) => new Set(grouping.map((ids) => new Set(ids))))),
  };
}

/**
 * Readers get a set of annotations for a slide, though the sets made here hold exactly one.
 */
function table({ slides }: AnnotatedTemplate): TemplateAnnotationTable {
  return {
    slides: Object.fromEntries(Object.entries(slides).map(([id, listed]) => [id, new Set([annotation(listed)])])),
  };
}

export const annotationsByTemplate: ReadonlyMap<DocumentId, TemplateAnnotationTable> = new Map(
  templates.map(([id, template]) => [id, table(template)]),
);

/** Those with an annotation table. */
export const supportedTemplates: ReadonlyMap<DocumentId, { readonly id: DocumentId; readonly name: string }> = new Map(
  templates.map(([id, { name }]) => [id, { id, name }]),
);
