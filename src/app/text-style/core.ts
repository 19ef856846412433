/*
 * Works out which variants of a font family can be chosen and under which CSS name each is found.
 * `fontVariants` gives every variant a name, sorts them and has `withItalics` compare neighbours;
 * `familiesByCssName` falls back to the same name, so a variant leads back to its family. Two
 * further helpers group lists: one finds repeated variants, the other the newest record of each
 * document.
 */
import type { DocumentId, FontFamily, FontFamilyName, FontVariant } from "app/entities/types";
import { t } from "app/l10n";
import { groupBy } from "lib/coll";

/** Under which texts store the family. */
export function fontCssName({ id, type, fontFamily }: Pick<FontFamily, "id" | "type" | "fontFamily">): FontFamilyName {
  if (type === "custom") return `font-${id}`;
  return type === "user" ? `font-${fontFamily}` : fontFamily;
}

const isItalic = (variant: FontVariant) => variant.style === "italic";
/**
 * Needs familyOverride filled in, since variants of one weight under two names are different
 * faces.
 */
const isSameFace = (a: FontVariant, b: FontVariant) => a.weight === b.weight && a.familyOverride === b.familyOverride;

/** An upright variant that the next one isn't the italic of gets one from the browser. */
function withItalics(sorted: readonly FontVariant[]): readonly FontVariant[] {
  // Relies on the sort putting an italic right after its upright. Of 400, 400 italic and 700, only
  // the 700 gets a made italic.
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
  // An upright 500 already counts as bold and keeps the 700 from being added; a 700 that is only
  // italic doesn't.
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

/** Groups that agree in these keys. */
export function duplicateVariants<Variant extends object, Key extends keyof Variant>(list: {
  readonly variants: readonly Variant[];
  readonly compareKeys: readonly Key[];
}): readonly (readonly Variant[])[] {
  const selection = (variant: Variant) => list.compareKeys.map((key) => variant[key]);
  // Variants with none of the keys set would otherwise all count as duplicates of one another.
  const comparable = list.variants.filter((variant) => selection(variant).some((value) => value !== undefined));
  return [...groupBy(comparable, (variant) => JSON.stringify(selection(variant))).values()].filter(
    (group) => group.length > 1,
  );
}

export function familiesByCssName(families: readonly FontFamily[]): ReadonlyMap<FontFamilyName, FontFamily> {
  // Where two families share a name, the later one in the list wins.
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
  // Of seqId 3 with id "a", 3 with "b" and 2 with "z", the one with "b" stays.
  const later = (a: Item, b: Item) => ((a.seqId === b.seqId ? b.id > a.id : b.seqId > a.seqId) ? b : a);
  return [...groupBy(records, ({ documentId }) => documentId).values()].map((group) => group.reduce(later));
}
