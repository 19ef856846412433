/*
 * Finds photos and icons by name, and draws portraits, for use on template slides. An unknown name
 * throws, so a misspelt one stops the build and leaves no gap on a slide. `photo` returns a
 * picture that still has to be placed, while `icon` and `portrait` return a block in its box.
 */
import { lines, stroked } from "backend/media/drawings";
import { photographs } from "backend/media/photos";
import { type Box, type Hex, rgb } from "backend/seed/compose/draft";
import { drawing, image, type Picture } from "backend/seed/compose/media";
import { portraitSvg } from "backend/seed/portraits";

/** One of the picture search's. See `withPhotosFrom`. */
export function photo(name: string): Picture {
  const found = photographs().find(({ file }) => file === `${name}.webp`);
  if (!found) throw new Error(`There is no photo "${name}".`);
  const { file, width, height, author } = found;
  return { url: `/photos/${file}`, width, height, sourceMeta: { mediaSource: "unsplash", id: file, author } };
}

export function focus(x: number, y = 50) {
  return { focalPoint: { x, y } };
}

/** One of the icon search's. */
export function icon(name: string, [left, top, side]: readonly [left: number, top: number, side: number], color: Hex) {
  const found = lines().get(name);
  if (!found) throw new Error(`There is no icon "${name}".`);
  const sourceMeta = { mediaSource: "icons8", id: `line/${name}` } as const;
  // The icon's colour is drawn into the picture itself, and is given once more as `fillColor`
  // below.
  const picture = { ...drawing([0, 0, 24, 24], stroked(found.body, color)), sourceMeta };
  return image(picture, [left, top, side, side], { fillColor: rgb(color) });
}

const sitters = [
  { skin: "#8A5636", hair: "#1D1612", cut: "bun" },
  { skin: "#F6D2B8", hair: "#B9692E", cut: "swept" },
  { skin: "#F0CFAE", hair: "#1F1A24", cut: "bob" },
  { skin: "#B97A50", hair: "#2A1D18", cut: "short" },
  { skin: "#F3C9A8", hair: "#6B4226", cut: "long" },
] as const;

/** A drawn person in a template's colours, where people will put their own photo. */
export function portrait(index: number, box: Box, [ground, coat]: readonly [ground: Hex, coat: Hex], radius?: number) {
  // Sitters come round again after the fifth, so index 5 looks like index 0. A negative index
  // finds none and gets the first.
  const svg = portraitSvg({ ...(sitters[index % sitters.length] ?? sitters[0]), ground, coat });
  return image(drawing([0, 0, 256, 256], svg), box, { radius });
}
