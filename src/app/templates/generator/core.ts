/*
 * Turns what a brand search returned into the full set of values that the slide generator draws
 * from. normalizeBrand fills gaps with defaults and drops addresses that readLink doesn't take for
 * a web address, so the drawing code needs no checks for missing fields. GeneratorState keeps the
 * brand apart from the look, which later changes touch, and holds the slides made from both.
 */
import type { Brand } from "api/media";
import { DEFAULT_LOGO, LINK_KINDS } from "app/templates/generator/drawings";
import { toRgb } from "lib/color";
import { readLink } from "model/links";
import type { Color, FontFamily, FontFamilyName, ImageBlock, ResolvedSlide } from "model/types";

/** With what the brand service leaves out filled in; addresses have passed readLink. */
export interface GeneratorBrand {
  readonly name: string;
  readonly domain: string;
  readonly colors: readonly { readonly type: string; readonly color: Color }[];
  readonly links: readonly { readonly kind: string; readonly url: string }[];
  readonly logoUrl: string;
}

export interface GeneratorLook {
  readonly color: Color;
  readonly logoUrl: string;
  /** Width / height, 1 */
  readonly logoRatio?: number;
  readonly font: FontFamilyName;
  /** Of a font that was uploaded to the workspace. */
  readonly family?: FontFamily;
  readonly photo?: Pick<ImageBlock, "url" | "imageRatio" | "sourceMeta">;
}

export interface GeneratorState {
  readonly searching: boolean;
  readonly uploading?: boolean;
  /** The last search gave no brand: none is known at the domain, or the service didn't answer. */
  readonly miss?: { readonly domain: string; readonly reason: "unknown" | "failed" };
  readonly brand?: GeneratorBrand;
  readonly look?: GeneratorLook;
  readonly slides: readonly ResolvedSlide[];
}

export const DEFAULT_COLOR: Color = { r: 43, g: 76, b: 200, a: 1 };
/**
 * The search takes the first colour for the look, so the order matters.
 */
const DEFAULT_COLORS = [
  { type: "accent", color: DEFAULT_COLOR },
  { type: "dark", color: { r: 24, g: 28, b: 46, a: 1 } },
  { type: "light", color: { r: 255, g: 214, b: 102, a: 1 } },
];
const DEFAULT_DOMAIN = "your-company.example";

/**
 * From most to least wanted. A pair that isn't listed, such as a png symbol, is never taken.
 */
const LOGO_CHOICES = [
  ["symbol", "svg"],
  ["icon", "svg"],
  ["icon", "png"],
  ["icon", "jpeg"],
  ["logo", "svg"],
  ["logo", "png"],
] as const;

function webAddress(url: string): string | undefined {
  const link = readLink(url);
  return link?.kind === "url" ? link.href : undefined;
}

function pickLogo(logos: Brand["logos"]): string {
  // The choices are the outer loop, so their order decides and not that of the brand's logos.
  const found = LOGO_CHOICES.flatMap(([type, format]) =>
    logos.flatMap((logo) => (logo.type === type ? logo.formats : [])).filter((one) => one.format === format),
  );
  return found.map(({ src }) => webAddress(src)).find(Boolean) ?? DEFAULT_LOGO;
}

export function normalizeBrand(brand: Partial<Brand> | undefined, fallbackName?: string): GeneratorBrand {
  const domain = brand?.domain || DEFAULT_DOMAIN;
  // A colour that toRgb can't read is dropped; the defaults stand in only when none is left.
  const colors = (brand?.colors ?? []).flatMap(({ hex, type }) => {
    const color = toRgb(hex);
    return color ? { type, color } : [];
  });
  // An absent or empty list gets one made-up address per kind under the domain. A list whose
  // entries are all dropped below stays empty.
  const links = brand?.links?.length
    ? brand.links
    : LINK_KINDS.map((name) => ({ name, url: `https://${domain}/${name}` }));
  return {
    name: brand?.name || fallbackName || "Company",
    domain,
    colors: colors.length > 0 ? colors : DEFAULT_COLORS,
    links: links.flatMap(({ name: kind, url: given }) => {
      const url = webAddress(given);
      return url && LINK_KINDS.includes(kind) ? { kind, url } : [];
    }),
    logoUrl: pickLogo(brand?.logos ?? []),
  };
}

/** For the log. */
export function brandSummary(brand: Partial<Brand> | undefined): string {
  const parts = (["domain", "name", "logos", "colors", "fonts", "links"] as const).flatMap((field) => {
    const value = brand?.[field];
    return value === undefined ? [] : `${field}: ${typeof value === "string" ? value : value.length}`;
  });
  return parts.join(" – ") || "No brand found";
}

/** People paste whole addresses, of a page or a mailbox. */
export function searchedDomain(text: string): string {
  // The order counts. Lower case comes first, as the scheme pattern knows only small letters, and
  // the path goes before the mailbox part, or an @ in a path would take the host with it.
  return text
    .trim()
    .toLowerCase()
    .replace(/^[a-z]+:\/\//, "")
    .replace(/[/?#].*$/, "")
    .replace(/^.*@/, "")
    .replace(/^www\./, "");
}
