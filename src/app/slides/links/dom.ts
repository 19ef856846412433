import { readLink } from "model/links";
import type { SlideId } from "model/types";

/** A click on a link to a slide calls back and opens nothing; other clicks pass. */
export function onSlideLinkClick(
  event: Pick<Event, "target" | "preventDefault">,
  follow: (slide: SlideId) => void,
): void {
  // No `instanceof`: the element may belong to a second window.
  const anchor = (event.target as Partial<Element> | null)?.closest?.("a[href]");
  const link = readLink(anchor?.getAttribute("href") ?? undefined);
  if (link?.kind !== "slide") return;
  event.preventDefault();
  follow(link.slideId);
}
