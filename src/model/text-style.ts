import type { FontFamily, FontFamilyName, FontVariant } from "model/types";

/** Under which texts store the family. */
export function fontCssName({ id, type, fontFamily }: Pick<FontFamily, "id" | "type" | "fontFamily">): FontFamilyName {
  if (type === "custom") return `font-${id}`;
  return type === "user" ? `font-${fontFamily}` : fontFamily;
}

/** The variant to show for a stored weight and style: the same, else the nearest weight of that style. */
export function matchVariant(
  variants: readonly FontVariant[],
  { weight = 400, style = "normal" }: Partial<Pick<FontVariant, "weight" | "style">>,
): FontVariant | undefined {
  const distance = (variant: FontVariant) => Math.abs(variant.weight - weight) + (variant.style === style ? 0 : 1000);
  return variants.toSorted((a, b) => distance(a) - distance(b))[0];
}

export function familiesByCssName(families: readonly FontFamily[]): ReadonlyMap<FontFamilyName, FontFamily> {
  return new Map(
    families.flatMap((family) =>
      family.variants.map((variant) => [variant.familyOverride ?? fontCssName(family), family] as const),
    ),
  );
}
