/*
 * Fills the workspace's library with pictures and a font, and stores a web page for decks to
 * embed. Bytes are stored before the record that describes them, since the record holds the URL
 * that storing returns. `fillLibrary` does all of this and hands back just what decks show.
 * `publishStyle` works apart from it, on a style that its caller brings.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type { Backend } from "backend/context";
import { storeBytes } from "backend/files/storage";
import { seedObjectId, writeAs } from "backend/seed/acting";
import { seedId } from "backend/seed/cast";
import type { Drawing, Picture } from "backend/seed/compose";
import { threeWaysMap } from "backend/seed/decks/three-ways";
import { conductor } from "backend/seed/drawings/conductor";
import { departuresPage } from "backend/seed/drawings/departures";
import { lostThings } from "backend/seed/drawings/lost-things";
import { coffeeByTheWindow, viaduct } from "backend/seed/drawings/viaduct";
import { demoSpace } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";
import { setQueryParams } from "lib/net/url";
import type { FontFamily, FontVariant, StyleEntity } from "model/types";
import sharp from "sharp";

/** The stored files that decks show. */
export interface Library {
  readonly viaduct: Picture;
  readonly coffee: Picture;
  readonly font: FontFamily;
  readonly departuresUrl: string;
}

const { space } = demoSpace();

/**
 * The asset id is made from the filename alone, so files with different contents need different
 * names.
 */
function storeFile(backend: Backend, filename: string, type: string, bytes: Uint8Array | string): string {
  return storeBytes(backend, { assetId: seedId("file", filename), type, filename }, bytes);
}

async function addImage(
  backend: Backend,
  name: string,
  age: number,
  { svg, width, height }: Drawing,
  format?: "jpeg" | "png",
): Promise<Picture> {
  // Without a format the drawing stays as it is, with the type "image/svg+xml" and the ending
  // ".svg". With "jpeg" both the type and the ending follow the format.
  const contentType = `image/${format ?? "svg+xml"}`;
  // By default sharp stores the colours of a JPEG at a lower resolution than its brightness, which
  // smears the edges between flat colours. "4:4:4" keeps them sharp.
  const options = format === "jpeg" ? { quality: 92, chromaSubsampling: "4:4:4" } : {};
  const bytes = format ? await sharp(Buffer.from(svg)).toFormat(format, options).toBuffer() : svg;
  const stored = storeFile(backend, `${name}.${format ?? "svg"}`, contentType, bytes);
  // Width and height are those of the drawing and are not read back from the rendered bytes. The
  // record below takes its aspect ratio from them, so neither may be zero.
  const picture = { url: setQueryParams(stored, { "ostrel-content-type": contentType }), width, height };
  const at = daysAgo(age);
  writeAs(backend, { by: "mira", at }, space, [
    "library-asset",
    seedObjectId("library-asset", name),
    { ...picture, mediaKind: "image", name, contentType, aspectRatio: width / height, createdAt: at, updatedAt: at },
  ]);
  return picture;
}

function addFont(backend: Backend): FontFamily {
  // An ES module has no `require` of its own. This one finds the font files in the installed
  // package, wherever that lies, and throws if one is missing.
  const { resolve } = createRequire(import.meta.url);
  function variant(name: string, weight: number, style: FontVariant["style"]): FontVariant {
    // Weight and style choose the file: 700 and "normal" read "zilla-slab-latin-700-normal.woff2".
    const filename = `zilla-slab-latin-${weight}-${style}.woff2`;
    const bytes = readFileSync(resolve(`@fontsource/zilla-slab/files/${filename}`));
    return {
      name,
      weight,
      style,
      files: [{ url: storeFile(backend, filename, "font/woff2", bytes), format: "woff2" }],
    };
  }
  const [id, at] = [seedObjectId("font", "zilla-slab"), daysAgo(60)];
  const variants = [
    variant("Regular", 400, "normal"),
    variant("Italic", 400, "italic"),
    variant("Bold", 700, "normal"),
  ];
  const family = { fontFamily: "Zilla Slab", type: "custom", variants, createdAt: at, updatedAt: at } as const;
  writeAs(backend, { by: "mara", at }, space, ["font", id, family]);
  return { id, ...family };
}

export async function fillLibrary(backend: Backend): Promise<Library> {
  // Results keep the order of the calls, not that in which they finish, so the two that decks need
  // have to stay in front. The others only have to be in the library. One failure rejects the
  // whole.
  const [viaductPhoto, coffee] = await Promise.all([
    addImage(backend, "Viaduct at dusk", 4, viaduct, "jpeg"),
    addImage(backend, "Coffee by the window", 33, coffeeByTheWindow, "png"),
    addImage(backend, "Conductor", 2, conductor),
    addImage(backend, "Contour map", 6, threeWaysMap),
    addImage(backend, "Bear from bunk six", 13, lostThings.bear),
    addImage(backend, "Suitcase", 14, lostThings.suitcase),
    addImage(backend, "Umbrella", 22, lostThings.umbrella),
  ]);
  const departuresUrl = storeFile(backend, "departures.html", "text/html", departuresPage);
  return { viaduct: viaductPhoto, coffee, font: addFont(backend), departuresUrl };
}

export function publishStyle(
  backend: Backend,
  { workspaceStyleId: id, ...style }: StyleEntity & { readonly workspaceStyleId: string },
): void {
  const at = daysAgo(40);
  // The id is both the record's key and a field of the style, where it replaces the `id` that the
  // entity came with.
  writeAs(backend, { by: "mara", at }, space, ["style", id, { style: { ...style, id }, updatedAt: at }]);
}
