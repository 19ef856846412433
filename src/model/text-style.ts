import { groupBy } from "lib/collections";
import type { DocumentId, FontFamily, FontFamilyName, FontVariant } from "model/types";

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

/** Groups that agree in these keys. */
export function duplicateVariants<Variant extends object, Key extends keyof Variant>(list: {
  readonly variants: readonly Variant[];
  readonly compareKeys: readonly Key[];
}): readonly (readonly Variant[])[] {
  const selection = (variant: Variant) => list.compareKeys.map((key) => variant[key]);
  const comparable = list.variants.filter((variant) => selection(variant).some((value) => value !== undefined));
  return [...groupBy(comparable, (variant) => JSON.stringify(selection(variant))).values()].filter(
    (group) => group.length > 1,
  );
}

export function familiesByCssName(families: readonly FontFamily[]): ReadonlyMap<FontFamilyName, FontFamily> {
  return new Map(
    families.flatMap((family) =>
      family.variants.map((variant) => [variant.familyOverride ?? fontCssName(family), family] as const),
    ),
  );
}

interface DocumentVersion {
  readonly id: string;
  readonly documentId: DocumentId;
  readonly seqId: number;
}

/** Of each document the record of its newest version; between equals the greater id decides. */
export function latestPerDocument<Item extends DocumentVersion>(records: readonly Item[]): readonly Item[] {
  const later = (a: Item, b: Item) => ((a.seqId === b.seqId ? b.id > a.id : b.seqId > a.seqId) ? b : a);
  return [...groupBy(records, ({ documentId }) => documentId).values()].map((group) => group.reduce(later));
}
