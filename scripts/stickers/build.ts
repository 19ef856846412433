// Draws the stickers and writes their catalogue; both are kept in the repository. Run: npx tsx scripts/stickers/build.ts
import { copyFileSync, mkdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { mapValues } from "lib/collections";
import { isMoving, toSvg } from "./parts";
import { sets } from "./sets";

const here = fileURLToPath(new URL(".", import.meta.url));
const folder = join(here, "../../resources/public/images/stickers");

// Clearing the folder first means that a sticker that was renamed or taken out of the sets leaves
// no old drawing behind. The licence text goes with it, so it has to be copied again once the loop
// has made the folder anew.
rmSync(folder, { recursive: true, force: true });
for (const [category, { stickers }] of Object.entries(sets)) {
  mkdirSync(join(folder, category), { recursive: true });
  for (const [name, art] of Object.entries(stickers)) writeFileSync(join(folder, category, `${name}.svg`), toSvg(art));
}
copyFileSync(join(here, "emoji-license.txt"), join(folder, "LICENSE.txt"));

/**
 * Spreading the set first keeps its other fields, and `stickers` then replaces the drawings with
 * file names. The files written above are SVG, but the names listed here end in `.apng` when the
 * art holds a moving group and in `.png` when it doesn't.
 */
const catalogue = mapValues(sets, (set) => ({
  ...set,
  stickers: Object.entries(set.stickers).map(([name, art]) => `${name}.${isMoving(art) ? "apng" : "png"}`),
}));
writeFileSync(
  join(here, "../../src/app/slides/block/sticker/catalogue.json"),
  `${JSON.stringify(catalogue, undefined, 2)}\n`,
);
