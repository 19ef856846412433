/*
 * Turns a slide's stored state into the text of a link to it; being deleted takes precedence over
 * being skipped.
 */
import { t } from "app/editor/design-panel/texts";
import type { SlideId } from "model/types";
import { useSub } from "store/views";

/** "# 3", or that the slide is skipped or gone. */
export function useSlideLinkLabel(slideId: SlideId): string {
  const { deleted, skipped, number = 0 } = useSub("slides/info", slideId);
  if (deleted) return t("panel/deleted-slide");
  return skipped ? t("panel/skipped-slide") : t("panel/slide-link", { number });
}
