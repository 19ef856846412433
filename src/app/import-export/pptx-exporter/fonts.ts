/*
 * Puts font files into the archive and builds the list by which the presentation names them. Each
 * family asks the loaders for one file per variant it has, stores what it gets and refers to it
 * from the owner part. Families without files drop out, and with none left there is no list.
 */
import type { Archive, Part } from "app/import-export/pptx-exporter/archive";
import type { Loaders } from "app/import-export/pptx-exporter/context";
import { type Content, el, wrap } from "app/import-export/pptx-exporter/xml";
import type { FontFamily } from "model/types";

/**
 * The name is both the end of the file name and the element's name, and the order is the one that
 * the file format demands.
 */
const VARIANTS = [
  { name: "regular", weight: 400, style: "normal" },
  { name: "bold", weight: 700, style: "normal" },
  { name: "italic", weight: 400, style: "italic" },
  { name: "boldItalic", weight: 700, style: "italic" },
] as const;

async function embedFamily({ fontFamily, variants }: FontFamily, archive: Archive, owner: Part, loaders: Loaders) {
  const files: string[] = [];
  for (const { name, weight, style } of VARIANTS) {
    if (!variants.some((variant) => variant.weight === weight && variant.style === style)) continue;
    // Roboto Slab is looked for as "RobotoSlab-regular.fntdata".
    const bytes = await loaders.fontFile(`${fontFamily.replaceAll(" ", "")}-${name}.fntdata`);
    if (!bytes) continue;
    // The path is taken only once the bytes are there, so a missing file uses up no number.
    const path = archive.nextPath("ppt/fonts/font", "fntdata");
    archive.addBytes(path, bytes, 6);
    files.push(el(`p:${name}`, { "r:id": owner.refer("font", path) }));
  }
  return files.length > 0 && wrap("p:embeddedFont", el("p:font", { typeface: fontFamily }), files);
}

/** Not the uploaded families: their licences may forbid it. */
export async function embedFonts(
  families: Iterable<FontFamily>,
  archive: Archive,
  owner: Part,
  loaders: Loaders,
): Promise<Content> {
  const free = [...families].filter(({ type }) => type !== "custom");
  // Families load side by side, so file numbers depend on which arrives first; the entries keep
  // the order of the families.
  const entries = await Promise.all(free.map((family) => embedFamily(family, archive, owner, loaders)));
  return entries.some(Boolean) && wrap("p:embeddedFontLst", entries);
}
