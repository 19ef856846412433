import type { MediaDrag } from "app/media/drag/core";
import { parseUrl } from "lib/net/url";

/** Something dropped on the slide. */
export interface CanvasDrop {
  readonly files: readonly File[];
  /** Foreign: parse inertly. */
  readonly html?: string;
  /** From "media-drag/current", never from the transfer. */
  readonly media?: MediaDrag;
  /** Fractions of the slide. */
  readonly point: { readonly x: number; readonly y: number };
}

/** Of all that a web page puts into a drag, only the address of its first picture counts. */
export function droppedImageAddress(html: string | undefined): string | undefined {
  const source =
    new DOMParser()
      .parseFromString(html ?? "", "text/html")
      .querySelector("img")
      ?.getAttribute("src") ?? "";
  const url = parseUrl(source);
  return url && (/^https?:$/.test(url.protocol) || /^data:image\//i.test(url.href)) ? url.href : undefined;
}
