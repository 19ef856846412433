// Links to slides come in three forms: a block's link, anchors in rich text, and the segments of a clip.

import { isEqual } from "lib/equal";
import { entitiesOfKind, reachableEntities, slideIdsOf } from "model/entities/read";
import type { Block, Entity, EntityMap, RichTextHtml, SlideId } from "model/types";

const TAG_CONTENT = `(?:"[^"]*"|'[^']*'|[^'"<>])*`;
const TAG = new RegExp(`<${TAG_CONTENT}>`, "g");
const ANCHOR = new RegExp(`<a(\\s${TAG_CONTENT})>(.*?)</a\\s*>`, "gis");
const ATTRIBUTE = /([^\s=]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|(\S*)))?/g;
const PREFIX = "#slide-";

interface SlideAnchor {
  readonly slideId: SlideId;
  readonly markup: string;
  readonly content: string;
  /** As it is written, name included. */
  readonly style?: string;
}

function replaceSlideAnchors(html: RichTextHtml, replace: (anchor: SlideAnchor) => string): RichTextHtml {
  if (typeof html !== "string" || !html.includes(PREFIX)) return html;
  return html.replace(ANCHOR, (markup, attributeText: string, content: string) => {
    const attributes = [...attributeText.matchAll(ATTRIBUTE)];
    const named = (name: string) => attributes.find((attribute) => attribute[1]?.toLowerCase() === name);
    const href = named("href")?.slice(2).join("");
    if (!href?.startsWith(PREFIX)) return markup;
    return replace({ slideId: href.slice(PREFIX.length), markup, content, style: named("style")?.[0] });
  }) as RichTextHtml;
}

/** Links to these slides become plain text, which keeps the link's style. */
export function stripSlideLinks(html: RichTextHtml, slides: ReadonlySet<SlideId>): RichTextHtml {
  return replaceSlideAnchors(html, ({ slideId, markup, content, style }) => {
    if (!slides.has(slideId)) return markup;
    const text = content.replace(TAG, "");
    return style === undefined ? text : `<span ${style}>${text}</span>`;
  });
}

export function mapRichText<Changed extends Entity>(
  entity: Changed,
  change: (html: RichTextHtml) => RichTextHtml,
): Changed {
  if ("body" in entity && entity.body) return { ...entity, body: change(entity.body) };
  if ("notes" in entity && entity.notes) return { ...entity, notes: change(entity.notes) };
  if ("cells" in entity)
    return { ...entity, cells: entity.cells.map((row) => row.map((cell) => cell && change(cell))) };
  return entity;
}

/** In all forms of links; those without an answer stay. */
export function remapSlideLinks<Changed extends Entity>(
  newSlide: (slide: SlideId) => SlideId | undefined,
  entity: Changed,
): Changed {
  const target = (slideId: SlideId) => newSlide(slideId) ?? slideId;
  let changed = mapRichText(entity, (html) =>
    replaceSlideAnchors(html, ({ slideId, markup }) =>
      markup.replace(PREFIX + slideId, () => PREFIX + target(slideId)),
    ),
  );
  if (entity.kind === "block" && entity.link?.slideId) {
    changed = { ...changed, link: { ...entity.link, slideId: target(entity.link.slideId) } };
  }
  if (entity.kind === "clip") {
    const segments = entity.segments.map((segment) => ({ ...segment, slideId: target(segment.slideId) }));
    changed = { ...changed, segments };
  }
  return isEqual(changed, entity) ? entity : changed;
}

export function linkedSlides(entity: Entity): readonly SlideId[] {
  const found: SlideId[] = [];
  remapSlideLinks((slideId) => void found.push(slideId), entity);
  return found;
}

/** A clip keeps its segments: each one's time is also the end of the one before. */
export function withoutSlideLinks(entity: Entity, slides: ReadonlySet<SlideId>): Entity {
  const stripped = mapRichText(entity, (html) => stripSlideLinks(html, slides));
  if (stripped.kind !== "block" || !slides.has(stripped.link?.slideId ?? "")) return stripped;
  const { link: _, ...block } = stripped;
  return block;
}

/** What on other slides links to these: blocks, and slides by their notes. A clip that goes on over them plays without them. */
export function slideLinks(
  entities: EntityMap,
  slides: ReadonlySet<SlideId>,
): { readonly blocks: readonly Block[]; readonly slides: readonly SlideId[] } {
  const others = entitiesOfKind(entities, "document")
    .flatMap((document) => slideIdsOf(entities, document.id))
    .filter((slideId) => !slides.has(slideId))
    .map((slideId) => ({
      slideId,
      linking: reachableEntities(entities, [slideId]).filter(
        (entity) => entity.kind !== "clip" && linkedSlides(entity).some((id) => slides.has(id)),
      ),
    }));
  return {
    blocks: others.flatMap(({ linking }) => entitiesOfKind(linking, "block")),
    slides: others.filter(({ linking }) => linking.some(({ kind }) => kind !== "block")).map(({ slideId }) => slideId),
  };
}
