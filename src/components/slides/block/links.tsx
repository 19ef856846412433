import { t } from "app/services/l10n";
import type { BlockViewProps, DrawOptions } from "components/slides/block/types";
import { classes } from "headless/attributes";
import { isModifiedClick } from "lib/dom";
import { type Link, readLink } from "model/links";
import type { MouseEvent } from "react";
import type { Children, View } from "views";

export type LinkContext = Pick<DrawOptions, "slideIds" | "onSlideLinkClick" | "anchorIds">;

/** A link to a deleted slide is kept, for undo, and leads nowhere meanwhile. */
export function leadsSomewhere(link: Link, { slideIds }: LinkContext): boolean {
  return link.kind !== "slide" || !slideIds || slideIds.includes(link.slideId);
}

/** Hands a plain click on a link to a slide to whoever shows the slides. */
export function followSlideLink(event: MouseEvent, { onSlideLinkClick, anchorIds }: LinkContext): void {
  const link = readLink((event.target as Element).closest("a")?.getAttribute("href") ?? undefined);
  if (link?.kind !== "slide" || event.defaultPrevented || isModifiedClick(event)) return;
  // Where all slides stand on one page, the browser finds the way itself.
  if (onSlideLinkClick || !anchorIds) event.preventDefault();
  onSlideLinkClick?.(link.slideId);
}

/** Makes an image or a shape the link that its block stores. */
export const LinkWrapper: View<BlockViewProps<"image" | "shape"> & { children: Children }> = ({
  block,
  background,
  children,
  ...context
}) => {
  const link = background ? undefined : readLink(block.link);
  if (!link || !leadsSomewhere(link, context)) return children;
  const toSlide = link.kind === "slide";
  const wordless = block.type === "image" || !block.body;
  return (
    <a
      className={classes("image-block-link-wrapper", toSlide && "image-block-slide-link")}
      data-test-id={`${block.type}-link`}
      href={link.href}
      target={toSlide && context.anchorIds ? undefined : "_blank"}
      rel="noopener noreferrer nofollow"
      aria-label={wordless ? t(toSlide ? "block/slide-link" : "block/link") : undefined}
      draggable={false}
      onClick={(event) => followSlideLink(event, context)}
    >
      {children}
    </a>
  );
};
