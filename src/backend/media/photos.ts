// Stands in for the photo service: photographs first, then drawn scenes, and for the words that neither has, posters.
import { readFileSync } from "node:fs";
import type { PhotoPage } from "api/media";
import type { Backend } from "backend/context";
import { publicEndpoint } from "backend/http/endpoint";
import type { Route } from "backend/http/route";
import { cachedForAYear, folderReply } from "backend/http/send-file";
import {
  type Collection,
  centered,
  type Drawing,
  lines,
  paletteFor,
  scenes,
  stroked,
  svg,
  things,
  titleOf,
} from "backend/media/drawings";
import { count, query, svgReply } from "backend/media/requests";
import { lazily, search, type Tagged, tagged } from "backend/media/words";
import { pictureReply } from "backend/pictures";
import { notFound } from "backend/refusal";
import { resourcePath } from "backend/settings";
import { z } from "zod";

interface Picture extends Tagged {
  /** Below /photos/. */
  readonly file: string;
  readonly title: string;
  readonly author: string;
  readonly width: number;
  readonly height: number;
  /**
   * Handed to search as the picture's weight. It also decides what an empty query offers: those
   * above 1, which leaves out the posters.
   */
  readonly weight: number;
  /** Absent: it is a file. */
  readonly draw?: () => string;
}

/**
 * The canvas shared by scenes and posters. Photographs keep their own size.
 */
const WIDTH = 1800;
const HEIGHT = 1200;
const ground = (fill: string) => `<rect width="${WIDTH}" height="${HEIGHT}" fill="${fill}"/>`;
const disc = (radius: number, fill: string, opacity: number) =>
  `<circle cx="${WIDTH / 2}" cy="${HEIGHT / 2}" r="${radius}" fill="${fill}" opacity="${opacity}"/>`;

function scene(drawing: Drawing): string {
  const { strong, soft } = paletteFor(drawing.name);
  // Fits the scene into 80% of the canvas, 1440 by 960. As centered takes the side of a square,
  // the scale is then turned into the length of the longer side: 800 by 600 gives a scale of 1.6
  // and a side of 1280.
  const scale = Math.min((0.8 * WIDTH) / drawing.width, (0.8 * HEIGHT) / drawing.height);
  const side = scale * Math.max(drawing.width, drawing.height);
  // Swaps the scenes' accent for the palette's own. The match is on the exact lower-case text, so
  // the same colour written otherwise would stay.
  return ground(soft) + centered(drawing, WIDTH / 2, HEIGHT / 2, side).replaceAll("#4f63e6", strong);
}

/**
 * Later parts paint over earlier ones, so the ground comes first. The corners of a 560 square lie
 * about 396 from the middle, within the white disc of 420.
 */
function thingPoster(drawing: Drawing): string {
  const { strong, soft } = paletteFor(drawing.name);
  return ground(soft) + disc(520, strong, 0.1) + disc(420, "#fff", 0.7) + centered(drawing, WIDTH / 2, HEIGHT / 2, 560);
}

/**
 * The largest ring, with a radius of 800, is cut off at the top and bottom of the canvas and shows
 * whole at the sides. The icon's square fits inside the solid disc of 380.
 */
function linePoster(drawing: Drawing): string {
  const { strong, deep } = paletteFor(drawing.name);
  const rings = disc(800, strong, 0.12) + disc(580, strong, 0.25) + disc(380, strong, 1);
  return ground(deep) + rings + stroked(centered(drawing, WIDTH / 2, HEIGHT / 2, 420), "#fff", 1.2);
}

/**
 * The kind goes into the file name, since collections may share names and photoRoute finds a
 * picture by file alone. Width and height are replaced by the canvas size after the spread, while
 * paint still gets the drawing with its own.
 */
function drawn(kind: string, all: Collection, author: string, weight: number, paint: (drawing: Drawing) => string) {
  return [...all.values()].map(
    (drawing): Picture => ({
      ...drawing,
      file: `${kind}-${drawing.name}.svg`,
      title: titleOf(drawing.name),
      author,
      width: WIDTH,
      height: HEIGHT,
      weight,
      // Painted when the picture is asked for, so listing thousands of them stays cheap.
      draw: () => svg(WIDTH, HEIGHT, paint(drawing)),
    }),
  );
}

export const photographs = lazily((): readonly Picture[] => {
  type Listed = Record<"id" | "title" | "words" | "author" | "licence", string> & Record<"width" | "height", number>;
  const listed: readonly Listed[] = JSON.parse(readFileSync(resourcePath("pictures", "photos.json"), "utf8"));
  // The licence travels with the author's name, and so reaches whoever shows the credit.
  return listed.map(({ id, title, words, author, licence, width, height }) => ({
    ...tagged(title, words.split(" ")),
    file: `${id}.webp`,
    title,
    author: `${author}, ${licence}`,
    width,
    height,
    weight: 4,
  }));
});

/**
 * The first use loads the three collections along with the photographs. Later calls share that
 * list.
 */
const pictures = lazily(() => [
  ...photographs(),
  ...drawn("scene", scenes(), "unDraw", 3, scene),
  ...drawn("thing", things(), "Fluent Emoji", 1, thingPoster),
  ...drawn("sign", lines(), "Lucide", 0.5, linePoster),
]);

function result({ addresses }: Backend, picture: Picture): PhotoPage["results"][number] {
  const { file, title, author, width, height, draw } = picture;
  const raw = `${addresses.files}/photos/${file}`;
  // A drawing scales without loss, so its one address serves for each size. A photograph is asked
  // for by width, except for small, which points at a ready-made file.
  const sized = (side: number) => (draw ? raw : `${raw}?w=${side}&fit=max`);
  return {
    id: file,
    width,
    height,
    alt_description: title,
    urls: {
      raw,
      full: raw,
      regular: sized(1080),
      small: draw ? raw : `${addresses.files}/photos/small/${file}`,
      thumb: sized(200),
    },
    links: { download_location: raw },
    user: { name: author, links: { html: `${addresses.app}/help/notices` } },
  };
}

export const photoSearch = publicEndpoint({
  path: "/media/unsplash/search/search/photos",
  method: "GET",
  params: z.object({ query, page: count(1, 10_000), per_page: count(1, 100) }),
  handle(backend, { query, page = 1, per_page = 30 }) {
    // A blank query browses photographs and scenes. With words the posters join in.
    const offered = query.trim() ? pictures() : pictures().filter(({ weight }) => weight > 1);
    const found = search(offered, query, ({ weight }) => weight);
    // Pages count from 1: page 2 of 30 takes entries 30 to 59. A page past the end gives no
    // results but still the true totals.
    const results = found.slice((page - 1) * per_page, page * per_page).map((picture) => result(backend, picture));
    return { total: found.length, total_pages: Math.ceil(found.length / per_page), results };
  },
});

/** Made beforehand: the first thirty are asked for at once. */
export const smallPhotoRoute: Route = {
  method: "GET",
  path: "/photos/small/*",
  handle: (_, request) => folderReply(request, resourcePath("pictures", "small"), { "cache-control": cachedForAYear }),
};

export const photoRoute: Route = {
  method: "GET",
  path: "/photos/:file",
  handle(backend, request) {
    // The name must equal a listed file, so the path below is built from the list, not from the
    // request.
    const picture = pictures().find(({ file }) => file === request.params.file);
    if (!picture) throw notFound("There is no such picture.");
    if (picture.draw) return svgReply(picture.draw());
    const source = { path: resourcePath("pictures", "photos", picture.file), type: "image/webp" };
    return pictureReply(backend, request, source, cachedForAYear);
  },
};
