import { minX, minY } from "lib/geometry";
import type { ResolvedBlock, ResolvedGroup, ResolvedSlide } from "model/types";

function plainText(html: string): string {
  const spaced = html.replace(/<\/(?:p|li|h\d)>|<br\b[^>]*>/g, "$& ");
  // A parsed document is inert: it runs and fetches nothing.
  return (new DOMParser().parseFromString(spaced, "text/html").body.textContent ?? "").replace(/\s+/g, " ").trim();
}

function textsOf(entities: readonly (ResolvedBlock | ResolvedGroup)[]): readonly string[] {
  return entities
    .filter(({ frame }) => frame)
    .toSorted((a, b) => minY(a.frame) - minY(b.frame) || minX(a.frame) - minX(b.frame))
    .flatMap((entity) => {
      if (entity.kind === "group") return textsOf(entity.children);
      return ("body" in entity && typeof entity.body === "string" && plainText(entity.body)) || [];
    });
}

/** The texts of a slide from top to bottom, as a screen reader is to say them. */
export function spokenTexts({ children }: Pick<ResolvedSlide, "children">): readonly string[] {
  return textsOf(children);
}
