/*
 * Turns the annotation tables around, from a slide's lists of blocks to the roles of a block, and
 * passes on what else callers ask about templates. The index is built once, when the module is
 * first imported.
 */
import type { BlockId, TemplateAnnotation } from "model/types";
import { annotationsByTemplate } from "slide-design/templates/data/annotations";

export { isActivatedTemplate } from "slide-design/templates/activated";
export { supportedTemplates } from "slide-design/templates/data/annotations";

export type AnnotationCategory = "decorative-block" | "header-block" | "footer-block" | "group-member";

function categorized({ decorative, headers, footer, groups }: TemplateAnnotation) {
  const members = [...(groups ?? [])].flatMap((grouping) => [...grouping].flatMap((ids) => [...ids]));
  return [
    ["decorative-block", decorative],
    ["header-block", headers],
    ["footer-block", footer],
    ["group-member", members],
  ] as const;
}

function indexBlocks(): ReadonlyMap<BlockId, ReadonlySet<AnnotationCategory>> {
  const index = new Map<BlockId, Set<AnnotationCategory>>();
  const slides = [...annotationsByTemplate.values()].flatMap((table) => Object.values(table.slides ?? {}));
  // A role that an annotation leaves out counts as an empty list.
  for (const [category, ids = []] of slides.flatMap((annotations) => [...annotations]).flatMap(categorized)) {
    // Adds to the set that is there already, so a block listed under two roles keeps both.
    for (const id of ids) index.set(id, (index.get(id) ?? new Set()).add(category));
  }
  return index;
}

/** Over all templates: ids of blocks are unique. */
export const blockAnnotationIndex = indexBlocks();
