// Apart from the annotations, since every presentation asks this and most need nothing more.
import type { DocumentId } from "model/types";
import activated from "slide-design/templates/data/activated.json";

/** Presentations made from it are offered layout ideas. */
export function isActivatedTemplate(id: DocumentId): boolean {
  return activated.includes(id);
}
