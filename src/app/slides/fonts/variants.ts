import { t } from "app/services/l10n";
import { fontCssName } from "model/text-style";
import type { FontFamily, FontVariant } from "model/types";

const isItalic = (variant: FontVariant) => variant.style === "italic";
const isSameFace = (a: FontVariant, b: FontVariant) => a.weight === b.weight && a.familyOverride === b.familyOverride;

/** An upright variant that the next one isn't the italic of gets one from the browser. */
function withItalics(sorted: readonly FontVariant[]): readonly FontVariant[] {
  return sorted.flatMap((variant, index) => {
    const next = sorted[index + 1];
    if (isItalic(variant) || (next && isItalic(next) && isSameFace(variant, next))) return variant;
    return [
      variant,
      { ...variant, name: `${variant.name} ${t("fonts/italic")}`, style: "italic", files: [], synthetic: true },
    ];
  });
}

/** What can be chosen: the family's own, with bold and italics that the browser makes. */
export function fontVariants(family: FontFamily): readonly FontVariant[] {
  const hasBold = family.variants.some((variant) => !isItalic(variant) && variant.weight > 400);
  const bold: FontVariant = { name: t("fonts/weight-700"), weight: 700, style: "normal", files: [], synthetic: true };
  const sorted = [...family.variants, ...(hasBold ? [] : [bold])]
    .map((variant) => ({ ...variant, familyOverride: variant.familyOverride ?? fontCssName(family) }))
    .sort(
      (a, b) =>
        a.weight - b.weight ||
        a.familyOverride.localeCompare(b.familyOverride) ||
        Number(isItalic(a)) - Number(isItalic(b)),
    );
  return withItalics(sorted);
}
