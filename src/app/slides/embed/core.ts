/*
 * Picks an embed block's stored fields from page metadata, with fallbacks for ratio and title.
 */
import type { EmbedMetadata } from "api/media";
import { t } from "app/services/l10n";
import type { EmbedBlock } from "model/types";

/** What an embed block stores of its page. */
export function metadataToEmbed({
  rel,
  links,
  meta,
  forbidsFraming,
}: EmbedMetadata): Pick<EmbedBlock, "thumbnails" | "iconUrl" | "aspectRatio" | "title" | "forbidsFraming"> {
  // Order decides the ratio: relations as rel lists them, thumbnails last. A relation without
  // links adds nothing, and links without a ratio are passed over.
  const candidates = [...rel, "thumbnail"].flatMap((relation) => links[relation] ?? []);
  return {
    forbidsFraming,
    thumbnails: links.thumbnail,
    iconUrl: links.icon?.[0]?.href,
    aspectRatio: candidates.find((link) => link.media?.aspectRatio)?.media?.aspectRatio,
    title: meta.title || `${t("embed/title")} ${meta.site || t("embed/unknown-site")}`,
  };
}
