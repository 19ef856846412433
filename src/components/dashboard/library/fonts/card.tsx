/*
 * Shows an uploaded font family as a library card or as a list of its variants. Both views hand
 * the family to `useSlideFonts` and draw FontSample, which only names a font by the family's id
 * and loads nothing itself.
 */
import { weightNames } from "app/slides/fonts/core";
import { FontSample } from "components/dashboard/library/fonts/sample";
import { DetailsLink, dateLine, dotted, LibraryOptionsMenu } from "components/dashboard/library/pieces";
import { t } from "components/dashboard/library/texts";
import { Card } from "components/kit/display/card/views";
import { useSlideFonts } from "components/slides/font-picker/use-slide-fonts";
import type { FontFamily, FontVariant } from "model/types";
import type { View } from "views";

export const fontLine = ({ variants, createdAt }: FontFamily): string =>
  dotted(t("library/variants", { count: variants.length }), dateLine(createdAt));

/**
 * A weight without a name of its own shows as its number.
 */
const variantName = ({ weight, style }: FontVariant) =>
  `${weightNames.get(weight) ?? weight}${style === "italic" ? ` ${t("fonts/italic")}` : ""}`;

/**
 * The sample shows the first variant and grows with the card: a width of 240 gives a size of 24. A
 * distant card leaves out the sample but keeps its title and menu.
 */
export const FontCard: View<{ family: FontFamily; width: number; distant: boolean }> = ({ family, width, distant }) => {
  const { id, fontFamily } = family;
  useSlideFonts([family]);
  return (
    <Card
      testId="font-card"
      preview={
        <DetailsLink folder="fonts" id={id} name={fontFamily}>
          {!distant && <FontSample id={id} face={family.variants[0]} size={width / 10} />}
        </DetailsLink>
      }
      title={fontFamily}
      subtitle={fontLine(family)}
      actions={<LibraryOptionsMenu id={id} context="card" />}
    />
  );
};

/**
 * The key is made of style and weight, so a family must not hold two variants with the same pair.
 */
export const FontVariantsPreview: View<{ family: FontFamily }> = ({ family }) => {
  useSlideFonts([family]);
  return family.variants.map((variant) => (
    <div key={`${variant.style}-${variant.weight}`} className="font-variant">
      <FontSample id={family.id} face={variant} size={32} />
      <span className="secondary">{variantName(variant)}</span>
    </div>
  ));
};
