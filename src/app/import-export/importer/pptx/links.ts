import { relationshipById } from "app/import-export/importer/pptx/package";
import type { ImportContext } from "app/import-export/importer/pptx/types";
import { attribute, child, children } from "app/import-export/importer/pptx/xml";
import { readLink, toBlockLink } from "model/links";
import type { BlockLink } from "model/types";

/** Where the relationship of this id leads: out of the file, or to one of its slides. */
export function linkAddress(id: string | undefined, context: ImportContext): string | undefined {
  const related = relationshipById(context, id);
  if (!related) return undefined;
  const slideId = context.slideIds.get(related.target);
  if (slideId) return readLink({ slideId })?.href;
  // Without a scheme it names a file on the author's disk, and would be taken for a host.
  return /^(?:[a-z]+:|www\.)/i.test(related.target) ? readLink(related.target)?.href : undefined;
}

/** Of a click on a picture or a shape. */
export function elementLink(element: Element, context: ImportContext): BlockLink | undefined {
  const click = child(children(element)[0], "cNvPr", "hlinkClick");
  return toBlockLink(linkAddress(attribute(click, "r:id"), context) ?? "");
}
