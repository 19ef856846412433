/*
 * Gives a block's display name; an empty translation falls back to the general one.
 */
import { t } from "app/services/l10n";
import type { BlockType, TextStyleName } from "model/types";

/** Translated. */
export function blockLabel(name: BlockType | "block" | "group" | TextStyleName): string {
  return t(`block-label/${name}`) || t("block-label/block");
}
