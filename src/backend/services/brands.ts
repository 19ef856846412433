/*
 * Answers the search for a brand by domain or name from the list of invented companies. A hit is
 * put together on the spot: the symbol and the wordmark are drawn as SVG, rendered as PNG too, and
 * stored as assets whose addresses go into the answer with colours, fonts and links.
 */
import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import type { Brand } from "api/media";
import type { Backend } from "backend/context";
import type { Feature } from "backend/feature";
import { storeBytes } from "backend/files/storage";
import { publicEndpoint } from "backend/http/endpoint";
import { uuidOf } from "backend/objects/ids";
import { sign } from "backend/secrets";
import { type Company, companies, symbolSvg } from "backend/services/companies";
import { z } from "zod";

const linkKinds = ["twitter", "facebook", "instagram", "linkedin", "youtube"];

const brandSearch = publicEndpoint({
  path: "/media/brandfetch/search",
  method: "GET",
  params: z.object({ domain: z.string().trim().toLowerCase() }),
  handle(backend, { domain }) {
    const asked = domain.replace(/^www\./, "");
    // Whole strings are compared, not parts of them: "nightschool.example", "nightschool" and
    // "night school" all find Night School, "night" does not. The parameter is already trimmed and
    // in lower case.
    const company = companies.find((one) =>
      [one.domain, one.domain.split(".")[0], one.name.toLowerCase()].includes(asked),
    );
    return company && brandOf(backend, company);
  },
});

async function brandOf(backend: Backend, company: Company): Promise<Brand> {
  const { name, domain, colors } = company;
  // These are promises; they are awaited together where the answer is built.
  const logos = [
    storeLogo(backend, company, "symbol", symbolSvg(company)),
    storeLogo(backend, company, "logo", await wordmarkSvg(company)),
  ];
  return {
    name,
    domain,
    logos: await Promise.all(logos),
    colors: Object.entries(colors).map(([type, hex]) => ({ hex, type })),
    fonts: [
      { name: "Outfit", type: "title" },
      { name: "Lato", type: "body" },
    ],
    links: linkKinds.map((kind) => ({ name: kind, url: `https://${domain}/${kind}` })),
  };
}

/** Logos lie in the asset storage, since a workspace takes its picture from nowhere else. */
async function storeLogo(backend: Backend, { domain }: Company, type: string, svg: string) {
  // Loaded at the first use, so that starting the server does not need it.
  const { default: sharp } = await import("sharp");
  // SVG is rendered at 72 by default, so 144 doubles the size: a symbol of 256 px becomes a PNG of
  // 512.
  const png = await sharp(Buffer.from(svg), { density: 144 }).png().toBuffer();
  const store = (format: string, contentType: string, bytes: Buffer | string) => {
    // With our secret in it: an id that can be worked out could be taken by somebody's upload first.
    const assetId = uuidOf(sign(backend, "brand", domain, type, format));
    const asset = { assetId, type: contentType, filename: `${type}.${format}` };
    return { format, src: storeBytes(backend, asset, bytes) };
  };
  return { type, formats: [store("svg", "image/svg+xml", svg), store("png", "image/png", png)] };
}

/** The name as outlines, so that it looks the same without the font. */
async function wordmarkSvg({ name, colors, mark }: Company): Promise<string> {
  const { create } = await import("fontkit");
  const font = create(
    await readFile(createRequire(import.meta.url).resolve("@fontsource/outfit/files/outfit-latin-800-normal.woff")),
  );
  // fontkit can also return a collection of fonts, which has no layout; the check narrows the type
  // as well.
  if (!("layout" in font)) throw new Error("The display font is a collection.");
  // Makes one em 44 units of the drawing, whatever units the font counts in.
  const scale = 44 / font.unitsPerEm;
  const { glyphs, positions } = font.layout(name);
  // The symbol takes up 64 units, which leaves a gap of 16 before the name.
  let x = 80;
  const letters = glyphs.map((glyph, index) => {
    // Fonts count upwards from the baseline and SVG downwards, hence the negative scale; 47 is
    // where the baseline lies.
    const outline = glyph.path.scale(scale, -scale).translate(x, 47).toSVG();
    // The advance comes from the layout, so spacing between pairs of letters is kept.
    x += (positions[index]?.xAdvance ?? 0) * scale;
    return outline;
  });
  const width = Math.ceil(x);
  // Shown at four times the drawing's units: a name that ends at 250.3 gives a width of 251 and a
  // picture of 1004 by 256.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${4 * width}" height="256" viewBox="0 0 ${width} 64"><rect width="64" height="64" rx="14" fill="${colors.dark}"/>${mark(colors)}<path d="${letters.join("")}" fill="${colors.dark}"/></svg>`;
}

export const brands: Feature = { endpoints: [brandSearch] };
