import inter from "@fontsource-variable/inter/wght.css?inline";
import interItalic from "@fontsource-variable/inter/wght-italic.css?inline";
import outfit from "@fontsource-variable/outfit/wght.css?inline";
import { builtInFamily, defaultFonts, fontFaceCss, isUsableFamily } from "app/slides/fonts/core";
import { entry } from "lib/config";
import { cssValue } from "lib/css";
import { fontCssName } from "model/text-style";
import type { FontFamily } from "model/types";

const DEFAULT_FONTS = (inter + interItalic + outfit)
  .replaceAll("Inter Variable", "Inter")
  .replaceAll("Outfit Variable", "font-Outfit");

function putStyle(page: Document, id: string, rules: string): void {
  const style = page.getElementById(id) ?? page.head.appendChild(Object.assign(page.createElement("style"), { id }));
  if (style.textContent !== rules) style.textContent = rules;
}

interface LinkedSheet {
  readonly link: HTMLLinkElement;
  readonly loaded: Promise<void>;
}

/** By the whole name of the family. */
const webFontSheets = new WeakMap<Document, Map<string, LinkedSheet>>();

function linkWebFont(page: Document, { fontFamily, variants }: FontFamily): Promise<void> {
  const sheets = webFontSheets.get(page) ?? new Map<string, LinkedSheet>();
  const known = sheets.get(fontFamily);
  if (known) return known.loaded;
  const faces = variants.map(({ weight, style }) => (style === "italic" ? `${weight}i` : weight));
  const href = `${entry("web_fonts_endpoint")}?family=${fontFamily.replaceAll(" ", "+")}:${faces.join(",")}`;
  const link = Object.assign(page.createElement("link"), { rel: "stylesheet", href });
  const loaded = new Promise<void>((resolve) => {
    link.addEventListener("load", () => resolve());
    // The next slide that needs the font tries again.
    link.addEventListener("error", () => {
      link.remove();
      sheets.delete(fontFamily);
      resolve();
    });
  });
  page.head.append(link);
  webFontSheets.set(page, sheets.set(fontFamily, { link, loaded }));
  return loaded;
}

/** A document must not put its own glyphs under the name of a font that the interface or other slides use. */
function withOwnNamesOnly(family: FontFamily): FontFamily {
  const isTaken = (name: string) => builtInFamily(name) !== undefined || !name.startsWith("font-");
  return {
    ...family,
    variants: family.variants.filter((variant) => !isTaken(String(variant.familyOverride ?? fontCssName(family)))),
  };
}

async function declareNimbus(page: Document): Promise<void> {
  putStyle(page, "font-Nimbus Sans L", (await import("app/slides/fonts/nimbus")).nimbusFaces);
}

async function declare(page: Document, family: FontFamily): Promise<void> {
  const builtIn = builtInFamily(fontCssName(family));
  if (builtIn?.fontFamily === "Nimbus Sans L") return declareNimbus(page);
  if (builtIn) return defaultFonts.includes(builtIn) ? undefined : linkWebFont(page, builtIn);
  if (family.type !== "google" && isUsableFamily(family))
    putStyle(page, fontCssName(family), fontFaceCss(withOwnNamesOnly(family)));
}

/** Tells a page of the families; it fetches a face when a text needs it. The default ones stand in for all that fail. */
export function declareFontFaces(page: Document, families: readonly FontFamily[]): Promise<unknown> {
  if (!page.getElementById("default-fonts")) putStyle(page, "default-fonts", DEFAULT_FONTS);
  return Promise.allSettled(families.map((family) => declare(page, family)));
}

function withdraw(page: Document, family: FontFamily): void {
  const linked = webFontSheets.get(page);
  const sheet = linked?.get(family.fontFamily)?.link ?? page.getElementById(fontCssName(family));
  (sheet ?? page.getElementById("default-fonts"))?.remove();
  linked?.delete(family.fontFamily);
}

/** A page never asks again for a face that it couldn't fetch, unless it is declared anew. */
export function retryFontFaces(page: Document, families: readonly FontFamily[]): Promise<unknown> {
  const failed = [...page.fonts].filter(({ status }) => status === "error").map(({ family }) => family);
  const hasFailed = (family: FontFamily) =>
    family.variants.some(({ familyOverride }) => failed.includes(familyOverride ?? fontCssName(family)));
  for (const family of families.filter(hasFailed)) withdraw(page, family);
  return declareFontFaces(page, families);
}

/** Makes families usable in a page; resolves when their faces are there or have failed. Twice does no harm. */
export async function installFontFaces(document: Document, families: readonly FontFamily[]): Promise<void> {
  await declareFontFaces(document, families);
  const faces = families
    .filter(isUsableFamily)
    .flatMap((family) =>
      family.variants.map(
        ({ style, weight, familyOverride }) =>
          `${style} ${weight} 1em ${cssValue("font-family", familyOverride ?? fontCssName(family))}`,
      ),
    );
  await Promise.allSettled(faces.map((face) => document.fonts.load(face)));
}
