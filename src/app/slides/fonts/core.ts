import { defaultFonts, webFontCatalogue } from "app/slides/fonts/catalogue";
import { groupBy } from "lib/collections";
import { css, cssValue } from "lib/css";
import { desktopAssetUrl } from "lib/media";
import { familiesByCssName, fontCssName } from "model/text-style";
import type { FontFamily, FontFamilyName, FontFile, ResolvedBlock, ResolvedSlide } from "model/types";

export { defaultFonts, webFontCatalogue, weightNames } from "app/slides/fonts/catalogue";

/** A face found in an uploaded file. */
export interface UploadedVariant {
  /** The family name in the file. */
  readonly familyOverride: string;
  readonly label: string;
  readonly style: "normal" | "italic";
  readonly weight: number;
  readonly url: string;
  readonly format: string;
}

export function customFontFamily(upload: {
  readonly fontFamily: string;
  readonly variants: readonly UploadedVariant[];
  readonly uploadedAt: number;
}): Omit<FontFamily, "id"> {
  return {
    fontFamily: upload.fontFamily,
    type: "custom",
    variants: upload.variants
      .map(({ label, style, weight, url, format }) => ({ name: label.trim(), style, weight, files: [{ url, format }] }))
      .sort((a, b) => a.weight - b.weight),
    createdAt: upload.uploadedAt,
    updatedAt: upload.uploadedAt,
  };
}

function fontSource({ url, format, local }: FontFile, family: FontFamily): string | undefined {
  const name = cssValue("font-family", local);
  if (local) return name && `local(${name})`;
  const address = cssValue("url", desktopAssetUrl(url, family.id));
  return address && /^[a-z\d-]+$/.test(format) ? `${address} format("${format}")` : address;
}

export function fontFaceCss(family: FontFamily): string {
  return css(
    family.variants.map(({ familyOverride, style, weight, files }) => {
      const fontFamily = cssValue("font-family", familyOverride ?? fontCssName(family));
      const src = files.flatMap((file) => fontSource(file, family) ?? []).join(", ");
      const face = {
        fontFamily,
        fontStyle: cssValue("font-style", style),
        fontWeight: cssValue("font-weight", weight),
        src,
      };
      return fontFamily && src ? ["@font-face", face] : undefined;
    }),
  );
}

/** A family's faces in short: "Lato:n4,i4,n7". */
export function fontDescriptors(family: FontFamily): readonly string[] {
  const byName = groupBy(family.variants, (variant) => variant.familyOverride ?? fontCssName(family));
  return [...byName].map(
    ([name, variants]) => `${name}:${variants.map(({ style, weight }) => `${style[0]}${weight / 100}`).join(",")}`,
  );
}

const builtInFamilies = familiesByCssName([...webFontCatalogue, ...defaultFonts]);

/** Of the catalogue, or shipped with the application. */
export function builtInFamily(name: FontFamilyName): FontFamily | undefined {
  return builtInFamilies.get(name);
}

/** Whatever a document calls a font: without variants it has no faces, and can't be installed. */
export function isUsableFamily(family: FontFamily): boolean {
  return (
    Array.isArray(family?.variants) &&
    family.variants.every((face) => typeof face?.style === "string" && Array.isArray(face.files))
  );
}

const INLINE_FAMILY = /font-family:\s*(?:&quot;|["'])?([^,;"'&<>]+)/g;

function blockFontNames(block: ResolvedBlock): readonly unknown[] {
  const own = Object.entries(block).flatMap(([key, value]) =>
    key === "fontFamily" || key.endsWith("/font-family") ? value : [],
  );
  const stored = ["body" in block && block.body, block.type === "table" && block.cells].flat(2);
  const texts = stored.filter((text) => typeof text === "string").join();
  return [...own, ...[...texts.matchAll(INLINE_FAMILY)].map(([, name]) => name?.trim())];
}

type Lettered = Pick<ResolvedSlide, "theme" | "children"> & Partial<ResolvedSlide>;

/** The names under which its theme and its texts ask for fonts. */
export function slideFontNames({ theme, children }: Lettered): readonly FontFamilyName[] {
  const styles = [theme, theme.link, theme.bullet, ...Object.values(theme.styles)];
  const blocks = children.flatMap((child) => (child.kind === "group" ? (child.children ?? []) : child));
  const names = [
    ...styles.map((style) => "fontFamily" in style && style.fontFamily),
    ...blocks.flatMap(blockFontNames),
  ];
  return [...new Set(names.filter((name) => typeof name === "string"))];
}

/** Of its theme and its texts; uploaded ones among the given families and the theme's own. */
export function slideFonts(slide: Lettered, families: readonly FontFamily[] = []): readonly FontFamily[] {
  const uploaded = familiesByCssName([families, slide.theme.fonts ?? []].flat().filter(isUsableFamily));
  return [...new Set(slideFontNames(slide).flatMap((name) => builtInFamily(name) ?? uploaded.get(name) ?? []))];
}

/** The family that a name in the picker stands for: one that ships with the application first, then a web font, then an uploaded one. */
export function resolveFontChoice(name: string, uploaded: readonly FontFamily[]): FontFamily | undefined {
  return builtInFamily(`font-${name}`) ?? builtInFamily(name) ?? uploaded.find((family) => family.fontFamily === name);
}
