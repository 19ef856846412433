import { followSlideLink, type LinkContext, leadsSomewhere } from "components/slides/block/links";
import { attributes } from "headless/attributes";
import { readLink } from "model/links";
import { sanitizeRichHtml } from "model/rich-html";
import { fontFamilyCss } from "model/theme/core";
import type { RichTextHtml } from "model/types";
import { useMemo } from "react";
import type { Attributes, View } from "views";
import "./rich-text.css";

/** The sanitiser writes every tag anew, so these find nothing but real links. */
const LINK_TAG = /<a\b[^>]*>/g;
const SLIDE_HREF = / href="(#slide-[^"]*)"/;

/** Links to slides stay in the page, and those to slides that are gone become plain text. */
function withSlideLinks(html: string, context: LinkContext): string {
  return html.replace(LINK_TAG, (tag) => {
    const link = readLink(SLIDE_HREF.exec(tag)?.[1]);
    if (!link) return tag;
    return leadsSomewhere(link, context) ? tag.replace(' target="_blank"', "") : "<a>";
  });
}

/** In a tag's style. */
const OWN_FONT = /(<[^>]* style="(?:[^"]*;)?\s*font-family:)((?:&quot;|[^;"])+)/g;

/** Words in a font of their own may have emoji, too. */
const withFontFallbacks = (html: string) =>
  html.replace(OWN_FONT, (tag, start, family) => {
    const all = fontFamilyCss(family.replaceAll("&quot;", '"'));
    return all ? start + all.replaceAll('"', "&quot;") : tag;
  });

/** An item's marker stands where its text begins. */
const withDirections = (html: string) => html.replace(/<li\b/g, '<li dir="auto"');

/** Stored rich text, sanitised, with links that work. */
export const RichText: View<
  Omit<Attributes<HTMLDivElement>, "children"> & { html: RichTextHtml | ""; context?: LinkContext }
> = ({ html, context = {}, onClick, ...rest }) => {
  const markup = withDirections(withFontFallbacks(withSlideLinks(sanitizeRichHtml(html), context)));
  const content = useMemo(() => ({ __html: markup }), [markup]);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it hears the clicks of the links inside, Enter included
    <div
      {...attributes(rest, "rich-text")}
      onClick={(event) => {
        onClick?.(event);
        followSlideLink(event, context);
      }}
      dangerouslySetInnerHTML={content}
    />
  );
};
