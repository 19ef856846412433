// Stands in for the icon service.
import type { IconPage } from "api/media";
import { publicEndpoint } from "backend/http/endpoint";
import type { Route } from "backend/http/route";
import { type Collection, centered, type Drawing, lines, stroked, svg, things, titleOf } from "backend/media/drawings";
import { paging, query, svgReply } from "backend/media/requests";
import { search } from "backend/media/words";
import { notFound } from "backend/refusal";
import { z } from "zod";

const SIDE = 200;
const MIDDLE = SIDE / 2;

/** The drawing is a hole in the disc, so that the icon can take any one colour. */
function badge(drawing: Drawing): string {
  // In a mask white shows and black cuts. The drawing is 0.56 * 200 = 112 wide, a 24-unit icon
  // scaled by about 4.67, so the stroke of 1.8 cuts lines about 8.4 wide.
  const hole = stroked(centered(drawing, MIDDLE, MIDDLE, 0.56 * SIDE), "#000", 1.8);
  const mask = `<mask id="hole"><rect width="${SIDE}" height="${SIDE}" fill="#fff"/>${hole}</mask>`;
  // The circle sets no fill and so is black by default, like the strokes of the line category.
  return `${mask}<circle cx="${MIDDLE}" cy="${MIDDLE}" r="${MIDDLE}" mask="url(#hole)"/>`;
}

const whole = (drawing: Drawing) => centered(drawing, MIDDLE, MIDDLE, SIDE);

/**
 * The keys are part of the ids and addresses of icons. The collections are given as functions, so
 * that one is loaded when first needed. The order here also settles which category comes first at
 * equal rank.
 */
const categories = new Map<string, { readonly drawings: () => Collection; readonly paint: (one: Drawing) => string }>([
  ["line", { drawings: lines, paint: (drawing) => stroked(whole(drawing), "#000") }],
  ["badge", { drawings: lines, paint: badge }],
  ["color", { drawings: things, paint: whole }],
]);

/** What the browse list begins with. */
const FAVOURITES = [
  ..."rocket lightbulb target users chart-line globe heart star calendar shield-check trophy leaf mail clock".split(
    " ",
  ),
  ..."light-bulb bullseye chart-increasing handshake party-popper red-heart seedling fire sparkles gem-stone".split(
    " ",
  ),
];

/**
 * Without words the favourites lead and the rest follow. The set drops the second appearance of a
 * favourite, and names this collection lacks are skipped, so one list serves both collections.
 */
function found(all: Collection, words: string): readonly Drawing[] {
  if (words.trim()) return search([...all.values()], words);
  return [...new Set([...FAVOURITES.flatMap((name) => all.get(name) ?? []), ...all.values()])];
}

export const iconSearch = publicEndpoint({
  path: "/media/icons8/search",
  method: "GET",
  params: z.object({ query, ...paging, category: z.string().optional() }),
  handle({ addresses }, { query, offset = 0, limit = 60, category }): IconPage {
    // No category, or an empty one, means all of them. An unknown one leaves nothing and gives an
    // empty page with a total of 0.
    const asked = [...categories].filter(([id]) => !category || id === category);
    // By rank, so that every page has some of each category.
    const mixed = asked
      .flatMap(([id, { drawings }]) => found(drawings(), query).map(({ name }, rank) => ({ category: id, name, rank })))
      .sort((a, b) => a.rank - b.rank);
    const icons = mixed.slice(offset, offset + limit).map(({ category, name }) => {
      // Must fit the path of iconRoute, which takes category and name apart again.
      const url = `${addresses.files}/photos/icons/${category}/${name}.svg`;
      const id = `${category}/${name}`;
      return { id, name: titleOf(name), category, url, thumbnailUrl: url, width: SIDE, height: SIDE };
    });
    return { icons, total: mixed.length };
  },
});

export const iconRoute: Route = {
  method: "GET",
  path: "/photos/icons/:category/:file",
  handle(_, { params }) {
    const category = categories.get(params.category ?? "");
    // The collection is keyed by bare name, so the ending is removed before the lookup.
    const drawing = category?.drawings().get(params.file?.replace(/\.svg$/, "") ?? "");
    if (!category || !drawing) throw notFound("There is no such icon.");
    return svgReply(svg(SIDE, SIDE, category.paint(drawing)));
  },
};
